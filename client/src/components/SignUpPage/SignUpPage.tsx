/*
 * Shows a placeholder page with a fixed name, nothing more.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function SignUpPage() {
  return <PlaceholderPage name="Sign up" />;
}

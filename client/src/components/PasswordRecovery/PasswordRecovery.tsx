/*
 * Fills the password recovery page with the shared placeholder under that name.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function PasswordRecovery() {
  return <PlaceholderPage name="Password recovery" />;
}

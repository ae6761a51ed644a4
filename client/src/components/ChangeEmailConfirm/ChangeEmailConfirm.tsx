/*
 * Shows the shared placeholder page under a name of its own.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function ChangeEmailConfirm() {
  return <PlaceholderPage name="New e-mail address" />;
}

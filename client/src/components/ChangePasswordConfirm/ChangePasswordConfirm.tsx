/*
 * Shows the shared placeholder page under a name of its own.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function ChangePasswordConfirm() {
  return <PlaceholderPage name="New password" />;
}

/*
 * Shows the placeholder page under the fixed name "Invitation".
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function InvitePage() {
  return <PlaceholderPage name="Invitation" />;
}

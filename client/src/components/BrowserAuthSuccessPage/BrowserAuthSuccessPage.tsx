/*
 * Shows the shared placeholder page under a name of its own.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function BrowserAuthSuccessPage() {
  return <PlaceholderPage name="Return to the application" />;
}

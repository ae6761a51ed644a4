/*
 * Shows the shared placeholder page under the name "First call".
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function UserJourneyPage() {
  return <PlaceholderPage name="First call" />;
}

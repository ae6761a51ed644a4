/*
 * Shows just a placeholder page under the name "Sessions of an autowebinar".
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function PlaybackSessions() {
  return <PlaceholderPage name="Sessions of an autowebinar" />;
}

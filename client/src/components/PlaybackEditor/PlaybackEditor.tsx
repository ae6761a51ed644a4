/*
 * Shows just a placeholder page under the name "Autowebinar editor".
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function PlaybackEditor() {
  return <PlaceholderPage name="Autowebinar editor" />;
}

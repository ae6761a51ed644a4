/*
 * Draws a placeholder page under the name of a room's chat.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function ChatPopup() {
  return <PlaceholderPage name="Chat of a room" />;
}

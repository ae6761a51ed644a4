/*
 * Draws a placeholder page under the name of an event's chat.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function ChatEventPopup() {
  return <PlaceholderPage name="Chat of an event" />;
}

import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function RoomRecord() {
  return <PlaceholderPage name="Recording of a room" />;
}

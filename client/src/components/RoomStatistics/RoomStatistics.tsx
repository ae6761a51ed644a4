import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function RoomStatistics() {
  return <PlaceholderPage name="Room statistics" />;
}

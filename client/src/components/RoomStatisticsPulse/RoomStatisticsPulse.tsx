import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function RoomStatisticsPulse() {
  return <PlaceholderPage name="Room statistics: pulse" />;
}

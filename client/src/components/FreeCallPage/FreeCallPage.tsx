import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function FreeCallPage() {
  return <PlaceholderPage name="Free call" />;
}

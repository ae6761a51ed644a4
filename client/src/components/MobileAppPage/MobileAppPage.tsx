import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function MobileAppPage() {
  return <PlaceholderPage name="Mobile applications" />;
}

import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function PlansPageWrapper() {
  return <PlaceholderPage name="Pricing plans" />;
}

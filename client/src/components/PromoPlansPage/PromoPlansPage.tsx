import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function PromoPlansPage() {
  return <PlaceholderPage name="Promotional plans" />;
}

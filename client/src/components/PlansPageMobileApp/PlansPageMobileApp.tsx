/*
 * Shows the placeholder page under the fixed name "Pricing plans".
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function PlansPageMobileApp() {
  return <PlaceholderPage name="Pricing plans" />;
}

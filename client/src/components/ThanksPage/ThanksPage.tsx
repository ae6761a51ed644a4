/*
 * Shows the shared placeholder page under the name Thanks.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function ThanksPage() {
  return <PlaceholderPage name="Thanks" />;
}

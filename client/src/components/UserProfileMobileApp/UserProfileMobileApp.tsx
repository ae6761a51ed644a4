/*
 * Shows the placeholder page under a fixed, untranslated name.
 */
import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function UserProfileMobileApp() {
  return <PlaceholderPage name="Profile" />;
}

import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function LastSpaceRedirect() {
  return <PlaceholderPage name="Spaces" />;
}

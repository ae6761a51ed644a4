import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function Space() {
  return <PlaceholderPage name="Space" />;
}

import { PlaceholderPage } from '../PlaceholderPage/PlaceholderPage.tsx';

export default function Event(_props: { isPreview?: boolean }) {
  return <PlaceholderPage name="Event" />;
}

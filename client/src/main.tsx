import { observer } from 'mobx-react-lite';
import { createRoot } from 'react-dom/client';
import { ThemeProvider } from './components/ThemeProvider/ThemeProvider.tsx';
import { rootStore } from './modules/Root/RootStore.ts';
import { useStores } from './modules/Root/StoresContext.ts';
import { ThemeId } from './ui-kit/constants.ts';

const SessionPage = observer(function SessionPage() {
  const { authStore } = useStores();
  const { aud, ownerId } = authStore.accessTokenDecoded;
  return (
    <main style={{ display: 'grid', placeContent: 'center', minHeight: '100dvh', padding: 24, textAlign: 'center' }}>
      <h1>Vortaxel</h1>
      <output>{authStore.isTokenFetched ? `Session: ${aud ?? 'none'} ${ownerId ?? ''}` : 'Connecting …'}</output>
    </main>
  );
});

createRoot(document.getElementById('root')!).render(
  <ThemeProvider current={ThemeId.auto}>
    <SessionPage />
  </ThemeProvider>,
);
void rootStore.authStore.init();

/*
 * Takes the space and the playback from the address and runs the editor for them. The page waits
 * until the right space is open, then the body takes the shared editor store, asks it to load the
 * playback, and gives it through the context to the tabs and the footer. The store is disposed of
 * when the body goes away, so its life follows that of the body.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { playbackEditorHolder } from '#modules/Event/playbackHolders.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import { PageLayout } from '../../PageLayout/PageLayout.tsx';
import { PageTitle } from '../../PageLayout/PageTitle/PageTitle.tsx';
import { PlaybackEditorProvider } from './editorContext.ts';
import { EditorTabs } from './EditorTabs.tsx';
import styles from './PlaybackEditor.module.css';
import { PlaybackEditorFooter } from './PlaybackEditorFooter.tsx';

/** When an autowebinar is shown, what is shown, and what viewers are asked for. */
export default observer(function PlaybackEditor() {
  // A missing parameter becomes an empty string, so both are strings from here on. The playback id
  // also serves as the key of the body: another playback gets a new body and with it a new run
  // through the holder.
  const { spaceId = '', playbackId = '' } = useParams();
  const { space } = useStores().spaceStore;
  return (
    <PageLayout spaceId={spaceId}>
      {/* Another space may still be open. */}
      {space?.id === spaceId ? <PlaybackEditorBody key={playbackId} playbackId={playbackId} /> : <Loader centered />}
    </PageLayout>
  );
});

/**
 * Links the tabs to the element that shows their content: `EditorTabs` and the panel below it must
 * get the same id.
 */
const TABS_PANEL_ID = 'playback-editor-tabs-panel';

const PlaybackEditorBody = observer(({ playbackId }: { playbackId: string }) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // Taken from the holder once, so every render of this body works with the same store.
  const [editor] = useState(() => playbackEditorHolder.getInstance());
  const { playback } = editor;

  // Loading may end after the person has gone. `isHere` then keeps the error page from covering
  // whatever they have moved on to.
  useEffect(() => {
    let isHere = true;
    void editor.editPlayback(playbackId).then(() => {
      // There is nothing to edit.
      if (isHere && !editor.playback) uiStore.showErrorPage();
    });
    return () => {
      isHere = false;
      playbackEditorHolder.dispose();
    };
  }, [editor, playbackId, uiStore]);
  // Tells each error once and then resets it. The first check lets the emptied value pass without
  // a toast.
  useObserved(
    () => editor.error,
    (error) => {
      if (!error) return;
      showErrorToast(t(error));
      editor.resetError();
    },
  );

  // Loads the playback again when the upload begun in an earlier editor is over, as what was
  // loaded during it may lack the new video. The start of such an upload does nothing.
  useObserved(
    () => editor.isUploadOfEarlierEditor,
    (isRunning) => !isRunning && void editor.editPlayback(playbackId),
  );

  // Everything below, tabs and footer alike, relies on a loaded playback, so none of it may be
  // drawn before this check.
  if (!playback) return <Loader centered size={48} />;
  return (
    <PlaybackEditorProvider value={editor}>
      <PageTitle title={playback.name} />
      <div className={styles.editor}>
        <header className={styles.header}>
          <FigmaTypography size="h2" as="h1" multilineWithEllipsis={2} style={wholeWords} className={styles.name}>
            {playback.name}
          </FigmaTypography>
          <EditorTabs id={TABS_PANEL_ID} />
        </header>
        <div id={TABS_PANEL_ID} className={styles.panel} />
        <PlaybackEditorFooter />
      </div>
    </PlaybackEditorProvider>
  );
});

import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { SlotList } from '../Grid/SlotList.tsx';
import styles from './Pip.module.css';

/** What the small window needs of the page. Nobody sees it. */
export const Pip = observer(() => {
  const { participantStore, roomStore } = useStores();
  const { pictureInPicture } = roomStore.grid;
  const { t } = useTranslation();
  const { rawColors } = useTheme();
  const holderRef = useRef<HTMLDivElement>(null);
  const noCamText = t('common.noCam');

  useEffect(() => pictureInPicture.setNoCamText(noCamText), [pictureInPicture, noCamText]);
  useEffect(() => pictureInPicture.setThemeColors({ ...rawColors }), [pictureInPicture, rawColors]);
  useEffect(() => {
    pictureInPicture.init(holderRef.current!);
    const stopReporting = reaction(
      () => [participantStore.isAudioDisabled, participantStore.isVideoDisabled],
      // Browsers lay a window with the same buttons over any single picture, and don't say so.
      () => pictureInPicture.setDevicesStatus(),
    );
    return () => {
      stopReporting();
      pictureInPicture.dispose();
    };
  }, [participantStore, pictureInPicture]);

  return (
    <div ref={holderRef} className={styles.holder} aria-hidden inert>
      <OffPageTiles />
    </div>
  );
});

/** Some browsers give the pictures of people on other pages of the grid only to a video element. */
const OffPageTiles = observer(() => {
  const { pictureInPicture, slots } = useStores().roomStore.grid;
  if (!pictureInPicture.isPiPOpen || !pictureInPicture.isVideoSlotsRequiredToRender) return null;

  const onPage = slots.pagination.page.allSlots;
  const shown = slots.mySlot ? [...slots.forPiP, slots.mySlot] : slots.forPiP;
  const offPage = shown.filter((slot) => !onPage.includes(slot));
  if (offPage.length === 0) return null;
  return (
    <div id="pip-hidden">
      <SlotList slots={offPage} gridId="pip-hidden" />
    </div>
  );
});

/*
 * Builds the file section of the demonstration menu around participantStore.pdfTrackSharing. One
 * row starts or stops the sharing, and a second one, to change the file, joins it while a file is
 * shared. Unlike the board and broadcast sections, it calls the sharing store directly and not
 * through useDemoStart.
 */
import FileText from 'lucide-react/icons/file-text';
import RefreshCw from 'lucide-react/icons/refresh-cw';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useRemoteControlActions } from '#hooks/useRemoteControlActions.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { useSharedPdfFile } from '../../../Grid/Slots/PdfInSlot/useSharedPdfFile.ts';
import { DemoSectionTitle } from './DemoSectionTitle.tsx';

export const FileShareMenuItems = observer(() => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { pdfTrackSharing } = participantStore;
  const { isBusy } = pdfTrackSharing;
  // The hook's null means that no file is shared; any other result switches the main row from
  // start to stop.
  const isSharing = useSharedPdfFile() !== null;
  const { hasRemoteControl: isRemoteControlOn } = useRemoteControlActions();
  // The limit blocks only a new start. With the limit reached and a file already shared this is
  // false, so the limit does not stand in the way of stopping.
  const isTaken = !isSharing && roomStore.isDemoCountLimitExceed;
  // False while idle, so the expression busy || icon in the rows falls through to the normal icon;
  // during work both rows show the loader and are disabled.
  const busy = isBusy && <LoaderIcon />;

  return (
    <>
      <DemoSectionTitle
        isUsedByMe={isSharing}
        isAvailable={!roomStore.isDemoCountLimitExceed}
        isNotAvailable={isRemoteControlOn}
      >
        {t('room.demo.fileSharing')}
      </DemoSectionTitle>
      {isSharing && (
        <MenuItem
          id="change-File-file"
          data-stats="ui_room_change_file_demo"
          icon={busy || <Icon of={RefreshCw} />}
          disabled={isBusy}
          onClick={() => pdfTrackSharing.changeFile()}
        >
          {t('room.demo.fileSharingChange')}
        </MenuItem>
      )}
      <MenuItem
        id="File-sharing"
        data-stats="ui_room_file_sharing_state"
        data-goal={isSharing ? undefined : 'demonstration_doc'}
        icon={busy || <Icon of={isSharing ? X : FileText} />}
        variant={isSharing ? 'red' : undefined}
        disabled={isBusy || isRemoteControlOn || isTaken}
        onClick={() => (isSharing ? void pdfTrackSharing.disable() : pdfTrackSharing.openFileForSharing())}
      >
        {t(isSharing ? 'room.demo.fileSharingStop' : 'room.demo.fileSharingStart')}
      </MenuItem>
      <MenuDivider />
    </>
  );
});

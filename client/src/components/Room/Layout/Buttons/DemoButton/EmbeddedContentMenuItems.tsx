/*
 * Builds the embedded content section of the demonstration menu. The start row only opens a
 * dialog, by way of useDemoStart, while the stop row ends the content at once. When the store
 * allows neither, a note explains it.
 */
import Link from 'lucide-react/icons/link';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { DemoNote, DemoSectionTitle } from './DemoSectionTitle.tsx';
import { useDemoStart } from './useDemoStart.ts';

export const EmbeddedContentMenuItems = observer(() => {
  const { t } = useTranslation();
  const { embeddedContent, isDemoCountLimitExceed } = useStores().roomStore;
  const beginDemo = useDemoStart();
  // The two flags are checked separately, so each row stands on its own, and the note needs both
  // to be false. Its text depends on the slot: with no embedded content and the demo limit reached
  // it is embeddedContentLimitNoSlot, otherwise embeddedContentLimit.
  const { canStartEmbeddedContent: canStart, canStopEmbeddedContent: canStop, hasSlot } = embeddedContent;

  // A rejected stop ends here as a log entry, so the click handler can drop the promise without
  // causing an unhandled rejection. The user gets no message from this component.
  const stop = () =>
    embeddedContent.stopEmbeddedContent().catch((error: unknown) => {
      logger.error('EmbeddedContent: stop failed', { error, case: 'embeddedContent.stop.click' });
    });

  return (
    <>
      <DemoSectionTitle isUsedByMe={embeddedContent.isStartedByMe} isAvailable={!hasSlot}>
        {t('room.demo.embeddedContent')}
      </DemoSectionTitle>
      {canStop && (
        <MenuItem
          id="embedded-content-stop"
          data-stats="ui_room_demo_embedded_content_state"
          icon={<Icon of={X} />}
          variant="red"
          disabled={embeddedContent.isStopping}
          onClick={() => void stop()}
        >
          {t('room.demo.embeddedContentStop')}
        </MenuItem>
      )}
      {canStart && (
        <MenuItem
          id="embedded-content-start"
          data-stats="ui_room_demo_embedded_content_state"
          icon={<Icon of={Link} />}
          disabled={embeddedContent.isStarting}
          onClick={() => beginDemo(() => embeddedContent.openDialog())}
        >
          {t('room.demo.embeddedContentStart')}
        </MenuItem>
      )}
      {!canStart && !canStop && (
        <DemoNote>
          {t(
            !hasSlot && isDemoCountLimitExceed
              ? 'room.demo.embeddedContentLimitNoSlot'
              : 'room.demo.embeddedContentLimit',
          )}
        </DemoNote>
      )}
      <MenuDivider />
    </>
  );
});

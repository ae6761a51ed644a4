/*
 * Composes the tooltip of the demonstration button: a text on the left and a badge with the free
 * places on the right. Remote control takes precedence over the list of demonstrators as the text.
 * The length of that text then decides whether the badge has room for words.
 */
import { observer } from 'mobx-react-lite';
import { ScreensharingKind } from '#bridge/types.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getWordEnding } from '#shared/language.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import styles from './DemoButton.module.css';

const SHOWN_NAMES = 2;
/** Beside a longer text there is room for the numbers only. */
const LONG_HINT = 40;

/** Who shows something, and how many more can. */
export const DemoButtonHint = observer(({ names }: { names: readonly string[] }) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { isDesktopAppSharingActive, desktopAppOpenedPanel } = uiStore;
  const { demoCountLimit: limit } = roomStore;
  // Never below zero: with a limit of 2 and 3 slots in use the badge is red and shows 0, not -1.
  const free = Math.max(0, limit - roomStore.totalDemoSlots);

  const control = useRemoteControlHint();
  // The short form appears only while the desktop application shares, none of its panels is open
  // and nobody controls a screen.
  const isLongForm = Boolean(control) || !isDesktopAppSharingActive || desktopAppOpenedPanel.length > 0;
  const shown = names.slice(0, SHOWN_NAMES);
  const demonstrators = shown.length
    ? t('room.demo.demoButtonHintTitle1', {
        names: shown.join(', '),
        wordsEndingDemos: getWordEnding('usingDemos', shown.length),
      })
    : t('room.demo.demoButtonHintTitle0');
  // At 40 characters the badge still uses words; at 41, in the long form, it shrinks to numbers
  // such as 1/3.
  const hint = control ?? demonstrators;
  // With three names, two are written out and this is 1.
  const more = names.length - shown.length;

  return (
    <span className={styles.hint}>
      <span>
        {isLongForm ? hint : t('common.demo')}
        {isLongForm && more > 0 && t('room.demo.demoButtonHintTitle1AndMore', { count: more })}
      </span>
      <Badge variant={free > 0 ? 'green' : 'red'}>
        {isLongForm && hint.length > LONG_HINT
          ? `${free}/${limit}`
          : t('room.demo.demoButtonHintContent1', { count: free, limit })}
      </Badge>
    </span>
  );
});

/** Who works on whose screen; nothing while nobody does. */
function useRemoteControlHint(): string | null {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const peers = roomStore.grid.slots.all.flatMap((slot) => (slot.isPeerSlot() ? [slot.peer] : []));
  const controlled = peers.find((peer) => peer.isRemoteControlled);
  const controllerName = peers.find((peer) => peer.isRemoteController)?.name;
  // Both names are needed for the sentence. If either peer is absent or has an empty name, null
  // lets the hint fall back to the demonstrators.
  if (!controlled?.name || !controllerName) return null;
  if (!controlled.isMe) return t('remoteControl.usingDemo', { controlledName: controlled.name, controllerName });

  // Reached only when the controlled screen is the own one, so the local sharing kind is the right
  // one to ask.
  const isRegion = participantStore.screenTrackSharing.desktopScreenSharingKind === ScreensharingKind.Region;
  return t(isRegion ? 'remoteControl.usingRegionDemoByMe' : 'remoteControl.usingDemoByMe', { controllerName });
}

/*
 * A click copies the room's address, with campaign parameters added, and takes the button through
 * three looks. After a copy it is disabled in justCopied for 2 seconds, then stays in copied for
 * 30 more, then is ready again. Two timers drive this, the first starting the second, and reset
 * stops both. An inactive tab brings ready back at once, and so does the pointer entering a button
 * in the copied look.
 */
import Check from 'lucide-react/icons/check';
import Copy from 'lucide-react/icons/copy';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import styles from './InviteSlot.module.css';

const looks = {
  ready: { text: 'room.inviteSlot.button.copy', icon: Copy, variant: 'primary', disabled: false },
  justCopied: { text: 'room.inviteSlot.button.copied', icon: Check, variant: 'secondary', disabled: true },
  copied: { text: 'room.inviteSlot.button.copied', icon: Check, variant: 'secondary', disabled: false },
} as const;

/** Copies the link of the room and says so for a while. */
export const InviteButton = observer(({ containerWidth }: { containerWidth: number }) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const [state, setState] = useState<keyof typeof looks>('ready');

  const [startReset, stopReset] = useTimeout(
    useCallback(() => setState('ready'), []),
    30_000,
  );
  // The second timer starts only when this one ends, so the whole way back to ready takes 2 + 30 =
  // 32 seconds.
  const [startRest, stopRest] = useTimeout(
    useCallback(() => {
      setState('copied');
      startReset();
    }, [startReset]),
    2000,
  );
  const reset = useCallback(() => {
    stopRest();
    stopReset();
    setState('ready');
  }, [stopRest, stopReset]);

  const { isTabActive } = uiStore;
  useEffect(() => {
    if (!isTabActive) reset();
  }, [isTabActive, reset]);

  const copy = async () => {
    // A timer left from an earlier copy would change the look in the middle of the new one. It
    // also means that a failed copy leaves the button ready.
    reset();
    const { id, roomAlias } = roomStore;
    if (!id || !roomAlias) return;
    try {
      await copyText(withUtmParams(`${CURRENT_ORIGIN}/room/${roomAlias}`));
    } catch (error) {
      logger.warn('InviteSlot: failed to copy the link', { case: 'copyRoomLink', error });
      showErrorToast(t('errors.somethingWentWrong'), { toastId: 'invite.failed' });
      return;
    }
    setState('justCopied');
    startRest();
  };

  const { text, icon, variant, disabled } = looks[state];
  // The translation is a pair, the long text first. The long one is the accessible name even when
  // only the icon is shown.
  const [long, short] = t(text, { returnObjects: true });
  // From 440 the long text stands in a button 280 wide, from 304 the short one in 173, and below
  // that there is only the icon.
  const isWide = containerWidth >= 440;
  const label = isWide ? long : short;
  return (
    <IconButton
      id="slot_invite_button"
      data-stats="ui_space_clock_copy_call_link"
      data-goal="copy_link_fromrooms"
      variant={variant}
      size={isWide ? undefined : 'small'}
      icon={<Icon of={icon} />}
      text={containerWidth >= 304 ? label : undefined}
      aria-label={long}
      disabled={disabled}
      className={styles.button}
      style={{ width: isWide ? 280 : containerWidth >= 304 ? 173 : undefined }}
      onClick={copy}
      onMouseEnter={() => state === 'copied' && reset()}
    />
  );
});

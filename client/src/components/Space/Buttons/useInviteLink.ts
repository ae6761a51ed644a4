/*
 * Makes an invitation on the server and puts its address on the clipboard, in one of two ways. The
 * promise of the link goes to the clipboard first; if that fails, a new link is made and copied as
 * plain text. `linkNotice` counts the copies, and a link that was overtaken by another is dropped
 * without a word.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { SpaceInfo } from '#modules/Api/records.ts';
import type { SpaceRole } from '#shared/roles.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { forgetLastLink, INVITE_FAILURE, tellLinkCopied } from './linkNotice.ts';

/** Copies a new link that makes whoever follows it a member of the space. */
export function useInviteLink() {
  const { t } = useTranslation();

  const copyInviteLink = async ({ id: spaceId }: SpaceInfo, role: SpaceRole) => {
    logger.info('Copy invite link', { role, spaceId });
    // Called before anything is awaited, so the old notice goes at the click and this copy counts
    // as the newest.
    const isLast = forgetLastLink();
    const createLink = async () => {
      const inviteId = await pelQuintApiClient.invite.createInvite(spaceId, role);
      // Checked after the wait, as another link may have been copied during it. Throwing keeps the
      // late one off the clipboard.
      if (!isLast()) throw new Error('Another link was copied meanwhile');
      return withUtmParams(`${CURRENT_ORIGIN}/invite/${spaceId}/${inviteId}`);
    };
    try {
      // Some browsers copy only within the click itself: they get a promise of the link.
      const text = createLink().then((link) => new Blob([link], { type: 'text/plain' }));
      await navigator.clipboard.write([new ClipboardItem({ 'text/plain': text })]);
    } catch {
      // Without this an overtaken copy would make one more invitation in the second way.
      if (!isLast()) return;
      try {
        await copyText(await createLink());
      } catch (error) {
        if (!isLast()) return;
        logger.error('Spaces: Could not copy invite link', { error, spaceId, case: 'copyInviteLink' });
        showErrorToast(t('admin.notifications.linkCopyFail'), { toastId: INVITE_FAILURE });
        return;
      }
    }
    // Reached from both ways of copying.
    tellLinkCopied();
  };

  return { copyInviteLink };
}

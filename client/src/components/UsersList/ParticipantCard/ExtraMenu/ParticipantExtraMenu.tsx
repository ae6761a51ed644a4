/*
 * Renders the popup of further actions on one participant: chat, drawing, session roles, renaming
 * and demo permission. The bag from `useParticipantExtraMenuBag` decides which items exist and
 * supplies most handlers, while the chat and UI stores answer for the rest. Since the component
 * observes, the labels and icons of the toggles follow the participant's current state.
 */
import Eraser from 'lucide-react/icons/eraser';
import MessageCircle from 'lucide-react/icons/message-circle';
import MicVocal from 'lucide-react/icons/mic-vocal';
import PencilOff from 'lucide-react/icons/pencil-off';
import Presentation from 'lucide-react/icons/presentation';
import UserCog from 'lucide-react/icons/user-cog';
import UserPen from 'lucide-react/icons/user-pen';
import X from 'lucide-react/icons/x';
import type { LucideIcon } from 'lucide-react';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuSection } from '#ui-kit/components/Menu.tsx';
import { MenuItem, type MenuItemProps } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { colors } from '#ui-kit/palettes.ts';
import type { ParticipantExtraMenuBag } from './useParticipantExtraMenuBag.ts';

export interface ParticipantExtraMenuProps extends NewPopupProps {
  peer: Peer;
  /**
   * Computed by the caller and handed in, so the card can decide from the same values whether
   * there is a menu to open at all.
   */
  bag: ParticipantExtraMenuBag;
}

export const ParticipantExtraMenu = observer(({ peer, bag, ...popupProps }: ParticipantExtraMenuProps) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { chat } = roomStore;
  const { isMobileDeviceOrCompactView: isCompact } = uiStore;
  const { isVisible } = popupProps;
  // `has` tells which items are shown. The three session flags tell which way a toggle goes: the
  // item offers to revoke what the participant has and to give what they lack.
  const { extraMenuItems: has, isSessionCoModerator, isSessionSpeaker, isSessionDemoAllowed } = bag;

  // Asks the chat to renew its direct message flag each time the popup becomes visible, and does
  // nothing while it is hidden. The chat item below is enabled by that flag.
  useEffect(() => {
    if (isVisible) chat.updateIsDirectMessageActivateInChat();
  }, [isVisible, chat]);

  // `popupProps` comes after the defaults, so the caller can override alignment or title. A
  // section appears only if at least one of its items does, and the role section also needs
  // `isChangeSessionRoleDisabled` to be false. Toggles pass the negated flag: for a current
  // co-moderator `onSessionCoModeratorChange(false)` runs, which revokes the role. Both role items
  // are disabled together while a role is changing. `data-goal` is set only when something is
  // given, not when it is revoked.
  return (
    <NewPopup
      alignment="left-bottom"
      staysPut
      isCompact={isCompact}
      title={peer.name}
      showSwipeIndicator
      {...popupProps}
    >
      <Menu isCompact={isCompact} style={{ minWidth: isCompact ? undefined : 280 }}>
        {has.directChat && (
          <MenuSection title={t('common.chat')}>
            <Item
              id="start-direct-chat"
              of={MessageCircle}
              disabled={!chat.isDirectMessageActivateInChat}
              onClick={() => chat.isDirectMessageActivateInChat && void bag.onStartDirectChat()}
            >
              {t('chat.startDirect')}
            </Item>
          </MenuSection>
        )}
        {(has.drawingFinish || has.drawingErase) && (
          <MenuSection title={t('remoteDrawing.drawing')}>
            {has.drawingFinish && (
              <Item id="finish-drawing" of={PencilOff} isTaking onClick={() => void bag.onDrawingStop()}>
                {t('remoteDrawing.finishParticipantRemoteDrawing')}
              </Item>
            )}
            {has.drawingErase && (
              <Item id="erase-drawing" of={Eraser} isTaking onClick={() => void bag.onDeleteDrawing()}>
                {t('remoteDrawing.eraseParticipantDrawing')}
              </Item>
            )}
          </MenuSection>
        )}
        {(has.sessionCoModer || has.sessionSpeaker) && !bag.isChangeSessionRoleDisabled && (
          <MenuSection title={t('userList.user.sessionRole')}>
            {has.sessionCoModer && (
              <Item
                id="toggle-moderator-role"
                of={isSessionCoModerator ? X : UserCog}
                isTaking={isSessionCoModerator}
                disabled={bag.isRoleChanging}
                data-goal={isSessionCoModerator ? undefined : 'set_admin'}
                onClick={() => void bag.onSessionCoModeratorChange(!isSessionCoModerator)}
              >
                {t(isSessionCoModerator ? 'userList.user.revokeModeratorRole' : 'userList.user.giveModeratorRole')}
              </Item>
            )}
            {has.sessionSpeaker && (
              <Item
                id="toggle-speaker-role"
                of={isSessionSpeaker ? X : MicVocal}
                isTaking={isSessionSpeaker}
                disabled={bag.isRoleChanging}
                onClick={() => void bag.onSessionSpeakerChange(!isSessionSpeaker)}
              >
                {t(isSessionSpeaker ? 'userList.user.revokeSpeakerRole' : 'userList.user.giveSpeakerRole')}
              </Item>
            )}
          </MenuSection>
        )}
        {has.renameUser && (
          <MenuSection title={t('participantRename.menuItemTitle')}>
            <Item
              id="rename-participant"
              of={UserPen}
              onClick={() => uiStore.setParticipantRenameDialogPeerId(peer.peerId)}
            >
              {t('participantRename.menuItem')}
            </Item>
          </MenuSection>
        )}
        {has.sessionDemo && (
          <MenuSection title={t('userList.user.demoPermission')}>
            <Item
              id="toggle-demo-permission"
              of={isSessionDemoAllowed ? X : Presentation}
              isTaking={isSessionDemoAllowed}
              data-goal={isSessionDemoAllowed ? undefined : 'access_button'}
              onClick={() => void bag.onSessionDemoAllowedChange(!isSessionDemoAllowed)}
            >
              {t(
                isSessionDemoAllowed ? 'userList.user.revokePermissionForDemo' : 'userList.user.givePermissionForDemo',
              )}
            </Item>
          </MenuSection>
        )}
      </Menu>
    </NewPopup>
  );
});

/**
 * Everything except `of` and `isTaking` goes on to `MenuItem` as it is.
 */
interface ItemProps extends MenuItemProps {
  of: LucideIcon;
  /** Takes something from the participant. */
  isTaking?: boolean;
}

/**
 * The rest is spread last, so an `icon` or `color` given by a caller replaces the one derived
 * here.
 */
const Item = ({ of, isTaking = false, ...itemProps }: ItemProps) => (
  <MenuItem icon={<Icon of={of} />} color={isTaking ? colors.errorBase : undefined} {...itemProps} />
);

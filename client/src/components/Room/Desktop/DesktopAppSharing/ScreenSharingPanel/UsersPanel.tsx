/*
 * Puts the user list into a side panel of its own, under a users-only header whose close button is
 * left to the caller; the frame is styled by the ordinary side panel's sheet plus one local class.
 */
import { SidePanelContent } from '../../../../../modules/Shared/ui.ts';
import { Divider } from '../../../../../ui-kit/components/Divider.tsx';
import { UserList } from '../../../../UsersList/UserList.tsx';
import { SidePanelHeader } from '../../SidePanel/SidePanelHeader.tsx';
import sidePanelStyles from '../../SidePanel/SidePanel.module.css';
import styles from './ScreenSharingPanel.module.css';

export const UsersPanel = ({ onCloseClick }: { onCloseClick(): void }) => (
  <div className={`${sidePanelStyles.panel} ${styles.users}`}>
    <SidePanelHeader panel={SidePanelContent.USERS} onCloseClick={onCloseClick} usersOnly />
    <Divider />
    <UserList />
  </div>
);

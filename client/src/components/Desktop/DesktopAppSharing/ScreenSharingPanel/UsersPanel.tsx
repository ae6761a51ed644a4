/*
 * Shows the list of people as a side panel would, with its header and styles, but sized for the
 * sharing panel. It holds no state: the header's close button calls the parent, which takes the
 * panel away.
 */
import { SidePanelContent } from '#shared/ui.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { UserList } from '../../../UsersList/UserList.tsx';
import { SidePanelHeader } from '../../../Room/Desktop/SidePanel/SidePanelHeader.tsx';
import sidePanelStyles from '../../../Room/Desktop/SidePanel/SidePanel.module.css';
import styles from './ScreenSharingPanel.module.css';

export const UsersPanel = ({ onCloseClick }: { onCloseClick(): void }) => (
  <div className={`${sidePanelStyles.panel} ${styles.users}`}>
    <SidePanelHeader panel={SidePanelContent.USERS} onCloseClick={onCloseClick} usersOnly />
    <Divider />
    <UserList />
  </div>
);

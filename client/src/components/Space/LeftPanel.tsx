/*
 * Draws the side panel of a space: its name, the links between meetings and auto webinars, and the
 * management buttons below them. The selected panel decides both the page title and the
 * highlighted link. Rights from the participant store, ownership from the space store and the plan
 * from the payment store decide which entries appear. The title and SpaceRecords stand outside the
 * phone check, so they are rendered even where the panel is not.
 */
import CalendarPlay from 'lucide-react/icons/calendar-clock';
import Clapperboard from 'lucide-react/icons/clapperboard';
import Video from 'lucide-react/icons/video';
import type { LucideIcon } from 'lucide-react';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { RoomsModule } from '#modules/Space/RoomsModule.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import { PaymentPlansButton } from '../PageLayout/Header/PaymentPlansButton.tsx';
import { PageTitle } from '../PageLayout/PageTitle/PageTitle.tsx';
import { EditSpaceButton } from './Buttons/EditSpaceButton.tsx';
import { SpaceUsersButton } from './Buttons/SpaceUsersButton.tsx';
import styles from './LeftPanel.module.css';
import { SpacePanel } from './SpacePanel.ts';
import { SpaceRecords } from './SpaceRecords.tsx';

interface LeftPanelProps {
  spaceName: string;
  selected: SpacePanel;
  /**
   * Only the total of its counters is read, for the badge beside the meetings link. The badge is
   * there whichever panel is selected.
   */
  rooms: RoomsModule;
}

/** Leads through the space. A phone has no room for it and shows the meetings alone. */
export const LeftPanel = observer(({ spaceName, selected, rooms }: LeftPanelProps) => {
  const { t } = useTranslation();
  const { spaceStore, participantStore, paymentStore, uiStore } = useStores();
  // Opens the links to auto webinars and recordings and the row with the users and edit buttons.
  // The plans button depends on isSpaceOwner instead, so the two conditions can differ.
  const { canModerateSpace } = participantStore;
  // Together they give the users button three states. Available: shown and enabled. Not available
  // while isCurrentPlanComing holds: shown but disabled. Neither: not rendered at all.
  const { isUsersManagementAvailable, isCurrentPlanComing } = paymentStore;
  // Base of the links below: for a space with id 42 it is /space/42, and the others add /playbacks
  // or /records to it.
  const spacePage = `/space/${spaceStore.space?.id}`;
  // There are just two outcomes here: any panel other than OnlineMeetings gets the title of auto
  // webinars and highlights their link.
  const isMeetings = selected === SpacePanel.OnlineMeetings;

  return (
    <>
      <PageTitle title={t(isMeetings ? 'admin.classrooms.onlineMeetings' : 'admin.classrooms.autoWebinars')} />
      <SpaceRecords />
      {!uiStore.isPhoneView && (
        <aside className={styles.panel}>
          <FigmaTypography size="h3" as="h1" multilineWithEllipsis={3} style={wholeWords} className={styles.name}>
            {spaceName}
          </FigmaTypography>
          <nav className={styles.group}>
            <PanelLink
              to={spacePage}
              icon={Video}
              isActive={isMeetings}
              data-testid="space-link"
              data-stats="ui_rooms_online_meetings"
            >
              {t('admin.classrooms.onlineMeetings')}
              <Badge className={styles.count}>{rooms.totalRoomsCounters.total}</Badge>
            </PanelLink>
            {canModerateSpace && (
              <PanelLink
                to={`${spacePage}/playbacks`}
                icon={CalendarPlay}
                isActive={!isMeetings}
                data-testid="auto-webinars-link"
                data-stats="ui_rooms_auto_webinars"
              >
                {t('admin.classrooms.autoWebinars')}
              </PanelLink>
            )}
          </nav>
          <div className={`${styles.group} ${styles.bottom}`}>
            {spaceStore.isSpaceOwner && <PaymentPlansButton data-stats="ui_rooms_plan" />}
            {canModerateSpace && (
              <>
                <IconButton
                  as={Link}
                  id="video-recordings-link"
                  to={`${spacePage}/records`}
                  size={uiStore.isCompact ? 'small' : 'large'}
                  fullWidth
                  icon={<Icon of={Clapperboard} />}
                  text={t('records.title')}
                  isSelected={uiStore.isSpaceRecordsDialogOpen}
                  data-stats="ui_video_recordings_link"
                  data-goal="transition_in_video"
                />
                <div className={styles.row}>
                  {(isUsersManagementAvailable || isCurrentPlanComing) && (
                    <SpaceUsersButton disabled={!isUsersManagementAvailable} />
                  )}
                  <EditSpaceButton />
                </div>
              </>
            )}
          </div>
        </aside>
      )}
    </>
  );
});

interface PanelLinkProps {
  to: string;
  icon: LucideIcon;
  isActive: boolean;
  children: ReactNode;
  /**
   * Admits attributes such as data-testid and data-stats, which reach the link through the spread
   * in PanelLink.
   */
  [data: `data-${string}`]: string;
}

/**
 * The undefined for an inactive link makes React leave aria-current out altogether. The attribute
 * tells screen readers which page is open. linkProps carries the address and the data attributes.
 */
const PanelLink = ({ icon, isActive, children, ...linkProps }: PanelLinkProps) => (
  <Link {...linkProps} aria-current={isActive ? 'page' : undefined} className={styles.link}>
    <Icon of={icon} />
    {children}
  </Link>
);

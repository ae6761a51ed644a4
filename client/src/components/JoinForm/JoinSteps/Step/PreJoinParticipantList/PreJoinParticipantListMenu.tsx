/*
 * Fills the menu with a title and with either the list or the notice that nobody is there. The two
 * counts have separate jobs: with participantsCount 3 and shownParticipantsCount 0, the title says
 * 3 while the body shows the empty notice.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import type { MenuElementProps } from '#ui-kit/components/DropDownButton.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { NoParticipantsLayout } from './NoParticipantsLayout.tsx';
import { ParticipantList } from './ParticipantList.tsx';
import { PopupRightAlignedDialog } from './PopupRightAlignedDialog.tsx';

/**
 * PreJoinParticipantList passes just the two counts; visibility and closing are left to
 * DropDownButton, whose menu props this extends.
 */
interface PreJoinParticipantListMenuProps extends MenuElementProps {
  participantsCount: number;
  /** Without those whom the list leaves out. */
  shownParticipantsCount: number;
}

export const PreJoinParticipantListMenu = ({
  participantsCount,
  shownParticipantsCount,
  ...popupProps
}: PreJoinParticipantListMenuProps) => {
  const { t } = useTranslation();
  return (
    <PopupRightAlignedDialog
      {...popupProps}
      titleContent={
        <>
          <FigmaTypography size="main-text-bold">{t('join.step4.participantsCount')}</FigmaTypography>
          <Badge>{participantsCount}</Badge>
        </>
      }
    >
      {shownParticipantsCount === 0 ? <NoParticipantsLayout /> : <ParticipantList count={shownParticipantsCount} />}
    </PopupRightAlignedDialog>
  );
};

/*
 * Draws the panel of pending requests over the participant list, with a cover behind it, a hint in
 * the header and a close button in the footer. The frame itself reads little state; the inner
 * component reads the requests and shows either the groups or an empty notice. Closing is left to
 * the parent through `onClose`, which the cover, the cross and the footer button all call.
 * Answering the last request does not close the panel but leaves the notice.
 */
import BellOff from 'lucide-react/icons/bell-off';
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { useCollapsedGroups } from '../useCollapsedGroups.ts';
import { RequestGroup } from './RequestGroup.tsx';
import { getRequestGroups, type RequestGroupType } from './requestGroups.ts';
import styles from './UserListRequest.module.css';

/** All that waits for this participant's answer, over the list of the people. */
export const UserListRequest = observer(({ onClose }: { onClose(): void }) => {
  const { t } = useTranslation();
  // Only the class of the outer element depends on desktop sharing; the content stays the same.
  // The cover is a sibling of the panel, so clicks inside the panel do not bubble to it and close
  // it.
  const { isDesktopAppSharingActive } = useStores().uiStore;
  return (
    <div className={isDesktopAppSharingActive ? styles.besideSharing : styles.layer}>
      <div role="presentation" className={styles.cover} onClick={onClose} />
      <section className={styles.panel} aria-label={t('userRequests.participantsRequests')}>
        <header className={styles.header}>
          <FigmaTypography size="main-text-bold">{t('userRequests.participantsRequests')}</FigmaTypography>
          <Hint />
          <IconButton
            id="close-user-requests"
            size="small"
            subVariant="clear"
            icon={<Icon of={X} />}
            tooltip={t('userRequests.closeHint')}
            onClick={onClose}
          />
        </header>
        <div className={styles.body}>
          <UserListRequestsInner />
        </div>
        <footer className={styles.footer}>
          <IconButton id="user-requests-done" size="large" fullWidth text={t('common.close')} onClick={onClose} />
        </footer>
      </section>
    </div>
  );
});

/**
 * A separate observer, so that a change in the requests redraws this part without the frame around
 * it. It also holds the collapsed groups, so that choice belongs to this component and not to the
 * whole panel.
 */
const UserListRequestsInner = observer(() => {
  const { roomStore } = useStores();
  const [collapsed, toggleCollapseGroup] = useCollapsedGroups<RequestGroupType>();
  // The collapsed set goes into the grouping itself, so a collapsed group arrives with its counter
  // but without requests to draw.
  const groups = getRequestGroups(roomStore, collapsed);
  // A collapsed group still counts here, so the empty notice appears only when nobody waits in any
  // group.
  if (groups.length) {
    return groups.map((group) => (
      <RequestGroup key={group.type} group={group} toggleCollapseGroup={toggleCollapseGroup} />
    ));
  }
  return <EmptyUserRequests />;
});

/**
 * Shown in place of the groups when there is nothing to answer.
 */
const EmptyUserRequests = () => {
  const { t } = useTranslation();
  return (
    <div className={styles.empty}>
      <Icon of={BellOff} size={32} />
      <FigmaTypography size="main-text-bold">{t('userList.emptyRequest.title')}</FigmaTypography>
      <span>{t('userList.emptyRequest.subtitle')}</span>
    </div>
  );
};

/**
 * How long the hint stays before hiding on a mobile device, in milliseconds: ten seconds.
 * Elsewhere the delay is zero.
 */
const HINT_MS = 10_000;

/** Where no pointer can rest on it, a tap opens the hint. */
const Hint = () => {
  const { t } = useTranslation();
  const { isMobileDevice } = deviceDetector;
  // Used on mobile devices only. Elsewhere `isOpen` is passed as undefined, so this state does not
  // control the tooltip although a click still sets it. On mobile a tap opens the hint, and
  // `onClose` has to reset the state or it would stay open.
  const [isOpen, setOpen] = useState(false);
  return (
    <Tooltip
      title={t('userRequests.hint')}
      placement="bottom-start"
      showOnMobile
      delayHide={isMobileDevice ? HINT_MS : 0}
      isOpen={isMobileDevice ? isOpen : undefined}
      onClose={() => setOpen(false)}
      tooltipContainerProps={{ style: { width: 225 } }}
    >
      <IconButton
        id="user-requests-hint"
        size="tiny"
        subVariant="clear"
        aria-label={t('userRequests.hint')}
        icon={<Icon of={CircleQuestionMark} size={20} />}
        onClick={() => setOpen(true)}
      />
    </Tooltip>
  );
};

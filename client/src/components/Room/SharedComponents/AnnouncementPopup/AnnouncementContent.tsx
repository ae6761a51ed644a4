import ChevronDown from 'lucide-react/icons/chevron-down';
import ChevronUp from 'lucide-react/icons/chevron-up';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { AnnouncementButtonType } from '#modules/Announcements/announcement.ts';
import type { AnnouncementsService } from '#modules/Announcements/AnnouncementsService.ts';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { prodamusWidget } from '#modules/Payment/ProdamusWidget.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { parseWebAddress } from '#shared/address.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { injectScriptIntoHtml, postDocumentSize } from '#shared/page.ts';
import type { Metrics } from '#modules/Telemetry/Metrics.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import styles from './AnnouncementPopup.module.css';

export const AnnouncementContent = observer(() => {
  const { t } = useTranslation();
  const service = useAnnouncements();
  const { metrics } = useStores().rootStore;
  const [isFolded, setFolded] = useState(false);
  const { announcementToShow } = service;
  if (!announcementToShow) return null;

  const { id, title, description, buttonText, customHtml } = announcementToShow;
  return (
    <div className={`${styles.content} ${isFolded ? styles.folded : ''}`}>
      <FigmaTypography
        as="div"
        size="main-text-bold"
        multilineWithEllipsis={2}
        style={wholeWords}
        data-qa-title={title}
        role="alert"
        className={styles.title}
      >
        {title}
      </FigmaTypography>
      {description && (
        <FigmaTypography
          as="div"
          size="main-text-medium"
          multilineWithEllipsis={4}
          style={wholeWords}
          data-qa-description={description}
          className={styles.text}
        >
          {description}
        </FigmaTypography>
      )}
      {customHtml && isVortaxelDomain() && <MarkupFrame key={`${id} ${customHtml}`} markup={customHtml} />}
      <IconButton
        id="announcement-action"
        data-stats="ui_room_banner_click"
        // Else the counters get the button's text, which the moderator wrote.
        data-stats-value={id}
        variant="primary"
        text={buttonText}
        className={styles.action}
        onClick={() => followAnnouncement(service, metrics)}
      />
      <IconButton
        id="collapse-expand"
        data-stats={isFolded ? 'ui_room_banner_expand' : 'ui_room_banner_collapse'}
        size="small"
        subVariant="clear"
        aria-label={t('common.announcements')}
        aria-expanded={!isFolded}
        icon={<Icon of={isFolded === deviceDetector.isMobileDevice ? ChevronDown : ChevronUp} />}
        className={styles.fold}
        onClick={() => setFolded(!isFolded)}
      />
    </div>
  );
});

/** The author's markup, in an origin of its own: it reaches neither the page nor what the browser keeps for it. */
const MarkupFrame = ({ markup }: { markup: string }) => {
  const frame = useRef<HTMLIFrameElement>(null);
  const [height, setHeight] = useState(0);
  const [isStopped, setStopped] = useState(false);
  useLayoutEffect(() => hotkeysManager.watchFrame(frame.current), []);

  // An address of its own: a frame with `srcDoc` would tell its scripts that of this page, which may hold a token.
  useLayoutEffect(() => {
    const page = ['<!doctype html>', injectScriptIntoHtml(markup, postDocumentSize)];
    const address = URL.createObjectURL(new Blob(page, { type: 'text/html;charset=utf-8' }));
    frame.current!.src = address;
    return () => URL.revokeObjectURL(address);
  }, [markup]);

  // Not later: the frame may load before the next painting.
  useLayoutEffect(() => {
    let second = { start: 0, messages: 0 };
    const takeSize = ({ source, data }: MessageEvent<{ type?: unknown; height?: unknown } | null>) => {
      const content = frame.current?.contentWindow;
      if (!content || !isWithin(source as Window, content)) return;
      if (Date.now() - second.start > 1000) second = { start: Date.now(), messages: 0 };
      second.messages += 1;
      // A script that sends them without end leaves this page no time for anything else, a later drawing included.
      if (second.messages > MOST_MESSAGES_A_SECOND) flushSync(() => setStopped(true));
      else if (source === content && data?.type === 'documentSize' && typeof data.height === 'number') {
        setHeight(data.height);
      }
    };
    window.addEventListener('message', takeSize);
    return () => window.removeEventListener('message', takeSize);
  }, []);

  if (isStopped) return null;
  return (
    <iframe
      ref={frame}
      title="html-content"
      sandbox="allow-scripts allow-forms allow-popups allow-modals allow-popups-to-escape-sandbox"
      referrerPolicy="no-referrer"
      className={styles.frame}
      style={{ '--height': `${height}px` } as CSSProperties}
    />
  );
};

/** What a player or a game in the markup tells the pages around it comes once a frame at most. */
const MOST_MESSAGES_A_SECOND = 1000;

/** Whether the window is the other one or lies in a frame of it, however deep. */
function isWithin(inner: Window | null, outer: Window): boolean {
  return inner === outer || (inner !== null && inner !== inner.parent && isWithin(inner.parent, outer));
}

/** Opens the payment form or the link. Without a link a banner only closes, for this person. */
function followAnnouncement(service: AnnouncementsService, metrics: Metrics) {
  const { id: announcementId, type, url, amount, currency } = service.announcementToShow!;
  if (type === AnnouncementButtonType.Prodamus) {
    if (!url) return;
    const track = (status: string) =>
      metrics.trackProdamusPaymentEvent({ type: status, amount, currency, announcementId });
    track('open');
    // By then another banner may be shown, or none.
    const customHandler = ({ data }: MessageEvent<{ status?: string } | null>) => data?.status && track(data.status);
    void prodamusWidget.openProdamusWidget({ url, orderSum: amount, currency, customHandler });
    return;
  }
  if (!url) {
    metrics.trackAnnouncementEvent({ event: 'announcement.banner.close', announcementId });
    service.setAnnouncementToShow(null);
    return;
  }
  metrics.trackAnnouncementEvent({ event: 'announcement.banner.openLink', announcementId });
  const address = parseWebAddress(url);
  if (address) window.open(address.href, '_blank', 'noopener');
}

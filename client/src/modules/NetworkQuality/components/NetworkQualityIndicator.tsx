/*
 * Shows a button with the quality icon while there is a notice to give, and a popup with the
 * explanation once it is pressed. The outer component turns grades and restrictions into a
 * scenario and mounts the inner one only if there is one. The inner one derives texts, tone and
 * glyph from it, so that button and popup agree. The open state lives in the inner one and is lost
 * as soon as the outer one renders nothing.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useRef, useState } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import type { PopupAlignment } from '#ui-kit/popupPosition.ts';
import { isNetworkQualityEnabled, type NetworkQualityState } from '../../Peers/peerNetworkQuality.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import type { NetworkNoticeScenario, VideoRestriction } from '#shared/media.ts';
import {
  getNetworkIndicatorSeverity,
  getNetworkIndicatorGlyph,
  getNetworkNoticeScenario,
  getNetworkReasonsText,
  getNetworkScenarioTexts,
  getNetworkScenarioDirections,
} from '../networkNotices.ts';
import { ConnectionQualityIcon } from './ConnectionQualityIcon.tsx';
import styles from './NetworkQuality.module.css';
import { NetworkQualityPopup } from './NetworkQualityPopup.tsx';

interface NetworkQualityIndicatorProps {
  quality: NetworkQualityState;
  /** The connection is the person's own. The next four count only then. */
  isSelf?: boolean;
  restrictions?: readonly VideoRestriction[];
  canAct?: boolean;
  isHideOffered?: boolean;
  isIncomingCritical?: boolean;
  size?: number;
  popupAlignment?: PopupAlignment;
  onAction?(scenario: NetworkNoticeScenario): void;
  onPopupOpen?(): void;
  defaultOpen?: boolean;
  className?: string;
}

/** Appears when a connection or a device has trouble, and tells more when it is pressed. */
export const NetworkQualityIndicator = observer((props: NetworkQualityIndicatorProps) => {
  const { quality, isSelf = true, restrictions = [], canAct = true, isHideOffered = false } = props;
  if (!isNetworkQualityEnabled()) return null;
  // For somebody else the restrictions and options are dropped, since they tell of this person's
  // own connection. A peer with a poor uplink thus gives the plain network issue, even while
  // videos are hidden here.
  const scenario = getNetworkNoticeScenario(
    quality,
    isSelf ? restrictions : [],
    isSelf ? { canAct, isHideOffered } : {},
  );
  // The resolved isSelf follows the spread, or an undefined prop would take its place.
  return scenario && <Indicator {...props} isSelf={isSelf} scenario={scenario} />;
});

/** Its popup closes with the trouble. */
const Indicator = observer(
  ({
    quality,
    scenario,
    isSelf = true,
    isIncomingCritical = false,
    size = 18,
    popupAlignment = 'center-bottom',
    onAction,
    onPopupOpen,
    defaultOpen = false,
    className = '',
  }: NetworkQualityIndicatorProps & { scenario: NetworkNoticeScenario }) => {
    const { t } = useTranslation();
    const button = useRef<HTMLButtonElement>(null);
    // The default is read on mounting only. Trouble that ends and comes back mounts this anew, so
    // the popup then starts from the default again.
    const [isOpen, setOpen] = useState(defaultOpen);
    // One flag serves button, popup and content, which must agree: the title stands in the popup's
    // header when compact and in the content otherwise.
    const isCompact = useMediaQuery(MediaQuery.IS_COMPACT) || deviceDetector.isMobileDevice;

    const texts = getNetworkScenarioTexts(t, scenario, { isSelf });
    // Stays below the hooks, which must run in the same order on each render. A scenario without a
    // title, such as a peer's recovery, shows no button.
    if (!texts) return null;

    const look = {
      tone: getNetworkIndicatorSeverity(quality, scenario, { isIncomingCritical: isSelf && isIncomingCritical }),
      glyph: getNetworkIndicatorGlyph(quality),
    } as const;
    // Only an opening by press is reported: not a closing, nor a popup that was open from the
    // start.
    const toggle = () => {
      if (!isOpen) onPopupOpen?.();
      setOpen(!isOpen);
    };
    // One callback serves all scenarios, so the scenario goes along to tell the receiver which
    // action was pressed.
    const act = () => {
      onAction?.(scenario);
      setOpen(false);
    };
    return (
      <>
        <button
          ref={button}
          type="button"
          data-testid="network-quality-indicator"
          aria-label={texts.title}
          aria-expanded={isOpen}
          className={`${styles.indicator} ${isCompact ? styles.touch : ''} ${className}`}
          style={{ '--size': `${size}px` } as CSSProperties}
          onClick={toggle}
        >
          <ConnectionQualityIcon {...look} size={size} />
        </button>
        <NewPopup
          isVisible={isOpen}
          anchor={button}
          alignment={popupAlignment}
          isCompact={isCompact}
          closeOnClick={false}
          showSwipeIndicator
          title={isCompact && texts.title}
          className={isCompact ? '' : styles.popup}
          onClose={() => setOpen(false)}
        >
          <NetworkQualityPopup
            {...look}
            isCompact={isCompact}
            title={texts.title}
            description={texts.description}
            reasons={getNetworkReasonsText(t, quality, getNetworkScenarioDirections(scenario))}
            actionLabel={texts.action}
            onAction={act}
          />
        </NewPopup>
      </>
    );
  },
);

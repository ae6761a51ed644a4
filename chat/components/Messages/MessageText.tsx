import { Fragment, type MouseEvent, type ReactNode } from 'react';
import { ChatEvent } from '../../boundary.ts';
import { emitChatEvent } from '../../chatEvents.ts';
import { findLinks } from './findLinks.ts';
import styles from './MessageText.module.css';

interface MessageTextProps {
  /** A text, an element, or a list of both. */
  children: ReactNode;
  excludedLinkPatterns: readonly RegExp[];
}

/** What somebody wrote, with links in it. */
export const MessageText = ({ children, excludedLinkPatterns }: MessageTextProps): ReactNode => {
  if (Array.isArray(children)) {
    return children.map((child: ReactNode, index) => (
      <MessageText key={index} excludedLinkPatterns={excludedLinkPatterns}>
        {child}
      </MessageText>
    ));
  }
  if (typeof children !== 'string') return children;
  if (isOneEmoji(children)) return <span className={styles.emoji}>{children}</span>;

  return findLinks(children).map((piece, index) =>
    typeof piece === 'string' ? (
      <Letters key={index}>{piece}</Letters>
    ) : (
      <a
        key={index}
        href={piece.address}
        target="_blank"
        rel="noopener noreferrer"
        onClick={(event) => reportExcluded(event, piece.address, excludedLinkPatterns)}
      >
        <Letters>{piece.text}</Letters>
      </a>
    ),
  );
};

/**
 * Browsers measure letters that hang together anew for every line of them, so that ten thousand stop the page for seconds.
 * In parts they take no time.
 */
const Letters = ({ children }: { children: string }) =>
  children.match(/[^]{1,500}(?:\s|$)|[^]{500}/gu)?.map((part, index) => (
    <Fragment key={index}>
      {index > 0 && <wbr />}
      {part}
    </Fragment>
  ));

/** Some links the client opens itself; a click with a modifier key still goes its usual way. */
function reportExcluded(event: MouseEvent, url: string, patterns: readonly RegExp[]) {
  const isPlain = event.button === 0 && !event.metaKey && !event.ctrlKey && !event.shiftKey && !event.altKey;
  if (!isPlain || !patterns.some((pattern) => pattern.test(url))) return;
  event.preventDefault();
  event.stopPropagation();
  emitChatEvent(ChatEvent.OpenLink, { url });
}

let oneEmoji: RegExp | null | undefined;

function isOneEmoji(text: string): boolean {
  // The set of all emojis takes the browser a tenth of a second, so it waits until somebody writes one.
  if (!/^(\p{Extended_Pictographic}|\p{Regional_Indicator}|.\uFE0F\u20E3)/u.test(text)) return false;
  if (oneEmoji === undefined) oneEmoji = compileOneEmoji();
  return oneEmoji?.test(text) ?? false;
}

/** Browsers from before 2023 don't know this set: there an emoji is as small as any other text. */
function compileOneEmoji() {
  try {
    return new RegExp('^\\p{RGI_Emoji}$', 'v');
  } catch {
    return null;
  }
}

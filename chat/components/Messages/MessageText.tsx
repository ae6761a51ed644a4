import { Fragment, type MouseEvent, type ReactNode } from 'react';
import { ChatEvent } from '../../boundary.ts';
import { emitChatEvent } from '../../chatEvents.ts';
import { chatLogger } from '../../ChatLogger.ts';
import { findLinks } from './findLinks.ts';
import styles from './MessageText.module.css';

interface MessageTextProps {
  /** A text, an element, or a list of both. */
  children: ReactNode;
  excludedLinkPatterns: readonly string[];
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
  if (oneEmoji?.test(children)) return <span className={styles.emoji}>{children}</span>;

  return findLinks(children).map((piece, index) =>
    typeof piece === 'string' ? (
      <Fragment key={index}>{piece}</Fragment>
    ) : (
      <a
        key={index}
        href={piece.address}
        target="_blank"
        rel="noopener noreferrer"
        onClick={(event) => reportExcluded(event, piece.address, excludedLinkPatterns)}
      >
        {piece.text}
      </a>
    ),
  );
};

/** Some links the client opens itself; a click with a modifier key still goes its usual way. */
function reportExcluded(event: MouseEvent, url: string, patterns: readonly string[]) {
  const isPlain = event.button === 0 && !event.metaKey && !event.ctrlKey && !event.shiftKey && !event.altKey;
  if (!isPlain || !compile(patterns).some((pattern) => pattern.test(url))) return;
  event.preventDefault();
  event.stopPropagation();
  emitChatEvent(ChatEvent.OpenLink, { url });
}

const compiled = new WeakMap<readonly string[], RegExp[]>();

function compile(patterns: readonly string[]): RegExp[] {
  const known = compiled.get(patterns);
  if (known) return known;
  const expressions = patterns.flatMap((pattern) => {
    try {
      return [new RegExp(pattern, 'i')];
    } catch (error) {
      chatLogger.warn('Invalid excluded link pattern', { error, pattern, case: 'excludedLinkPatterns' });
      return [];
    }
  });
  compiled.set(patterns, expressions);
  return expressions;
}

/** Browsers from before 2023 don't know this set: there an emoji is as small as any other text. */
const oneEmoji = (() => {
  try {
    return new RegExp('^\\p{RGI_Emoji}$', 'v');
  } catch {
    return undefined;
  }
})();

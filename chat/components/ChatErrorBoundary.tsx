import type { ReactNode } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { ChatEvent } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger } from '../ChatLogger.ts';

interface ChatErrorBoundaryProps {
  children: ReactNode;
  /** What to show instead of the chat. */
  fallback?(error: unknown): ReactNode;
}

/** When a screen fails to draw, the chat says so and the client hears of it. */
export const ChatErrorBoundary = ({ children, fallback }: ChatErrorBoundaryProps) => (
  <ErrorBoundary
    fallbackRender={({ error }) => (fallback ? fallback(error) : 'Failed to load chat')}
    onError={(error, errorInfo) => {
      chatLogger.error('Chat Error', { error, case: 'Unhandled boundary error', errorInfo });
      emitChatEvent(ChatEvent.ChatError, {
        message: 'Unhandled error',
        severity: 'critical',
        code: 'unhandled_error',
        errorInfo,
      });
    }}
  >
    {children}
  </ErrorBoundary>
);

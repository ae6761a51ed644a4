import { WaitingBlock } from '../WaitingBlock.tsx';
import { ErrorBlock, type ErrorBlockProps } from './ErrorBlock.tsx';

/** The audience of a webinar waits here; without a connection nobody would hear that they may come in. */
export const WaitingRoomWebinar = ({ isError, ...errorProps }: ErrorBlockProps & { isError: boolean }) =>
  isError ? <ErrorBlock {...errorProps} /> : <WaitingBlock />;

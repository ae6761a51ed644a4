import type { EffectsAnswer, EffectsRequest } from './messages.ts';

type AnswerOf<Type> = Extract<EffectsAnswer, { type: Type }>;

export type EffectsThread = ReturnType<typeof startThread>;

/** Starts the thread that changes the pictures of one camera. */
export function startThread() {
  const worker = new Worker(new URL('./effectsWorker.ts', import.meta.url), { type: 'module', name: 'effects' });
  const post = (request: EffectsRequest, transfer: Transferable[] = []) => worker.postMessage(request, transfer);

  function listen<Type extends EffectsAnswer['type']>(type: Type, hear: (answer: AnswerOf<Type>) => void) {
    worker.addEventListener('message', ({ data }: MessageEvent<EffectsAnswer>) => {
      if (data.type === type) hear(data as AnswerOf<Type>);
    });
  }

  /** Rejects when the thread can't start, or breaks. */
  const failure = new Promise<never>((_, reject) => {
    listen('failed', ({ reason }) => reject(reason));
    worker.addEventListener('error', ({ message }) => reject(new Error(message || 'The effects did not start')));
  });

  /** The first answer of a type. */
  const wait = <Type extends EffectsAnswer['type']>(type: Type) =>
    Promise.race([new Promise<AnswerOf<Type>>((resolve) => listen(type, resolve)), failure]);

  /** The thread gives its camera back before it goes. */
  const end = () => post({ type: 'stop' });

  return { failure, post, listen, wait, end };
}

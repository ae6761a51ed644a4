import type { EffectsSession, VideoEffectsSettings } from '../../media-client/effectsKit.ts';
import { keepFiles } from './effectFiles.ts';
import { type EffectsThread, startThread } from './effectsThread.ts';
import { frameApi, type Scene } from './messages.ts';
import { loadModels, modelsProgress } from './models.ts';

/** Lets a thread of its own change the pictures of one camera. */
export async function beginSession(camera: MediaStreamTrack, fail: (reason: unknown) => void): Promise<EffectsSession> {
  const thread = startThread();
  const track = await handOver(camera, thread).catch((error: unknown) => {
    thread.end();
    throw error;
  });
  const files = keepFiles();
  let film: HTMLVideoElement | undefined;
  /** What the thread has already. */
  let sent: Omit<Scene, 'effects'> = {};

  const models = loadModels().then((found) => thread.post({ type: 'models', models: found }));
  Promise.all([models, thread.failure]).catch(fail);

  thread.listen('film', () => {
    // Between its end and its beginning a film may have none; the thread asks again.
    if (!film || film.readyState < film.HAVE_CURRENT_DATA) return;
    const picture = new VideoFrame(film);
    thread.post({ type: 'film', picture }, [picture]);
  });

  async function apply(wanted: VideoEffectsSettings) {
    const found = await files.load(wanted);
    if (!found) return;
    const { effects, colorTable, failure } = found;
    film = found.background instanceof HTMLVideoElement ? found.background : undefined;
    const background: Scene['background'] = film ? 'film' : (found.background as ImageBitmap | null);
    // A picture is large, and a slider moves often.
    const news = {
      ...(background !== sent.background && { background }),
      ...(colorTable !== sent.colorTable && { colorTable }),
    };
    // Of a store it is no plain record, and couldn't be sent.
    const plain = JSON.parse(JSON.stringify(effects)) as VideoEffectsSettings;
    thread.post({ type: 'show', scene: { effects: plain, ...news } });
    sent = { background, colorTable };
    if (failure) throw failure;
  }

  return {
    track,
    get loadProgress() {
      return modelsProgress();
    },
    apply,
    stop() {
      film = undefined;
      thread.end();
      files.close();
      track.stop();
    },
  };
}

/** Answers the changed picture. */
async function handOver(camera: MediaStreamTrack, thread: EffectsThread): Promise<MediaStreamTrack> {
  const { MediaStreamTrackProcessor: Processor, MediaStreamTrackGenerator: Generator } = frameApi;
  if (Processor && Generator) {
    const { readable } = new Processor({ track: camera });
    const generator = new Generator({ kind: 'video' });
    const { writable } = generator;
    thread.post({ type: 'begin', source: { readable, writable } }, [readable, writable]);
    return generator;
  }
  // The thread takes it for itself alone.
  const source = camera.clone();
  thread.post({ type: 'begin', source }, [source as unknown as Transferable]);
  const { track } = await thread.wait('track');
  return track;
}

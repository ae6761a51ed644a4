/*
 * Answers two GET routes, one with the player function and one with the picture page. Run in a
 * page, player puts its API on the global object, then calls the page's ready callback if there is
 * one. Picture and player share nothing: the playback events come from a timer, not from the
 * frame.
 */
import type { CreateModule } from '../http/module.ts';
import { page, script } from './boards.ts';

/**
 * Stands in for the platform that takes live streams and plays them: its player and the frame around it. No stream comes
 * in here; a test picture runs in its place.
 */
export const videoPlatform: CreateModule = () => ({
  routes: [
    { method: 'GET', path: '/video/player.js', handle: () => script(player) },
    { method: 'GET', path: '/embed/:alias', handle: () => page('Video', testPicture) },
  ],
});

function player() {
  type Listener = (event: { type: string }) => void;
  const names = ['Ready', 'QualityChanged', 'CurrentTrackChanged', 'Play', 'Playing', 'Waiting', 'Pause', 'Ended'];
  const Events = Object.fromEntries([...names, 'Progress', 'Seeked', 'Error', 'Destroy'].map((name) => [name, name]));

  const IframePlayer = {
    async create(elementId: string) {
      const frame = document.getElementById(elementId);
      if (!frame) throw new Error(`There is no element "${elementId}"`);
      const listeners = new Map<string, Listener[]>();
      const tell = (type: string) => listeners.get(type)?.forEach((listener) => listener({ type }));
      // The timer fires after the promise of create has resolved, so a caller who awaits it and
      // calls on straight away still hears all three, in this order.
      setTimeout(() => ['Ready', 'Play', 'Playing'].forEach(tell));
      return {
        Events,
        on: (name: string, listener: Listener) => listeners.set(name, [...(listeners.get(name) ?? []), listener]),
        async destroy() {
          tell('Destroy');
          frame.removeAttribute('src');
        },
      };
    },
  };
  const place = globalThis as { Kinescope?: object; onKinescopeIframeAPIReady?(api: object): void };
  place.Kinescope = { IframePlayer };
  // A callback set after this line has run is not called; the API is then found on the global
  // object.
  place.onKinescopeIframeAPIReady?.(IframePlayer);
}

/**
 * Stripes are 1280 / 7, about 182.9, wide plus one pixel, so that fractional edges leave no gaps.
 */
const testPicture = `
<canvas width="1280" height="720" style="width:100%;height:100%;object-fit:contain;background:#000"></canvas>
<script>
  const pen = document.querySelector('canvas').getContext('2d');
  const colors = ['#e8eef7', '#f4d35e', '#5bc0be', '#7bc47f', '#c77dba', '#ee6c4d', '#3d5a98'];
  const draw = () => {
    colors.forEach((color, index) => {
      pen.fillStyle = color;
      pen.fillRect((index * 1280) / 7, 0, 1280 / 7 + 1, 720);
    });
    pen.fillStyle = '#10182b';
    pen.fillRect(340, 290, 600, 140);
    pen.fillStyle = '#fff';
    pen.font = '600 64px system-ui, sans-serif';
    pen.textAlign = 'center';
    pen.fillText(new Date().toLocaleTimeString('en-GB'), 640, 382);
    requestAnimationFrame(draw);
  };
  draw();
</script>`;

/*
 * Serves a whiteboard that several people draw on: a script with a dialog for making a board, a
 * page with the canvas, and a socket between the pages. The dialog invents an id and hands back a
 * link; the page behind that link takes the id from its own path and opens the socket with it. The
 * server keeps every line drawn on a board and passes new ones to the others there. Nothing is
 * stored outside memory. The page and script helpers are exported for use elsewhere.
 */
import type { WebSocket } from 'ws';
import type { Answer, CreateModule } from '../http/module.ts';
import { addressOf } from '../http/requests.ts';

/**
 * Stands in for the service of online whiteboards: the window in which one is chosen, and boards on which everybody who
 * has the link draws at once.
 */
export const boards: CreateModule = () => {
  const open = new Map<string, { lines: string[]; people: Set<WebSocket> }>();
  // A board comes into being when its id is first asked for, so a link needs no registration
  // beforehand.
  const boardOf = (id: string) => {
    const board = open.get(id) ?? { lines: [], people: new Set() };
    open.set(id, board);
    return board;
  };

  return {
    routes: [
      { method: 'GET', path: '/boards/picker.js', handle: ({ origin }) => script(picker, origin) },
      { method: 'GET', path: '/boards/:id', handle: () => page('Board', boardPage) },
    ],
    sockets: {
      '/boards/live'(socket, request) {
        const board = boardOf(addressOf(request)?.searchParams.get('board') ?? '');
        board.people.add(socket);
        socket.on('close', () => board.people.delete(socket));
        // Newcomers first get all that was drawn before. Joining, replay and listening happen in
        // one go, so no line from somebody else can slip in between and be missed or sent twice.
        for (const line of board.lines) socket.send(line);
        socket.on('message', (data) => {
          const line = String(data);
          board.lines.push(line);
          // The sender's page has drawn the line already and would draw it a second time.
          for (const person of board.people) if (person !== socket) person.send(line);
        });
      },
    },
  };
};

/** A page of its own for a frame. */
export function page(title: string, content: string): Answer {
  const text = `<!doctype html><meta charset="utf-8" /><title>${title}</title>
<style>body { margin: 0; height: 100vh; overflow: hidden; font: 500 16px/1.4 system-ui, sans-serif; }</style>${content}`;
  return {
    body: Buffer.from(text),
    headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
  };
}

/** The function, run in the page that asks for it. */
export function script<Values extends string[]>(run: (...values: Values) => void, ...values: Values): Answer {
  // The function travels as source text, so it can't use variables or imports from its module;
  // what it needs must come in as values, which pass through JSON.
  const body = Buffer.from(`(${run.toString()})(...${JSON.stringify(values)});`);
  return { body, headers: { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-store' } };
}

/** Offers a new board or, with a click beside it, none. */
function picker(origin: string) {
  interface Options {
    getToken(): Promise<string>;
    success(board: object): void;
  }
  const open = ({ getToken, success }: Options) => {
    const dialog = document.createElement('dialog');
    dialog.id = 'boards-picker';
    dialog.style.cssText = 'border:0;border-radius:10px;padding:32px;font:500 16px system-ui;text-align:center';
    const create = Object.assign(document.createElement('button'), { textContent: 'Create a new board' });
    create.style.cssText =
      'padding:12px 20px;border:0;border-radius:8px;background:#ffd02f;font:inherit;cursor:pointer';
    create.addEventListener('click', async () => {
      // Guests have no token: their boards belong to nobody.
      await getToken().catch(() => null);
      dialog.remove();
      const id = crypto.randomUUID();
      const link = `${origin}/boards/${id}`;
      success({ id, accessLink: link, viewLink: link, name: 'New board' });
    });
    // A click on the backdrop has the dialog itself as its target, while one on the button has the
    // button. Closing this way never calls success.
    dialog.addEventListener('click', ({ target }) => target === dialog && dialog.remove());
    dialog.append(create);
    document.body.append(dialog);
    dialog.showModal();
  };
  Object.assign(globalThis, { miroBoardsPicker: { open } });
}

/**
 * A line is four fractions. Drawn from 200 to 400 on a canvas 800 wide, it runs from 0.25 to 0.5
 * and appears from 100 to 200 on one 400 wide. Setting a canvas's size clears it, so each resize
 * draws all the lines again. Replacing http with ws also turns https into wss.
 */
const boardPage = `
<canvas id="board" style="width:100%;height:100%;background:#f7f7f5;touch-action:none;cursor:crosshair"></canvas>
<script>
  const canvas = document.querySelector('canvas');
  const pen = canvas.getContext('2d');
  const lines = [];
  const live = new WebSocket(location.origin.replace('http', 'ws') + '/boards/live?board=' + location.pathname.split('/').pop());
  // Points are parts of the board's width and height, so that everybody sees the same.
  const draw = ([x1, y1, x2, y2]) => {
    pen.lineWidth = 4;
    pen.lineCap = 'round';
    pen.strokeStyle = '#3859ff';
    pen.beginPath();
    pen.moveTo(x1 * canvas.width, y1 * canvas.height);
    pen.lineTo(x2 * canvas.width, y2 * canvas.height);
    pen.stroke();
  };
  const add = (line) => { lines.push(line); draw(line); };
  live.onmessage = ({ data }) => add(JSON.parse(data));
  new ResizeObserver(() => {
    canvas.width = canvas.clientWidth;
    canvas.height = canvas.clientHeight;
    lines.forEach(draw);
  }).observe(canvas);
  let from = null;
  const pointOf = ({ offsetX, offsetY }) => [offsetX / canvas.width, offsetY / canvas.height];
  canvas.onpointerdown = (event) => { from = pointOf(event); };
  canvas.onpointerup = canvas.onpointerleave = () => { from = null; };
  canvas.onpointermove = (event) => {
    if (!from) return;
    const line = [...from, ...pointOf(event)];
    from = pointOf(event);
    add(line);
    live.send(JSON.stringify(line));
  };
</script>`;

import type { VideoEffectsSettings } from '../../../media-client/effectsKit.ts';
import type { Size } from '../../pip/pipFrame.ts';

type Context = OffscreenCanvasRenderingContext2D;

interface Title {
  title: string;
  subtitle: string;
  /** As "#980000". */
  color: string;
}

/** A name in the lower third of a picture of a size. All else is clear. */
export function drawLowerThird(
  { type = '', options }: NonNullable<VideoEffectsSettings['lowerThird']>,
  { width, height }: Size,
): OffscreenCanvas {
  const { title = '', subtitle = '' } = options?.text ?? {};
  const canvas = new OffscreenCanvas(width, height);
  if (!title.trim() && !subtitle.trim()) return canvas;
  const context = canvas.getContext('2d')!;
  // All is drawn on a picture of 1600 points' width: no text runs out of a narrow one.
  context.scale(width / 1600, width / 1600);
  context.translate(90, (height / width) * 1600 - 230);
  context.textBaseline = 'middle';
  const draw = styles[type] ?? drawPlate;
  const { primary = '' } = options?.color ?? {};
  // Half typed it is no colour yet.
  draw(context, { title, subtitle, color: /^#[\da-f]{6}$/i.test(primary) ? primary : '#000000' });
  return canvas;
}

/** The drawing starts at the left top corner of a place that is 150 high. */
const styles: Record<string, (context: Context, title: Title) => void> = {
  lowerthird_1: drawPlate,
  lowerthird_2: drawCard,
  lowerthird_3: drawBand,
  lowerthird_4: drawTwoPlates,
  lowerthird_5: drawLine,
};

/** Both lines on a plate in the chosen colour. */
function drawPlate(context: Context, { title, subtitle, color }: Title) {
  const width = Math.max(measure(context, title, big), measure(context, subtitle, small));
  fillPlate(context, color, 0, 0, width + 80, 150, 16);
  write(context, title, big, inkOn(color), 40, 52);
  write(context, subtitle, small, inkOn(color), 40, 110);
}

/** A white card whose edge has the colour. */
function drawCard(context: Context, { title, subtitle, color }: Title) {
  const width = Math.max(measure(context, title, big), measure(context, subtitle, small));
  fillPlate(context, '#ffffff', 0, 0, width + 90, 150, 0);
  fillPlate(context, color, 0, 0, 16, 150, 0);
  write(context, title, big, '#1d1d2c', 50, 52);
  write(context, subtitle, small, '#4f5a6b', 50, 110);
}

/** A band that begins at the picture's edge and fades away. */
function drawBand(context: Context, { title, subtitle, color }: Title) {
  const width = Math.max(measure(context, title, big), measure(context, subtitle, small));
  const fading = context.createLinearGradient(-90, 0, width + 320, 0);
  fading.addColorStop(0, color);
  fading.addColorStop((width + 100) / (width + 410), color);
  fading.addColorStop(1, `${color}00`);
  context.fillStyle = fading;
  context.fillRect(-90, 0, width + 410, 150);
  write(context, title, big, inkOn(color), 0, 52);
  write(context, subtitle, small, inkOn(color), 0, 110);
}

/** Each line on a plate of its own. */
function drawTwoPlates(context: Context, { title, subtitle, color }: Title) {
  if (title) fillPlate(context, color, 0, 0, measure(context, title, big) + 60, 88, 0);
  if (subtitle) fillPlate(context, '#ffffff', 0, 88, measure(context, subtitle, small) + 60, 62, 0);
  write(context, title, big, inkOn(color), 30, 46);
  write(context, subtitle, small, '#1d1d2c', 30, 120);
}

/** No plate, but a line between both. */
function drawLine(context: Context, { title, subtitle, color }: Title) {
  context.shadowColor = '#000000cc';
  context.shadowBlur = 12;
  write(context, title, big, '#ffffff', 0, 42);
  write(context, subtitle, small, '#ffffff', 0, 122);
  context.shadowBlur = 0;
  fillPlate(context, color, 0, 80, Math.max(measure(context, title, big), 240), 8, 4);
}

const big = { font: 'bold 60px system-ui, sans-serif', room: 1300 };
const small = { font: '38px system-ui, sans-serif', room: 1300 };

function measure(context: Context, text: string, { font, room }: typeof big) {
  context.font = font;
  return Math.min(context.measureText(text).width, room);
}

/** A text that is too long for its room is squeezed. */
function write(context: Context, text: string, { font, room }: typeof big, ink: string, x: number, y: number) {
  context.font = font;
  context.fillStyle = ink;
  context.fillText(text, x, y, room);
}

function fillPlate(context: Context, color: string, ...place: Parameters<Context['roundRect']>) {
  context.fillStyle = color;
  context.beginPath();
  context.roundRect(...place);
  context.fill();
}

/** What can be read on a colour. */
function inkOn(color: string) {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16));
  return red * 0.3 + green * 0.59 + blue * 0.11 > 150 ? '#1d1d2c' : '#ffffff';
}

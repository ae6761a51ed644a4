/*
 * Turns the frames of one camera into changed ones. Scenes and film pictures are stored as they
 * come; change() then takes a frame, brings background, colour table and title in the painter up
 * to date, works out a look and paints it. What the painter already holds is remembered, so
 * unchanged things are not handed over again. Gliding values go from one frame to the next, so
 * frames have to come in order of time.
 */
import type { VideoEffectsSettings } from '../../media-client/effectsKit.ts';
import type { ColorTable } from './colorTable.ts';
import type { Rectangle } from '../pip/pipFrame.ts';
import { findPeople, frameCamera, wholePicture } from './framing.ts';
import { Glide } from './Glide.ts';
import { correctLight, type Light } from './light.ts';
import type { Scene } from './messages.ts';
import { nobody, outlinePeople } from './outline.ts';
import { FramePainter, type Look } from './painting/FramePainter.ts';
import { drawLowerThird } from './painting/lowerThirds.ts';
import type { PersonFinder } from './PersonFinder.ts';
import { findSkin, type Skin } from './skin.ts';

/** Of the blur at strength 1: its deviation in parts of the picture's width. */
const BLUR = 1 / 64;
/**
 * Stands in for a weaker blur while there is no finder to tell person from room: 2 / 64 is 1 / 32
 * of the width, or 40 pixels at a width of 1280.
 */
const STRONGEST_BLUR = 2;

/** Changes the pictures of one camera as the scene says. Before the first scene there are none. */
export class CameraEffects {
  /** Comes when it is loaded. Until then nobody is seen before a hidden room. */
  finder?: PersonFinder;
  private scene?: Required<Scene>;
  private film?: VideoFrame;
  private painter?: FramePainter;
  /** What the painter has of the scene. */
  private painted: { background?: unknown; colorTable?: ColorTable | null; title?: string } = {};
  /**
   * Each glide has its own last value and time. One that was not moved for ten seconds, because
   * its effect was off, is practically at its new goal with the next move: 1 - exp(-20) is almost
   * 1.
   */
  private readonly view = new Glide<Rectangle>();
  private readonly light = new Glide<Light>();
  private readonly skin = new Glide<Skin>();

  constructor(private readonly askForFilm: () => void) {}

  /**
   * What a scene leaves out stays as it was, while null takes it away: defaults step in for
   * undefined alone.
   */
  show({ effects, background = this.scene?.background ?? null, colorTable = this.scene?.colorTable ?? null }: Scene) {
    this.scene = { effects, background, colorTable };
  }

  takeFilm(picture: VideoFrame) {
    // The picture belongs to this class from here on. A VideoFrame holds its memory until it is
    // closed, so the one before goes first.
    this.film?.close();
    this.film = picture;
  }

  /** None where there is nothing yet to hide the room with. */
  async change(frame: VideoFrame): Promise<VideoFrame | undefined> {
    const { scene } = this;
    // Asked again with each frame, or the film would stand still. The answer comes as a message of
    // its own, so this frame may still be painted with the picture before.
    if (scene?.background === 'film') this.askForFilm();
    if (!scene || (scene.background === 'film' && !this.film)) return undefined;
    const painter = this.getPainter();
    await painter.take(frame);
    const background = this.findBackground(scene);
    await this.prepare(painter, scene, background, frame);
    return painter.paint(this.design(painter, scene.effects, background !== undefined, frame), frame);
  }

  end() {
    this.film?.close();
    this.painter?.destroy();
  }

  private getPainter() {
    // True neither before the first painter nor after a loss. A new painter holds nothing, so the
    // memory of what was painted is emptied with it and all is set again.
    if (this.painter?.isLost === false) return this.painter;
    this.painted = {};
    this.painter = new FramePainter();
    return this.painter;
  }

  private findBackground({ effects, background }: Required<Scene>) {
    // Undefined means that the room may be seen. Black is the number 0 and still a background,
    // which is why callers compare with undefined.
    if (background) return background === 'film' ? this.film : background;
    // A section that was just switched on has an empty address and black: nothing is chosen yet.
    return effects.background === '' ? undefined : (effects.backgroundColor ?? undefined);
  }

  private async prepare(
    painter: FramePainter,
    { effects: { lowerThird }, colorTable }: Required<Scene>,
    background: ReturnType<typeof this.findBackground>,
    { displayWidth: width, displayHeight: height }: VideoFrame,
  ) {
    const { painted } = this;
    if (background !== undefined && background !== painted.background) await painter.setBackground(background);
    if (colorTable && colorTable !== painted.colorTable) painter.setColorTable(colorTable);
    // The size is part of the key: when 1280 × 720 turns into 720 × 1280, the same words are drawn
    // anew.
    const title = lowerThird && JSON.stringify([lowerThird, width, height]);
    if (title && title !== painted.title) painter.setTitle(drawLowerThird(lowerThird, { width, height }));
    // Stored last: if setting the background fails, the next frame tries again. A title that was
    // switched off is forgotten here, so it is drawn again when it comes back.
    this.painted = { background, colorTable, title };
  }

  private design(
    painter: FramePainter,
    effects: VideoEffectsSettings,
    isCovered: boolean,
    { timestamp }: VideoFrame,
  ): Look {
    const { blur, sharpness, beautification, smartZoom, layout, colorCorrector, lowLightEffect, colorFilter } = effects;
    const look: Look = {
      view: wholePicture,
      isCovered,
      blur: blur && blur * BLUR,
      sharpness,
      filterPower: this.painted.colorTable ? colorFilter?.power : undefined,
      hasTitle: Boolean(this.painted.title),
    };
    // Reading the picture back and running the model cost time, so looks that need neither leave
    // early; correcting light needs the picture but no model.
    const isLightCorrected = Boolean(colorCorrector || lowLightEffect);
    const isAboutPeople = Boolean(isCovered || blur || smartZoom || beautification);
    if (!isLightCorrected && !isAboutPeople) return look;

    const picture = painter.view();
    if (isLightCorrected) look.light = this.light.move(correctLight(picture, effects), timestamp);
    if (!isAboutPeople) return look;
    if (!this.finder) return { ...look, blur: blur && STRONGEST_BLUR * BLUR };

    const mask = this.finder.find(picture);
    const people = findPeople(mask);
    // Where nobody is, the model is in doubt about large things in the room.
    if (isCovered || blur || beautification) look.outline = people ? outlinePeople(picture, mask) : nobody;
    // A layout counts only before a replaced background; otherwise the middle is used. With nobody
    // found, the whole picture is framed.
    const place = frameCamera(people ?? wholePicture, { smartZoom, layout: isCovered ? layout : 'center' });
    look.view = this.view.move(place, timestamp);
    if (beautification) look.skin = this.findSkin(picture, mask, beautification, timestamp);
    return look;
  }

  /**
   * When a frame shows no skin, the last known colour goes on; before the first there is none.
   * Smoothness is added after the glide, so a slider acts at once.
   */
  private findSkin(picture: Uint8Array, mask: Float32Array, smoothness: number, timestamp: number) {
    const found = findSkin(picture, mask);
    const skin = found ? this.skin.move(found, timestamp) : this.skin.value;
    return skin && { ...skin, smoothness };
  }
}

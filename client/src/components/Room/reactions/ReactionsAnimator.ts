import { type BusEvent, eventBus, subscribe } from '#modules/Bus/eventBus.ts';
import { ReactionEvent } from '#shared/busEvents.ts';
import { getInitials, pickColor } from '#shared/names.ts';
import { loadPersonPicture } from '#shared/personPicture.ts';
import { ReactionType } from '#shared/ui.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import './reactions.css';

/**
 * Lets reactions and raised hands fly up from the buttons that they belong to. On this page they are elements that live as
 * long as their animation. Without such a button on the screen nothing flies.
 */
export class ReactionsAnimator {
  /** The elements of each kind that were launched. Those that are still on the page are in the air. */
  private readonly launched = new Map<string, readonly HTMLElement[]>(
    [...Object.values(ReactionType), RAISED_HAND].map((kind) => [kind, []]),
  );

  constructor(private readonly avatarColors: readonly string[]) {
    eventBus.register(this);
  }

  dispose() {
    eventBus.unregister(this);
  }

  @subscribe(ReactionEvent.emitReaction)
  handleReaction({ payload: { reactionName, newAnchorName } }: BusEvent<typeof ReactionEvent.emitReaction>) {
    if (!reactionName) {
      logger.warn('No reaction name was given');
      return;
    }
    if (reactionName === RAISED_HAND || !this.mayFly(reactionName)) return;
    const pictures = ['left', 'middle', 'right'].map((path) => {
      const picture = createElement(`reaction ${reactionName}`);
      picture.style.animationName = `reaction-${path}`;
      return picture;
    });
    this.launch(reactionName, newAnchorName || reactionName, pictures);
  }

  @subscribe(ReactionEvent.emitRaisedHand)
  handleRaisedHand({ payload }: BusEvent<typeof ReactionEvent.emitRaisedHand>) {
    if (!this.mayFly(RAISED_HAND)) return;
    const { userImage, userName = '' } = payload;
    const avatar = createElement('reaction raised-hand');
    avatar.style.backgroundColor = pickColor(this.avatarColors, userName);
    const initials = document.createTextNode(getInitials(userName));
    avatar.append(initials, createElement('reaction raised-hand-icon'));
    this.launch(RAISED_HAND, RAISED_HAND, [avatar]);
    void loadPersonPicture(userImage).then((picture) => {
      if (!picture) return;
      avatar.style.backgroundImage = `url(${JSON.stringify(picture)})`;
      initials.remove();
    });
  }

  private mayFly(kind: string) {
    return this.launched.has(kind) && this.flying(kind).length < MAX_FLYING;
  }

  /** What leaves the page together with its button never ends its animation. */
  private flying(kind: string) {
    return this.launched.get(kind)!.filter((element) => element.isConnected);
  }

  private launch(kind: string, anchorName: string, elements: readonly HTMLElement[]) {
    const anchor =
      document.getElementById(`${anchorName}-reaction`) ?? document.getElementById('reactions-dropdown-icon-button');
    if (!anchor) return;
    this.launched.set(kind, [...this.flying(kind), ...elements]);
    for (const element of elements) {
      element.addEventListener('animationend', (event) => {
        // The hand on an avatar has an animation of its own.
        if (event.target === element) element.remove();
      });
    }
    anchor.append(...elements);
  }
}

const RAISED_HAND = 'raise-hand';
const MAX_FLYING = 15;

function createElement(className: string) {
  // It flies out of a button, whose name is not to change with it.
  return Object.assign(document.createElement('div'), { className, ariaHidden: 'true' });
}

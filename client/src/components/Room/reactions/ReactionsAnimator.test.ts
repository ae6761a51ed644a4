// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { ReactionEvent } from '#shared/busEvents.ts';
import { ReactionsAnimator } from './ReactionsAnimator.ts';

/**
 * Posts on the real bus, so the animator is reached through its subscription and not by a direct
 * call.
 */
const react = (reactionName: string) => eventBus.post(ReactionEvent.emitReaction, { reactionName });

test('reactions fly by threes from their button, not without end, and land', () => {
  const animator = new ReactionsAnimator(['red']);

  // With no button on the page nothing is launched or remembered, so this heart does not count
  // towards the limit later.
  react('heart');
  expect(document.querySelectorAll('.reaction').length).toBe(0);
  document.body.innerHTML = '<b id="heart-reaction"></b><b id="reactions-dropdown-icon-button"></b>';
  // Only the last name flies: 'constructor' is no known kind, the empty name is refused, and
  // raised hands have an event of their own. Fire has no button here and falls back to the
  // dropdown button.
  for (const name of ['constructor', '', 'raise-hand', 'fire']) react(name);
  expect(document.querySelectorAll('#reactions-dropdown-icon-button > .fire').length).toBe(3);
  // Five launches make 15 hearts, and the sixth finds the limit reached.
  for (let count = 0; count < 6; count += 1) react('heart');
  expect(document.querySelectorAll('#heart-reaction > .heart').length).toBe(15);

  // One landing leaves 14, which is below 15, so a full three may start and make 17. The limit is
  // checked before a launch, not for each picture.
  const [first] = document.querySelectorAll('.heart');
  first!.dispatchEvent(new Event('animationend'));
  react('heart');
  expect(document.querySelectorAll('.heart').length).toBe(17);

  // A button that goes takes its pictures along.
  document.getElementById('heart-reaction')!.remove();
  // The 17 hearts left the page with their button and no longer count. The three new ones rise
  // from the dropdown button.
  react('heart');
  expect(document.querySelectorAll('.heart').length).toBe(3);

  // The three flames from before stay, and the one posted after disposal adds none.
  animator.dispose();
  react('fire');
  expect(document.querySelectorAll('.fire').length).toBe(3);
});

test('a raised hand flies as the picture or the initials of its owner', () => {
  document.body.innerHTML = '<b id="raise-hand-reaction"></b>';
  const animator = new ReactionsAnimator(['red', 'blue']);
  eventBus.post(ReactionEvent.emitRaisedHand, { userImage: 'https://elsewhere.example/a.png', userName: 'Anna Berg' });
  const [avatar] = document.querySelectorAll<HTMLElement>('.raised-hand');
  // Checked before any promise can settle, so the initials are still there whatever becomes of the
  // picture.
  expect([avatar!.textContent, avatar!.style.backgroundColor]).toEqual(['AB', 'blue']);
  // The waving hand ends first.
  avatar!.firstElementChild!.dispatchEvent(new Event('animationend', { bubbles: true }));
  // The event bubbled up from the hand, whose end must not remove the avatar around it.
  expect(avatar!.isConnected).toBe(true);
  avatar!.dispatchEvent(new Event('animationend'));
  expect(avatar!.isConnected).toBe(false);
  animator.dispose();
});

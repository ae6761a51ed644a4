/*
 * Turns bus events into marketing goals. A sign-up leaves a mark in session storage, and the goals
 * for rooms count only while it is there; attempts to buy do not ask for it. Building the object
 * registers its handlers on the bus.
 */
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { getSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { logger } from './logger.ts';
import type { Marketing } from './Marketing.ts';

/** Goals of people who signed up in this tab: what they come to see, and whether they stay in a call. */
export class SignUpGoals {
  readonly ssSignedUpKey = 'zk_signed_up';
  readonly roomPresenceDuration = 5 * 60_000;
  private timerId: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly params: { metrics: Pick<Marketing, 'reachGoal'> }) {
    eventBus.register(this);
  }

  get isSignedUp() {
    return Boolean(getSessionStorageItem(this.ssSignedUpKey));
  }

  @subscribe(AppEvent.SignUp)
  handleSignUp() {
    setSessionStorageItem(this.ssSignedUpKey, '1');
  }

  /** Counts for everybody, whenever they signed up. */
  @subscribe(AppEvent.PlanBuyAttempt)
  handleBuyAttempt({ payload: planName }: BusEvent<typeof AppEvent.PlanBuyAttempt>) {
    // The name must match to the letter: `Personal` gives `pay_personal`, while `personal` gives
    // only a warning.
    const goal = goalsOfPlans.get(planName);
    if (goal) this.params.metrics.reachGoal(goal);
    else logger.warn('SignUpGoals: Unknown plan name', { case: 'handleBuyAttempt', planName });
  }

  @subscribe(AppEvent.ChangeAppState)
  handleAppStateChange({ payload: state }: BusEvent<typeof AppEvent.ChangeAppState>) {
    if (!this.isSignedUp) return;
    const { metrics } = this.params;
    if (state === AppState.RoomNavigate) metrics.reachGoal('room_visit');
    if (state === AppState.RoomsListNavigate) metrics.reachGoal('room_list');
    if (state !== AppState.RoomJoined) return;
    // One timer at most is waiting, and each new join starts it over. With a second join at minute
    // 3 the goal comes at minute 8, once and not twice.
    clearTimeout(this.timerId);
    this.timerId = setTimeout(() => metrics.reachGoal('room_5m'), this.roomPresenceDuration);
  }
}

const goalsOfPlans = new Map<string, 'pay_personal' | 'pay_business' | 'pay_enterprise'>([
  ['Personal', 'pay_personal'],
  ['Business', 'pay_business'],
  ['Enterprise', 'pay_enterprise'],
]);

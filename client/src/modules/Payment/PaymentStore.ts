import { action, computed, observable, observableRef, runInAction } from 'mobx';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { Plan } from '../Api/records.ts';
import { singleFlight } from '../Api/singleFlight.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { logger } from '../Telemetry/logger.ts';

/** The service's plans, the plan that governs the space on the screen, and the progress of a payment. */
export class PaymentStore {
  @observable accessor isPaymentCongratsDialogOpen = false;
  /** Something was paid for, and the service doesn't know of it yet. */
  @observable accessor isPaymentInProgress = false;
  /** Every plan of the service, in its order. */
  @observableRef accessor paymentPlans: readonly Plan[] = [];
  /** Plans of any kind are being fetched. */
  @observable accessor isPlansFetching = false;
  /** The signed-in person's own plan. */
  @observableRef accessor userPlan: Plan | null = null;
  /** The plan of the space that the person looks at or calls in. */
  @observableRef accessor currentPlan: Plan | null = null;
  @observable accessor isCurrentPlanFetching = false;
  /** No plan is known yet, and one is on its way: what depends on it keeps its place on the screen. */
  @observable accessor isCurrentPlanComing = false;
  /** The page's address asked for the prices; the page of a space shows them to its owner once. */
  @observable accessor isShowPriceParamInURL = false;

  private readonly paymentsApi = pelQuintApiClient.payments;
  private runningRequests = 0;
  /** Whose plan was asked for last, as an empty text for the person's own; null once the plan came another way. */
  private awaitedSpaceId: string | null = null;

  constructor() {
    eventBus.register(this);
  }

  @computed get isPlansFetched() {
    return this.paymentPlans.length > 0;
  }
  @computed get isCurrentPlanFree() {
    return this.currentPlan?.alias === 'free';
  }
  @computed get isUsersManagementAvailable() {
    return this.currentPlan !== null;
  }
  @computed get isAccessLinksAvailable() {
    return this.currentPlan !== null;
  }

  dispose() {
    eventBus.unregister(this);
  }

  @action openPaymentCongratsDialog() {
    this.isPaymentCongratsDialogOpen = true;
  }
  @action closePaymentCongratsDialog() {
    this.isPaymentCongratsDialogOpen = false;
  }

  @action setPlanPaymentInProgress(isInProgress: boolean) {
    this.isPaymentInProgress = isInProgress;
  }
  @action setPlanPaymentComplete() {
    this.isPaymentInProgress = false;
    this.openPaymentCongratsDialog();
  }

  @action setCurrentPlan(plan: Plan | null) {
    this.awaitedSpaceId = null;
    this.isCurrentPlanComing = false;
    this.currentPlan = asPlan(plan);
  }

  /** The service changed the plan of the room's space during a call. */
  @subscribe('planUpdated')
  handlePlanUpdated({ payload }: BusEvent<'planUpdated'>) {
    this.setCurrentPlan(payload.newPlan);
  }

  @lock('isPlansFetching', false)
  async loadPlans() {
    const { data, error } = await this.paymentsApi.getPlans();
    if (data) this.setPaymentPlans(data);
    else logger.error('Plans: Failed to load plans', { error });
  }

  @action setPaymentPlans(plans: readonly Plan[]) {
    this.paymentPlans = plans;
  }

  /** The plan of a space, else the person's own; null when it can't be had. Calls for the same space share a request. */
  @singleFlight((spaceId?: string) => spaceId || '')
  @lock('isPlansFetching')
  async getCurrentPlan(spaceId?: string): Promise<Plan | null> {
    this.countRequests(1);
    const { data, error } = await this.paymentsApi.getCurrentPlan(spaceId);
    this.countRequests(-1);
    if (error) logger.error('Plans: Failed to get current plan', { error });
    return asPlan(data);
  }

  /** An answer that comes after another space was asked for, or after the plan came another way, changes nothing. */
  async setCurrentPlanBySpace(spaceId?: string) {
    const wanted = spaceId || '';
    // Asked again, a space that has no plan mostly has none still.
    if (this.awaitedSpaceId !== wanted) runInAction(() => (this.isCurrentPlanComing = !this.currentPlan));
    this.awaitedSpaceId = wanted;
    const plan = await this.getCurrentPlan(spaceId);
    if (this.awaitedSpaceId !== wanted) return;

    // Listeners still find the previous plan in the store.
    eventBus.post(AppEvent.PlanLoaded, plan);
    runInAction(() => {
      this.isCurrentPlanComing = false;
      this.currentPlan = plan;
    });
    if (plan) logPlan(plan);
  }

  /** For whichever space was asked last. A plan that came with a call is kept up to date by the call. */
  async reloadCurrentPlan() {
    if (this.awaitedSpaceId !== null) await this.setCurrentPlanBySpace(this.awaitedSpaceId);
  }

  async loadUserPlan() {
    const answer = await this.paymentsApi.getCurrentPlan();
    if (answer.error) logger.error('Plans: Failed to load user plan', { error: answer.error });
    runInAction(() => (this.userPlan = asPlan(answer.data)));
    return answer;
  }

  /** A payment under way stays: it is not to be made twice. */
  @action reset() {
    this.setCurrentPlan(null);
    this.isPaymentCongratsDialogOpen = false;
    this.userPlan = null;
    this.isPlansFetching = false;
    this.paymentPlans = [];
  }

  @action setIsShowPriceParamInURL(isAsked: boolean) {
    this.isShowPriceParamInURL = isAsked;
  }

  @action private countRequests(change: 1 | -1) {
    this.runningRequests += change;
    this.isCurrentPlanFetching = this.runningRequests > 0;
  }
}

function logPlan(plan: Plan) {
  try {
    const { alias: planAlias, isActive: planActive } = plan;
    logger.info('Plans: current plan info', { planAlias, planActive, details: JSON.stringify(plan) });
  } catch (error) {
    logger.error('Plans: Failed to log', { error });
  }
}

/** Without a plan the service answers an empty body. A plan may come without what it grants or limits. */
const asPlan = (data: Plan | null | undefined): Plan | null =>
  data?.alias ? { ...data, features: data.features ?? {}, restrictions: data.restrictions ?? {} } : null;

/*
 * Takes a press on a card to one of three ends: the caller's sellElsewhere, the support chat, or
 * an order through orderPlan. purchase tries them in that order, and the two flags it is returned
 * with tell the card to wait. The wait for the chat has its own flag in useChatBot, set by the
 * press and cleared when the dialog opens or the chat cannot be had.
 */
import { useEffect, useState } from 'react';
import { t } from '#locales/i18n.ts';
import { useObserved } from '#hooks/useObserved.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { orderPlan } from '#modules/Payment/orderPlan.ts';
import { type BillPeriod, choosePurchasePlanId } from '#modules/Payment/planPrices.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { showErrorNotice } from '#ui-kit/toasts.tsx';

interface Purchase {
  isRecurrent: boolean;
  promoCode: string;
}

/** Buys the plan of a card, or hands the person over to whoever sells it. */
export function usePlanPurchase(plan: PlanCardInfo, period: BillPeriod, sellElsewhere?: () => void) {
  const [isPaymentPending, setPaymentPending] = useState(false);
  const { rootStore, paymentStore } = useStores();
  const { isWaitingChatBot, waitForChatBot } = useChatBot();
  const { alias, name, price, discounts } = plan;
  const isSoldBySupport = getBrandConfig().onlyThroughSupport.includes(alias);

  const order = async ({ isRecurrent, promoCode }: Purchase) => {
    // A plan may have nothing to sell for the period. The error then leaves purchase as well,
    // after the pending flag is cleared.
    const planId = choosePurchasePlanId(plan, period);
    if (!planId) throw new Error(`Payment: Plan not found ${alias}`);

    const annualPrice = discounts?.annual.totalPrice;
    // A sum is named only for a plan with an annual total. With a price of 10 and an annual total
    // of 96, the period 'month' gives 10 and another one 96, but ordersum=50 in the address gives
    // 50 for both.
    const orderSum = annualPrice && (readOrderSum() || (period === 'month' ? price : annualPrice));
    const choice = { planId, isRecurrent, promoCode: promoCode || undefined, orderSum };
    await orderPlan(rootStore, choice, { alias, discounts });
  };

  const purchase = async (choice: Purchase) => {
    // Posted before the ways part, so attempts that end with another seller or in the chat are
    // told too.
    if (/personal|business|enterprise/i.test(alias)) eventBus.post(AppEvent.PlanBuyAttempt, name);
    if (sellElsewhere) return sellElsewhere();
    if (isSoldBySupport) return waitForChatBot();
    setPaymentPending(true);
    try {
      await order(choice);
    } finally {
      // Runs after a failed order as well, or the card would stay blocked; the error still reaches
      // the caller.
      setPaymentPending(false);
    }
  };
  // Whoever wonders where their plan is may still ask the support.
  const isWaitingForPlan = paymentStore.isPaymentInProgress && !isSoldBySupport;
  return { isPaymentPending: isPaymentPending || isWaitingForPlan, isWaitingChatBot, purchase };
}

/** The support chat opens by itself for whoever presses such a button; until then the card waits. */
function useChatBot() {
  const { carrotQuest } = useStores().rootStore;
  const [isWaitingChatBot, setWaiting] = useState(false);
  // The dialog is watched only during the wait. The cleanup ends the watch when the wait is over
  // or the card goes away.
  useEffect(() => {
    if (!isWaitingChatBot) return undefined;
    carrotQuest.startWatchBotDialogState();
    return () => carrotQuest.stopWatchBotDialogState();
  }, [carrotQuest, isWaitingChatBot]);
  // The wait ends with the dialog's opening, not with the answer of waitForChat.
  useObserved(
    () => carrotQuest.isDialogOpen,
    (isOpen) => isOpen && setWaiting(false),
  );
  const waitForChatBot = async () => {
    setWaiting(true);
    // On success the flag stays set until the dialog is seen open.
    if (await carrotQuest.waitForChat()) return;
    setWaiting(false);
    showErrorNotice(t('errors.somethingWentWrong'), { toastId: 'support-chat-unavailable' });
  };
  return { isWaitingChatBot, waitForChatBot };
}

/** The page's address may name another sum, in letters of any size. */
function readOrderSum(): number {
  // The whole query is put in lower case, so OrderSum=50 is found as well. A missing sum or one
  // that is no number gives 0, and the usual price applies.
  return Number(new URLSearchParams(location.search.toLowerCase()).get('ordersum')) || 0;
}

/*
 * Puts the broadcast menu behind a toolbar button and ties it to the plan. The plan's
 * cloudRecording feature decides here too, just as it does for the recording. With it the button
 * opens RecordBroadcastMenu; without it the button is disabled and its tooltip explains why.
 */
import Radio from 'lucide-react/icons/radio';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { PlanHint } from './PlanHint.tsx';
import { RecordBroadcastMenu } from './RecordBroadcastMenu.tsx';

/** Sends the call on to another service. */
export const RecordBroadcastButton = observer(() => {
  const { t } = useTranslation();
  const { paymentStore, roomStore } = useStores();
  // While no current plan is known this is false, and the button stays disabled.
  const isInPlan = Boolean(paymentStore.currentPlan?.features.cloudRecording);
  // The hint can hold a button that leads to the plans, so its tooltip takes the pointer and
  // lingers after it leaves. The plain label needs neither.
  return (
    <ToolbarDropDownButton
      id="broadcast"
      data-stats="ui_room_record_broadcast"
      icon={<Icon of={Radio} />}
      isSelected={roomStore.recordBroadcast.isStarted}
      disabled={!isInPlan}
      aria-label={t('records.broadcast.buttonTooltip')}
      tooltip={
        isInPlan ? (
          t('records.broadcast.buttonTooltip')
        ) : (
          <PlanHint text="records.broadcast.disabledByPlanHint" stats="broadcast_disabled_tooltip" />
        )
      }
      tooltipProps={isInPlan ? undefined : { isInteractive: true, delayHide: 300 }}
      menu={<RecordBroadcastMenu />}
    />
  );
});

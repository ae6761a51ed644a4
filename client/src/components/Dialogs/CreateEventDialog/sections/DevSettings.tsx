/*
 * Shows switches and a number for diagnosing connections. Unlike the other sections it does not
 * touch the event's form: the overlay switch goes to uiStore, and the rest is written straight to
 * local storage. Closing the panel therefore neither saves nor discards anything.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { PanelView } from './PanelView.tsx';

/** For developers: this browser keeps them, and they hold at once. */
export const DevSettings = observer(({ onClose }: { onClose(): void }) => {
  const { uiStore } = useStores();
  // Read once when the panel opens and never set again, because the input keeps its own text and
  // takes this as its starting value. Without a stored number it is 1000.
  const [interval] = useState(() => getLocalStorageItem<number>(intervalKey) ?? 1000);
  return (
    <PanelView title="Developer Settings" onClose={onClose}>
      <Toggle
        id="show-connection-stats"
        fullWidth
        labelPosition="left"
        label="Show connection stats details in grid"
        checked={uiStore.isConnectionStatsOverlayVisible}
        onChange={() => uiStore.toggleConnectionStatsOverlay()}
      />
      <NewInput
        id="qos-interval"
        type="number"
        fullWidth
        label="Stats re-rendering interval (ms)"
        defaultValue={interval}
        onChange={({ target }) => setLocalStorageItem(intervalKey, Number(target.value))}
      />
      {qosToggles.map(({ id, storageKey, label }) => (
        <StoredToggle key={id} id={id} storageKey={storageKey} label={label} />
      ))}
    </PanelView>
  );
});

const intervalKey = 'qosPrintConnectionScoresInterval';

/**
 * Each storageKey is what the switch reads and writes, so renaming one makes an earlier choice
 * fall back to the default.
 */
const qosToggles = [
  { id: 'qos-inbound-fec', storageKey: 'qosInboundFec', label: 'QoS Inbound FEC' },
  { id: 'qos-inbound-dtx', storageKey: 'qosInboundDtx', label: 'QoS Inbound DTX' },
  { id: 'qos-outbound-fec', storageKey: 'qosOutboundFec', label: 'QoS Outbound FEC' },
  { id: 'qos-outbound-dtx', storageKey: 'qosOutboundDtx', label: 'QoS Outbound DTX' },
];

const StoredToggle = ({ id, storageKey, label }: { id: string; storageKey: string; label: string }) => {
  // These are on unless false has been stored.
  const [isOn, toggle] = useLocalStorageToggle(storageKey, true);
  return <Toggle id={id} fullWidth labelPosition="left" label={label} checked={isOn} onChange={toggle} />;
};

function useLocalStorageToggle(key: string, defaultValue = false): [isOn: boolean, toggle: () => void] {
  // The ?? matters: a stored false must win over the default of true, which || would not allow.
  const [isOn, setOn] = useState(() => getLocalStorageItem<boolean>(key) ?? defaultValue);
  const toggle = () => {
    // Storage and state get the same new value. The state is needed for the redraw, since writing
    // to storage does not cause one.
    setLocalStorageItem(key, !isOn);
    setOn(!isOn);
  };
  return [isOn, toggle];
}

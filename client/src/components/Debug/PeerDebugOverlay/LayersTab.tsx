/*
 * Shows the video layers of a track and lets a developer step the spatial layer up or down. The
 * mode of the layers picks the inbound or the outbound section, and each gets the matching action
 * as its onStep. Both sections work out the highest allowed layer and leave the clamping and the
 * disabled buttons to one stepper. Nothing is stored here: a new number appears only when a later
 * snapshot brings it.
 */
import {
  type EncodingRecord,
  formatEncodings,
  formatResolution,
  json,
  NOTHING,
  whole,
  wholes,
  yesNo,
} from './formats.ts';
import styles from './PeerDebugOverlay.module.css';
import { ActionButton, Rows } from './Rows.tsx';
import type { InboundLayers, OutboundLayers } from './snapshots.ts';
import type { TabProps } from './tabs.tsx';

/** The sizes in which a picture travels. */
export const LayersTab = ({ snapshot: { layers }, actions }: TabProps) => {
  // Taken off their object and passed on as plain functions, so neither may rely on `this`.
  const { requestInboundSpatialLayer, setOutboundMaxSpatialLayer } = actions.layers;
  // The mode tells the two shapes apart, and the check narrows the type for the section. Without
  // layers, both checks fail and a single dash row is left.
  if (layers?.mode === 'inbound') return <InboundLayersSection layers={layers} onStep={requestInboundSpatialLayer} />;
  if (layers?.mode === 'outbound') return <OutboundLayersSection layers={layers} onStep={setOutboundMaxSpatialLayer} />;
  return <Rows rows={{ layers: NOTHING }} />;
};

/**
 * Common to both sections; the parameter is the shape of layers that the section can read.
 */
interface SectionProps<Layers> {
  layers: Layers;
  /**
   * Gets the layer number wanted, counted from 0, and not a difference.
   */
  onStep(layer: number): void;
}

/**
 * The stepper starts from the requested layer, or from the current one while nothing has been
 * requested. A requested layer 0 counts as a request, since ?? passes over only null and
 * undefined.
 */
const InboundLayersSection = ({ layers, onStep }: SectionProps<InboundLayers>) => {
  const { spatialLayers, availableSpatialLayers, availableResolutions, currentSpatialLayer } = layers;
  // Turns each known count into its highest index. With spatialLayers 3 and two available layers
  // this is [2, 1], and the smaller one, 1, is the limit. A missing or zero count is left out; if
  // both are, Math.min() without arguments gives Infinity, meaning no known limit.
  const limits = [spatialLayers, availableSpatialLayers?.length].flatMap((count) => (count ? [count - 1] : []));
  return (
    <>
      <Rows
        rows={{
          'consumer id': layers.consumerId,
          'producer id': layers.producerId,
          'layers (s / t)': wholes(spatialLayers, layers.temporalLayers),
          'current (s / t)': wholes(currentSpatialLayer, layers.currentTemporalLayer),
          'requested spatial': (
            <Stepper
              value={layers.requestedSpatialLayer ?? currentSpatialLayer}
              highest={Math.min(...limits)}
              what="requested spatial layer"
              onStep={onStep}
            />
          ),
          'max spatial': whole(layers.currentMaxSpatialLayer),
          'current layer params': formatEncodings(layers.currentSpatialLayerParams),
        }}
      />
      <LayerList title="available spatial layers:" layers={availableSpatialLayers} format={formatEncodings} />
      <LayerList title="available resolutions:" layers={availableResolutions} format={formatResolution} />
    </>
  );
};

/**
 * Three encodings allow layers 0 to 2. An empty list says nothing about the limit, so Infinity is
 * passed; length - 1 would give -1 and switch the up button off.
 */
const OutboundLayersSection = ({ layers, onStep }: SectionProps<OutboundLayers>) => (
  <>
    <Rows
      rows={{
        'producer id': layers.producerId,
        'max spatial': (
          <Stepper
            value={layers.maxSpatialLayer}
            highest={layers.encodings.length ? layers.encodings.length - 1 : Infinity}
            what="max spatial layer"
            onStep={onStep}
          />
        ),
        'preferred codec': layers.preferredCodec,
        'codec options': json(layers.codecOptions),
        published: yesNo(layers.isPublished),
        paused: yesNo(layers.isPaused),
      }}
    />
    <LayerList title="producer encodings:" layers={layers.encodings} format={formatEncodings} />
  </>
);

interface StepperProps {
  /**
   * Undefined is shown as a dash but is stepped from as 0.
   */
  value: number | undefined;
  /** Infinity where no limit is known. */
  highest: number;
  /**
   * Completes the button titles, as in "Decrease max spatial layer".
   */
  what: string;
  onStep(layer: number): void;
}

/**
 * Keeps no count of its own: the buttons report the wanted layer, and the number between them
 * follows the value prop.
 */
const Stepper = ({ value, highest, what, onStep }: StepperProps) => {
  const current = value ?? 0;
  // Clamps into 0 to highest, which matters when the value already lies above the limit. With
  // current 4 and highest 1, a step down aims at 3 and asks for 1.
  const stepTo = (layer: number) => () => onStep(Math.max(0, Math.min(layer, highest)));
  // Undefined at the end of the range disables the button. At 0 there is no way down, and at
  // highest no way up.
  const down = current > 0 ? stepTo(current - 1) : undefined;
  const up = current < highest ? stepTo(current + 1) : undefined;
  return (
    <>
      <ActionButton text="↓" title={`Decrease ${what}`} tone="error" onClick={down} />
      {whole(value)}
      <ActionButton text="↑" title={`Increase ${what}`} tone="success" onClick={up} />
    </>
  );
};

interface LayerListProps<Layer> {
  title: string;
  layers: readonly Layer[] | undefined;
  /**
   * May return undefined, as formatResolution does without both sizes; the line then shows only
   * its layer number.
   */
  format(layer: Layer): string | undefined;
}

/**
 * A missing list and an empty one look the same: the title with a dash under it. Lines are
 * numbered from L0, the same counting that the stepper uses.
 */
const LayerList = <Layer extends EncodingRecord>({ title, layers = [], format }: LayerListProps<Layer>) => (
  <div className={styles.list}>
    {title}
    {layers.length === 0 && <div>{NOTHING}</div>}
    {/* oxlint-disable-next-line react/no-array-index-key -- the place of a layer is its number */}
    {layers.map((layer, index) => (
      <div key={index}>
        L{index}: {format(layer)}
      </div>
    ))}
  </div>
);

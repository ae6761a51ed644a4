import {
  PIP_CELL_HEIGHT,
  PIP_FRAME_WIDTH,
  type PipFrameData,
  type PipGridCell,
  type PipPicture,
  type PipSlotRenderData,
  type Rectangle,
  type Size,
} from './pipFrame.ts';

export interface PlacedSlot {
  slot: PipSlotRenderData;
  place: Rectangle;
  /** Null where the speaker icon stands for it. */
  picture: PipPicture | null;
}

/** Where everybody's picture stands in the frame: the own one on top, the others in the band below it. */
export function placeSlots({ mySlot, dynamicSlot, slots, templateGrid }: PipFrameData): PlacedSlot[] {
  const bandTop = mySlot ? PIP_CELL_HEIGHT : 0;
  const myId = mySlot?.peer.peerId;
  const speakerId = dynamicSlot?.peer.peerId;

  const placed: PlacedSlot[] = [];
  for (const [index, slot] of [...(dynamicSlot ? [dynamicSlot] : []), ...slots].entries()) {
    const cell = templateGrid[index];
    if (!slot || !cell) continue;
    const { peerId } = slot.peer;
    // Nobody is shown twice.
    const isRepeated = peerId === speakerId && (index > 0 || peerId === myId);
    placed.push({ slot, place: placeCell(cell, bandTop), picture: isRepeated ? null : slot.frame });
  }
  if (mySlot) placed.push({ slot: mySlot, place: wholeBand, picture: mySlot.frame });
  return placed;
}

/** The largest part from the middle of a picture that has the shape of the place it is to fill. */
export function cropToCover(source: Size, place: Size): Rectangle {
  const scale = Math.max(place.width / source.width, place.height / source.height);
  const width = place.width / scale;
  const height = place.height / scale;
  return { x: (source.width - width) / 2, y: (source.height - height) / 2, width, height };
}

export function placeInMiddle({ width, height }: Size, place: Rectangle): Rectangle {
  return { x: place.x + (place.width - width) / 2, y: place.y + (place.height - height) / 2, width, height };
}

function placeCell({ left, top, width, height }: PipGridCell, bandTop: number): Rectangle {
  return {
    x: left * PIP_FRAME_WIDTH,
    y: top * PIP_CELL_HEIGHT + bandTop,
    width: width * PIP_FRAME_WIDTH,
    height: height * PIP_CELL_HEIGHT,
  };
}

export const wholeBand: Rectangle = { x: 0, y: 0, width: PIP_FRAME_WIDTH, height: PIP_CELL_HEIGHT };

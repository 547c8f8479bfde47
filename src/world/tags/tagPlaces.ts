/** A part of the picture, measured from its top left. */
export interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/**
 * An area that is written anew in each frame. Browsers store all plain records that begin with `left` alike: if a
 * single one holds no number there, each number written to another one leaves garbage. A class of its own avoids that.
 */
export class KeptArea implements Area {
  left = 0;
  top = 0;
  right = 0;
  bottom = 0;
}

const gap = 2;
/**
 * Pixels that a name steps further aside than it has to, so that it also keeps clear when it is rounded to whole
 * pixels.
 */
const spare = 0.5;
/** Most pixels between a name and its usual place: further from a rider, nobody knows whose name it is. */
export const longestStep = 48;

/** Lifts a box above those that it would cover, of the ones in `placed` from `first` up to `end`. */
export function liftAbove(box: Area, placed: readonly Area[], first: number, end: number): void {
  let isClear = false;
  for (let pass = first; pass <= end && !isClear; pass++) {
    isClear = true;
    for (let i = first; i < end; i++) {
      const below = placed[i];
      if (
        box.left >= below.right ||
        box.right <= below.left ||
        box.bottom <= below.top - gap ||
        box.top >= below.bottom
      )
        continue;
      const { bottom } = box;
      box.bottom = below.top - gap;
      box.top += box.bottom - bottom;
      isClear = false;
    }
  }
}

/** Whether a box that moves by `x` and `y` would lie on this area or too close to it. */
function isOn(area: Area, box: Area, x: number, y: number): boolean {
  return (
    box.left + x < area.right + gap &&
    box.right + x > area.left - gap &&
    box.top + y < area.bottom + gap &&
    box.bottom + y > area.top - gap
  );
}

function isFree(box: Area, x: number, y: number, taken: readonly Area[], count: number): boolean {
  for (let i = 0; i < count; i++) if (isOn(taken[i], box, x, y)) return false;
  return true;
}

/**
 * Moves a box off the first `count` areas by the shortest step that leaves it whole in the picture. False, with the box
 * where it was, when none is short enough.
 */
export function stepAside(box: Area, taken: readonly Area[], count: number, width: number, height: number): boolean {
  if (isFree(box, 0, 0, taken, count)) return true;
  let toX = 0;
  let toY = 0;
  let least = longestStep;
  for (let i = 0; i < count; i++) {
    const area = taken[i];
    if (!isOn(area, box, 0, 0)) continue;
    for (let way = 0; way < 4; way++) {
      const x = way === 0 ? area.right + gap + spare - box.left : way === 1 ? area.left - gap - spare - box.right : 0;
      const y = way === 2 ? area.top - gap - spare - box.bottom : way === 3 ? area.bottom + gap + spare - box.top : 0;
      const isInside = box.left + x >= 0 && box.right + x <= width && box.top + y >= 0 && box.bottom + y <= height;
      if (Math.abs(x + y) >= least || !isInside || !isFree(box, x, y, taken, count)) continue;
      toX = x;
      toY = y;
      least = Math.abs(x + y);
    }
  }
  if (least === longestStep) return false;
  box.left += toX;
  box.right += toX;
  box.top += toY;
  box.bottom += toY;
  return true;
}

import { useEffect, type RefObject } from "react";
import { type PictureArea, wholePicture } from "../../world/view/camera/pictureShift";
import type { RideSession } from "../session/rideSession";

/** Parts that cover the picture for long. Short-lived ones are left out, or the camera would never rest. */
const panels = ".w-chart-slot > *, .w-hud-side, .w-strip, .w-bottom > *, .rx-card";
const changing = ".w-top, .w-chart-slot, .w-hud-side, .w-bottom, .rx-card, .ev-wait";
/**
 * Least share of the picture's height that has to be free above the card before a common start, for the riders at the
 * line. With less, the card is ignored.
 */
const leastAbove = 0.2;
/**
 * Least share of the picture's width that has to be free beside a card, so that the rider is well seen. With less, the
 * card is ignored.
 */
const leastBeside = 0.3;
const halfRider = 0.08;
/** Height below the numbers that is kept free for fork cards, in em of the numbers' font. */
const signsEm = 4.6;

/** Returns the part of a ride's picture that is free around its middle, or beside the card over it. */
export function clearArea(stage: HTMLElement): PictureArea {
  const all = stage.getBoundingClientRect();
  const areas = (selector: string) =>
    [...stage.querySelectorAll(selector)].map((part): PictureArea => {
      const { left, top, right, bottom } = part.getBoundingClientRect();
      return {
        left: (left - all.left) / all.width,
        top: (top - all.top) / all.height,
        right: (right - all.left) / all.width,
        bottom: (bottom - all.top) / all.height,
      };
    });
  const [card] = areas(".rx-card");
  let at = 0.5;
  if (card) {
    if (Math.max(card.left, 1 - card.right) < leastBeside) return wholePicture;
    at = card.left > 1 - card.right ? card.left / 2 : (1 + card.right) / 2;
  }
  const numbers = stage.querySelector(".w-top");
  const signsPx = numbers ? signsEm * Number.parseFloat(getComputedStyle(numbers).fontSize) : 0;
  const free = {
    ...wholePicture,
    top: signsPx / all.height + Math.max(0, ...areas(".w-top").map(({ bottom }) => bottom)),
  };
  const over = areas(panels);
  over.push(...areas(".ev-wait").filter(({ top }) => top - free.top >= leastAbove));
  for (const { left, top, right } of over)
    if (left < at + halfRider && right > at - halfRider) free.bottom = Math.min(free.bottom, top);
  for (const { left, top, right } of over) {
    if (top >= free.bottom) continue;
    if (right <= at) free.left = Math.max(free.left, right);
    else if (left >= at) free.right = Math.min(free.right, left);
  }
  return free;
}

/**
 * Keeps the rider in the free part of the picture, whatever opens, closes or grows. `shown` names what is open: when it
 * changes, the parts are looked up anew.
 */
export function useClearArea(session: RideSession | null, hostRef: RefObject<HTMLElement | null>, shown: string): void {
  useEffect(() => {
    const stage = hostRef.current?.parentElement;
    if (!session || !stage) return undefined;
    const sizes = new ResizeObserver(() => session.showIn(clearArea(stage)));
    for (const part of [stage, ...stage.querySelectorAll(changing)]) sizes.observe(part);
    return () => sizes.disconnect();
  }, [session, hostRef, shown]);
}

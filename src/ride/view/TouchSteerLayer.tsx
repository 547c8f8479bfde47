import { useEffect, useState, type RefObject } from "react";
import { translate } from "../../i18n/translate";
import type { RideSession } from "../session/rideSession";
import { PointerOwners, type SideChange } from "./pointerOwners";

interface Props {
  session: RideSession;
  hostRef: RefObject<HTMLElement | null>;
}

/** Holding the left or right half of the picture steers there. */
export function TouchSteerLayer({ session, hostRef }: Props) {
  const [held, setHeld] = useState({ L: false, R: false });
  useEffect(() => {
    const host = hostRef.current;
    if (!host) return undefined;
    const owners = new PointerOwners();
    const apply = (changes: SideChange[]) => {
      for (const { side, down } of changes) session.steerKey(`touch:${side}`, side === "L" ? -1 : 1, down);
      if (changes.length > 0)
        setHeld((now) => ({ ...now, ...Object.fromEntries(changes.map(({ side, down }) => [side, down])) }));
      if (changes.some(({ down }) => down)) navigator.vibrate?.(10);
    };
    const listening = new AbortController();
    const { signal } = listening;
    const { touchAction } = host.style;
    // Steering with two thumbs must not zoom the page. If it is zoomed already, two fingers must still be able to undo
    // that.
    const keepStill = () => {
      host.style.touchAction = (visualViewport?.scale ?? 1) > 1 ? "pinch-zoom" : "none";
    };
    keepStill();
    visualViewport?.addEventListener("resize", keepStill, { signal });
    host.addEventListener(
      "pointerdown",
      (event) => {
        if (event.pointerType === "mouse") return;
        event.preventDefault();
        apply(owners.press(event.pointerId, event.clientX < innerWidth / 2 ? "L" : "R"));
      },
      { signal },
    );
    // A long press would open the browser's context menu.
    host.addEventListener("contextmenu", (event) => event.preventDefault(), { signal });
    for (const type of ["pointerup", "pointercancel"] as const)
      addEventListener(type, ({ pointerId }) => apply(owners.release(pointerId)), { signal });
    addEventListener("blur", () => apply(owners.releaseAll()), { signal });
    return () => {
      listening.abort();
      apply(owners.releaseAll());
      host.style.touchAction = touchAction;
    };
  }, [session, hostRef]);

  const hint = translate("Links oder rechts halten zum Lenken");
  const arrow = (side: "L" | "R", way: string) => (
    <svg className={held[side] ? "held" : ""} viewBox="0 0 24 24" aria-hidden="true">
      <path d={way} />
    </svg>
  );
  return (
    <div className="rx-steer night" role="note" aria-label={hint}>
      {arrow("L", "M15 4l-8 8 8 8")}
      <span aria-hidden="true">{hint}</span>
      {arrow("R", "M9 4l8 8-8 8")}
    </div>
  );
}

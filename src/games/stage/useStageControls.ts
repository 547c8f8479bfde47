import { useEffect, useEffectEvent, useRef } from "react";
import type { ControllerButton } from "../../core/records";
import { useRecordedRide } from "../../training/record/useRecordedRide";
import { takeKeys } from "../../ui/navigation/keyTakers";
import { keyToGameInput } from "../kit/keys";
import type { StageRun } from "./stageRun";

/** Marks the button on which left and right choose how hard the game is. */
export const startButton = { "data-game-start": "" };
const isOnStart = () => document.activeElement?.matches("[data-game-start]") === true;

const sides: Readonly<Partial<Record<string, -1 | 1>>> = { left: -1, right: 1, ArrowLeft: -1, ArrowRight: 1 };

/** Connects the stage with controllers and keyboard. */
export function useStageControls(run: StageRun, onLeave: () => void): void {
  const choose = (press: string): boolean => {
    const by = sides[press];
    if (by === undefined || run.phase !== "intro" || run.howTo || !isOnStart()) return false;
    run.stepDifficulty(by);
    return true;
  };

  useRecordedRide({
    state: () => run.rideState,
    pause: () => run.pause(),
    resume: () => run.resume(),
    leave: onLeave,
    pausesHidden: true,
    onAction: (action) =>
      run.isSettling || choose(action) || (action !== "gearUp" && action !== "gearDown" && run.act(action)),
  });

  /** Controller button of each key that is held down, by `event.code`: `event.key` may change with Shift. */
  const keysDown = useRef(new Map<string, ControllerButton>());
  const onKey = useEffectEvent((event: KeyboardEvent): boolean => {
    const { key, repeat, altKey, ctrlKey, metaKey } = event;
    if (altKey || ctrlKey || metaKey) return false;
    const isRiding = run.rideState === "riding";
    const input = keyToGameInput(key);
    // Escape is left to `useRecordedRide`, which treats it alike in every ride.
    if (input?.kind === "pause" && key !== "Escape" && (isRiding || run.phase === "paused")) {
      if (!repeat) run[isRiding ? "pause" : "resume"]();
      return true;
    }
    if (!isRiding) return (input !== undefined && run.isSettling) || choose(key);
    if (!input || input.kind === "pause") return false;
    if (repeat) return true;
    if (input.kind === "gear") run.shift(input.dir);
    else {
      keysDown.current.set(event.code, input.id);
      run.pressKey(input.id, event.timeStamp);
    }
    return true;
  });

  const onKeyUp = useEffectEvent(({ code }: KeyboardEvent) => {
    const button = keysDown.current.get(code);
    if (button && keysDown.current.delete(code)) run.hold(button, false);
  });
  const letGo = useEffectEvent(() => {
    for (const button of keysDown.current.values()) run.hold(button, false);
    keysDown.current.clear();
  });
  useEffect(() => {
    const stopTaking = takeKeys((event) => onKey(event));
    const releases = new AbortController();
    const { signal } = releases;
    addEventListener("keyup", (event) => onKeyUp(event), { signal });
    // Without focus, this window doesn't hear when a key is released.
    addEventListener("blur", () => letGo(), { signal });
    return () => {
      stopTaking();
      releases.abort();
    };
  }, []);
}

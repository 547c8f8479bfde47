import { memo } from "react";
import { roundTo } from "../../core/numbers";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import { useMediaQuery } from "../../ui/useMediaQuery";
import { hasRealPad, useHubValue } from "../../ui/useTrainerHub";
import type { ForkHint } from "../../world/records";
import { forkTexts } from "./hudTexts";

interface Props {
  fork: ForkHint;
  onFork: (dir: -1 | 0 | 1) => void;
}

const arrows = {
  "-1": "M36 40V30C36 20 28 18 14 18M22 9l-9 9 9 9",
  "0": "M24 41V9M15 18l9-9 9 9",
  "1": "M12 40V30c0-10 8-12 22-12M26 9l9 9-9 9",
} as const;

/** Shows the ways at a fork, each with its additional length and its climb. */
export const ForkCards = memo(
  function ForkCards({ fork: { inM, pick, set, options }, onFork }: Props) {
    const hint = useForkHint();
    return (
      <div className="w-fork">
        <div className="w-fork-title">
          <b>{translateFormat("Kreuzung in {m} m", { m: shownM(inM) })}</b>
          {!set && <span className="w-fork-hint">{translate(hint)}</span>}
        </div>
        <div className="w-fork-cards">
          {options
            .toSorted((a, b) => a.dir - b.dir)
            .map((option) => {
              const { name, length, climb } = forkTexts(option);
              const isPicked = option.dir === pick;
              return (
                <button
                  key={option.dir}
                  type="button"
                  className={`w-fork-card ${isPicked ? (set ? "set" : "auto") : "off"}`}
                  aria-pressed={isPicked}
                  onMouseDown={(event) => event.preventDefault()}
                  onClick={() => onFork(option.dir)}
                >
                  <svg viewBox="0 0 48 48" aria-hidden="true">
                    <path d={arrows[option.dir]} />
                  </svg>
                  <b>{name}</b>
                  <span>{[length, climb].filter(Boolean).join(" · ")}</span>
                </button>
              );
            })}
        </div>
      </div>
    );
  },
  (before, after) => before.onFork === after.onFork && signature(before.fork) === signature(after.fork),
);

/** Says how to choose a way, naming only the controls that this rider has. */
function useForkHint(): TextKey {
  const isTouch = useMediaQuery("(pointer: coarse)");
  const hasButtons = useHubValue(hasRealPad);
  if (isTouch) return hasButtons ? "Steuerkreuz oder Tippen" : "Tippen";
  return hasButtons ? "Steuerkreuz" : "Pfeiltasten oder Klicken";
}

const shownM = (inM: number) => Math.max(0, roundTo(inM, 10));

/** Everything of a fork that is visible, as one text: the cards are drawn anew only when it changes. */
function signature({ inM, pick, set, options }: ForkHint): string {
  return [
    shownM(inM),
    pick,
    set,
    ...options.flatMap(({ dir, kind, deltaM, climbM }) => [dir, kind, Math.round(deltaM / 100), Math.round(climbM)]),
  ].join();
}

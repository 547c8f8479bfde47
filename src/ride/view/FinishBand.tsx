import { useEffect, useEffectEvent } from "react";
import { formatElapsed } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { formatGap } from "../../online/groups/gapText";
import { pushBackHandler } from "../../ui/navigation/backStack";
import { takeKeys } from "../../ui/navigation/keyTakers";
import { useHubAction } from "../../ui/useTrainerHub";

interface Props {
  timeS: number;
  /**
   * Difference between a new best time and the one before, negative; null when there is no new best, or none before it.
   */
  gainS?: number | null;
  onOpen: () => void;
}

/**
 * Band with the time at the finish line. Any click, button or key press (`isPress`) opens the finish card, and does
 * nothing else.
 */
export function FinishBand({ timeS, gainS = null, onOpen }: Props) {
  const open = useEffectEvent(() => {
    onOpen();
    return true;
  });
  useHubAction(() => open());
  useEffect(() => pushBackHandler(() => open()), []);
  // Repeats of a key are taken but open nothing: the key may have been held since before the line.
  useEffect(() => takeKeys((event) => isPress(event) && (event.repeat || open())), []);
  useEffect(() => {
    const clicks = new AbortController();
    const options = { signal: clicks.signal, capture: true };
    let beganHere = false;
    addEventListener(
      "pointerdown",
      () => {
        beganHere = true;
      },
      options,
    );
    addEventListener(
      "click",
      (event) => {
        event.preventDefault();
        event.stopPropagation();
        if (beganHere || event.detail === 0) open();
      },
      options,
    );
    return () => clicks.abort();
  }, []);
  return (
    <div className="rx-line night" role="status">
      <b>{translate("Im Ziel!")}</b> <b className="rx-line-time">{formatElapsed(timeS)}</b>
      {gainS !== null && (
        <>
          {" "}
          <b className="rx-line-gain">{formatGap(gainS)}</b>
        </>
      )}
    </div>
  );
}

/** Whether a key counts as a press. Volume keys, system shortcuts and the like don't. */
const isPress = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  !ctrlKey &&
  !altKey &&
  !metaKey &&
  (key.length === 1 || /^(Enter|Escape|Tab|Backspace|Arrow|Page|Home|End)/.test(key));

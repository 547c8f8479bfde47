import type { MouseEvent } from "react";
import { trainerHub } from "../../core/trainerHub";
import { translate, translateFormat } from "../../i18n/translate";
import { hasPad } from "../../ui/useTrainerHub";
import type { RideSession } from "../session/rideSession";
import { PhraseList } from "./PhraseList";
import { GreetIcon } from "./SocialNotes";
import type { PhrasePicker } from "./usePhrasePicker";

interface Props {
  session: RideSession;
  /** Fixed power in watts; null while it is off. */
  ergW: number | null;
  picker: PhrasePicker;
  /** Whether the ride has started: nobody is greeted before. */
  canGreet: boolean;
}

const stepW = 5;

/** Buttons for use during a ride. None of them keeps the focus, since the keys belong to the ride. */
export function ActionBar({ session, ergW, picker, canGreet }: Props) {
  const press = (run: () => void) => (event: MouseEvent<HTMLElement>) => {
    event.currentTarget.blur();
    run();
  };
  const usesPad = hasPad(trainerHub);
  return (
    <div className="rx-bar night">
      <div className="rx-actions">
        <button
          type="button"
          aria-label={usesPad ? undefined : translate("Pause")}
          title={`${translate("Pause")} (Esc)`}
          onClick={press(() => session.pause())}
        >
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M8 5v14M16 5v14" />
          </svg>
          {usesPad && (
            <>
              <span>{translate("Menü")}</span>
              <kbd data-pad="B" aria-hidden="true">
                B
              </kbd>
            </>
          )}
        </button>
        <button
          type="button"
          aria-disabled={!canGreet}
          title={`${translate("Grüßen")} (G)`}
          onClick={press(() => session.greet(0))}
        >
          <GreetIcon kind={0} />
          <span>{translate("Grüßen")}</span>
          {usesPad && (
            <kbd data-pad="A" aria-hidden="true">
              A
            </kbd>
          )}
        </button>
        <button
          type="button"
          aria-expanded={picker.line !== null}
          title={`${translate("Sprüche")} (T)`}
          onClick={press(() => picker.pick(picker.line === null ? 0 : null))}
        >
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M4 5h16v11h-9l-5 4v-4H4z" />
          </svg>
          <span>{translate("Sprüche")}</span>
        </button>
        {session.ergAllowed && (
          <button
            type="button"
            aria-pressed={ergW !== null}
            title={translate("Feste Watt")}
            onClick={press(() => session.toggleErg())}
          >
            <svg viewBox="0 0 24 24" aria-hidden="true">
              <path d="M13 3L5 14h6l-1 7 8-11h-6z" />
            </svg>
            <span>{translate("Feste Watt")}</span>
          </button>
        )}
      </div>
      {picker.line !== null && <PhraseList {...picker} line={picker.line} />}
      {ergW !== null && (
        <div className="rx-erg" role="group" aria-label={translate("Feste Leistung")}>
          <button
            type="button"
            aria-label={translateFormat("{w} W weniger", { w: stepW })}
            onClick={press(() => session.stepErg(-stepW))}
          >
            −
          </button>
          <span>
            <span>{translate("Feste Leistung")}</span>
            <b>
              {ergW}
              <small>W</small>
            </b>
          </span>
          <button
            type="button"
            aria-label={translateFormat("{w} W mehr", { w: stepW })}
            onClick={press(() => session.stepErg(stepW))}
          >
            +
          </button>
        </div>
      )}
    </div>
  );
}

import { useEffect, useId, useState, type MouseEvent } from "react";
import { nextFxLevel, type FxLevel } from "../../core/feedback/fxLevel";
import { TrainerOffer } from "../../devices/TrainerOffer";
import { translate, translateAs, type TextKey } from "../../i18n/translate";
import { shortestRideS } from "../../training/records";
import { LostDevices } from "../../ui/LostDevices";
import { pushBackHandler } from "../../ui/navigation/backStack";
import { useFxLevel } from "../../ui/useFxLevel";
import { useHubValue } from "../../ui/useTrainerHub";
import type { CameraMode } from "../../world/records";
import type { RideSession } from "../session/rideSession";
import { viewModeLabels } from "../session/viewMode";
import { useControlKinds } from "./controls";
import { ControlsTable } from "./ControlsTable";
import { Overlay } from "./Overlay";

/** Least time between the question whether to discard the ride and its answer: sooner, nobody has read it. */
const readsMs = 600;

interface Props {
  session: RideSession;
  view: CameraMode;
  ergW: number | null;
  collect: boolean;
  onDiscard: () => void;
}

const celebrations: Readonly<Record<FxLevel, TextKey>> = {
  full: "Feiern: voll",
  calm: "Feiern: dezent",
  off: "Feiern: aus",
};

export function PauseCard({ session, view, ergW, collect, onDiscard }: Props) {
  const [showsControls, setControls] = useState(false);
  /** Time of the last press on the button that discards the ride, while it asks for confirmation; else null. */
  const [askedMs, setAsked] = useState<number | null>(null);
  const viewId = useId();
  const wattsId = useId();
  const [fxLevel, setFxLevel] = useFxLevel();
  const { pad, keys } = useControlKinds();
  const isAlone = useHubValue(({ trainer }) => trainer?.state !== "connected" && trainer?.state !== "reconnecting");
  // Going back closes the list of controls first, and ends the pause only after that.
  useEffect(
    () =>
      showsControls
        ? pushBackHandler(() => {
            setControls(false);
            return true;
          })
        : undefined,
    [showsControls],
  );
  // A ride that is long enough to be stored isn't lost by one press, nor by quick ones in the same place. Times tell
  // them apart, since taps of a finger aren't counted as double clicks.
  const discard = ({ timeStamp }: MouseEvent) => {
    if (session.recordedS < shortestRideS || (askedMs !== null && timeStamp - askedMs >= readsMs)) onDiscard();
    else setAsked(timeStamp);
  };
  return (
    <Overlay
      title={translate("Pause")}
      aside={
        <>
          <LostDevices />
          {isAlone && <TrainerOffer />}
        </>
      }
      className="rx-pause"
    >
      <p>{translate("Der Widerstand ist frei.")}</p>
      <div className="rx-buttons">
        <button type="button" className="btn primary" data-autofocus="" onClick={() => session.resume()}>
          {translate("Weiter")}
        </button>
        <button
          type="button"
          className="btn"
          aria-label={translate("Ansicht wechseln")}
          aria-describedby={viewId}
          onClick={() => session.cycleView()}
        >
          {translate("Ansicht wechseln")} <small id={viewId}>{translate(viewModeLabels[view])}</small>
        </button>
        <button type="button" className="btn" onClick={() => setFxLevel(nextFxLevel(fxLevel))}>
          {translate(celebrations[fxLevel])}
        </button>
        {session.ergAllowed && (
          <button
            type="button"
            className="btn"
            aria-label={translate(ergW === null ? "Feste Watt an" : "Feste Watt aus")}
            aria-describedby={wattsId}
            onClick={() => session.toggleErg()}
          >
            {translate(ergW === null ? "Feste Watt an" : "Feste Watt aus")}{" "}
            <small id={wattsId}>{ergW === null ? translate("jetzt aus") : `${translate("jetzt")} ${ergW} W`}</small>
          </button>
        )}
        {(pad || keys) && (
          <button
            type="button"
            className="btn"
            aria-expanded={showsControls}
            onClick={() => setControls(!showsControls)}
          >
            {translateAs("Steuerung", "controls")}
          </button>
        )}
        <button type="button" className="btn" onClick={() => session.endEarly()}>
          {translate("Beenden und speichern")}
        </button>
        <button type="button" className="btn danger" onBlur={() => setAsked(null)} onClick={discard}>
          {/* Not every screen reader says a button's new name, and the next press can't be undone. */}
          {askedMs !== null ? (
            <span aria-live="assertive">{translate("Wirklich verwerfen?")}</span>
          ) : (
            translate("Verwerfen")
          )}
        </button>
      </div>
      {showsControls && <ControlsTable collect={collect} erg={session.ergAllowed} pad={pad} keys={keys} />}
    </Overlay>
  );
}

import type { TrainerDriver } from "../../core/records";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, translateMessage } from "../../i18n/translate";
import { useTrainerHub } from "../../ui/useTrainerHub";
import { commandText, deviceMessage, trainerInfoText } from "../deviceMessages";
import { probeWatts } from "./testTargets";

/** What the trainer says of itself, its last command, and how fast it follows. */
export function TrainerDetails({ trainer }: { trainer: TrainerDriver }) {
  const hub = useTrainerHub();
  const {
    live: { powerW, lastCommand, lastResult, avgAckMs },
    probe,
    settings: { limits },
  } = hub;
  return (
    <details>
      <summary>{translate("Erweitert")}</summary>
      <div className="trainer-details">
        <p>
          {[
            trainer.name,
            ...Object.entries(trainer.info).map(
              ([label, value]) => `${translateMessage(label)}: ${trainerInfoText(value)}`,
            ),
          ].join(" · ")}
        </p>
        <p className="last-command">
          {translate("Gesendet:")} <code>{commandText(lastCommand) || "-"}</code>
          {lastResult && (
            <>
              <span className={`pill ${lastResult.ok ? "ok" : "bad"}`}>
                <span className="dot" />
                {lastResult.ok ? translate("bestätigt") : deviceMessage(lastResult.text)}
              </span>
              <span>{` · ${lastResult.ackMs} ms`}</span>
            </>
          )}
        </p>
        {avgAckMs !== null && <p>{translateFormat("Ø Antwort {ms} ms", { ms: formatNumber(avgAckMs) })}</p>}
        <div className="row row-start">
          <button
            type="button"
            className="btn"
            disabled={trainer.state !== "connected"}
            onClick={() => hub.startStepProbe(probeWatts(powerW, limits.maxWatt))}
          >
            {translate("Reaktion messen")}
          </button>
          {probe && (
            <span role="status">
              {probe.reachedMs === null
                ? translateFormat("Sprung auf {w} W läuft ...", { w: probe.toW })
                : translateFormat("90 % des Sprungs nach {ms} ms", { ms: probe.reachedMs })}
            </span>
          )}
        </div>
      </div>
    </details>
  );
}

import { useMemo } from "react";
import { roundTo } from "../../../core/numbers";
import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { numberOrDash } from "../../analysis/rideTexts";
import { powerZoneIndex } from "../../analysis/zones";
import { LineChart } from "../../charts/LineChart";
import { RampSession } from "../../workouts/rides/rampSession";
import { PauseDialog } from "../frame/PauseDialog";
import { PowerHero } from "../frame/PowerHero";
import { chartSpanS, padSeries } from "../frame/rideSeries";
import { StepCard } from "../frame/StepCard";
import { DistanceTile, HeartRateTile, MetricTile, SpeedTile } from "../frame/tiles";
import { TrainingRideLayout } from "../frame/TrainingRideLayout";
import { useSession } from "../frame/useSession";
import type { TrainingResult } from "../trainingResult";

/** Every minute harder, until the rider can't go on. The best minute gives the FTP. */
export function RampRide({ onDone }: { onDone: (result: TrainingResult) => void }) {
  const title = translate("FTP-Test");
  const { session, hub, samples, power3sW, paused, setPaused, end } = useSession(
    { kind: "workout", title, routeId: "ftp-ramp" },
    {
      create: (own) => new RampSession(own),
      onDone,
      ftp: ({ test: { bestMinuteW, ftpW, reason } }) => ({ bestMinuteW, ftpW, reason: reason ?? "manual" }),
    },
  );
  const { test, watts, nextW } = session;
  const { ftpW } = hub.settings;
  const seconds = test.power.length;
  const [powers, targets] = useMemo(
    () => [
      padSeries(test.power.slice(0, seconds), chartSpanS),
      padSeries(
        Array.from({ length: seconds }, (_, s) => session.wattsOf(Math.floor(s / test.settings.stepS))),
        chartSpanS,
      ),
    ],
    [session, test, seconds],
  );
  return (
    <TrainingRideLayout
      title={title}
      elapsedS={samples.length}
      left={
        <>
          <StepCard
            zone={powerZoneIndex(watts / ftpW)}
            name={translateFormat("Stufe {n}", { n: test.step + 1 })}
            remainingS={test.stepRemainingS}
            note={
              nextW === null
                ? translate("Mehr lässt deine Höchstleistung in den Einstellungen nicht zu.")
                : translateFormat("Danach {w} W. Fahre, bis es nicht mehr geht.", { w: nextW })
            }
          />
          <PowerHero powerW={power3sW} ftpW={ftpW} targetW={watts} />
        </>
      }
      right={
        <>
          <MetricTile
            label={translate("Trittfrequenz")}
            value={formatNumber(roundTo(hub.live.cadenceRpm))}
            unit={translate("U/min")}
            tone={test.lowS > 0 ? "warn" : undefined}
            sub={
              test.lowS > 0
                ? translateFormat("Unter 60: Ende in {s} s", {
                    s: Math.max(0, Math.ceil(test.settings.lowCadenceS - test.lowS)),
                  })
                : translate("Über 60 halten")
            }
          />
          <HeartRateTile />
          <MetricTile label={translate("Beste Minute")} value={numberOrDash(test.bestMinuteW)} unit="W" />
          <MetricTile
            label={translate("FTP geschätzt")}
            value={numberOrDash(test.ftpW)}
            unit="W"
            sub={translateFormat("bisher {w} W", { w: formatNumber(ftpW) })}
            tone="accent"
          />
          <SpeedTile />
          <DistanceTile samples={samples} />
        </>
      }
      chart={<LineChart values={powers} target={targets} min={0} series="power" />}
      hints={[
        ["A", translate("Test beenden")],
        ["B", translate("Pause")],
      ]}
      pauseDialog={
        paused && (
          <PauseDialog
            elapsedS={samples.length}
            onResume={() => setPaused(false)}
            onEnd={end}
            endLabel={translate("Test beenden")}
          />
        )
      }
    />
  );
}

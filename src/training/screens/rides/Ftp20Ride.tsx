import { useMemo } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate, translateAs, translateFormat, type TextKey } from "../../../i18n/translate";
import { formatDuration, numberOrDash } from "../../analysis/rideTexts";
import { powerZoneIndex } from "../../analysis/zones";
import { LineChart } from "../../charts/LineChart";
import { ftp20GuideW, ftp20PhaseName, type Ftp20Phase } from "../../workouts/ftp20Test";
import { Ftp20Session } from "../../workouts/rides/ftp20Session";
import { PauseDialog } from "../frame/PauseDialog";
import { PowerHero } from "../frame/PowerHero";
import type { KeyHint } from "../frame/RideKeyHints";
import { chartSpanS, padSeries } from "../frame/rideSeries";
import { StepCard } from "../frame/StepCard";
import { CadenceTile, GradeTile, HeartRateTile, MetricTile, SpeedTile } from "../frame/tiles";
import type { TargetTone } from "../frame/tones";
import { TrainingRideLayout } from "../frame/TrainingRideLayout";
import { useSession } from "../frame/useSession";
import type { TrainingResult } from "../trainingResult";

const paces: Record<"low" | "even" | "high", { text: TextKey; tone: TargetTone }> = {
  even: { text: "Gleichmäßig", tone: "ok" },
  high: { text: "Etwas zu hart", tone: "high" },
  low: { text: "Etwas zu leicht", tone: "low" },
};

function keysIn(phase: Ftp20Phase): KeyHint[] {
  const pause: KeyHint = ["B", translate("Pause")];
  if (phase === "warm") return [["A", translate("Aufwärmen überspringen")], pause];
  if (phase === "test") return [["⇅", translate("Schalten")], ["▲▼", translate("Steigung")], pause];
  return [["A", translate("Fertig")], pause];
}

function noteOf(phase: Ftp20Phase, ftpW: number): string {
  if (phase === "warm")
    return translateFormat("Danach 20 Minuten so gleichmäßig wie möglich, etwa {w} W.", { w: ftp20GuideW(ftpW) });
  return translate(phase === "test" ? "Gleichmäßig fahren. Schalten ändert die Leistung." : "Locker ausrollen.");
}

/** Twenty minutes as hard as can be held. Their mean gives the FTP. */
export function Ftp20Ride({ onDone }: { onDone: (result: TrainingResult) => void }) {
  const title = translate("FTP-Test 20 Minuten");
  const { session, hub, samples, power3sW, paused, setPaused, end } = useSession(
    { kind: "workout", title, routeId: "ftp-20" },
    {
      create: (own) => new Ftp20Session(own),
      onDone,
      ftp: ({ test: { ftpW, avgW } }) => ({ bestMinuteW: null, ftpW, reason: "manual", method: "20min", avgW }),
    },
  );
  const { test, watts, gradePct } = session;
  const { ftpW } = hub.settings;
  const seconds = test.power.length;
  const { avgW } = test;
  const isTest = test.phase === "test";
  const pace = isTest ? test.pace(power3sW) : null;
  return (
    <TrainingRideLayout
      title={title}
      elapsedS={samples.length}
      left={
        <>
          <StepCard
            zone={powerZoneIndex((watts ?? ftpW) / ftpW)}
            name={ftp20PhaseName(test.phase)}
            remainingS={test.phaseRemainingS}
            note={noteOf(test.phase, ftpW)}
          />
          {isTest ? (
            <PowerHero
              powerW={power3sW}
              ftpW={ftpW}
              targetW={avgW}
              targetLabel={translateAs("Mittel", "average")}
              extra={pace && <b className={`tone-${paces[pace].tone}`}>{translate(paces[pace].text)}</b>}
            />
          ) : (
            <PowerHero powerW={power3sW} ftpW={ftpW} targetW={watts} />
          )}
        </>
      }
      right={
        <>
          <MetricTile
            label={translate("Mittel 20 Minuten")}
            value={numberOrDash(avgW)}
            unit="W"
            sub={translateFormat("{s} von 20 min", { s: formatDuration(seconds) })}
            tone="accent"
          />
          <MetricTile
            label={translate("FTP geschätzt")}
            value={numberOrDash(test.projectedFtpW)}
            unit="W"
            sub={translateFormat("bisher {w} W", { w: formatNumber(ftpW) })}
          />
          <MetricTile label={translate("Gleichmäßigkeit")} value={numberOrDash(test.evenness)} unit="%" />
          <CadenceTile />
          {isTest ? <GradeTile gradePct={gradePct} /> : <SpeedTile />}
          <HeartRateTile />
        </>
      }
      chart={<TestChart powers={samples} targets={session.targets} avgW={avgW} />}
      hints={keysIn(test.phase)}
      pauseDialog={
        paused && (
          <PauseDialog
            elapsedS={samples.length}
            onResume={() => setPaused(false)}
            onEnd={end}
            endLabel={translate("Test beenden")}
            note={isTest && !test.complete ? translate("Vor Ablauf der 20 Minuten gibt es kein Ergebnis.") : undefined}
          />
        )
      }
    />
  );
}

const spanS = 1200;

/** Power during the test. In the twenty minutes themselves, the line to hold is the mean so far. */
function TestChart({
  powers,
  targets,
  avgW,
}: {
  powers: readonly { powerW: number }[];
  targets: readonly (number | null)[];
  avgW: number | null;
}) {
  const [seconds, targetSeconds] = [powers.length, targets.length];
  const values = useMemo(
    () =>
      padSeries(
        powers
          .slice(0, seconds)
          .slice(-spanS)
          .map(({ powerW }) => powerW),
        chartSpanS,
      ),
    [powers, seconds],
  );
  const line = useMemo(
    () =>
      padSeries(
        targets
          .slice(0, targetSeconds)
          .slice(-spanS)
          .map((watts) => watts ?? avgW),
        chartSpanS,
      ),
    [targets, targetSeconds, avgW],
  );
  return <LineChart values={values} target={line} min={0} series="power" />;
}

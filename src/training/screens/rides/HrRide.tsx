import { useMemo } from "react";
import { roundTo } from "../../../core/numbers";
import { formatNumber } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { hrSettings } from "../../analysis/hrSettings";
import { hrZoneIndex } from "../../analysis/zones";
import { hrStateText } from "../../workouts/heartRateController";
import { PulseSession } from "../../workouts/rides/pulseSession";
import { Hero } from "../frame/Hero";
import { PauseDialog } from "../frame/PauseDialog";
import { RideChart } from "../frame/RideChart";
import { recentS } from "../frame/rideSeries";
import { CadenceTile, DistanceTile, ftpShareText, HrZonePill, MetricTile, SpeedTile } from "../frame/tiles";
import { TrainingRideLayout } from "../frame/TrainingRideLayout";
import { useSession } from "../frame/useSession";
import type { TrainingResult } from "../trainingResult";

const toleranceBpm = 3;

/** The watts follow the pulse that the rider chooses. */
export function HrRide({ targetBpm, onDone }: { targetBpm: number; onDone: (result: TrainingResult) => void }) {
  const title = translate("Pulstraining");
  const { maxHr } = hrSettings();
  const { session, hub, samples, power3sW, paused, setPaused, end } = useSession(
    { kind: "workout", title, routeId: "hr-control" },
    {
      create: (own) => new PulseSession(own, targetBpm, maxHr),
      onDone,
    },
  );
  const {
    controller: {
      state,
      cfg: { targetBpm: wantedBpm },
    },
    watts,
  } = session;
  const bpm = hub.live.heartRateBpm ?? 0;
  const tone =
    bpm <= 0 ? undefined : Math.abs(bpm - wantedBpm) <= toleranceBpm ? "ok" : bpm > wantedBpm ? "high" : "low";
  const seconds = samples.length;
  const hasPulse = samples.slice(-recentS).some(({ heartRateBpm }) => (heartRateBpm ?? 0) > 0);
  const targets = useMemo(() => Array<number>(seconds).fill(wantedBpm), [seconds, wantedBpm]);
  return (
    <TrainingRideLayout
      title={title}
      elapsedS={seconds}
      left={
        <Hero
          label={translate("Puls")}
          pill={bpm > 0 && <HrZonePill bpm={bpm} maxHr={maxHr} />}
          zone={bpm > 0 ? hrZoneIndex(bpm, maxHr) : 0}
          value={bpm > 0 ? formatNumber(bpm) : "-"}
          unit="bpm"
          tone={tone}
          target={{ label: translate("Zielpuls"), value: String(wantedBpm) }}
          // No state while the resistance is held low for safety, since nothing is regulated then.
          extra={
            !hub.safeLow &&
            (state === "noSignal" || state === "overMax" ? (
              <b className="warn">{hrStateText(state)}</b>
            ) : (
              hrStateText(state)
            ))
          }
        />
      }
      right={
        <>
          <MetricTile
            label={translate("Zielpuls")}
            value={String(wantedBpm)}
            unit="bpm"
            sub={translate("▲▼ ± 1 · ◀▶ ± 5")}
            tone="accent"
          />
          <MetricTile
            label={translate("Zielleistung")}
            value={formatNumber(roundTo(watts))}
            unit="W"
            sub={ftpShareText(watts / hub.settings.ftpW)}
          />
          <MetricTile label={translate("Leistung")} value={formatNumber(power3sW)} unit="W" />
          <CadenceTile />
          <SpeedTile />
          <DistanceTile samples={samples} />
        </>
      }
      chart={
        hasPulse ? <RideChart samples={samples} targets={targets} series="heart" /> : <RideChart samples={samples} />
      }
      hints={[
        ["▲▼", translate("Zielpuls")],
        ["◀▶", translate("± 5")],
        ["B", translate("Pause")],
      ]}
      pauseDialog={paused && <PauseDialog elapsedS={seconds} onResume={() => setPaused(false)} onEnd={end} />}
    />
  );
}

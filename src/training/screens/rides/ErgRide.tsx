import { useMemo } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { ErgSession } from "../../workouts/rides/ergSession";
import { PauseDialog } from "../frame/PauseDialog";
import { PowerHero } from "../frame/PowerHero";
import { RideChart } from "../frame/RideChart";
import { CadenceTile, DistanceTile, ftpShareText, HeartRateTile, MetricTile, SpeedTile } from "../frame/tiles";
import { TrainingRideLayout } from "../frame/TrainingRideLayout";
import { useSession } from "../frame/useSession";
import type { TrainingResult } from "../trainingResult";

/** The trainer holds the watts that the rider chooses. */
export function ErgRide({ onDone }: { onDone: (result: TrainingResult) => void }) {
  const title = translate("ERG-Fahrt");
  const { session, hub, samples, power3sW, paused, setPaused, end } = useSession(
    { kind: "free", title },
    { create: (own) => new ErgSession(own), onDone },
  );
  const { ftpW } = hub.settings;
  const seconds = samples.length;
  const workKj = useMemo(
    () => samples.slice(0, seconds).reduce((sum, { powerW }) => sum + powerW, 0) / 1000,
    [samples, seconds],
  );
  return (
    <TrainingRideLayout
      title={title}
      elapsedS={seconds}
      left={
        <PowerHero powerW={power3sW} ftpW={ftpW} targetW={session.watts} extra={ftpShareText(session.watts / ftpW)} />
      }
      right={
        <>
          <MetricTile
            label={translate("Zielleistung")}
            value={formatNumber(session.watts)}
            unit="W"
            sub={translate("▲▼ 5 W · ◀▶ 25 W")}
            tone="accent"
          />
          <CadenceTile />
          <HeartRateTile />
          <SpeedTile />
          <DistanceTile samples={samples} />
          <MetricTile label={translate("Arbeit")} value={formatNumber(workKj)} unit="kJ" />
        </>
      }
      chart={<RideChart samples={samples} targets={session.targets} />}
      hints={[
        ["▲▼", translate("± 5 W")],
        ["◀▶", translate("± 25 W")],
        ["B", translate("Pause")],
      ]}
      pauseDialog={paused && <PauseDialog elapsedS={seconds} onResume={() => setPaused(false)} onEnd={end} />}
    />
  );
}

import { translate, translateFormat } from "../../../i18n/translate";
import { FreeSession } from "../../workouts/rides/freeSession";
import { PauseDialog } from "../frame/PauseDialog";
import { PowerHero } from "../frame/PowerHero";
import { RideChart } from "../frame/RideChart";
import {
  CadenceTile,
  DistanceTile,
  ftpShareText,
  GradeTile,
  HeartRateTile,
  MetricTile,
  SpeedTile,
} from "../frame/tiles";
import { TrainingRideLayout } from "../frame/TrainingRideLayout";
import { useSession } from "../frame/useSession";
import type { TrainingResult } from "../trainingResult";

/** The rider shifts and chooses the grade. */
export function FreeRide({ onDone }: { onDone: (result: TrainingResult) => void }) {
  const title = translate("Freie Fahrt");
  const { session, hub, samples, power3sW, paused, setPaused, end } = useSession(
    { kind: "free", title },
    { create: (own) => new FreeSession(own), onDone },
  );
  const { ftpW } = hub.settings;
  return (
    <TrainingRideLayout
      title={title}
      elapsedS={samples.length}
      left={<PowerHero powerW={power3sW} ftpW={ftpW} targetW={null} extra={ftpShareText(power3sW / ftpW)} />}
      right={
        <>
          <GradeTile gradePct={session.gradePct} />
          <MetricTile
            label={translate("Gang")}
            value={String(hub.gear + 1)}
            sub={translateFormat("von {n}", { n: hub.drivetrain.gears.length })}
          />
          <CadenceTile />
          <HeartRateTile />
          <SpeedTile />
          <DistanceTile samples={samples} />
        </>
      }
      chart={<RideChart samples={samples} />}
      hints={[
        ["▲▼", translate("Steigung")],
        ["⇅", translate("Schalten")],
        ["B", translate("Pause")],
      ]}
      pauseDialog={paused && <PauseDialog elapsedS={samples.length} onResume={() => setPaused(false)} onEnd={end} />}
    />
  );
}

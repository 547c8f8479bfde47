import { useEffect } from "react";
import { playCuesAlone } from "../../../audio/ride/cues/cuesAlone";
import { fxLevelStore } from "../../../core/feedback/fxLevel";
import { roundTo } from "../../../core/numbers";
import { translate, translateFormat } from "../../../i18n/translate";
import { MomentChips } from "../../../ui/moments/MomentChips";
import { useFxLevel } from "../../../ui/useFxLevel";
import { formatDuration } from "../../analysis/rideTexts";
import { WorkoutChart } from "../../charts/WorkoutChart";
import type { Workout } from "../../records";
import { stepKindName } from "../../workouts/names";
import { WorkoutSession } from "../../workouts/rides/workoutSession";
import { stepZone } from "../../workouts/steps";
import { CountdownBadge } from "../frame/CountdownBadge";
import { PauseDialog } from "../frame/PauseDialog";
import { PowerHero } from "../frame/PowerHero";
import { StepCard } from "../frame/StepCard";
import { stepSummary } from "../frame/stepSummary";
import { CadenceTile, DistanceTile, ftpShareText, HeartRateTile, MetricTile, SpeedTile } from "../frame/tiles";
import { TrainingRideLayout } from "../frame/TrainingRideLayout";
import { useHoldToSkip } from "../frame/useHoldToSkip";
import { useSession } from "../frame/useSession";
import type { TrainingResult } from "../trainingResult";

interface Props {
  workout: Workout;
  /** Whether the rider shifts in sprints instead of following the trainer. */
  sprintsFree: boolean;
  onDone: (result: TrainingResult) => void;
}

export function WorkoutRide({ workout, sprintsFree, onDone }: Props) {
  const [fxLevel] = useFxLevel();
  const title = workout.name();
  const { session, hub, samples, power3sW, paused, setPaused, end } = useSession(
    { kind: "workout", title, routeId: workout.id },
    {
      create: (own) => new WorkoutSession(own, workout, sprintsFree, () => fxLevelStore.level),
      onDone,
    },
  );
  const {
    ftpW,
    fxVolume,
    limits: { maxWatt },
  } = hub.settings;
  useEffect(() => (paused ? undefined : playCuesAlone(fxVolume)), [paused, fxVolume]);
  const skip = () => {
    if (session.skip()) end();
  };
  const { isHeld, hold } = useHoldToSkip(skip, !paused);

  const { player, interval, watts, isFreeSprint } = session;
  const { seg, next, scale } = player;
  const coming = next && stepSummary(next, ftpW, { scale, maxWatt });
  // Share of the FTP as planned, unless the rider's limits have changed the watts.
  const ftpShare = watts === player.targetW(ftpW) ? player.planFraction * scale : (watts ?? 0) / ftpW;
  return (
    <TrainingRideLayout
      title={title}
      elapsedS={samples.length}
      left={
        <>
          <StepCard
            zone={stepZone(seg)}
            name={stepKindName(seg.kind)}
            count={
              interval === null ? undefined : translateFormat("{n} von {m}", { n: interval, m: session.intervals })
            }
            remainingS={player.segRemainingS}
            note={coming ? `${translate("Danach")}: ${coming}` : translate("Letzter Abschnitt")}
            countdown={<CountdownBadge n={session.countdown} what={coming} zone={next && stepZone(next)} />}
          />
          <PowerHero
            powerW={power3sW}
            ftpW={ftpW}
            targetW={watts}
            extra={
              isFreeSprint ? <b className="tone-high">{translate("Vollgas, frei schalten")}</b> : ftpShareText(ftpShare)
            }
          />
        </>
      }
      right={
        <>
          <MetricTile
            label={translate("Intensität")}
            value={String(roundTo(scale * 100))}
            unit="%"
            sub={translate("▲▼ ± 5 %")}
            tone={scale === 1 ? undefined : "accent"}
          />
          <CadenceTile step={seg} />
          <HeartRateTile />
          <MetricTile label={translate("Rest gesamt")} value={formatDuration(Math.ceil(player.remainingS))} />
          <SpeedTile />
          <DistanceTile samples={samples} />
        </>
      }
      chart={<WorkoutChart steps={workout.steps} position={player.posS} scale={scale} trace={session.trace} big />}
      hints={[
        ["▲▼", translate("Intensität")],
        ["▶", translate("halten: überspringen")],
        ["B", translate("Pause")],
      ]}
      holding={isHeld}
      onHold={hold}
      overlay={<MomentChips moment={session.moment} level={fxLevel} held={paused} />}
      pauseDialog={
        paused && (
          <PauseDialog
            elapsedS={samples.length}
            onEnd={end}
            onResume={() => setPaused(false)}
            onSkip={() => {
              setPaused(false);
              skip();
            }}
          />
        )
      }
    />
  );
}

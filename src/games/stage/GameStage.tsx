import { memo, useEffect, useLayoutEffect, useRef, useState } from "react";
import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { gameImageUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import { usePageTitle } from "../../ui/usePageTitle";
import { useHubValue } from "../../ui/useTrainerHub";
import type { GameDefinition } from "../records";
import { GameFrameLoop } from "./gameFrameLoop";
import { HowToCard } from "./HowToCard";
import { IntroCard } from "./IntroCard";
import { PauseCard } from "./PauseCard";
import { ResultCard } from "./ResultCard";
import { StageRun, type StageParts } from "./stageRun";
import { useStageControls } from "./useStageControls";
import "./stage.css";
import "./cards.css";

interface Props {
  def: GameDefinition;
  /** Back to the choice of games. */
  onLeave: () => void;
  parts?: Partial<StageParts>;
}

/** One game from its intro to the result, on the whole screen. Give it the game's id as its key. */
export const GameStage = memo(function GameStage({ def, onLeave, parts }: Props) {
  const [run] = useState(() => new StageRun(def, parts));
  const stageRef = useRef<HTMLElement>(null);
  const canvasRef = useRef<HTMLCanvasElement>(null);
  useRunNews(run);
  useStageControls(run, onLeave);
  usePageTitle(def.name());
  useEffect(() => {
    const loop = new GameFrameLoop(stageRef.current!, canvasRef.current!, run);
    return () => loop.dispose();
  }, [run]);

  // A lost trainer pauses the game, and the card for the pause names it. Riders who go on without it aren't stopped
  // again.
  const isTrainerLost = useHubValue(({ trainer }) => trainer?.state === "reconnecting");
  useEffect(() => {
    if (isTrainerLost) run.pause();
  }, [run, isTrainerLost]);

  const { phase, howTo, result } = run;
  const isRiding = run.rideState === "riding";
  // While the rider plays, keys belong to the game, so no button keeps the focus.
  useLayoutEffect(() => {
    if (isRiding && document.activeElement instanceof HTMLElement) document.activeElement.blur();
  }, [isRiding]);

  return (
    <main className="g-stage night" ref={stageRef}>
      <Photo className="g-still" src={gameImageUrl(def.id)} />
      <canvas ref={canvasRef} role="img" aria-label={def.name()} />
      {isRiding && !def.ownSpeed && <SpeedBadge />}
      {isRiding && (
        <button
          type="button"
          className="g-pause-button"
          tabIndex={-1}
          aria-label={translate("Pause")}
          onClick={() => run.pause()}
        >
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M8.5 6v12M15.5 6v12" />
          </svg>
        </button>
      )}
      {phase === "intro" && <IntroCard run={run} onLeave={onLeave} />}
      {phase === "intro" && howTo && <HowToCard run={run} />}
      {phase === "paused" && <PauseCard run={run} />}
      {phase === "result" && result && <ResultCard run={run} result={result} onLeave={onLeave} />}
    </main>
  );
});

/** Opens the run, and renders the stage again with each of its changes. */
function useRunNews(run: StageRun): void {
  const [, redraw] = useState({});
  useLayoutEffect(() => {
    const stopListening = run.onChange.on(() => redraw({}));
    const close = run.open();
    return () => {
      stopListening();
      close();
    };
  }, [run]);
}

const SpeedBadge = () => (
  <p className="g-speed">
    <b>{useHubValue(({ live }) => formatNumber(live.speedMs * 3.6, 1))}</b> km/h
  </p>
);

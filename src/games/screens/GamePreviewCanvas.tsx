import { useEffect, useRef, useState } from "react";
import { trainerHub } from "../../core/trainerHub";
import { defaultGameConfig } from "../kit/defaultConfig";
import type { GameDefinition, GameSession } from "../records";
import { showPreview } from "./showPreview";

interface Props {
  def: GameDefinition;
  /** Whether the preview moves. */
  active: boolean;
  /** The preview is drawn anew whenever this changes. */
  theme: string;
}

/** Shows a game in the middle of a run. The run isn't stepped from here: what moves is up to the game's renderer. */
export function GamePreviewCanvas({ def, active, theme }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const run = useRef<GameSession>(null);
  const [fault, setFault] = useState<{ error: unknown }>();
  // Frames are drawn outside of React's rendering, so their errors are thrown here again for the error boundary.
  if (fault) throw fault.error;
  useEffect(() => {
    const openRun = () =>
      (run.current ??= def.preview({ ...defaultGameConfig, ftpW: trainerHub.settings.ftpW, seed: 7 }));
    return showPreview(canvas.current!, openRun, active, (error) => setFault({ error }));
  }, [def, active, theme]);
  return <canvas ref={canvas} aria-hidden="true" />;
}

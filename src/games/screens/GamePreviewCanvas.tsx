import { useEffect, useRef, useState } from "react";
import { trainerHub } from "../../core/trainerHub";
import { defaultGameConfig } from "../kit/defaultConfig";
import type { GameDefinition, GameSession } from "../records";
import { showPreview } from "./showPreview";

interface Props {
  def: GameDefinition;
  /** Whether it moves. */
  active: boolean;
  /** Drawn anew with each other one. */
  theme: string;
}

/** A game in the middle of a run that goes no further: what moves is its picture. */
export function GamePreviewCanvas({ def, active, theme }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const run = useRef<GameSession>(null);
  const [fault, setFault] = useState<{ error: unknown }>();
  // Frames are drawn apart from the component, where nobody would catch it.
  if (fault) throw fault.error;
  useEffect(() => {
    const openRun = () =>
      (run.current ??= def.preview({ ...defaultGameConfig, ftpW: trainerHub.settings.ftpW, seed: 7 }));
    return showPreview(canvas.current!, openRun, active, (error) => setFault({ error }));
  }, [def, active, theme]);
  return <canvas ref={canvas} aria-hidden="true" />;
}

import { memo } from "react";
import type { GameDefinition } from "../records";

interface Props {
  def: GameDefinition;
  /** Back to the choice of games. */
  onLeave: () => void;
}

/** One game from its intro to the result, on the whole screen. Give it the game's id as its key. */
export const GameStage = memo(function GameStage({ def }: Props) {
  return <main className="g-stage"><canvas aria-label={def.name()} /></main>;
});

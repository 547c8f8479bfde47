import { useCallback, useLayoutEffect, useRef, useState } from "react";
import { GameStage } from "../stage/GameStage";
import { gameCatalog } from "./gameCatalog";
import { GamePicker } from "./GamePicker";

/** The mini-games: first the choice, then the game. */
export function GamesScreen({ onExit }: { onExit: () => void }) {
  const [picked, setPicked] = useState<string>();
  const [lastPicked, setLastPicked] = useState<string>();
  const pickedAtPx = useRef(0);
  const newestExit = useRef(onExit);
  useLayoutEffect(() => {
    newestExit.current = onExit;
  });

  const exit = useCallback(() => newestExit.current(), []);
  const leave = useCallback(() => setPicked(undefined), []);
  const pick = useCallback((id: string) => {
    pickedAtPx.current = scrollY;
    setPicked(id);
    setLastPicked(id);
  }, []);
  // Scrolls the tiles back to where they were: a game's stage has nothing to scroll, so they would begin at the top.
  useLayoutEffect(() => {
    if (picked === undefined) scrollTo({ top: pickedAtPx.current, behavior: "instant" });
  }, [picked]);

  const def = gameCatalog.find(({ id }) => id === picked);
  return def ? (
    <GameStage key={def.id} def={def} onLeave={leave} />
  ) : (
    <GamePicker onPick={pick} onExit={exit} focusId={lastPicked} />
  );
}

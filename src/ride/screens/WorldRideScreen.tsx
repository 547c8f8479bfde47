import { useEffect, useEffectEvent, useState } from "react";
import { useSimulator } from "../../devices/useSimulator";
import { pushBackHandler } from "../../ui/navigation/backStack";
import { pageFocus } from "../../ui/navigation/focus";
import { routeEntryById } from "../../world/routes/catalog";
import { loadWorldSelection } from "../session/worldSelection";
import { RideView } from "../view/RideView";
import { useLandAhead, useRidesReady } from "../view/useRidesReady";
import type { SessionParts } from "../view/useRideSession";
import { RouteSelectScreen } from "./RouteSelectScreen";

/** The ride world: first the choice of a route, then the ride. */
export function WorldRideScreen({ onExit, parts }: { onExit: () => void; parts?: SessionParts }) {
  useRidesReady();
  const [mode, setMode] = useState<"select" | "ride">("select");
  const [selection, setSelection] = useState(loadWorldSelection);
  useLandAhead(mode === "select" ? routeEntryById(selection.routeId) : undefined);
  const simulator = useSimulator();
  const [rides, setRides] = useState(0);
  const start = () => {
    setRides(rides + 1);
    setMode("ride");
  };
  useSelectNavigation(mode === "select", onExit);

  if (mode === "ride")
    return <RideView key={rides} sel={selection} onLeave={() => setMode("select")} onRestart={start} parts={parts} />;
  return (
    <RouteSelectScreen
      state={selection}
      onChange={setSelection}
      onStart={start}
      onTest={simulator.connect}
      onExit={onExit}
      testing={simulator.state === "connecting"}
    />
  );
}

/**
 * Gives the focus to "start", or to the chosen route where "start" floats over the list. Going back leaves the screen.
 */
function useSelectNavigation(isShown: boolean, onExit: () => void): void {
  const exit = useEffectEvent(onExit);
  useEffect(() => {
    if (!isShown) return undefined;
    pageFocus.setNavigationEnabled(true);
    const button = document.querySelector<HTMLElement>(".rs-start .btn.primary");
    const card = document.querySelector<HTMLElement>(".rs-card[aria-pressed='true']");
    // On a phone the cards lie side by side: the chosen one moves into the middle.
    if (card?.parentElement)
      card.parentElement.scrollLeft = card.offsetLeft - (card.parentElement.clientWidth - card.offsetWidth) / 2;
    const first = button?.closest("[data-nav-cover]") ? card : button;
    first?.focus({ preventScroll: true });
    return pushBackHandler(() => {
      exit();
      return true;
    });
  }, [isShown]);
}

import { translate, translateAs } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { Section } from "../../ui/Section";
import { TopBar } from "../../ui/TopBar";
import { useMediaQuery } from "../../ui/useMediaQuery";
import { routeCatalog, routeEntryById, routePathFor } from "../../world/routes/catalog";
import { normalizeLaps, saveWorldSelection, type WorldSelection } from "../session/worldSelection";
import { useControlKinds } from "../view/controls";
import { ControlsTable } from "../view/ControlsTable";
import { RideOptions } from "./RideOptions";
import { RouteCard } from "./RouteCard";
import { RouteSummary } from "./RouteSummary";
import { StartPanel } from "./StartPanel";
import { useBestTimes } from "./useBestTimes";
import "./routeSelect.css";

interface Props {
  state: WorldSelection;
  onChange: (state: WorldSelection) => void;
  onStart: () => void;
  /** Connects simulated devices. */
  onTest: () => void;
  onExit: () => void;
  testing: boolean;
}

/** Screen on which riders choose a route and how to ride it. */
export function RouteSelectScreen({ state, onChange, onStart, onTest, onExit, testing }: Props) {
  const isWide = useMediaQuery("(min-width: 1200px) and (min-height: 600px)");
  const isLow = useMediaQuery("(max-height: 500px) and (min-aspect-ratio: 1/1) and (min-width: 640px)");
  const { keys } = useControlKinds();
  const route = routeEntryById(state.routeId) ?? routeCatalog[0];
  const laps = normalizeLaps(route, state.laps);
  const bests = useBestTimes(route.id, laps);
  const change = (more: Partial<WorldSelection>) => {
    const next = { ...state, ...more };
    saveWorldSelection(next);
    onChange(next);
  };
  const start = (
    <StartPanel
      route={route}
      laps={laps}
      isDocked={!isWide && !isLow}
      testing={testing}
      onStart={onStart}
      onTest={onTest}
    />
  );
  const isBeside = isWide || isLow;
  return (
    <div className={`app rs ${isWide ? "wide" : isLow ? "low" : "narrow"}`}>
      <AppBackdrop />
      <TopBar title={translate("Radwelt")} onBack={onExit} />
      <main className="rs-main">
        <Section id="rs-routes" title={translate("Strecke wählen")}>
          <div className="rs-cards" role="group" aria-label={translateAs("Strecke", "route")}>
            {routeCatalog
              .toSorted((a, b) => routePathFor(a).length - routePathFor(b).length)
              .map((entry, place) => (
                <RouteCard
                  key={entry.id}
                  route={entry}
                  place={place}
                  isChosen={entry === route}
                  bestS={bests.get(entry.id)}
                  onChoose={() => change({ routeId: entry.id, laps: normalizeLaps(entry, state.laps) })}
                />
              ))}
          </div>
        </Section>
        <aside className="rs-aside" data-nav-beside="">
          <RouteSummary route={route} laps={laps} bestS={bests.get(route.id)} />
          {isBeside && start}
        </aside>
        <RideOptions route={route} laps={laps} state={state} onChange={change} />
        <Section id="rs-controls" title={translateAs("Steuerung", "controls")}>
          <div className="card">
            {!keys && (
              <p>
                {translate(
                  "Ohne Controller: links oder rechts ins Bild halten zum Lenken, auf „Gang“ oben oder unten tippen zum Schalten. Die Ansicht wechselst du in der Pause.",
                )}
              </p>
            )}
            <ControlsTable collect={state.rings} erg pad keys={keys} />
          </div>
        </Section>
      </main>
      {!isBeside && start}
    </div>
  );
}

import type { ReactNode } from "react";
import { sleep } from "../core/sleep";
import { FaultGuard } from "../ui/FaultGuard";
import { HomeScreen } from "./home/HomeScreen";
import { FailedScreen } from "./late/FailedScreen";
import { lateScreen, type LateScreen } from "./late/lateScreen";
import type { ScreenId } from "./screenIds";

/** Loads a screen on which rides are chosen, and works out the roads of all routes before it opens. */
async function withRoads<T>(file: Promise<T>): Promise<T> {
  const [screen, { routePathsReady }] = await Promise.all([file, import("../world/routes/routePathsReady")]);
  await routePathsReady();
  return screen;
}

const screens: Record<Exclude<ScreenId, "home">, LateScreen> = {
  devices: lateScreen("Geräte", async () => (await import("../devices/screens/DevicesScreen")).DevicesScreen),
  training: lateScreen("Training", async () => (await import("../training/screens/TrainingScreen")).TrainingScreen),
  history: lateScreen("Verlauf", async () => (await import("../training/screens/HistoryScreen")).HistoryScreen),
  progress: lateScreen("Fortschritt", async () => (await import("../training/screens/ProgressScreen")).ProgressScreen),
  settings: lateScreen("Einstellungen", async () => (await import("./settings/SettingsScreen")).SettingsScreen),
  ride: lateScreen("Radwelt", async () => (await withRoads(import("../ride/screens/WorldRideScreen"))).WorldRideScreen),
  games: lateScreen("Minispiele", async () => (await import("../games/screens/GamesScreen")).GamesScreen),
  events: lateScreen(
    "Ausfahrten",
    async () => (await withRoads(import("../online/groups/screens/EventsScreen"))).EventsScreen,
  ),
  groups: lateScreen(
    "Gruppenfahrten",
    async () => (await withRoads(import("../online/groups/screens/GroupRidesScreen"))).GroupRidesScreen,
  ),
};

/**
 * Fetches all screens one after the other, whenever the page has nothing else to do. From then on, they open even
 * without a connection to the server.
 */
export async function fetchScreens(): Promise<void> {
  for (const { fetch } of Object.values(screens)) {
    await new Promise<void>((next) => {
      if (typeof requestIdleCallback === "function") requestIdleCallback(() => next());
      else void sleep(200).then(next);
    });
    // A screen that can't be fetched now is fetched when the rider opens it.
    await fetch().catch(() => {});
  }
}

interface Props {
  screen: ScreenId;
  go: (screen: ScreenId) => void;
  goHome: () => void;
  news?: ReactNode;
}

export function ScreenRouter({ screen, go, goHome, news }: Props) {
  if (screen === "home") {
    return (
      <FaultGuard instead={<FailedScreen title="Tarnwell" />}>
        <HomeScreen go={go} onEvents={() => go("events")} news={news} />
      </FaultGuard>
    );
  }
  const { Screen } = screens[screen];
  return <Screen onExit={goHome} go={go} />;
}

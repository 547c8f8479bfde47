import { lazy, Suspense, type ComponentType, type ReactNode } from "react";
import type { TextKey } from "../i18n/translate";
import { AppBackdrop } from "../ui/AppBackdrop";
import { HomeScreen } from "./home/HomeScreen";
import type { ScreenId } from "./screenIds";
import { UnfinishedScreen } from "./UnfinishedScreen";

type Screen = ComponentType<{ onExit: () => void }>;

const unfinished = (title: TextKey): Screen => ({ onExit }) => <UnfinishedScreen title={title} onExit={onExit} />;

/** Each comes in a file of its own, so that the home screen is there at once. */
const screens: Record<Exclude<ScreenId, "home">, Screen> = {
  devices: lazy(async () => ({ default: (await import("../devices/screens/DevicesScreen")).DevicesScreen })),
  settings: lazy(async () => ({ default: (await import("./settings/SettingsScreen")).SettingsScreen })),
  ride: lazy(async () => ({ default: (await import("../ride/screens/WorldRideScreen")).WorldRideScreen })),
  games: unfinished("Minispiele"),
  training: lazy(async () => ({ default: (await import("../training/screens/TrainingScreen")).TrainingScreen })),
  history: lazy(async () => ({ default: (await import("../training/screens/HistoryScreen")).HistoryScreen })),
  events: unfinished("Ausfahrten"),
  groups: unfinished("Gruppenfahrten"),
  progress: lazy(async () => ({ default: (await import("../training/screens/ProgressScreen")).ProgressScreen })),
};

interface Props { screen: ScreenId; go: (screen: ScreenId) => void; goHome: () => void; news?: ReactNode }

export function ScreenRouter({ screen, go, goHome, news }: Props) {
  if (screen === "home") return <HomeScreen go={go} onEvents={() => go("events")} news={news} />;
  const Shown = screens[screen];
  return <Suspense fallback={<div className="app"><AppBackdrop /></div>}><Shown onExit={goHome} /></Suspense>;
}

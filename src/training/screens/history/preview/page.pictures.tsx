// History and progress with made-up rides, without an account:
// /app/src/training/screens/history/preview/?rides=60&screen=progress&theme=light
import { StrictMode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { loadSettings } from "../../../../core/settings";
import { trainerHub } from "../../../../core/trainerHub";
import { currentLanguage } from "../../../../i18n/translate";
import { installNavigation } from "../../../../ui/navigation/navigation";
import { NavHintBar } from "../../../../ui/popups/NavHintBar";
import "../../../../ui/styles/index.css";
import { ProgressSummary } from "../../../progress/ProgressSummary";
import { ProgressToast } from "../../../progress/ProgressToast";
import { badgeCatalog } from "../../../progress/badges";
import { levelInfo, pointsBreakdown } from "../../../progress/points";
import { progressStore } from "../../../progress/progressStore";
import { HistoryScreen } from "../../HistoryScreen";
import { ProgressScreen } from "../../ProgressScreen";
import { rideMadeUpRides } from "./madeUpRides.pictures";

const wanted = new URLSearchParams(location.search);

/** What a finish card says after a good ride. */
function Award() {
  const segs = [
    { key: "a", kind: "sprint", timeS: 41.2, prevS: 42.5, best: true, place: 1, of: 3 },
    { key: "b", kind: "kom", timeS: 612.4, prevS: null, best: true, place: 2, of: 3 },
  ] as const;
  const { total, parts } = pointsBreakdown({
    id: "1",
    at: 0,
    kind: "world",
    title: "",
    durationS: 3000,
    distM: 23_460,
    ascentM: 300,
    segs: [...segs],
    jerseys: ["sprint"],
    done: { route: true },
  });
  const holders = [
    { kind: "sprint", id: "self", name: "Mia", timeS: 41.2, me: true },
    { kind: "kom", id: "x", name: "Jonas", timeS: 588.1, me: false },
  ] as const;
  const badges = badgeCatalog.slice(0, 2);
  return (
    <div className="app">
      <div className="card" style={{ marginTop: "7rem" }}>
        <ProgressSummary
          award={{ points: total, parts, before: levelInfo(300), after: levelInfo(300 + total), segs, holders, badges }}
        />
      </div>
    </div>
  );
}

function Preview() {
  useEffect(() => {
    trainerHub.applySettings({ ...loadSettings(), ftpW: 240 });
    const stopNavigation = installNavigation();
    if (wanted.has("toast"))
      progressStore.unlocked.emit(
        wanted.get("toast") === "level" ? { type: "level", level: 7 } : { type: "badge", badge: badgeCatalog[0] },
      );
    return stopNavigation;
  }, []);
  const screen = wanted.get("screen");
  return (
    <>
      {screen === "award" ? (
        <Award />
      ) : screen === "progress" ? (
        <ProgressScreen onExit={() => {}} />
      ) : (
        <HistoryScreen onExit={() => {}} />
      )}
      <NavHintBar />
      <ProgressToast />
    </>
  );
}

document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = wanted.get("theme") ?? "system";
await rideMadeUpRides(Number(wanted.get("rides") ?? 0));
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Preview />
  </StrictMode>,
);

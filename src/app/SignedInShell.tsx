import { useCallback, useEffect, useLayoutEffect, useState } from "react";
import { onOnlineSignIn } from "../account/session/accountSession";
import { menuMusic } from "../audio/menuMusic";
import { loadSettings } from "../core/settings";
import { trainerHub } from "../core/trainerHub";
import { hasPendingLink, onPendingLink } from "../online/groups/links";
import { awardLostRide, awardSavedRides } from "../training/progress/awardSavedRides";
import { followProgressElsewhere } from "../training/progress/progressStore";
import { ProgressToast } from "../training/progress/ProgressToast";
import { saveLostRides } from "../training/record/lostRides";
import { rideSaved } from "../training/record/rideHistory";
import { refreshStravaLink, startStrava } from "../training/strava/strava";
import { findWorkout } from "../training/workouts/library";
import { workoutDurationS } from "../training/workouts/steps";
import { FaultGuard } from "../ui/FaultGuard";
import { pushBackHandler } from "../ui/navigation/backStack";
import { pageFocus } from "../ui/navigation/focus";
import { changeSettings, useSettings } from "../ui/useSettings";
import { installAccountSync } from "./accountSync";
import { BackEntry } from "./backEntry";
import { StoredRide } from "./home/StoredRide";
import type { ScreenId } from "./screenIds";
import { ScreenRouter } from "./ScreenRouter";

/** The program of one signed-in rider: the screens, and the ways back home. */
export function SignedInShell({ riderName }: { riderName: string }) {
  const [screen, setScreen] = useState<ScreenId>(() => (hasPendingLink() ? "groups" : "home"));
  const [storedRide, setStoredRide] = useState<"saved" | "interrupted">();
  const goHome = useCallback(() => setScreen("home"), []);

  useEffect(() => {
    // Signing in may have switched to this account's own settings.
    trainerHub.applySettings(loadSettings());
    const stopSync = installAccountSync();
    // Invitations open only from the home screen. Elsewhere the rider is busy, and the link waits.
    const stopLinks = onPendingLink(() => setScreen((shown) => (shown === "home" ? "groups" : shown)));
    const stopAwards = awardSavedRides((routeId) => {
      const workout = findWorkout(routeId);
      return workout ? workoutDurationS(workout.steps) : null;
    });
    const stopProgress = followProgressElsewhere();
    const stopStrava = startStrava(() => setScreen((shown) => (shown === "home" ? "settings" : shown)));
    const stopSignIns = onOnlineSignIn(refreshStravaLink);
    // Lost rides are saved only now, when everything that reacts to saved rides is listening.
    saveLostRides(awardLostRide).then((count) => {
      if (count > 0) setStoredRide("interrupted");
    }, console.warn);
    const stopNews = rideSaved.on(() => setStoredRide((before) => before ?? "saved"));
    return () => {
      stopNews();
      stopSignIns();
      stopStrava();
      stopProgress();
      stopAwards();
      stopLinks();
      stopSync();
    };
  }, []);

  const isNamed = useSettings().riderName === riderName;
  useEffect(() => {
    if (!isNamed) changeSettings({ riderName });
  }, [isNamed, riderName]);

  useEffect(() => {
    if (screen !== "ride") return undefined;
    menuMusic()?.hold("fahrt", true);
    return () => menuMusic()?.hold("fahrt", false);
  }, [screen]);

  useWayHome(screen === "home", goHome);
  // Scrolls to the top before the new screen is painted.
  useLayoutEffect(() => pageFocus.scroll.toTop(), [screen]);

  const go = (next: ScreenId) => {
    setScreen(next);
    setStoredRide(undefined);
  };
  const news = storedRide && <StoredRide isInterrupted={storedRide === "interrupted"} onOpen={() => go("history")} />;
  return (
    <>
      <ScreenRouter screen={screen} go={go} goHome={goHome} news={news} />
      <FaultGuard>
        <ProgressToast />
      </FaultGuard>
    </>
  );
}

/** Back leads home from every screen: by controller, key, browser and phone alike. */
function useWayHome(isHome: boolean, goHome: () => void): void {
  const [back] = useState(() => new BackEntry());
  useEffect(() => {
    history.scrollRestoration = "manual";
    return back.listen();
  }, [back]);
  useEffect(() => back.showScreen(isHome), [back, isHome]);

  // A layout effect runs before the ordinary ones of the screen, whose own handlers are newer then and asked first.
  useLayoutEffect(
    () =>
      isHome
        ? undefined
        : pushBackHandler(() => {
            goHome();
            return true;
          }),
    [isHome, goHome],
  );
}

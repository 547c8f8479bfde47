import { useEffect, useState, type ComponentType } from "react";
import { translate, type TextKey } from "../../i18n/translate";
import { FaultGuard } from "../../ui/FaultGuard";
import type { ScreenId } from "../screenIds";
import { FailedScreen } from "./FailedScreen";
import { LoadingScreen } from "./LoadingScreen";

interface Ways {
  onExit: () => void;
  go?: (screen: ScreenId) => void;
}
export type Screen = ComponentType<Ways>;

export interface LateScreen {
  Screen: Screen;
  /** Loads the screen's code ahead, so that it opens at once later on, even if the server is away by then. */
  fetch: () => Promise<void>;
}

/**
 * Stylesheets that could not be loaded and are to be requested again. Vite's loader asks for each only once, so the
 * screen would otherwise open without its styles the next time.
 */
const lostSheets = new Set<HTMLLinkElement>();
addEventListener(
  "error",
  ({ target }) => {
    if (target instanceof HTMLLinkElement && target.rel === "stylesheet") lostSheets.add(target);
  },
  { capture: true },
);

async function renewSheets(): Promise<void> {
  await Promise.all(
    [...lostSheets].map(
      (lost) =>
        new Promise((resolve, reject) => {
          const again = lost.cloneNode() as HTMLLinkElement;
          again.onload = resolve;
          again.onerror = reject;
          lost.replaceWith(again);
          lostSheets.delete(lost);
        }),
    ),
  );
}

/**
 * A screen whose code is loaded by itself, so that the home screen needn't wait for it. Its top bar is there from the
 * first moment, whatever becomes of the rest.
 */
export function lateScreen(title: TextKey, load: () => Promise<Screen>): LateScreen {
  let Loaded: Screen | undefined;
  const fetch = async () => {
    if (Loaded) return;
    await renewSheets();
    Loaded = await load();
  };

  function Screen({ onExit, go }: Ways) {
    const [state, setState] = useState<"coming" | "here" | "failed">(Loaded ? "here" : "coming");
    // Loading is tried again each time the rider opens the screen.
    useEffect(() => {
      fetch().then(
        () => setState("here"),
        (error: unknown) => {
          console.warn("Bildschirm laden", error);
          setState("failed");
        },
      );
    }, []);
    const failed = <FailedScreen title={translate(title)} onExit={onExit} />;
    if (state === "failed") return failed;
    if (!Loaded) return <LoadingScreen title={translate(title)} onExit={onExit} />;
    return (
      <FaultGuard instead={failed}>
        <Loaded onExit={onExit} go={go} />
      </FaultGuard>
    );
  }
  return { Screen, fetch };
}

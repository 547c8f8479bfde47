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
  /** Gets its file, so that it opens at once later on, whether the service still runs or not. */
  fetch: () => Promise<void>;
}

/** Sheets that could not be fetched. The build's loader asks for each only once: the next time, the screen would come without its looks. */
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

/** A screen in a file of its own: home needn't wait for it. Its top bar stands from the first moment, whatever becomes of the rest. */
export function lateScreen(title: TextKey, load: () => Promise<Screen>): LateScreen {
  let Loaded: Screen | undefined;
  const fetch = async () => {
    if (Loaded) return;
    await renewSheets();
    Loaded = await load();
  };

  function Screen({ onExit, go }: Ways) {
    const [state, setState] = useState<"coming" | "here" | "failed">(Loaded ? "here" : "coming");
    // Tried anew each time that the rider comes here.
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

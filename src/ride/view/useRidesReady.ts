import { useEffect } from "react";
import type { RouteEntry } from "../../world/records";
import { openWorkshop } from "../../world/workshop/openWorkshop";
import { surveyWorld } from "../../world/workshop/surveyWorld";
import { landAhead } from "../session/landAhead";

/** For screens where rides are chosen: has made ready what all rides show. */
export function useRidesReady(): void {
  useEffect(() => {
    void openWorkshop();
  }, []);
}

/** Lays out the land of the next ride. Give its route while the rider looks at it, or waits for the start. */
export function useLandAhead(chosen: RouteEntry | undefined): void {
  // The ride that begins on it takes the land with it.
  useEffect(() => {
    if (chosen) landAhead.choose(chosen, surveyWorld);
  }, [chosen]);
  useEffect(() => () => landAhead.drop(), []);
}

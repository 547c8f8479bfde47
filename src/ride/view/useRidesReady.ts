import { useEffect } from "react";
import type { RouteEntry } from "../../world/records";
import { openWorkshop } from "../../world/workshop/openWorkshop";
import { surveyWorld } from "../../world/workshop/surveyWorld";
import { landAhead } from "../session/landAhead";

/** Prepares what all rides have in common. For screens on which rides are chosen. */
export function useRidesReady(): void {
  useEffect(() => {
    void openWorkshop();
  }, []);
}

/** Lays out the land of the next ride. Give its route while the rider looks at it, or waits for the start. */
export function useLandAhead(chosen: RouteEntry | undefined): void {
  // When nothing is chosen any more, the land stays: a ride that begins on it takes it over.
  useEffect(() => {
    if (chosen) landAhead.choose(chosen, surveyWorld);
  }, [chosen]);
  useEffect(() => () => landAhead.drop(), []);
}

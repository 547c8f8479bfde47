import { use, useEffect } from "react";
import type { RouteEntry } from "../../world/records";
import { routePathsReady } from "../../world/routes/routePathsReady";
import { openWorkshop } from "../../world/workshop/openWorkshop";
import { surveyWorld } from "../../world/workshop/surveyWorld";
import { landAhead } from "../session/landAhead";

/** For screens where rides are chosen: waits for the roads, and has made ready what the next ride will show. Give the route while it is being looked at. */
export function useRidesReady(chosen?: RouteEntry): void {
  use(routePathsReady());
  useEffect(() => { void openWorkshop(); }, []);
  // The ride that begins on it takes the land with it.
  useEffect(() => { if (chosen) landAhead.choose(chosen, surveyWorld); }, [chosen]);
  useEffect(() => () => landAhead.drop(), []);
}

import { sleep } from "../../core/sleep";
import { routeCatalog, routePathFor } from "./catalog";

let ready: Promise<void> | undefined;

/** Builds the paths of all routes, one after the other, so that the page never waits for all of them at once. */
export const routePathsReady = (): Promise<void> =>
  (ready ??= (async () => {
    for (const route of routeCatalog) {
      routePathFor(route);
      await sleep(0);
    }
  })());

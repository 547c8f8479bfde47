import type { RouteLandmarkKind } from "./placedLandmark";

/** Kinds with a model of their own, each built by its file in `../builders/`. Rides have no others, and no gap where one would stand. */
export const builtKinds = ["burg", "leuchtturm", "windmuehle", "felsbogen", "aussichtspunkt", "passschild", "steinkreuz", "tunnelportal", "fischerhafen", "steinbruecke", "wehr", "holzkirche", "eisstockbahn", "lawinengalerie", "stuetzmauer", "hafenmole", "marktplatz"] as const satisfies readonly RouteLandmarkKind[];

export type BuiltKind = typeof builtKinds[number];

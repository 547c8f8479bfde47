import type { GameScript } from "./gameScript";

/** All games that have a rider for tests and pictures, by their ids. */
export const gameScripts: ReadonlyMap<string, GameScript> = new Map(
  Object.values(import.meta.glob<GameScript>("../*/scriptedRider.ts", { eager: true, import: "default" })).map(
    (script) => [script.def.id, script],
  ),
);

import { avalancheGame } from "../avalanche/avalancheGame";
import { beatGame } from "../beat/beatGame";
import { flightGame } from "../flight/flightGame";
import type { GameDefinition } from "../records";
import { sprintGame } from "../sprint/sprintGame";

/** As riders see them, from the first tile to the last. */
export const gameCatalog: readonly GameDefinition[] = [flightGame, sprintGame, beatGame, avalancheGame];

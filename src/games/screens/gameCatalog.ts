import { avalancheGame } from "../avalanche/avalancheGame";
import { beatGame } from "../beat/beatGame";
import { flightGame } from "../flight/flightGame";
import type { GameDefinition } from "../records";
import { sprintGame } from "../sprint/sprintGame";

/** All games in the order of their tiles. */
export const gameCatalog: readonly GameDefinition[] = [flightGame, sprintGame, beatGame, avalancheGame];

import type { GameScript } from "../preview/gameScript";
import { createGameSession } from "../stage/gameSession";
import { sprintGame } from "./sprintGame";
import { createSprint, sprintLogic } from "./sprintRules";
import { createSprinter } from "./sprinter";
import { summarizeSprint } from "./sprintSummary";
import { createSprintRenderer } from "./track/sprintRenderer";

export default {
  def: sprintGame,
  open: (cfg) => {
    const state = createSprint(cfg);
    const session = createGameSession(sprintLogic, createSprintRenderer(), cfg, summarizeSprint, state);
    const ride = createSprinter({ power: 0.95, kick: 1.3, shifts: "keen", drafts: true, boostAtM: 80 });
    return { session, ride: (input) => ride(state, input, session.action) };
  },
  stills: { lights: 2.7, wheel: 20.5, kick: 26, photo: 35.5, results: 39 },
  films: {
    start: { tag: "go", beforeS: 0.4, lastsS: 2.4 },
    pullOut: { tag: "sling", beforeS: 0.6, lastsS: 2 },
    line: { tag: "finish", nth: 2, beforeS: 0.8, lastsS: 3 },
  },
} satisfies GameScript;

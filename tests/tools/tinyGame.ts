import type { GameScript } from "../../src/games/preview/gameScript";
import type {
  GameConfig,
  GameDefinition,
  GameLogic,
  GameRenderer,
  GameState,
  GameSummary,
} from "../../src/games/records";
import { createGameSession } from "../../src/games/stage/gameSession";

interface TinyState extends GameState {
  distanceM: number;
  jumps: number;
  gradePct: number;
  lengthM: number;
}

const gateM = 100;
const event = { x: 0, y: 0, vibrateMs: 0 };

/** A minimal game for tests: ride past gates, jump when you like. Each metre gives ten points, each jump fifty. */
export const tinyLogic: GameLogic<TinyState> = {
  create: (cfg) => ({
    t: 0,
    over: false,
    score: 0,
    events: [{ ...event, kind: "info", tag: "gear", value: 5 }],
    distanceM: 0,
    jumps: 0,
    gradePct: 2,
    lengthM: { easy: 200, medium: 300, hard: 400 }[cfg.difficulty],
  }),
  step(state, { powerW }, dt) {
    if (state.over) return;
    state.t += dt;
    const before = state.distanceM;
    state.distanceM += (powerW / 20) * dt;
    state.score = state.distanceM * 10 + state.jumps * 50;
    state.gradePct = 2 + Math.floor(state.distanceM / gateM);
    if (Math.floor(state.distanceM / gateM) > Math.floor(before / gateM))
      state.events.push({ ...event, kind: "good", tag: "gate", vibrateMs: 60 });
    state.over = state.distanceM >= state.lengthM;
  },
  action(state, name) {
    if (name !== "confirm") return;
    state.jumps++;
    state.events.push({ ...event, kind: "info", tag: "jump" });
  },
  target: ({ gradePct }) => ({ kind: "ride", gradePct }),
};

const summarize = ({ t, jumps }: TinyState): GameSummary => ({
  title: "Durchgefahren!",
  stats: [
    { label: "Zeit", value: `${t.toFixed(1)} s` },
    { label: "Sprünge", value: String(jumps) },
    { label: "Beste Kombo", value: "17" },
    { label: "Windschatten", value: "212 m" },
    { label: "Ringe getroffen", value: "98 %" },
  ],
  stars: Math.min(3, 1 + jumps),
  note: "Tipp: Fahr dicht hinter einen Gegner und scher dann aus. Das gibt Schwung.",
});

function tinyRenderer(): GameRenderer<TinyState> {
  let flash = 0;
  return {
    event({ tag }) {
      if (tag === "gate") flash = 1;
    },
    draw(ctx, { distanceM }, { w, h, dark, time, dt, aheadS }) {
      flash = Math.max(0, flash - 2 * dt);
      const sky = ctx.createLinearGradient(0, 0, 0, h);
      sky.addColorStop(0, dark ? "#0b1e3a" : "#4aa6d6");
      sky.addColorStop(1, dark ? "#27496d" : "#f7dfb8");
      ctx.fillStyle = sky;
      ctx.fillRect(0, 0, w, h);
      ctx.fillStyle = dark ? "#14342f" : "#4c8a55";
      ctx.fillRect(0, 0.7 * h, w, 0.3 * h);
      ctx.fillStyle = `rgb(255 ${140 + 100 * flash} 60)`;
      for (let x = 0.35 * w - (((distanceM + 12 * aheadS) % 20) * w) / 40; x < w; x += w / 2)
        ctx.fillRect(x, 0.35 * h, 0.02 * w, 0.4 * h);
      ctx.beginPath();
      ctx.arc(0.3 * w, 0.68 * h + Math.sin(time * 6) * 0.01 * h, 0.04 * h, 0, 2 * Math.PI);
      ctx.fill();
    },
  };
}

const open = (cfg: GameConfig, state?: TinyState) =>
  createGameSession(tinyLogic, tinyRenderer(), cfg, summarize, state);

export const tinyGame: GameDefinition = {
  id: "flight",
  name: () => "Torfahrt",
  tagline: () => "Fahr durch alle Tore.",
  goal: () => "Komm so weit du kannst.",
  howTo: () => [
    { keys: ["Treten"], text: "Fährt" },
    { keys: ["A"], text: "Springt" },
    { keys: ["←", "→"], text: "Nichts, aber es fühlt sich gut an" },
    { keys: ["Y"], text: "Ruft dir zu" },
    { keys: ["B"], text: "Hält an" },
  ],
  diffHint: (difficulty) => `Eine Strecke, die ${difficulty} ist`,
  create: (cfg) => open(cfg),
  preview: (cfg) => open(cfg, { ...tinyLogic.create(cfg), distanceM: 40, events: [] }),
};

export const tinyScript: GameScript = {
  def: tinyGame,
  open(cfg) {
    const session = tinyGame.create(cfg);
    return {
      session,
      ride(input) {
        input.powerW = 200;
      },
    };
  },
  stills: { start: 2 },
  films: { gate: { tag: "gate", beforeS: 0.5, lastsS: 1 } },
};

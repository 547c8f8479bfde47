// A game with its scripted rider: ?game=flight&seconds=30, or ?game=flight&film=ring, or ?game=flight&from=12&lasts=2 for eight frames of anything.
// Also: theme=dark, difficulty=hard, ftp=250, seed=3, calm, en.
import { seededRandom } from "../../core/random";
import { currentLanguage } from "../../i18n/translate";
import { defaultGameConfig } from "../kit/defaultConfig";
import type { GameConfig, GameDifficulty, GameView } from "../records";
import { tinyScript } from "../../../tests/tools/tinyGame";
import type { Film } from "./gameScript";
import { ScriptedPlay } from "./scriptedPlay";
import { gameScripts } from "./scripts";

const query = new URLSearchParams(location.search);
const count = (name: string, otherwise: number) => Number(query.get(name) ?? otherwise);
const dark = query.get("theme") === "dark";
const frames = 8;
/** What still flies from before was drawn into being. */
const warmS = 1.5;

const cfg: GameConfig = { ...defaultGameConfig, difficulty: (query.get("difficulty") ?? "medium") as GameDifficulty, ftpW: count("ftp", defaultGameConfig.ftpW), seed: count("seed", 7) };
const script = gameScripts.get(query.get("game") ?? "") ?? tinyScript;

/** Every picture is the same each time. */
Math.random = seededRandom(7);

function addCanvas(w: number, h: number): { canvas: HTMLCanvasElement; ctx: CanvasRenderingContext2D } {
  const canvas = Object.assign(document.createElement("canvas"), { width: Math.round(w), height: Math.round(h) });
  document.body.append(canvas);
  return { canvas, ctx: canvas.getContext("2d", { alpha: false })! };
}

/** Draws a run as its stage would. */
class Drawing {
  readonly #ctx: CanvasRenderingContext2D;
  readonly canvas: HTMLCanvasElement;
  readonly #view: GameView;

  constructor(private readonly play: ScriptedPlay, w: number, h: number, dpr: number) {
    ({ canvas: this.canvas, ctx: this.#ctx } = addCanvas(w * dpr, h * dpr));
    this.#view = { w, h, dpr, dark, time: 0, dt: 0, aheadS: 0, phase: "play", preview: false, best: count("best", 3800), calm: query.has("calm") };
    while (!play.session.prepare({ w, h, dpr, dark }, 1000));
  }

  pass(seconds: number, fps = 30): void {
    for (let i = Math.round(seconds * fps); i > 0; i--) {
      this.play.pass(1 / fps);
      this.#draw(1 / fps);
    }
  }

  #draw(dt: number): void {
    const view = this.#view;
    view.time += dt;
    view.dt = dt;
    this.#ctx.setTransform(view.dpr, 0, 0, view.dpr, 0, 0);
    this.play.session.draw(this.#ctx, view);
  }
}

function still(seconds: number): void {
  const play = new ScriptedPlay(script, cfg);
  play.pass(Math.max(0, seconds - warmS));
  new Drawing(play, innerWidth, innerHeight, devicePixelRatio).pass(Math.min(seconds, warmS));
}

/** Eight frames in two rows. */
function film(fromS: number, lastsS: number): void {
  const play = new ScriptedPlay(script, cfg);
  play.pass(Math.max(0, fromS - warmS));
  const [w, h] = [1280, 720];
  const scale = innerWidth / 4 / w;
  const drawing = new Drawing(play, w, h, scale);
  drawing.canvas.remove();
  drawing.pass(Math.min(fromS, warmS));
  const sheet = addCanvas(4 * w * scale, 2 * h * scale);
  const everyS = lastsS / (frames - 1);
  for (let i = 0; i < frames; i++) {
    if (i > 0) drawing.pass(everyS, Math.ceil(30 * everyS) / everyS);
    sheet.ctx.drawImage(drawing.canvas, i % 4 * w * scale, Math.floor(i / 4) * h * scale);
  }
}

function filmOf({ tag, nth, beforeS, lastsS }: Film): void {
  const atS = new ScriptedPlay(script, cfg).findS(tag, nth);
  if (atS === null) throw new Error(`${script.def.id}: no event "${tag}" comes up.`);
  film(atS - beforeS, lastsS);
}

document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = dark ? "dark" : "light";
Object.assign(document.body.style, { margin: "0", lineHeight: "0", background: "#000" });
const wantedFilm = query.get("film");
if (wantedFilm) filmOf(script.films[wantedFilm]);
else if (query.has("from")) film(count("from", 0), count("lasts", 1));
else still(count("seconds", 10));
document.body.dataset.ready = "";

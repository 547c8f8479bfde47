// A game with its scripted rider: ?game=flight&seconds=30, or ?game=flight&film=ring, or ?game=flight&from=12&lasts=2
// for eight frames of anything.
// ?game=flight&until=ring&nth=3&earlier=0.2 stops shortly before something happens.
// Also: theme=dark, difficulty=hard, ftp=250, seed=3, calm, keys, en; tile=2 leaves out the display, as on a tile after
// 2 s; closer=1.4 draws more than the window shows.
import { seededRandom } from "../../core/random";
import { currentLanguage } from "../../i18n/translate";
import { defaultGameConfig } from "../kit/defaultConfig";
import { layoutGrowth } from "../kit/frames";
import type { GameConfig, GameDifficulty, GameView } from "../records";
import { tinyScript } from "../../../tests/tools/tinyGame";
import type { Film } from "./gameScript";
import { ScriptedPlay } from "./scriptedPlay";
import { gameScripts } from "./scripts";

const query = new URLSearchParams(location.search);
const count = (name: string, otherwise: number) => Number(query.get(name) ?? otherwise);
const dark = query.get("theme") === "dark";
const frames = 8;
/**
 * Seconds that are drawn before the picture, so that particles thrown earlier are still in the air. Tiles have no room
 * for words, so for them it is long enough for texts to fade.
 */
const warmS = query.has("tile") ? 4 : 1.5;

const cfg: GameConfig = {
  ...defaultGameConfig,
  difficulty: (query.get("difficulty") ?? "medium") as GameDifficulty,
  ftpW: count("ftp", defaultGameConfig.ftpW),
  seed: count("seed", 7),
};
const script = gameScripts.get(query.get("game") ?? "") ?? tinyScript;

/** Makes every picture look the same each time. */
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

  constructor(
    private readonly play: ScriptedPlay,
    w: number,
    h: number,
    dpr: number,
  ) {
    ({ canvas: this.canvas, ctx: this.#ctx } = addCanvas(w * dpr, h * dpr));
    // Shown in real size: on a screen with a high pixel ratio, its corner alone would fill the page.
    this.canvas.style.width = `${this.canvas.width / devicePixelRatio}px`;
    this.#view = {
      w,
      h,
      dpr,
      dark,
      time: 0,
      dt: 0,
      aheadS: 0,
      phase: "play",
      preview: false,
      best: count("best", 3800),
      calm: query.has("calm"),
      device: query.has("keys") ? "keys" : "buttons",
    };
    while (!play.session.prepare({ w, h, dpr, dark }, 1000));
  }

  pass(seconds: number, fps = 30): void {
    for (let i = Math.round(seconds * fps); i > 0; i--) {
      this.play.pass(1 / fps);
      this.#draw(1 / fps);
    }
  }

  /** Draws a frame as on a tile, where games leave out their display and begin to play by themselves. */
  drawAsTile(): void {
    Object.assign(this.#view, { preview: true, time: count("tile", 0) });
    this.#draw(0);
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
  const growth = layoutGrowth(innerWidth, innerHeight);
  const drawing = new Drawing(
    play,
    innerWidth / growth,
    innerHeight / growth,
    devicePixelRatio * growth * count("closer", 1),
  );
  drawing.pass(Math.min(seconds, warmS));
  if (query.has("tile")) drawing.drawAsTile();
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
    sheet.ctx.drawImage(drawing.canvas, (i % 4) * w * scale, Math.floor(i / 4) * h * scale);
  }
}

function secondOf(tag: string, nth?: number): number {
  const atS = new ScriptedPlay(script, cfg).findS(tag, nth);
  if (atS === null) throw new Error(`${script.def.id}: no event "${tag}" comes up.`);
  return atS;
}

const filmOf = ({ tag, nth, beforeS, lastsS }: Film) => film(secondOf(tag, nth) - beforeS, lastsS);

document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = dark ? "dark" : "light";
Object.assign(document.body.style, { margin: "0", lineHeight: "0", background: "#000" });
const [wantedFilm, wantedEvent] = [query.get("film"), query.get("until")];
if (wantedFilm) filmOf(script.films[wantedFilm]);
else if (query.has("from")) film(count("from", 0), count("lasts", 1));
else if (wantedEvent) still(secondOf(wantedEvent, count("nth", 1)) - count("earlier", 0));
else still(count("seconds", 10));
document.body.dataset.ready = "";

import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { GameBackdrop, type PaintSprite } from "../../kit/backdrop";
import { fillGlow } from "../../kit/paint";
import { hexToRgba } from "../../kit/palette";
import type { Sprite } from "../../kit/sprites";
import type { GameCanvas, GameDevice } from "../../records";
import { beatLayout, type BeatLayout } from "../beatLayout";
import {
  beatColours,
  beatTheme,
  feverRainbow,
  feverTheme,
  laneColours,
  stageColours,
  type BeatTheme,
} from "./beatThemes";
import { glowSizes, paintBeam, paintEqualiser, paintGlow, paintRay } from "./glows";
import { drawBeatGround } from "./ground";
import { drawNoteTile, tileSize } from "./noteTile";
import { paintRock, rockSeeds, rockSize } from "./rock";
import { drawBeatSky } from "./sky";

type ByColour = ReadonlyMap<string, Sprite>;

export interface BeatWorld {
  /** Layout of the screen that the pictures were painted for. */
  layout: BeatLayout;
  sky: Sprite;
  ground: Sprite;
  rocks: readonly Sprite[];
}

/** All pictures that are painted before the game starts. */
export interface BeatArt {
  world: BeatWorld;
  feverWorld: BeatWorld;
  /** Warm light around the edges of the screen. */
  fever: Sprite;
  /** Pictures of the notes, one for each lane. */
  tiles: Readonly<Record<GameDevice, readonly Sprite[]>>;
  missed: Sprite;
  glows: ByColour;
  beams: ByColour;
  rays: ByColour;
  equaliser: Sprite;
  feverEqualiser: Sprite;
}

const shining = [...new Set([...laneColours, ...stageColours, ...feverRainbow])];
export const tailLight = "#ff3b30";
/** Colour of the dark glow behind numbers that stand in the sky. */
export const darkness = "#0a0618";

function* paintAll(
  colours: readonly string[],
  [w, h]: readonly [number, number],
  sprite: PaintSprite,
  paint: (ctx: CanvasRenderingContext2D, colour: string) => void,
): Steps<ByColour> {
  const made = new Map<string, Sprite>();
  for (const colour of colours) made.set(colour, yield* sprite(w, h, 1, (ctx) => paint(ctx, colour)));
  return made;
}

export function* buildBeatBackdrop({ w, h, dpr, dark }: GameCanvas, sprite: PaintSprite): Steps<BeatArt> {
  const layout = beatLayout(w, h);
  const theme = beatTheme(dark);
  const { pictureW, pictureH } = tileSize;
  const tileScale = clamp((0.64 * layout.half * dpr) / 100, 0.3, 5);
  const tile = (lane?: number, device?: GameDevice) =>
    sprite(pictureW, pictureH, tileScale, (ctx) => drawNoteTile(ctx, lane, device));
  const tiles: Sprite[] = [];
  for (let lane = 0; lane < laneColours.length; lane++) tiles.push(yield* tile(lane));
  return {
    // Only the last lane's button has another sign on a keyboard.
    tiles: { buttons: tiles, keys: [...tiles.slice(0, -1), yield* tile(tiles.length - 1, "keys")] },
    missed: yield* tile(),
    world: yield* paintWorld(layout, dpr, theme, sprite),
    feverWorld: yield* paintWorld(layout, dpr, feverTheme(dark), sprite),
    // A soft glow needs few pixels.
    fever: yield* sprite(w, h, dpr / 4, paintFeverGlow),
    glows: yield* paintAll(
      [...shining, beatColours.off, theme.halo, tailLight, darkness],
      glowSizes.glow,
      sprite,
      paintGlow,
    ),
    beams: yield* paintAll([...laneColours, beatColours.off], glowSizes.beam, sprite, paintBeam),
    rays: yield* paintAll(shining, glowSizes.ray, sprite, paintRay),
    equaliser: yield* sprite(...glowSizes.eq, 4, (ctx) => paintEqualiser(ctx, false)),
    feverEqualiser: yield* sprite(...glowSizes.eq, 4, (ctx) => paintEqualiser(ctx, true)),
  };
}

function* paintWorld(layout: BeatLayout, dpr: number, theme: BeatTheme, sprite: PaintSprite): Steps<BeatWorld> {
  const { w, h, hy, half } = layout;
  const rocks: Sprite[] = [];
  for (const seed of rockSeeds)
    rocks.push(
      yield* sprite(rockSize.w, rockSize.h, clamp((0.45 * half * dpr) / rockSize.r, 0.2, 4), (ctx) =>
        paintRock(ctx, seed, theme),
      ),
    );
  return {
    layout,
    rocks,
    sky: yield* sprite(w, hy + 2, dpr, (ctx) => drawBeatSky(ctx, layout, theme)),
    ground: yield* sprite(w, h - hy, dpr, (ctx) => {
      ctx.translate(0, -hy);
      return drawBeatGround(ctx, layout, theme);
    }),
  };
}

function paintFeverGlow(ctx: CanvasRenderingContext2D, w: number, h: number): void {
  const { magenta, gold } = beatColours;
  fillGlow(ctx, w / 2, h / 2, 0.32 * Math.hypot(w, h), 0.56 * Math.hypot(w, h), [
    [0, hexToRgba(magenta, 0)],
    [0.6, hexToRgba(magenta, 0.55)],
    [1, gold],
  ]);
}

/** Shared by all runs and preview tiles. */
export const beatBackdrop = new GameBackdrop<BeatArt>(buildBeatBackdrop);

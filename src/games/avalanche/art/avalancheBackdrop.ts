import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { GameBackdrop, type PaintSprite } from "../../kit/backdrop";
import { hexToRgba, mixHex } from "../../kit/palette";
import { drawVignette } from "../../kit/panels";
import type { Sprite } from "../../kit/sprites";
import type { GameCanvas } from "../../records";
import { avalancheMetresScale } from "../avalancheView";
import { avalancheTheme, type AvalancheTheme, type FourShades } from "./avalancheThemes";
import { paintFarRange, paintHillForest, paintMidRange, paintSnowBanks } from "./layers";
import { drawPine } from "./pines";
import { paintAvalancheSky } from "./sky";

type Ctx = CanvasRenderingContext2D;

/** All that is painted once for all runs. */
export interface AvalancheBackdrop {
  sky: Sprite;
  far: Sprite;
  mid: Sprite;
  forest: Sprite;
  banks: Sprite;
  vignette: Sprite;
  /** Reddens the edges when the avalanche is close. */
  redVignette: Sprite;
  hazeBand: Sprite;
  /** Four kinds in clear air, then the same in haze. */
  pines: readonly Sprite[];
  /** The front edge of the snow cloud. */
  avHaze: Sprite;
  glow: Sprite;
  iceGlow: Sprite;
  sunGlow: Sprite;
  dust: Sprite;
  cloud: Sprite;
  /** Of the headlight. */
  beam: Sprite;
  /** What the avalanche throws before it, from left to right. */
  shadow: Sprite;
  /** A quarter of the size: northern lights are painted anew for each frame. */
  aurora: Sprite;
}

const horizonShare = 0.62;
const pineKinds = 4;

function radial(sprite: PaintSprite, ...stops: readonly (readonly [at: number, colour: string])[]): Steps<Sprite> {
  return sprite(64, 64, 1, (ctx) => {
    const fill = ctx.createRadialGradient(32, 32, 0, 32, 32, 32);
    for (const [at, colour] of stops) fill.addColorStop(at, colour);
    ctx.fillStyle = fill;
    ctx.fillRect(0, 0, 64, 64);
  });
}

function* paintBackdrop({ w, h, dpr, dark }: GameCanvas, sprite: PaintSprite): Steps<AvalancheBackdrop> {
  const theme = avalancheTheme(dark);
  const tileW = Math.max(1200, Math.round(1.5 * w));
  const pineH = clamp(7 * avalancheMetresScale(w, h), 64, 360);
  const pines: Sprite[] = [];
  for (const haze of [0, 0.35]) {
    for (let kind = 0; kind < pineKinds; kind++) {
      pines.push(yield* sprite(0.95 * pineH, pineH, dpr, (ctx, pw, ph) => drawPine(ctx, pw / 2, ph, 0.97 * ph, theme.pine, haze, kind)));
    }
  }
  const { avHaze } = theme;
  return {
    pines,
    // Air has no edges that more pixels would sharpen.
    sky: yield* sprite(w, h, Math.min(1, dpr), (ctx) => paintAvalancheSky(ctx, w, h, horizonShare * h, theme)),
    far: yield* sprite(tileW, 0.55 * h, dpr, (ctx, tw, th) => paintFarRange(ctx, tw, th, theme)),
    mid: yield* sprite(Math.round(0.85 * tileW), 0.42 * h, dpr, (ctx, tw, th) => paintMidRange(ctx, tw, th, theme)),
    forest: yield* sprite(Math.max(1000, w), 0.24 * h, dpr, (ctx, tw, th) => paintHillForest(ctx, tw, th, theme)),
    banks: yield* sprite(tileW, 0.24 * h, dpr, (ctx, tw, th) => paintSnowBanks(ctx, tw, th, theme)),
    vignette: yield* sprite(w, h, 0.5, (ctx) => drawVignette(ctx, w, h, dark ? 0.5 : 0.3)),
    redVignette: yield* sprite(w, h, 0.5, (ctx) => paintRedVignette(ctx, w, h)),
    hazeBand: yield* sprite(4, 64, 1, (ctx) => paintHazeBand(ctx, dark)),
    avHaze: yield* sprite(120, 240, 1, (ctx) => paintAvalancheHaze(ctx, avHaze)),
    glow: yield* radial(sprite, [0, hexToRgba(theme.avGlow, 0.32)], [1, hexToRgba(theme.avGlow, 0)]),
    iceGlow: yield* radial(sprite, [0, "rgba(160,240,255,0.45)"], [1, "rgba(160,240,255,0)"]),
    sunGlow: yield* radial(sprite, [0, "rgba(255,236,190,0.9)"], [0.25, "rgba(255,200,120,0.45)"], [1, "rgba(255,180,100,0)"]),
    dust: yield* radial(sprite, [0, "rgba(255,255,255,0.85)"], [1, "rgba(255,255,255,0)"]),
    cloud: yield* radial(sprite, [0, hexToRgba(avHaze, 0.95)], [0.55, hexToRgba(avHaze, 0.55)], [1, hexToRgba(avHaze, 0)]),
    beam: yield* sprite(96, 40, 1, paintBeam),
    shadow: yield* sprite(64, 1, 1, paintShadow),
    aurora: yield* sprite(Math.max(32, Math.round(w / 4)), Math.max(32, Math.round(h / 4)), 1, () => {}),
  };
}

function paintRedVignette(ctx: Ctx, w: number, h: number): void {
  const red = ctx.createRadialGradient(w / 2, h / 2, 0.3 * Math.min(w, h), w / 2, h / 2, 0.6 * Math.hypot(w, h));
  red.addColorStop(0, "rgba(255,40,40,0)");
  red.addColorStop(1, "rgba(255,40,40,1)");
  ctx.fillStyle = red;
  ctx.fillRect(0, 0, w, h);
}

function paintHazeBand(ctx: Ctx, dark: boolean): void {
  const colour = dark ? "40,46,90" : "255,214,190";
  const haze = ctx.createLinearGradient(0, 0, 0, 64);
  haze.addColorStop(0, `rgba(${colour},0)`);
  haze.addColorStop(0.55, `rgba(${colour},${dark ? 0.45 : 0.5})`);
  haze.addColorStop(1, `rgba(${colour},0)`);
  ctx.fillStyle = haze;
  ctx.fillRect(0, 0, 4, 64);
}

function paintAvalancheHaze(ctx: Ctx, colour: string): void {
  ctx.scale(8, 240 / 36);
  const haze = ctx.createLinearGradient(0, 0, 15, 0);
  haze.addColorStop(0, hexToRgba(colour, 0.95));
  haze.addColorStop(0.6, hexToRgba(colour, 0.6));
  haze.addColorStop(1, hexToRgba(colour, 0));
  ctx.fillStyle = haze;
  ctx.beginPath();
  ctx.moveTo(0, 0);
  ctx.quadraticCurveTo(8, 1, 14, 10);
  ctx.lineTo(15, 36);
  ctx.lineTo(0, 36);
  ctx.fill();
}

function paintBeam(ctx: Ctx, w: number, h: number): void {
  const light = ctx.createLinearGradient(0, 0, w, 0);
  light.addColorStop(0, "rgba(255,240,200,0.55)");
  light.addColorStop(1, "rgba(255,240,200,0)");
  ctx.fillStyle = light;
  ctx.beginPath();
  ctx.moveTo(0, h / 2 - 2);
  ctx.lineTo(w, 0);
  ctx.lineTo(w, h);
  ctx.lineTo(0, h / 2 + 2);
  ctx.fill();
}

function paintShadow(ctx: Ctx, w: number, h: number): void {
  const shade = ctx.createLinearGradient(0, 0, w, 0);
  shade.addColorStop(0, "rgba(24,30,58,0.4)");
  shade.addColorStop(1, "rgba(24,30,58,0)");
  ctx.fillStyle = shade;
  ctx.fillRect(0, 0, w, h);
}

export const avalancheBackdrop = new GameBackdrop(paintBackdrop);

/** Colours that follow from the theme: they need no canvas. */
export interface AvalancheShades {
  theme: AvalancheTheme;
  /** Five depths of the slope, six shades each. */
  slope: readonly (readonly string[])[];
  /** Of the lumps at the back of the avalanche. */
  avBack: FourShades;
  avHazeSolid: string;
}

function slopeColour({ slopeTop, slopeMid, slopeDeep, slopeShade, slopeLit }: AvalancheTheme, depth: number, light: number): string {
  const base = depth < 0.5 ? mixHex(slopeTop, slopeMid, 2 * depth) : mixHex(slopeMid, slopeDeep, 2 * (depth - 0.5));
  return light < 0.5 ? mixHex(base, slopeShade, (0.5 - light) * 0.5) : mixHex(base, slopeLit, (light - 0.5) * 0.6);
}

function shadesOf(theme: AvalancheTheme): AvalancheShades {
  const { av, avHaze } = theme;
  const back = (colour: string) => mixHex(mixHex(colour, av[3], 0.35), avHaze, 0.25);
  return {
    theme, avHazeSolid: hexToRgba(avHaze, 0.95),
    slope: Array.from({ length: 5 }, (_, band) => Array.from({ length: 6 }, (_unused, shade) => slopeColour(theme, band / 4, shade / 5))),
    avBack: [back(av[0]), back(av[1]), back(av[2]), back(av[3])],
  };
}

const [dayShades, nightShades] = [shadesOf(avalancheTheme(false)), shadesOf(avalancheTheme(true))];
export const avalancheShades = (dark: boolean): AvalancheShades => dark ? nightShades : dayShades;

import type { Steps } from "../../../core/steps";
import { GameBackdrop, type PaintSprite } from "../../kit/backdrop";
import { hash01 } from "../../kit/numbers";
import { fillGlow, horizontalFade, tracePolygon, verticalFade, type Ctx, type Stops } from "../../kit/paint";
import { hexToRgba, mixHex } from "../../kit/palette";
import { drawVignette } from "../../kit/panels";
import type { Sprite } from "../../kit/sprites";
import type { GameCanvas } from "../../records";
import { avalancheMetresScale } from "../avalancheView";
import { avalancheTheme, type AvalancheTheme, type FourShades } from "./avalancheThemes";
import { paintFarRange, paintHillForest, paintMidRange, paintSnowBanks } from "./layers";
import { drawPine } from "./pines";
import { obstaclePicture, paintObstacle } from "./roadThings";
import { paintAvalancheSky } from "./sky";

/** Pictures that are painted once for all runs. */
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
  /** Four kinds of pine in clear air, then the same four in haze. */
  pines: readonly Sprite[];
  obstacles: Readonly<Record<"rock" | "log", Sprite>>;
  /** The front edge of the snow cloud. */
  avHaze: Sprite;
  glow: Sprite;
  iceGlow: Sprite;
  sunGlow: Sprite;
  dust: Sprite;
  /** Billows of snow dust, lit from the upper right. */
  puffs: readonly Sprite[];
  /** Light of the rider's headlight. */
  beam: Sprite;
  aurora: Aurora;
}

/** Northern lights are painted anew for each frame, at a quarter of the size. */
export interface Aurora {
  picture: Sprite;
  ctx: Ctx;
  lights: readonly CanvasGradient[];
}

const horizonShare = 0.62;
const pineKinds = 4;
const mostPinePixels = 720;
/** Pixel ratio of large soft veils: with more pixels, the fine grain of their colours would show as a grid. */
const veilRatio = 1 / 8;

const radial = (sprite: PaintSprite, ...stops: Stops): Steps<Sprite> =>
  sprite(64, 64, 1, (ctx) => fillGlow(ctx, 32, 32, 0, 32, stops));

export function* paintAvalanchePictures(
  { w, h, dpr, dark }: GameCanvas,
  sprite: PaintSprite,
): Steps<AvalancheBackdrop> {
  const theme = avalancheTheme(dark);
  const ppm = avalancheMetresScale(w, h);
  // Small pictures show the same mountains, only smaller.
  const k = Math.min(1, h / 640);
  const tileW = Math.max(1200 * k, Math.round(1.5 * w));
  const layer = (
    lw: number,
    lh: number,
    ratio: number,
    paint: (ctx: Ctx, w: number, h: number, theme: AvalancheTheme) => Steps,
  ) =>
    sprite(lw, lh, ratio, (ctx, tw, th) => {
      ctx.scale(k, k);
      return paint(ctx, tw / k, th / k, theme);
    });
  const pineH = Math.max(64, 7 * ppm);
  const pines: Sprite[] = [];
  for (const haze of [0, 0.35]) {
    for (let kind = 0; kind < pineKinds; kind++) {
      pines.push(
        yield* sprite(0.95 * pineH, pineH, Math.min(dpr, mostPinePixels / pineH), (ctx, pw, ph) =>
          drawPine(ctx, pw / 2, ph, 0.97 * ph, theme.pine, haze, kind),
        ),
      );
    }
  }
  const obstacle = (kind: "rock" | "log") =>
    sprite(obstaclePicture.w * ppm, obstaclePicture.h * ppm, dpr, (ctx) => paintObstacle(ctx, kind, ppm, theme));
  const puffs: Sprite[] = [];
  for (let kind = 0; kind < 3; kind++)
    puffs.push(yield* sprite(puffSize, puffSize, 1, (ctx) => paintPuff(ctx, theme, kind)));
  const { avHaze } = theme;
  return {
    pines,
    puffs,
    obstacles: { rock: yield* obstacle("rock"), log: yield* obstacle("log") },
    // The soft sky needs fewer pixels than rock.
    sky: yield* sprite(w, h, Math.min(1.5, dpr), (ctx) => paintAvalancheSky(ctx, w, h, horizonShare * h, theme)),
    far: yield* layer(tileW, 0.55 * h, Math.min(1.5, dpr), paintFarRange),
    mid: yield* layer(Math.round(0.85 * tileW), 0.42 * h, dpr, paintMidRange),
    forest: yield* layer(Math.max(1000 * k, w), 0.24 * h, dpr, paintHillForest),
    banks: yield* layer(tileW, 0.24 * h, dpr, paintSnowBanks),
    vignette: yield* sprite(w, h, veilRatio, (ctx) => drawVignette(ctx, w, h, dark ? 0.5 : 0.3)),
    redVignette: yield* sprite(w, h, veilRatio, paintRedVignette),
    hazeBand: yield* sprite(4, 64, 1, (ctx) => paintHazeBand(ctx, dark)),
    avHaze: yield* sprite(120, 240, 1, (ctx) => paintAvalancheHaze(ctx, avHaze)),
    glow: yield* radial(sprite, [0, hexToRgba(theme.avGlow, 0.32)], [1, hexToRgba(theme.avGlow, 0)]),
    iceGlow: yield* radial(sprite, [0, "rgba(160,240,255,0.45)"], [1, "rgba(160,240,255,0)"]),
    sunGlow: yield* radial(
      sprite,
      [0, "rgba(255,236,190,0.9)"],
      [0.25, "rgba(255,200,120,0.45)"],
      [1, "rgba(255,180,100,0)"],
    ),
    dust: yield* radial(sprite, [0, "rgba(255,255,255,0.85)"], [1, "rgba(255,255,255,0)"]),
    beam: yield* sprite(96, 40, 1, paintBeam),
    aurora: yield* openAurora(sprite, w, h),
  };
}

const puffSize = 160;

/** Paints a cloud out of many soft balls: the shaded ones first, then those in the light. */
function paintPuff(ctx: Ctx, { av, avHaze, slopeLit }: AvalancheTheme, kind: number): void {
  const middle = puffSize / 2;
  const tones = [mixHex(av[3], avHaze, 0.4), avHaze, mixHex(av[0], slopeLit, 0.5)];
  tones.forEach((colour, tone) => {
    for (let k = 0; k < 11; k++) {
      const id = 100 * kind + 17 * tone + k;
      const [angle, away] = [2 * Math.PI * hash01(1.9 * id), (0.44 - 0.06 * tone) * middle * hash01(3.3 * id) ** 0.5];
      const r = middle * (0.24 + 0.2 * hash01(5.1 * id)) * (1 - 0.12 * tone);
      const [x, y] = [
        middle + away * Math.cos(angle) + (tone - 1) * 0.1 * middle,
        middle + away * Math.sin(angle) - (tone - 1) * 0.14 * middle,
      ];
      const ball = ctx.createRadialGradient(x + 0.2 * r, y - 0.25 * r, 0, x, y, r);
      ball.addColorStop(0, hexToRgba(colour, 0.5));
      ball.addColorStop(0.65, hexToRgba(colour, 0.34));
      ball.addColorStop(1, hexToRgba(colour, 0));
      ctx.fillStyle = ball;
      ctx.fillRect(x - r, y - r, 2 * r, 2 * r);
    }
  });
}

function* openAurora(sprite: PaintSprite, w: number, h: number): Steps<Aurora> {
  let brush: Ctx | undefined;
  const picture = yield* sprite(Math.max(32, Math.round(w / 4)), Math.max(32, Math.round(h / 4)), 1, (ctx) => {
    brush = ctx;
  });
  const ctx = brush!;
  const lights = ["45,212,191", "139,108,255", "45,212,191"].map((colour, n) =>
    verticalFade(ctx, h * (0.07 + 0.07 * n), h * (0.26 + 0.07 * n), [
      [0, `rgba(${colour},0)`],
      [0.35, `rgba(${colour},1)`],
      [1, `rgba(${colour},0)`],
    ]),
  );
  return { picture, ctx, lights };
}

function paintRedVignette(ctx: Ctx, w: number, h: number): void {
  // The middle stays clear: there is what the rider has to see.
  fillGlow(ctx, w / 2, h / 2, 0.3 * Math.min(w, h), 0.6 * Math.hypot(w, h), [
    [0, "rgba(255,40,40,0)"],
    [0.5, "rgba(255,40,40,0.2)"],
    [1, "rgba(255,40,40,1)"],
  ]);
}

function paintHazeBand(ctx: Ctx, dark: boolean): void {
  const colour = dark ? "40,46,90" : "255,214,190";
  ctx.fillStyle = verticalFade(ctx, 0, 64, [
    [0, `rgba(${colour},0)`],
    [0.55, `rgba(${colour},${dark ? 0.45 : 0.5})`],
    [1, `rgba(${colour},0)`],
  ]);
  ctx.fillRect(0, 0, 4, 64);
}

function paintAvalancheHaze(ctx: Ctx, colour: string): void {
  ctx.scale(8, 240 / 36);
  ctx.fillStyle = horizontalFade(ctx, 0, 15, [
    [0, hexToRgba(colour, 0.95)],
    [0.6, hexToRgba(colour, 0.6)],
    [1, hexToRgba(colour, 0)],
  ]);
  ctx.beginPath();
  ctx.moveTo(0, 0);
  ctx.quadraticCurveTo(8, 1, 14, 10);
  ctx.lineTo(15, 36);
  ctx.lineTo(0, 36);
  ctx.fill();
}

function paintBeam(ctx: Ctx, w: number, h: number): void {
  ctx.fillStyle = horizontalFade(ctx, 0, w, [
    [0, "rgba(255,240,200,0.55)"],
    [1, "rgba(255,240,200,0)"],
  ]);
  tracePolygon(ctx, [
    [0, h / 2 - 2],
    [w, 0],
    [w, h],
    [0, h / 2 + 2],
  ]);
  ctx.fill();
}

export const avalancheBackdrop = new GameBackdrop(paintAvalanchePictures);

/** Colours that follow from the theme: they need no canvas. */
export interface AvalancheShades {
  theme: AvalancheTheme;
  /** Five depths of the slope, six shades each. */
  slope: readonly (readonly string[])[];
  /**
   * Shades of the avalanche: of lumps that the sun reaches (`avFront`), of those behind them (`avBack`), and of the
   * hollow below its crest (`avDeep`).
   */
  avFront: FourShades;
  avBack: FourShades;
  avDeep: string;
  avHazeSolid: string;
  /** Colour of the land below the forest, where the road falls away. */
  hillFoot: string;
}

function slopeColour(
  { slopeTop, slopeMid, slopeDeep, slopeShade, slopeLit }: AvalancheTheme,
  depth: number,
  light: number,
): string {
  const base = depth < 0.5 ? mixHex(slopeTop, slopeMid, 2 * depth) : mixHex(slopeMid, slopeDeep, 2 * (depth - 0.5));
  return light < 0.5 ? mixHex(base, slopeShade, (0.5 - light) * 0.8) : mixHex(base, slopeLit, (light - 0.5) * 0.6);
}

function shadesOf(theme: AvalancheTheme): AvalancheShades {
  const { av, avHaze } = theme;
  const back = (colour: string) => mixHex(mixHex(colour, av[3], 0.35), avHaze, 0.25);
  const sunny = (colour: string, share: number) => mixHex(colour, theme.slopeLit, share);
  return {
    theme,
    avHazeSolid: hexToRgba(avHaze, 0.95),
    hillFoot: mixHex(mixHex(theme.hill.snowShade, theme.hill.snowLit, 0.45), theme.hill.haze, 0.5),
    slope: Array.from({ length: 5 }, (_, band) =>
      Array.from({ length: 6 }, (_unused, shade) => slopeColour(theme, band / 4, shade / 5)),
    ),
    avFront: [sunny(av[0], 0.7), sunny(av[1], 0.3), av[2], av[3]],
    avDeep: mixHex(av[3], theme.slopeDeep, 0.5),
    avBack: [back(av[0]), back(av[1]), back(av[2]), back(av[3])],
  };
}

const [dayShades, nightShades] = [shadesOf(avalancheTheme(false)), shadesOf(avalancheTheme(true))];
export const avalancheShades = (dark: boolean): AvalancheShades => (dark ? nightShades : dayShades);

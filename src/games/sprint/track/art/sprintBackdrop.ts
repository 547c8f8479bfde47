import type { Steps } from "../../../../core/steps";
import { GameBackdrop, type PaintSprite } from "../../../kit/backdrop";
import { fillGlow, verticalFade, type Ctx } from "../../../kit/paint";
import { drawVignette } from "../../../kit/panels";
import { hexToRgba } from "../../../kit/palette";
import type { Sprite } from "../../../kit/sprites";
import type { GameCanvas } from "../../../records";
import { sprintHorizon } from "../camera";
import { packAtlas, type Atlas } from "./atlas";
import { groundHalfWidth, groundRows, paintGroundLayer } from "./groundLayer";
import { propParts } from "./props";
import { paintRange } from "./range";
import { paintSky, sunPlace } from "./sky";
import { spectatorParts } from "./spectators";
import { sprintPalette } from "./sprintPalettes";

/** What is painted once for a view. Layers of the land reach `margin` below the horizon. */
export interface SprintPictures {
  w: number;
  h: number;
  margin: number;
  /** The sky with the farthest mountains. */
  sky: Sprite;
  mid: Sprite;
  near: Sprite;
  ground: Sprite;
  /** Air over the horizon. */
  haze: Sprite;
  vignette: Sprite;
  /** Light around the rider: of a boost and of a slingshot. */
  boostGlow: Sprite;
  slingGlow: Sprite;
  props: Atlas;
  crowd: Atlas;
}

export function* paintSprintPictures({ w, h, dpr, dark }: GameCanvas, sprite: PaintSprite): Steps<SprintPictures> {
  const palette = sprintPalette(dark);
  const horizon = sprintHorizon(w, h);
  const margin = 0.03 * h;
  const scale = Math.min(dpr, 1.5);
  // Pixel ratio of soft pictures, which look the same at half the ratio.
  const soft = Math.max(0.5, scale / 2);
  const sun = sunPlace(w, h, horizon, dark);
  const tall = Math.min(0.27 * h, 0.72 * horizon);

  const glowRadius = Math.min(w, h) * (dark ? 0.35 : 0.55);
  const glow = (ctx: Ctx, y: number) =>
    fillGlow(ctx, sun.x, y, 0, glowRadius, [
      [0, hexToRgba(palette.glow, dark ? 0.14 : 0.42)],
      [0.4, hexToRgba(palette.glow, dark ? 0.05 : 0.14)],
      [1, hexToRgba(palette.glow, 0)],
    ]);
  /** A strip of land that stands on the horizon, to be laid side by side. */
  const strip = (
    longest: number,
    share: number,
    segmentPx: number,
    seed: number,
    roughness: number,
    kind: "mid" | "near",
  ) => {
    const length = Math.ceil(longest);
    const height = share * tall;
    const bottom = Math.ceil(1.12 * height + margin);
    const trees = kind === "near" ? { count: Math.round(length / 9), tones: palette.tree } : undefined;
    return sprite(length, bottom, scale, (ctx) =>
      paintRange(
        ctx,
        {
          length,
          height,
          foot: bottom - margin,
          bottom,
          segments: Math.max(6, Math.round(length / segmentPx)),
          seed,
          roughness,
          tones: palette[kind],
          trees,
        },
        kind === "mid" ? () => glow(ctx, sun.y - horizon - margin + bottom) : undefined,
      ),
    );
  };

  const sky = yield* sprite(w, horizon + margin, scale, function* (ctx, width, height) {
    yield* paintSky(ctx, width, height, horizon, sun, palette, dark);
    const length = Math.max(1200, 1.6 * w);
    yield* paintRange(ctx, {
      length,
      height: tall,
      foot: horizon,
      bottom: height,
      segments: Math.max(6, Math.round(length / 64)),
      seed: 3.1,
      roughness: 0,
      tones: palette.far,
    });
    glow(ctx, sun.y);
  });
  const mid = yield* strip(Math.max(1000, 1.4 * w), 0.6, 56, 7.7, 0.2, "mid");
  const near = yield* strip(Math.max(900, 1.25 * w), 0.3, 70, 12.4, 0.55, "near");
  const rows = groundRows(h, horizon);
  const ground = yield* sprite(2 * groundHalfWidth(rows), rows, scale, (ctx, width, height) =>
    paintGroundLayer(ctx, width, height, palette),
  );
  const haze = yield* sprite(4, 0.17 * h, soft, (ctx, width, height) => {
    ctx.fillStyle = verticalFade(
      ctx,
      0,
      height,
      (
        [
          [0, 0],
          [0.4, 0.5],
          [0.5, 0.42],
          [1, 0],
        ] as const
      ).map(([at, alpha]) => [at, hexToRgba(palette.haze, alpha)]),
    );
    ctx.fillRect(0, 0, width, height);
  });
  const vignette = yield* sprite(w, h, soft, (ctx, width, height) =>
    drawVignette(ctx, width, height, dark ? 0.45 : 0.26),
  );
  const aura = (rgb: string) =>
    sprite(128, 128, 1, (ctx) =>
      fillGlow(ctx, 64, 64, 0, 64, [
        [0, `rgb(${rgb})`],
        [1, `rgba(${rgb},0)`],
      ]),
    );
  const boostGlow = yield* aura("255,138,92");
  const slingGlow = yield* aura("45,212,191");
  const props = yield* packAtlas(sprite, 2, propParts(palette));
  const crowd = yield* packAtlas(sprite, Math.min(2, 1.5 * dpr), spectatorParts);
  return { w, h, margin, sky, mid, near, ground, haze, vignette, boostGlow, slingGlow, props, crowd };
}

export const sprintBackdrop = new GameBackdrop(paintSprintPictures);

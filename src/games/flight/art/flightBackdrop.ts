import type { Steps } from "../../../core/steps";
import { GameBackdrop, type PaintSprite } from "../../kit/backdrop";
import { drawVignette } from "../../kit/panels";
import { hexToRgba, hudPalette } from "../../kit/palette";
import type { Sprite } from "../../kit/sprites";
import type { GameCanvas } from "../../records";
import { flightLayout } from "../flightLayout";
import { airfieldSize, paintAirfield } from "./airfield";
import { drawStormGlow, paintCloudPuffs, paintCloudSea, paintStormCloud, paintStormRim } from "./clouds";
import { flightPalette } from "./flightPalettes";
import { paintFarRidge, paintForest, paintGround, paintHills, paintMidRidge, paintRocks } from "./landscape";
import { paintFlightSky, paintLightBeams } from "./sky";

export interface FlightPictures {
  /** Screen y of the ground in the view that the pictures were painted for. */
  groundY: number;
  sky: Sprite;
  beams: Sprite;
  far: Sprite;
  mid: Sprite;
  hills: Sprite;
  forest: Sprite;
  ground: Sprite;
  rocks: Sprite;
  clouds: readonly Sprite[];
  cloudSea: Sprite;
  storm: Sprite;
  stormGlow: Sprite;
  stormRim: Sprite;
  airfield: Sprite;
  vignette: Sprite;
}

export function* paintFlightPictures({ w, h, dpr, dark }: GameCanvas, sprite: PaintSprite): Steps<FlightPictures> {
  const layout = flightLayout(w, h, true);
  const palette = flightPalette(dark);
  const { groundY } = layout;
  // Pixel ratio of soft pictures, which look the same at half the ratio.
  const soft = Math.max(0.5, dpr / 2);
  const length = Math.max(1100, Math.round(1.5 * w));
  const storm = 13 * layout.ppu;
  const cloud = Math.max(60, 0.14 * h);
  const clouds: Sprite[] = [];
  const sky = yield* sprite(w, h, dpr, (ctx, pw, ph) => paintFlightSky(ctx, pw, ph, layout, palette));
  const beams = yield* sprite(1.06 * w, h, soft, (ctx, pw, ph) => paintLightBeams(ctx, pw, ph, layout, palette));
  const far = yield* sprite(length, 0.62 * groundY, dpr, (ctx, pw, ph) => paintFarRidge(ctx, pw, ph, palette));
  const mid = yield* sprite(0.9 * length, 0.42 * groundY, dpr, (ctx, pw, ph) => paintMidRidge(ctx, pw, ph, palette));
  const hills = yield* sprite(0.8 * length, 0.28 * groundY, dpr, (ctx, pw, ph) => paintHills(ctx, pw, ph, palette));
  const forest = yield* sprite(Math.max(900, w), Math.max(80, 0.2 * groundY), dpr, (ctx, pw, ph) =>
    paintForest(ctx, pw, ph, palette),
  );
  const ground = yield* sprite(Math.max(1000, w), h - groundY + 4, dpr, (ctx, pw, ph) =>
    paintGround(ctx, pw, ph, palette),
  );
  const rocks = yield* sprite(Math.max(900, w), Math.max(40, 0.9 * (h - groundY)), dpr, (ctx, pw, ph) =>
    paintRocks(ctx, pw, ph, palette),
  );
  for (let i = 0; i < 4; i++)
    clouds.push(
      yield* sprite(cloud * (i % 2 === 0 ? 2.8 : 3.8), cloud, soft, (ctx, pw, ph) =>
        paintCloudPuffs(ctx, pw, ph, 31 + 7 * i, palette, dark ? 0.75 : 0.9),
      ),
    );
  const cloudSea = yield* sprite(Math.max(1000, 1.2 * w), Math.max(50, 0.2 * groundY), soft, (ctx, pw, ph) =>
    paintCloudSea(ctx, pw, ph, palette),
  );
  const rim = hexToRgba(dark ? hudPalette.violet : "#ffe9cf", 0.55);
  const stormCloud = yield* sprite(2.6 * storm, 2.3 * storm, dpr, (ctx, pw, ph) =>
    paintStormCloud(ctx, pw, ph, palette.storm, rim),
  );
  const stormGlow = yield* sprite(2.6 * storm, 2.3 * storm, soft, drawStormGlow);
  const stormRim = yield* sprite(2.6 * storm, 2.3 * storm, dpr, paintStormRim);
  const field = airfieldSize(layout);
  const airfield = yield* sprite(field.w, field.h, dpr, (ctx, pw, ph) => paintAirfield(ctx, pw, ph, layout, palette));
  const vignette = yield* sprite(w, h, soft, (ctx, pw, ph) => drawVignette(ctx, pw, ph, dark ? 0.5 : 0.25));
  return {
    groundY,
    sky,
    beams,
    far,
    mid,
    hills,
    forest,
    ground,
    rocks,
    clouds,
    cloudSea,
    storm: stormCloud,
    stormGlow,
    stormRim,
    airfield,
    vignette,
  };
}

export const flightBackdrop = new GameBackdrop(paintFlightPictures);

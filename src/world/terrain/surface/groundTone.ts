import { lerp, smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { linearColour, type LinearColour } from "../../../core/colour";
import type { WorldLayout } from "../../records";
import { CropLattice } from "../cropLattice";
import { hasLawns, hasMeadows, hasPasture, meadows, meadowSeed, sandPhotoWeight } from "../meadows";
import { earthColour } from "./earthColour";
import { texturePackFor, texturePackKey } from "./texturePacks";
import { softDetail, softDetailSize as size } from "./worldImages";

/** Mean factor that photos and patterns put on the ground's colour. */
const meanLight = 0.735;

/**
 * The colour that the ground's shader gives a place, without its fine grain. Plants take it on, to look as if they grew
 * out of the ground. Follows `groundColour` line by line; fields and the washes of deserts are left out.
 */
export class GroundTone {
  /** Linear colour that `at` found last. */
  readonly rgb: LinearColour = [0, 0, 0];
  readonly #detail = softDetail.picture;
  readonly #noise = new Float64Array(7);
  readonly #colours: Readonly<
    Record<
      | "grass"
      | "grass2"
      | "meadow"
      | "dry"
      | "dirt"
      | "rock"
      | "sand"
      | "snow"
      | "moss"
      | "straw"
      | "mown"
      | "hay"
      | "turf",
      Readonly<LinearColour>
    >
  >;
  readonly #light: number;
  readonly #meadows: CropLattice | undefined;
  readonly #isPasture: boolean;
  readonly #isLawn: boolean;
  /** Whether turf covers most of the sand. */
  readonly #isOvergrown: boolean;
  /** How short the grass is mown at the place that `at` was asked for last, 0 to 1. */
  cut = 0;
  /** How high the grass of pastures and lawns stands at the place that `at` was asked for last, 0 to 1. */
  high = 0;

  constructor({ def, theme }: Pick<WorldLayout, "def" | "theme">) {
    const { id, ground } = theme;
    const { forestTint = ground.forest, verge, terrain } = texturePackFor(texturePackKey(id, def.city !== undefined));
    const of = (hex: number, ...factors: number[]) =>
      linearColour(hex).map((channel, i) => channel * (factors[i] ?? factors[0] ?? 1)) as LinearColour;
    const earth = (hex: number) => earthColour(hex, ground).toArray() as LinearColour;
    const [grass2, dry, meadow, forest, rock, rock2] = [
      earth(ground.grass2),
      earth(ground.dry),
      earth(ground.meadow),
      of(forestTint),
      of(ground.rock),
      of(ground.rock2),
    ];
    this.#colours = {
      grass: earth(ground.grass),
      grass2,
      meadow,
      dry,
      dirt: [0.8 * forest[0] + 0.09, 0.8 * forest[1] + 0.065, 0.8 * forest[2] + 0.04],
      rock: [0, 1, 2].map((i) => 0.46 * (rock[i] + rock2[i])) as LinearColour,
      sand: of(ground.sand, 0.8),
      snow: of(ground.snow, 0.88),
      moss: [0.62 * grass2[0], 0.78 * grass2[1], 0.58 * grass2[2]],
      mown: [0, 1, 2].map((i) => 0.79 * meadow[i] + 0.34 * dry[i]) as LinearColour,
      hay: [0, 1, 2].map((i) => 0.36 * meadow[i] + 0.72 * dry[i]) as LinearColour,
      turf: [0, 1, 2].map((i) => 0.75 * dry[i] + 0.25 * meadow[i]) as LinearColour,
      straw: [0, 1, 2].map((i) => 0.7 * dry[i] + 0.3 * meadow[i]) as LinearColour,
    };
    this.#meadows = hasMeadows(theme) ? new CropLattice(meadows, meadowSeed) : undefined;
    this.#isPasture = hasPasture(theme);
    this.#isLawn = hasLawns(theme);
    this.#isOvergrown = sandPhotoWeight(theme) > 0 && ground.soilPhoto <= 0 && verge.map !== terrain[1];
    this.#light = meanLight + (1 - meanLight) * ground.soilPhoto;
  }

  /**
   * Colour of the ground at a place. `cover` holds the weights of rock, shore, forest floor and snow, the tint, the
   * metres to a road and how much light plants take.
   */
  at(x: number, z: number, cover: Float32Array): Readonly<LinearColour> {
    const { grass, grass2, meadow, dry, dirt, rock, sand, snow, moss, straw } = this.#colours;
    this.#read(x, z);
    const noise = this.#noise;
    const cloud = noise[1];
    const spots = noise[3];
    const tint = clamp(
      cover[4] +
        1.6 * (0.55 * noise[0] + 0.45 * cloud - 0.5) +
        0.5 * (noise[2] - 0.5) +
        0.8 * smoothStep(0, 0.3, cover[3]),
      0,
      1,
    );
    this.rgb[0] = grass2[0];
    this.rgb[1] = grass2[1];
    this.rgb[2] = grass2[2];
    this.#mix(grass, smoothStep(0.15, 0.55, tint));
    this.#mix(meadow, smoothStep(0.55, 0.85, tint));
    this.#mix(dry, 0.7 * smoothStep(0.82, 1, tint));
    this.#mix(moss, 0.7 * smoothStep(0.5, 0.85, stretch(0.55 * spots + 0.45 * noise[4], 3)));
    this.#mix(straw, 0.5 * smoothStep(0.62, 0.92, stretch(0.45 * noise[5] + 0.55 * noise[6], 3)));
    this.cut = 0;
    if (this.#meadows) {
      const { edge, pick } = this.#meadows.at(x, z);
      const own = smoothStep(1.5, 4, edge + 5 * (noise[2] - 0.5)) * (1 - smoothStep(0.05, 0.3, cover[6]));
      if (pick < meadows.hay) {
        this.cut = own * smoothStep(20, 34, cover[5]);
        this.#mix(pick < meadows.mown ? this.#colours.mown : this.#colours.hay, 0.9 * this.cut);
      } else {
        const high = pick > meadows.high ? own * smoothStep(8.5, 12, cover[5]) : 0;
        const patch = smoothStep(8.5, 14, cover[5]) * smoothStep(0.45, 0.8, stretch(0.5 * cloud + 0.5 * noise[6], 3));
        this.rgb[0] *= (1 - 0.36 * high) * (1 - 0.3 * patch);
        this.rgb[1] *= (1 - 0.34 * high) * (1 - 0.26 * patch);
        this.rgb[2] *= (1 - 0.44 * high) * (1 - 0.38 * patch);
      }
    }
    if (this.#isPasture) {
      const open = smoothStep(7, 11, cover[5]) * (1 - smoothStep(0.05, 0.3, cover[6]));
      this.#mix(this.#colours.turf, 0.75 * open * smoothStep(0.4, 0.75, stretch(0.5 * noise[5] + 0.5 * noise[2], 3)));
      this.high = open * smoothStep(0.45, 0.62, stretch(0.5 * cloud + 0.5 * noise[6], 3));
    }
    if (this.#isLawn)
      this.high =
        smoothStep(8, 10, cover[5]) *
        (1 - smoothStep(0.1, 0.4, cover[6])) *
        smoothStep(0.53, 0.59, stretch(0.55 * cloud + 0.45 * noise[6], 3));
    this.rgb[0] *= 1 - 0.48 * this.high;
    this.rgb[1] *= 1 - 0.4 * this.high;
    this.rgb[2] *= 1 - 0.58 * this.high;
    this.rgb[0] *= this.#light;
    this.rgb[1] *= this.#light;
    this.rgb[2] *= this.#light;
    const dirtW = smoothStep(0.3, 0.8, cover[2]);
    if (dirtW > 0) {
      // Moss and grass cover a part of the forest floor.
      const green = 0.7 * smoothStep(0.5, 0.8, stretch(0.5 * spots + 0.5 * cloud, 2.4));
      for (let i = 0; i < 3; i++)
        this.rgb[i] += (dirt[i] * (1 - green) + 0.85 * this.rgb[i] * green - this.rgb[i]) * dirtW;
    }
    this.#mix(
      sand,
      smoothStep(0.3, 0.7, cover[1]) *
        (this.#isOvergrown ? 1 - smoothStep(0.38, 0.48, 0.5 * cloud + 0.5 * noise[2]) : 1),
    );
    this.#mix(rock, smoothStep(0.35, 0.65, cover[0]));
    this.#mix(snow, smoothStep(0.4, 0.6, cover[3]));
    return this.rgb;
  }

  /**
   * How much lighter or darker a standing crop is at the place that `at` was asked for last: it grows in patches, and a
   * storm has pressed some of it down.
   */
  cropLight(): number {
    const [, cloud, dense, , spots] = this.#noise;
    return (
      lerp(0.8, 1.12, stretch(0.5 * spots + 0.5 * dense, 2.4)) *
      (0.9 + 0.2 * (0.55 * this.#noise[0] + 0.45 * cloud)) *
      (1 - 0.26 * smoothStep(0.55, 0.95, stretch(0.55 * cloud + 0.45 * dense, 3.4)))
    );
  }

  #mix(colour: Readonly<LinearColour>, share: number): void {
    const { rgb } = this;
    for (let i = 0; i < 3; i++) rgb[i] += (colour[i] - rgb[i]) * share;
  }

  /** Reads all the noise that `at` needs, in one go. Returned one by one, the numbers would be garbage to collect. */
  #read(x: number, z: number): void {
    const bytes = this.#detail;
    for (let k = 0; k < reads.length; k += 3) {
      const u = (x / reads[k] + reads[k + 1]) * size;
      const v = (z / reads[k] + reads[k + 1]) * size;
      const i = Math.floor(u);
      const j = Math.floor(v);
      const fu = u - i;
      const left = 4 * (i & (size - 1)) + reads[k + 2];
      const right = 4 * ((i + 1) & (size - 1)) + reads[k + 2];
      const top = 4 * size * (j & (size - 1));
      const bottom = 4 * size * ((j + 1) & (size - 1));
      const above = bytes[top + left] + (bytes[top + right] - bytes[top + left]) * fu;
      const below = bytes[bottom + left] + (bytes[bottom + right] - bytes[bottom + left]) * fu;
      this.#noise[k / 3] = (above + (below - above) * (v - j)) / 255;
    }
  }
}

/** Size in metres, shift and channel of each read. */
const reads = new Float64Array([
  230, 0, 3, 47, 0.37, 3, 17, 0.71, 3, 17, 0.71, 0, 47, 0.37, 2, 47, 0.37, 1, 17, 0.71, 2,
]);

const stretch = (x: number, k: number) => clamp((x - 0.5) * k + 0.5, 0, 1);

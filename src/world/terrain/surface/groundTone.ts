import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { linearColour, type LinearColour } from "../../../core/colour";
import type { WorldLayout } from "../../records";
import { texturePackFor, texturePackKey } from "./texturePacks";
import { softDetailImage } from "./worldImages";

const size = 64;

/** How much of a photo's or a pattern's light the ground keeps on average. */
const meanLight = 0.735;

/**
 * The colour that the ground's shader gives a place, without the grain that fills less than a step: for what grows out of it. Follows
 * `groundColour` line by line; fields are left out.
 */
export class GroundTone {
  /** What `at` found last, as light. */
  readonly rgb: LinearColour = [0, 0, 0];
  readonly #detail = softDetailImage(size);
  readonly #colours: Readonly<Record<"grass" | "grass2" | "meadow" | "dry" | "dirt" | "rock" | "sand" | "snow" | "moss" | "straw", Readonly<LinearColour>>>;
  readonly #light: number;

  constructor({ def, theme: { id, ground } }: Pick<WorldLayout, "def" | "theme">) {
    const { forestTint = ground.forest } = texturePackFor(texturePackKey(id, def.city !== undefined));
    const of = (hex: number, ...factors: number[]) => linearColour(hex).map((channel, i) => channel * (factors[i] ?? factors[0] ?? 1)) as LinearColour;
    const [grass2, dry, meadow, forest, rock, rock2] = [of(ground.grass2), of(ground.dry), of(ground.meadow), of(forestTint), of(ground.rock), of(ground.rock2)];
    this.#colours = {
      grass: of(ground.grass), grass2, meadow, dry,
      dirt: [0.55 * forest[0] + 0.054, 0.55 * forest[1] + 0.04, 0.55 * forest[2] + 0.027],
      rock: [0, 1, 2].map((i) => 0.46 * (rock[i] + rock2[i])) as LinearColour,
      sand: of(ground.sand, 0.8), snow: of(ground.snow, 0.7),
      moss: of(ground.grass2, 0.62, 0.78, 0.58),
      straw: [0, 1, 2].map((i) => 0.7 * dry[i] + 0.3 * meadow[i]) as LinearColour,
    };
    this.#light = meanLight + (1 - meanLight) * ground.soilPhoto;
  }

  /** `cover` holds the weights of rock, shore, forest floor and snow, and the tint. */
  at(x: number, z: number, cover: Float32Array): Readonly<LinearColour> {
    const { grass, grass2, meadow, dry, dirt, rock, sand, snow, moss, straw } = this.#colours;
    const cloud = this.#read(x, z, 47, 0.37, 3);
    const tint = clamp(cover[4] + 1.6 * (0.55 * this.#read(x, z, 230, 0, 3) + 0.45 * cloud - 0.5) + 0.5 * (this.#read(x, z, 17, 0.71, 3) - 0.5), 0, 1);
    this.rgb[0] = grass2[0];
    this.rgb[1] = grass2[1];
    this.rgb[2] = grass2[2];
    this.#mix(grass, smoothStep(0.15, 0.55, tint));
    this.#mix(meadow, smoothStep(0.55, 0.85, tint));
    this.#mix(dry, 0.7 * smoothStep(0.82, 1, tint));
    const spots = this.#read(x, z, 17, 0.71, 0);
    this.#mix(moss, 0.7 * smoothStep(0.5, 0.85, stretch(0.55 * spots + 0.45 * this.#read(x, z, 47, 0.37, 2), 3)));
    this.#mix(straw, 0.5 * smoothStep(0.62, 0.92, stretch(0.45 * this.#read(x, z, 47, 0.37, 1) + 0.55 * this.#read(x, z, 17, 0.71, 2), 3)));
    this.rgb[0] *= this.#light;
    this.rgb[1] *= this.#light;
    this.rgb[2] *= this.#light;
    const dirtW = smoothStep(0.3, 0.8, cover[2]);
    if (dirtW > 0) {
      // Moss and grass keep a part of the floor.
      const green = 0.5 * smoothStep(0.5, 0.8, stretch(0.5 * spots + 0.5 * cloud, 2.4));
      for (let i = 0; i < 3; i++) this.rgb[i] += (dirt[i] * (1 - green) + 0.45 * this.rgb[i] * green - this.rgb[i]) * dirtW;
    }
    this.#mix(sand, smoothStep(0.3, 0.7, cover[1]));
    this.#mix(rock, smoothStep(0.35, 0.65, cover[0]));
    this.#mix(snow, smoothStep(0.4, 0.6, cover[3]));
    return this.rgb;
  }

  #mix(colour: Readonly<LinearColour>, share: number): void {
    const { rgb } = this;
    for (let i = 0; i < 3; i++) rgb[i] += (colour[i] - rgb[i]) * share;
  }

  /** One channel of the noise, as the shader reads it. */
  #read(x: number, z: number, sizeM: number, shift: number, channel: number): number {
    const u = (x / sizeM + shift) * size - 0.5;
    const v = (z / sizeM + shift) * size - 0.5;
    const i = Math.floor(u);
    const j = Math.floor(v);
    const fu = u - i;
    const bytes = this.#detail;
    const left = 4 * (i & size - 1) + channel;
    const right = 4 * (i + 1 & size - 1) + channel;
    const top = 4 * size * (j & size - 1);
    const bottom = 4 * size * (j + 1 & size - 1);
    const above = bytes[top + left] + (bytes[top + right] - bytes[top + left]) * fu;
    const below = bytes[bottom + left] + (bytes[bottom + right] - bytes[bottom + left]) * fu;
    return (above + (below - above) * (v - j)) / 255;
  }
}

const stretch = (x: number, k: number) => clamp((x - 0.5) * k + 0.5, 0, 1);

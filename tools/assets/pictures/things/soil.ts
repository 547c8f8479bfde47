import { type LinearColour, linearColour } from "../../../../src/core/colour";
import { noise3, roughNoise3 } from "../../kit/noise";
import type { Paint, Spot } from "../draw/paint";

type Soil = (spot: Readonly<Spot>) => LinearColour;

/** Steeper than this, rock shows: 0 for walls, 1 for level ground. */
const steep = 0.78;
const snow = linearColour(0xf2f7f4);

/** Few tones in wide, soft-edged patches that lie across the view. */
export function patches(colours: readonly number[]): Soil {
  const tones = colours.map(linearColour);
  const sizeM = 26;
  return ({ x, z, distance }) => {
    // Weight of the small patches. Far away only the wide ones are left, or a plain would look like camouflage.
    const fine = 0.75 * Math.exp(-distance / (8 * sizeM));
    const value =
      (1 - fine) * noise3(x / sizeM / 9, z / sizeM / 5, 0, 7) +
      fine *
        (0.75 * noise3(x / sizeM, (z / sizeM) * 1.8, 0, 8) + 0.25 * noise3((x / sizeM) * 5, (z / sizeM) * 7, 0, 9));
    return tones[Math.min(tones.length - 1, Math.max(0, Math.floor((value * 1.5 - 0.25) * tones.length)))];
  };
}

interface Heights {
  low: Soil;
  rock: readonly number[];
  snowM: number;
}

/** Grass below, rock where it is steep, snow above. */
export function mountains({ low, rock, snowM }: Heights): Paint {
  const stones = rock.map(linearColour);
  return {
    colour: (spot) => {
      const rough = roughNoise3(spot.x / 40, spot.y / 12, spot.z / 40, 4, 3) - 0.5;
      if (spot.y + 160 * rough > snowM && spot.up > steep - 0.22) return snow;
      if (spot.up + 0.16 * rough > steep) return low(spot);
      return stones[Math.abs(Math.floor(spot.y / 14 + rough * 3)) % stones.length];
    },
  };
}

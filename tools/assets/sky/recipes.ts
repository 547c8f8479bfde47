import { type LinearColour, linearToSrgb } from "../../../src/core/colour";
import { clamp } from "../../../src/core/numbers";
import { chance } from "../kit/chance";
import { hdr } from "../kit/hdr";
import { jpg } from "../kit/images";
import { onSphere } from "../kit/vectors";
import type { Recipes } from "../recipes";
import { skies } from "./skies";
import { sky } from "./sky";

const below = 8;

export const recipes: Recipes = Object.fromEntries(Object.keys(skies).flatMap((name) => [
  [`world/hdri/${name}_puresky_1k.hdr`, () => environment(name)],
  [`world/sky/${name}_puresky_2k.jpg`, () => photo(name, 2048, 558)],
  [`world/sky/${name}_puresky_4k.jpg`, () => photo(name, 4096, 1115)],
]));

/** The whole sphere. */
function environment(name: string, width = 512): Uint8Array {
  const colourAt = panorama(name, width, width / 2, -90);
  return hdr(width, width / 2, colourAt);
}

/** From the zenith to a little below the horizon; light beyond white is pressed together. */
function photo(name: string, width: number, height: number): Promise<Uint8Array> {
  const colourAt = panorama(name, width, height, -below);
  const data = new Uint8Array(width * height * 3);
  // A little noise keeps wide gradients free of steps.
  const draw = chance("dither");
  for (let y = 0, i = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      for (const light of colourAt(x, y)) data[i++] = Math.floor(254 * clamp(linearToSrgb(light / (1 + 0.7 * light)), 0, 1) + draw());
    }
  }
  return jpg({ width, height, channels: 3, data }, { quality: 90, fullColour: true });
}

function panorama(name: string, width: number, height: number, lowest: number): (x: number, y: number) => LinearColour {
  const lightFrom = sky(name, skies[name]);
  return (x, y) => {
    const elevation = 90 - (y + 0.5) / height * (90 - lowest);
    return lightFrom(onSphere(((x + 0.5) / width - 0.5) * 2 * Math.PI, Math.sin(elevation * Math.PI / 180)));
  };
}

import { type LinearColour, linearColour, linearToSrgb, luminance } from "../../../src/core/colour";
import { smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { chance } from "../kit/chance";
import { hdr } from "../kit/hdr";
import { jpg } from "../kit/images";
import { dot, onSphere } from "../kit/vectors";
import type { Recipes } from "../recipes";
import { skies } from "./skies";
import { horizonLight, sky } from "./sky";

const below = 8;

export const recipes: Recipes = Object.fromEntries(
  Object.keys(skies).flatMap((name) => [
    [`world/hdri/${name}_puresky_1k.hdr`, () => environment(name)],
    [`world/sky/${name}_puresky_2k.jpg`, () => photo(name, 2048, 558)],
    [`world/sky/${name}_puresky_4k.jpg`, () => photo(name, 4096, 1115)],
  ]),
);

/**
 * Environment image of the whole sphere. Sky images with the real sun in them light flat ground about twice as much as
 * an even sky that is as bright as the horizon. A tiny glaring disc would sparkle in every smooth thing, so its light
 * is spread over the sky around it, well above the horizon.
 */
function environment(name: string, width = 512): Uint8Array {
  const height = width / 2;
  const colourAt = panorama(name, width, height, -90);
  const {
    sun: { elevation, azimuth },
    sunlight,
  } = skies[name];
  const sun = onSphere(Math.PI / 2 - (azimuth * Math.PI) / 180, Math.sin((elevation * Math.PI) / 180));
  const warm = linearColour(sunlight);
  const spread = (x: number, y: number) => {
    const up = Math.cos(((y + 0.5) / height) * Math.PI);
    const around = clamp(dot(onSphere(((x + 0.5) / width - 0.5) * 2 * Math.PI, up), sun), 0, 1) ** 4;
    return smoothStep(0.08, 0.4, up) * (0.35 + around);
  };
  const [own, more] = [(x: number, y: number) => luminance(colourAt(x, y)), spread].map((light) =>
    groundLight(light, width, height),
  );
  const gain = Math.max(0, wantedGroundLight * horizonLight - own) / more / luminance(warm);
  return hdr(width, height, (x, y) => {
    const extra = gain * spread(x, y);
    return colourAt(x, y).map((part, i) => part + warm[i] * extra) as LinearColour;
  });
}

const wantedGroundLight = 2;

/** Light that reaches flat ground, as the brightness of an even sky that would light it as much. */
function groundLight(light: (x: number, y: number) => number, width: number, height: number): number {
  let [sum, weights] = [0, 0];
  for (let y = 0; y < height / 2; y += 2) {
    const zenith = ((y + 0.5) / height) * Math.PI;
    const weight = Math.sin(zenith) * Math.cos(zenith);
    for (let x = 0; x < width; x += 4) {
      sum += weight * light(x, y);
      weights += weight;
    }
  }
  return sum / weights;
}

/** Sky photo from the zenith to a little below the horizon; brightness beyond white is compressed. */
function photo(name: string, width: number, height: number): Promise<Uint8Array> {
  const colourAt = panorama(name, width, height, -below);
  const data = new Uint8Array(width * height * 3);
  // A little noise keeps wide gradients free of steps.
  const draw = chance("dither");
  for (let y = 0, i = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      for (const light of colourAt(x, y))
        data[i++] = Math.floor(254 * clamp(linearToSrgb(light / (1 + 0.7 * light)), 0, 1) + draw());
    }
  }
  return jpg({ width, height, channels: 3, data }, { quality: 90, fullColour: true });
}

/** Four rays for each pixel, or the edges of clouds would have steps. */
function panorama(name: string, width: number, height: number, lowest: number): (x: number, y: number) => LinearColour {
  const lightFrom = sky(name, skies[name]);
  return (x, y) => {
    const colour: LinearColour = [0, 0, 0];
    for (const down of [0.25, 0.75]) {
      const up = Math.sin(((90 - ((y + down) / height) * (90 - lowest)) * Math.PI) / 180);
      for (const right of [0.25, 0.75]) {
        lightFrom(onSphere(((x + right) / width - 0.5) * 2 * Math.PI, up)).forEach((part, i) => {
          colour[i] += part / 4;
        });
      }
    }
    return colour;
  };
}

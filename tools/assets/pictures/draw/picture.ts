import { type LinearColour, linearToSrgb } from "../../../../src/core/colour";
import { lerp, smoothStep } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import { chance } from "../../kit/chance";
import type { Pixels } from "../../kit/images";
import { length, plus, times, unit } from "../../kit/vectors";
import { Camera, type View } from "./camera";
import type { Light } from "./light";
import type { Spot } from "./paint";
import { Plate, type Thing } from "./plate";
import { Shadows, type ShadowArea } from "./shadows";
import { skyColour } from "./skyColour";

export interface Scene {
  view: View;
  light: Light;
  things: readonly Thing[];
  /** Where shadows are drawn, the finest first. */
  shadows: readonly ShadowArea[];
}

/** Draws a scene twice as large as asked for, so that edges come out smooth when the picture is made smaller. */
export function draw(scene: Scene, width: number, height: number): Pixels {
  const { view, light, things } = scene;
  const plate = new Plate(new Camera(view, width * 2, height * 2));
  for (const thing of things) plate.add(thing);
  return {
    width: width * 2,
    height: height * 2,
    channels: 3,
    data: developed(plate, light, new Shadows(scene.shadows, light.sun, things)),
  };
}

/** Table from linear light to the value in a file, 0 to 254, to which dithering adds less than 1. */
const shown = Float32Array.from({ length: 8192 }, (_, i) => 254 * linearToSrgb(i / 8191));

function developed(plate: Plate, light: Light, shadows: Shadows): Uint8Array {
  const { camera, nearness, painted, surface, paints } = plate;
  const { width, height } = camera;
  const data = new Uint8Array(width * height * 3);
  const spot: Spot = { x: 0, y: 0, z: 0, up: 0, shade: 0, distance: 0 };
  const dither = chance("dither");
  const { at } = camera.view;
  const colour: LinearColour = [0, 0, 0];
  for (let row = 0, pixel = 0; row < height; row++) {
    for (let column = 0; column < width; column++, pixel++) {
      const ray = camera.ray(column, row);
      if (painted[pixel] === 0) skyColour(light, unit(ray), colour);
      else {
        const paint = paints[painted[pixel] - 1];
        const depth = (1 + (paint.lift ?? 0)) / nearness[pixel];
        [spot.x, spot.y, spot.z] = plus(at, times(ray, depth));
        spot.distance = depth * length(ray);
        const [nx, ny, nz] = unit([surface[4 * pixel], surface[4 * pixel + 1], surface[4 * pixel + 2]]);
        spot.up = ny;
        spot.shade = surface[4 * pixel + 3];
        const own = typeof paint.colour === "function" ? paint.colour(spot) : paint.colour;
        if (paint.glows) for (let i = 0; i < 3; i++) colour[i] = own[i];
        else {
          const towards = nx * light.sun[0] + ny * light.sun[1] + nz * light.sun[2];
          const lit =
            tone(towards, paint.isSoft) * (towards > -0.05 ? shadows.lightAt(spot, [nx, ny, nz], towards) : 0);
          for (let i = 0; i < 3; i++)
            colour[i] = own[i] * (light.sunlight[i] * lit + lerp(light.ground[i], light.shade[i], 0.5 + 0.5 * ny));
        }
        const haze = (1 - Math.exp(-spot.distance / light.hazeM)) * (paint.haze ?? 1);
        const sunward = Math.max(0, unit(ray)[0] * light.disc[0] + unit(ray)[2] * light.disc[2]) ** 3;
        for (let i = 0; i < 3; i++) colour[i] = lerp(colour[i], light.haze[i] + light.glow[i] * 0.3 * sunward, haze);
      }
      for (let i = 0; i < 3; i++)
        data[3 * pixel + i] = Math.floor(shown[Math.round(clamp(colour[i], 0, 1) * 8191)] + dither());
    }
  }
  return data;
}

/**
 * Returns how much sunlight a surface gets, in few, clearly parted tones, as if painted with a brush: shade, light, and
 * the full sun.
 */
function tone(towards: number, isSoft = false): number {
  if (isSoft) return 0.75 * smoothStep(-0.1, 0.5, towards) + 0.25 * smoothStep(0.5, 0.95, towards);
  return (
    0.62 * smoothStep(0.02, 0.1, towards) +
    0.26 * smoothStep(0.42, 0.5, towards) +
    0.16 * smoothStep(0.82, 0.88, towards)
  );
}

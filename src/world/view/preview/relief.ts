import { lerp, smoothStep } from "../../../core/easing";
import { type LinearColour, hexColour, linearColour, mixColours } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import type { Box, WorldLayout } from "../../records";

/**
 * Ground and water seen from above: three bytes for each of `width` × `height` points. The light comes from the
 * north-west, as on other maps: from the south, it would make hills look like pits.
 */
export function drawRelief(
  { field, theme, route }: Pick<WorldLayout, "field" | "theme" | "route">,
  box: Box,
  width: number,
  height: number,
): Uint8Array {
  const stepM = (box.maxX - box.minX) / width;
  const { ground, water, sky } = theme;
  const [grass, meadow, rock, snow, shallow, deep] = [
    ground.grass,
    ground.meadow,
    ground.rock,
    ground.snow,
    water.shallow,
    water.deep,
  ].map(linearColour);
  const high = Math.max(route.maxAlt - route.minAlt, 80);
  const sideLight = 0.77 * Math.cos((sky.sunElev * Math.PI) / 180);
  const bytes = new Uint8Array(width * height * 3);
  let north = new Float64Array(width + 1);

  for (let row = 0; row < height; row++) {
    const heights = new Float64Array(width + 1);
    const z = box.minZ + row * stepM;
    heights[0] = field.heightAt(box.minX - stepM, z);
    for (let column = 0; column < width; column++) {
      const x = box.minX + column * stepM;
      const h = field.heightAt(x, z);
      heights[column + 1] = h;
      const level = field.riverClear(x, z) < 0 ? h + 1 : (field.waterAt(x, z) ?? -Infinity);
      const slopeX = (h - heights[column]) / stepM;
      const slopeZ = row === 0 ? 0 : (h - north[column + 1]) / stepM;
      let colour: LinearColour;
      if (level > h) {
        colour = mixColours(shallow, deep, smoothStep(0, 6, level - h));
      } else {
        const steep = smoothStep(0.35, 0.9, Math.hypot(slopeX, slopeZ));
        const land = mixColours(grass, meadow, clamp((h - route.minAlt) / high, 0, 1));
        colour = mixColours(h > ground.snowLine ? snow : land, rock, steep);
        const light = clamp(0.85 + sideLight * (slopeX + slopeZ), 0.3, 1.6);
        colour = colour.map((channel) => lerp(0.02, channel, light)) as LinearColour;
      }
      const hex = hexColour(colour);
      bytes.set([hex >> 16, (hex >> 8) & 255, hex & 255], (row * width + column) * 3);
    }
    north = heights;
  }
  return bytes;
}

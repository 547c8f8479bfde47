import { readFileSync } from "node:fs";
import sharp from "sharp";
import { FloatType } from "three";
import { HDRLoader } from "three/addons/loaders/HDRLoader.js";
import { luminance, srgbToLinear } from "../../../src/core/colour";
import { cityLook, themePresets } from "../../../src/world/routes/themes";
import type { Contract } from "../contract";
import { skies } from "./skies";

interface Panorama {
  /** Width of the file in pixels. */
  width: number;
  height: number;
  /** Degrees from the zenith, at the top, to the lowest row. */
  spanned: number;
  rows: readonly Float32Array[];
}

const images = [...new Set([...Object.values(themePresets), cityLook].map((theme) => theme.atmosphere.hdri))];

export const contract: Contract = {
  files: images.flatMap((image) => [
    `world/hdri/${image}`,
    ...["2k", "4k"].map((size) => `world/sky/${image.replace("1k.hdr", `${size}.jpg`)}`),
  ]),
  cheapest: "world/hdri/syferfontein_18d_clear_puresky_1k.hdr",
  faultsOf: async (file) => {
    const faults: string[] = [];
    const panorama = file.endsWith(".hdr") ? environment(file) : await photo(file);
    const size = `${panorama.width} × ${panorama.height}`;
    const wanted = file.endsWith(".hdr") ? "512 × 256" : file.includes("_4k") ? "4096 × 1115" : "2048 × 558";
    if (size !== wanted) faults.push(`${size} pixels, not ${wanted}`);

    const { sun } = skies[/([^/]+)_puresky/.exec(file)![1]];
    const found = brightest(panorama);
    const off = Math.max(
      Math.abs(found.elevation - sun.elevation),
      Math.abs(((found.azimuth - sun.azimuth + 540) % 360) - 180),
    );
    if (off > 1.5) faults.push(`its sun stands ${off.toFixed(1)}° off`);

    const horizon = horizonLight(panorama);
    if (file.endsWith(".hdr")) {
      const glare = found.light / horizon;
      if (glare < 20 || glare > 70)
        faults.push(`its sun is ${Math.round(glare)} times as bright as the horizon, not about 50`);
    } else {
      const same = horizonLight(environment(file.replace("/sky/", "/hdri/").replace(/[24]k\.jpg$/, "1k.hdr")));
      if (Math.abs(horizon / same - 1) > 0.04)
        faults.push(`its horizon is ${(horizon / same).toFixed(2)} times as bright as that of the environment image`);
    }
    return faults;
  },
};

function environment(file: string): Panorama {
  const { data, width, height } = new HDRLoader()
    .setDataType(FloatType)
    .parse(Uint8Array.from(readFileSync(`assets/${file}`)).buffer) as {
    data: Float32Array;
    width: number;
    height: number;
  };
  return { width, height, spanned: 180, rows: lightRows(data, width, 4, (light) => light) };
}

/** Reads a sky photo in a smaller size, since there are sixteen of them. */
async function photo(file: string): Promise<Panorama> {
  const image = sharp(`assets/${file}`);
  const { width, height } = await image.metadata();
  const { data, info } = await image.resize(512).raw().toBuffer({ resolveWithObject: true });
  const light = Array.from({ length: 256 }, (_, byte) => srgbToLinear(byte / 255)).map(
    (stored) => stored / (1 - 0.7 * stored),
  );
  return { width, height, spanned: 98, rows: lightRows(data, info.width, 3, (byte) => light[byte]) };
}

function lightRows(
  data: ArrayLike<number>,
  width: number,
  channels: number,
  light: (stored: number) => number,
): Float32Array[] {
  return Array.from({ length: data.length / channels / width }, (_, y) =>
    Float32Array.from({ length: width }, (_, x) => {
      const at = (y * width + x) * channels;
      return luminance([light(data[at]), light(data[at + 1]), light(data[at + 2])]);
    }),
  );
}

/** The middle of the brightest pixels. */
function brightest({ spanned, rows }: Panorama): { light: number; elevation: number; azimuth: number } {
  const light = Math.max(...rows.map((row) => Math.max(...row)));
  const places = rows.flatMap((row, y) =>
    [...row].flatMap((here, x) => (here > 0.95 * light ? [[x + 0.5, y + 0.5]] : [])),
  );
  const [x, y] = [0, 1].map((axis) => places.reduce((sum, place) => sum + place[axis], 0) / places.length);
  return {
    light,
    elevation: 90 - (y / rows.length) * spanned,
    azimuth: (90 - (x / rows[0].length - 0.5) * 360 + 360) % 360,
  };
}

/** Mean light 1° to 4° above the horizon. */
function horizonLight({ spanned, rows }: Panorama): number {
  const band = rows.slice(...[86, 89].map((degrees) => Math.round((degrees / spanned) * rows.length)));
  return band.reduce((sum, row) => sum + row.reduce((all, light) => all + light, 0) / row.length, 0) / band.length;
}

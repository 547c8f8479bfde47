import { seededRandom } from "../../../space/random";
import type { CloudStyle } from "../../weather/records";
import { cloudPeaks, type CloudPeak, type Skyline } from "./cloudPeaks";

export interface PuffPlaces extends Skyline {
  style: CloudStyle;
  baseY: number;
}

/**
 * Half the side, in metres, of the square around the camera that holds all banks of mist. Those that leave it on one
 * side come back on the other.
 */
export const wrapM = (style: CloudStyle): number => (style === "seafog" ? 900 : 700);

interface Puff {
  place: [number, number, number];
  width: number;
  height: number;
}

/**
 * Chooses places and sizes of clouds. Places are x, height and z, or angle, height and distance for clouds on peaks;
 * sizes are width, height and a random number of each cloud's own.
 */
export function placePuffs(
  options: PuffPlaces,
  count: number,
  seed: number,
): { places: Float32Array; sizes: Float32Array } {
  const {
    style,
    baseY,
    peaks: [, highest],
  } = options;
  const random = seededRandom(seed);
  const peaks = style === "peaks" ? cloudPeaks(options, Math.ceil(count / 4)) : [];

  const onPeak = (i: number): Puff => {
    const { angle, heightM, distanceM }: CloudPeak =
      peaks.length > 0
        ? peaks[Math.floor(i / 4) % peaks.length]
        : { angle: 2 * Math.PI * random(), heightM: 0.6 * highest, distanceM: 3300 };
    const place: Puff["place"] = [
      angle + (random() - 0.5) * 0.07,
      baseY + heightM * (0.74 + 0.22 * random()),
      distanceM - 40 - 160 * random(),
    ];
    const width = ((180 + 260 * random()) * distanceM) / 3300;
    return { place, width, height: width * (0.42 + 0.2 * random()) };
  };
  const overGround = (): Puff => {
    const isSea = style === "seafog";
    const reach = wrapM(style);
    return {
      place: [
        (2 * random() - 1) * reach,
        baseY + (isSea ? 6 + 22 * random() : 1 + 4 * random()),
        (2 * random() - 1) * reach,
      ],
      width: isSea ? 180 + 260 * random() : 120 + 170 * random(),
      height: isSea ? 26 + 30 * random() : 8 + 9 * random(),
    };
  };

  const places = new Float32Array(3 * count);
  const sizes = new Float32Array(3 * count);
  for (let i = 0; i < count; i++) {
    const { place, width, height } = style === "peaks" ? onPeak(i) : overGround();
    places.set(place, 3 * i);
    sizes.set([width, height, random()], 3 * i);
  }
  return { places, sizes };
}

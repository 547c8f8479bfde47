import { clamp } from "../../../core/numbers";
import { roadHalfWidthM } from "../../routes/roadProfile";

export const roadImageWidth = 512;
export const roadImageHeight = 2048;
/** The picture covers the road's whole width and this much of its length, then starts again. */
export const roadImageLengthM = 72;
/** Metres of one texel, across and along the road. */
export const acrossM = (2 * roadHalfWidthM) / roadImageWidth;
export const alongM = roadImageLengthM / roadImageHeight;

const stepM = 0.025;

export type Channel = "wheel" | "tone" | "cracks" | "tar";

/** What has happened to a stretch of asphalt. Places are metres, from the road's middle and along it. */
export class RoadImage {
  /** How strong the traces of wheels are. */
  readonly wheel = new Float32Array(roadImageWidth * roadImageHeight);
  /** 0.5 is the road's own tone. */
  readonly tone = new Float32Array(roadImageWidth * roadImageHeight);
  readonly cracks = new Float32Array(roadImageWidth * roadImageHeight);
  /** Sealed cracks, and the seams of patches. */
  readonly tar = new Float32Array(roadImageWidth * roadImageHeight);

  /** Draws a disc with a soft rim, one texel wide. What is there already stays where it is stronger. */
  stamp(channel: Channel, lat: number, along: number, radius: number, strength: number): void {
    const texels = this[channel];
    const cx = (lat + roadHalfWidthM) / acrossM - 0.5;
    const cy = along / alongM - 0.5;
    const columns = Math.ceil(radius / acrossM + 1);
    const rows = Math.ceil(radius / alongM + 1);
    const last = Math.min(roadImageWidth - 1, Math.floor(cx + columns));
    for (let y = Math.ceil(cy - rows); y <= cy + rows; y++) {
      const row = rowStart(y);
      for (let x = Math.max(0, Math.ceil(cx - columns)); x <= last; x++) {
        const across = (x - cx) * acrossM;
        const ahead = (y - cy) * alongM;
        const distance = Math.hypot(across, ahead);
        // Texels are longer than wide: with the same rim all around, a crack across the road would fall into beads.
        const rim = distance > 0 ? Math.hypot(across * acrossM, ahead * alongM) / distance : acrossM;
        const value = clamp(1 - (distance - radius) / rim, 0, 1) * strength;
        if (value > texels[row + x]) texels[row + x] = value;
      }
    }
  }

  /** Draws a crack, which wanders around its heading; 0 runs along the road. Open cracks may branch. */
  crack(
    random: () => number,
    lat: number,
    along: number,
    heading: number,
    length: number,
    width: number,
    sealed: boolean,
  ): void {
    let towards = heading;
    for (let walked = 0; walked < length; walked += stepM) {
      this.stamp(sealed ? "tar" : "cracks", lat, along, width / 2, 1);
      towards += (random() - 0.5) * 0.5;
      towards += (heading - towards) * 0.08;
      lat += Math.sin(towards) * stepM;
      along += Math.cos(towards) * stepM;
      if (Math.abs(lat) > roadHalfWidthM - 0.01) return;
      if (!sealed && random() < 0.006) {
        const aside = random() < 0.5 ? 0.9 : -0.9;
        this.crack(random, lat, along, towards + aside, length * 0.3 * random(), width * 0.8, false);
      }
    }
  }
}

/** Index at which a row begins in the channels. Rows beyond one end go on at the other. */
export function rowStart(row: number): number {
  return (((row % roadImageHeight) + roadImageHeight) % roadImageHeight) * roadImageWidth;
}

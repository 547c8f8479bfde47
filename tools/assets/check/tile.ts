import sharp from "sharp";

interface TileNeeds {
  sizePx: number;
  kind: "photo" | "greyPhoto" | "slopes";
  /** Whether the picture may have light and dark parts. */
  mayDiffer?: boolean;
}

/** Finds faults in a texture that repeats on ground or walls. */
export async function tileFaults(file: string, { sizePx, kind, mayDiffer = false }: TileNeeds): Promise<string[]> {
  const {
    data,
    info: { width, height },
  } = await sharp(`assets/${file}`).toColourspace("srgb").removeAlpha().raw().toBuffer({ resolveWithObject: true });
  if (width !== sizePx || height !== sizePx) return [`${width} × ${height} pixels, not ${sizePx} × ${sizePx}`];
  const faults: string[] = [];
  // Plain loops: this reads a hundred million numbers.
  const [grey, blue] = [new Float32Array(sizePx * sizePx), new Float32Array(sizePx * sizePx)];
  let hasColours = false;
  for (let i = 0, at = 0; i < grey.length; i++, at += 3) {
    grey[i] = (data[at] + data[at + 1] + data[at + 2]) / 765;
    blue[i] = data[at + 2] / 255;
    hasColours ||= Math.abs(grey[i] - blue[i]) > 0.012;
  }
  const seam = seamStrength(grey, sizePx);
  if (seam > 1.5) faults.push(`its edges differ ${seam.toFixed(1)} times as much as neighbours inside`);
  if (kind === "slopes") {
    return mean(blue) < 0.75 ? [...faults, "is no normal map: it should be mostly blue"] : faults;
  }
  if (kind === "greyPhoto" && hasColours) faults.push("has colours, and should be grey");
  const all = mean(grey);
  if (all < 0.35 || all > 0.6) faults.push(`its mean is ${all.toFixed(2)}, not 0.35 to 0.6`);
  const off = Math.max(...blockMeans(grey, sizePx).map((block) => Math.abs(block / all - 1)));
  if (!mayDiffer && off > 0.1)
    faults.push(`a part of it differs by ${Math.round(100 * off)} % from the mean: the repeat shows`);
  return faults;
}

function mean(values: Float32Array): number {
  let sum = 0;
  for (const value of values) sum += value;
  return sum / values.length;
}

/** Returns how much rows and columns differ across the picture's edges, compared with neighbours inside. */
function seamStrength(grey: Float32Array, size: number): number {
  const step = (fromRow: number, toRow: number, isColumn: boolean) => {
    let sum = 0;
    for (let i = 0; i < size; i++)
      sum += Math.abs(
        isColumn
          ? grey[i * size + fromRow] - grey[i * size + toRow]
          : grey[fromRow * size + i] - grey[toRow * size + i],
      );
    return sum;
  };
  return Math.max(
    ...[false, true].map((isColumn) => {
      // Only places where two blocks of the jpg meet count, since such blocks meet at the edges, too.
      const inside = Array.from({ length: 16 }, (_, i) => ((i + 0.5) * size) / 16).map((at) =>
        step(at - 1, at, isColumn),
      );
      return step(size - 1, 0, isColumn) / Math.max(...inside, 1e-6);
    }),
  );
}

/** Returns the means of 8 × 8 equal parts. */
function blockMeans(grey: Float32Array, size: number): number[] {
  const sums = Array<number>(64).fill(0);
  grey.forEach((value, i) => {
    sums[Math.floor((Math.floor(i / size) * 8) / size) * 8 + Math.floor(((i % size) * 8) / size)] += value;
  });
  return sums.map((sum) => sum / (grey.length / 64));
}

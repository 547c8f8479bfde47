const size = 4096;
export const lowestHz = 50;
export const highestHz = 16_000;

const hann = Float64Array.from({ length: size }, (_, i) => 0.5 - 0.5 * Math.cos((2 * Math.PI * i) / size));
const turns = Array.from(
  { length: size / 2 },
  (_, i) => [Math.cos((2 * Math.PI * i) / size), -Math.sin((2 * Math.PI * i) / size)] as const,
);

/** Power of each frequency, in place: `re` holds the samples, and the powers in its first half afterwards. */
function powers(re: Float64Array, im: Float64Array): void {
  for (let i = 1, j = 0; i < size; i++) {
    let bit = size >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i < j) [re[i], re[j]] = [re[j], re[i]];
  }
  im.fill(0);
  for (let length = 2; length <= size; length <<= 1) {
    const half = length / 2;
    const stride = size / length;
    for (let start = 0; start < size; start += length) {
      for (let k = 0; k < half; k++) {
        const [cos, sin] = turns[k * stride];
        const [a, b] = [start + k, start + k + half];
        const [x, y] = [re[b] * cos - im[b] * sin, re[b] * sin + im[b] * cos];
        re[b] = re[a] - x;
        im[b] = im[a] - y;
        re[a] += x;
        im[a] += y;
      }
    }
  }
  // A full sine gives 1.
  for (let i = 0; i < size / 2; i++) re[i] = (re[i] * re[i] + im[i] * im[i]) * (4 / size) ** 2;
}

/** Tells of the powers of every moment, `hopS` apart; bin i is at i · rate / size. */
function eachMoment(
  data: Float32Array,
  rate: number,
  hopS: number,
  tell: (bins: Float64Array, moment: number) => void,
): number {
  const moments = Math.max(1, Math.ceil(data.length / (hopS * rate)));
  const [re, im] = [new Float64Array(size), new Float64Array(size)];
  for (let moment = 0; moment < moments; moment++) {
    const from = Math.round(moment * hopS * rate - size / 2);
    for (let i = 0; i < size; i++) re[i] = (data[from + i] ?? 0) * hann[i];
    powers(re, im);
    tell(re, moment);
  }
  return moments;
}

const thirds = Math.round(3 * Math.log2(highestHz / lowestHz)) + 1;
const thirdEdge = (third: number) => lowestHz * 2 ** ((third - 0.5) / 3);
/** The first third of an octave above 250 Hz: small speakers give nothing below. */
export const smallSpeakerThird = Math.ceil(3 * Math.log2(250 / lowestHz) + 0.5);

/** Power in each third of an octave, for each 0.1 s. */
export function thirdsOfOctaves(data: Float32Array, rate: number): Float64Array[] {
  const rows: Float64Array[] = [];
  eachMoment(data, rate, 0.1, (bins) => {
    rows.push(
      Float64Array.from({ length: thirds }, (_, third) => {
        const [from, to] = [thirdEdge(third), thirdEdge(third + 1)].map((hz) =>
          Math.max(1, Math.round((hz * size) / rate)),
        );
        let sum = 0;
        for (let i = from; i < Math.max(to, from + 1); i++) sum += bins[i];
        return sum;
      }),
    );
  });
  return rows;
}

/** Grey levels, the lowest tone in the last row: white is the loudest, black 70 dB below it. */
export function spectrogram(data: Float32Array, rate: number, width: number, height: number): Uint8Array {
  const columns: Float64Array[] = [];
  let loudest = 1e-12;
  eachMoment(data, rate, data.length / rate / width, (bins) => {
    const column = Float64Array.from({ length: height }, (_, row) => {
      const hzAt = (at: number) => lowestHz * (highestHz / lowestHz) ** (1 - at / height);
      const [low, high] = [(hzAt(row + 1) * size) / rate, (hzAt(row) * size) / rate];
      let most = 0;
      for (let i = Math.floor(low); i <= Math.ceil(high); i++) most = Math.max(most, bins[i]);
      return most;
    });
    loudest = Math.max(loudest, ...column);
    columns.push(column);
  });
  const picture = new Uint8Array(width * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const db = 10 * Math.log10(Math.max(1e-20, columns[Math.min(x, columns.length - 1)][y]) / loudest);
      picture[y * width + x] = Math.round(255 * Math.max(0, 1 + db / 70));
    }
  }
  return picture;
}

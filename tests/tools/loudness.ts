/** Measures how loud people find a sound, as defined in ITU-R BS.1770. */

interface Biquad {
  b: readonly [number, number, number];
  a: readonly [number, number];
}

const blockS = 0.4;
const stepS = 0.1;
const silentLufs = -70;

/** First filter of the standard: raises high frequencies, as the head does before they reach the ears. */
function headFilter(rate: number): Biquad {
  const gain = 10 ** (3.999843853973347 / 20);
  const k = Math.tan((Math.PI * 1681.974450955533) / rate);
  const q = 0.7071752369554196;
  const middle = gain ** 0.4996667741545416;
  const a0 = 1 + k / q + k * k;
  return {
    b: [(gain + (middle * k) / q + k * k) / a0, (2 * (k * k - gain)) / a0, (gain - (middle * k) / q + k * k) / a0],
    a: [(2 * (k * k - 1)) / a0, (1 - k / q + k * k) / a0],
  };
}

/** Second filter of the standard: removes the lowest frequencies, which people hardly hear. */
function lowCut(rate: number): Biquad {
  const k = Math.tan((Math.PI * 38.13547087602444) / rate);
  const q = 0.5003270373238773;
  const a0 = 1 + k / q + k * k;
  return { b: [1, -2, 1], a: [(2 * (k * k - 1)) / a0, (1 - k / q + k * k) / a0] };
}

function filtered(data: Float32Array | Float64Array, { b, a }: Biquad): Float64Array {
  const out = new Float64Array(data.length);
  let [x1, x2, y1, y2] = [0, 0, 0, 0];
  for (let i = 0; i < data.length; i++) {
    const x = data[i];
    const y = b[0] * x + b[1] * x1 + b[2] * x2 - a[0] * y1 - a[1] * y2;
    [x2, x1, y2, y1] = [x1, x, y1, y];
    out[i] = y;
  }
  return out;
}

const toLufs = (power: number) => (power > 0 ? -0.691 + 10 * Math.log10(power) : -Infinity);
const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / Math.max(1, values.length);

/** Mean power of blocks of 0.4 s, all channels together. A block begins every 0.1 s. */
function blockPowers(channels: readonly Float32Array[], rate: number): number[] {
  const weighted = channels.map((channel) => filtered(filtered(channel, headFilter(rate)), lowCut(rate)));
  const steps = Math.max(1, Math.floor(channels[0].length / (stepS * rate)));
  const powers = Array.from({ length: steps }, (_, step) => {
    const [from, to] = [Math.floor(step * stepS * rate), Math.floor((step + 1) * stepS * rate)];
    let sum = 0;
    for (const channel of weighted) for (let i = from; i < to; i++) sum += (channel[i] ?? 0) ** 2;
    return sum / (to - from);
  });
  const perBlock = Math.min(steps, Math.round(blockS / stepS));
  return Array.from({ length: steps - perBlock + 1 }, (_, i) => mean(powers.slice(i, i + perBlock)));
}

export interface Loudness {
  /** Loudness of the whole, without silence and very quiet passages. */
  lufs: number;
  /** Loudness of the loudest block of 0.4 s. */
  loudestLufs: number;
  peakDb: number;
  clipped: number;
}

export function loudness(channels: readonly Float32Array[], rate: number): Loudness {
  const blocks = blockPowers(channels, rate);
  const heard = blocks.filter((power) => toLufs(power) > silentLufs);
  const gate = toLufs(mean(heard)) - 10;
  let [peak, clipped] = [0, 0];
  for (const channel of channels) {
    for (const sample of channel) {
      const size = Math.abs(sample);
      if (size > peak) peak = size;
      if (size >= 1) clipped++;
    }
  }
  return {
    lufs: toLufs(mean(heard.filter((power) => toLufs(power) > gate))),
    loudestLufs: toLufs(Math.max(...blocks)),
    peakDb: peak > 0 ? 20 * Math.log10(peak) : -Infinity,
    clipped,
  };
}

/** Largest difference between neighbouring samples. Where music is faded, a large one is heard as a click. */
export function largestJump(samples: Float32Array): number {
  return samples.reduce((largest, sample, i) => Math.max(largest, Math.abs(sample - samples[Math.max(0, i - 1)])), 0);
}

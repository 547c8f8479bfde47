interface Tail {
  soft: number;
  softens: number;
  fade: number;
  riseS: number;
}

const rideTail: Tail = { soft: 0.65, softens: 0.5, fade: 2.4, riseS: 0.012 };
const gameTail: Tail = { soft: 0.6, softens: 0.45, fade: 2.6, riseS: 0.01 };

/** Returns a source of random numbers from −1 to 1, which are the same on every machine. */
export function steadyNoise(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 16_807) % 2_147_483_647;
    return (state / 2_147_483_647) * 2 - 1;
  };
}

/** Fills `data` with the impulse response of a room: it darkens as it fades, and begins without a click. */
function writeTail(
  data: Float32Array,
  rate: number,
  noise: () => number,
  { soft, softens, fade, riseS }: Tail,
): Float32Array {
  let y = 0;
  for (let i = 0; i < data.length; i++) {
    const share = i / data.length;
    y += (noise() - y) * (soft - softens * share);
    data[i] = y * (1 - share) ** fade * Math.min(1, i / (riseS * rate));
  }
  return data;
}

export function reverbImpulse(context: BaseAudioContext, seconds: number): AudioBuffer {
  const { sampleRate } = context;
  const buffer = context.createBuffer(2, Math.round(sampleRate * seconds), sampleRate);
  const noise = steadyNoise(7);
  for (const channel of [0, 1]) writeTail(buffer.getChannelData(channel), sampleRate, noise, rideTail);
  return buffer;
}

export function gameReverbImpulse(rate: number, seconds: number, channel: number): Float32Array {
  const data = new Float32Array(Math.max(1, Math.round(rate * Math.max(0.05, seconds))));
  return writeTail(data, rate, steadyNoise(7 + 7919 * channel), gameTail);
}

import { finiteOr } from "../../core/numbers";

/** Where a short sound goes, and when it starts. */
export interface VoiceOut {
  readonly ctx: BaseAudioContext;
  readonly dest: AudioNode;
  /** When it starts, in seconds of the context's clock. */
  readonly t: number;
  /** Noise from which bursts are cut; without it, they stay silent. */
  readonly noise: AudioBuffer | null;
  readonly random: () => number;
}

/** How a sound swells and fades. Times count from its start. */
export interface Envelope {
  peak: number;
  attackS: number;
  /** Until when it stays at its peak. */
  holdS?: number;
  /** Length of the whole sound. */
  lengthS: number;
  /** Time constant with which it sinks away, as air does, in place of an even fade. */
  sinkS?: number;
  /** Rises linearly, as soft sounds do. Struck ones rise exponentially. */
  soft?: boolean;
  /** Gain to which it fades, and from which it starts unless it is `soft`. */
  floor?: number;
}

export interface FilterShape {
  type: "lowpass" | "highpass" | "bandpass";
  hz: number;
  q: number;
  toHz?: number;
}

export interface ToneVoice extends Envelope {
  /** Seconds after `t` of the `VoiceOut`. */
  at?: number;
  type?: OscillatorType;
  hz: number;
  /** Pitch to which it glides until its end. */
  toHz?: number;
  /** Pitches to which it glides one after the other, in place of `toHz`, with their seconds after the start. */
  path?: readonly (readonly [afterS: number, hz: number])[];
  detune?: number;
  vibrato?: { rateHz: number; depthHz: number };
  filter?: FilterShape;
}

export interface NoiseVoice extends Envelope {
  at?: number;
  filter: FilterShape;
  /** Seconds into the noise at which it begins; random unless given. */
  offsetS?: number;
}

export type Voice = ToneVoice | NoiseVoice;

const faintest = 0.0001;
const tailS = 0.05;

export function writeEnvelope(
  param: AudioParam,
  t: number,
  { peak, attackS, holdS = 0, lengthS, sinkS, soft = false, floor = faintest }: Envelope,
): void {
  const top = Math.max(2 * floor, finiteOr(peak, 0));
  param.setValueAtTime(soft ? 0 : floor, t);
  if (soft) param.linearRampToValueAtTime(top, t + attackS);
  else param.exponentialRampToValueAtTime(top, t + attackS);
  if (holdS > attackS) param.setValueAtTime(top, t + holdS);
  if (sinkS) param.setTargetAtTime(floor, t + Math.max(attackS, holdS), sinkS);
  else param.exponentialRampToValueAtTime(floor, t + Math.max(attackS + 0.001, lengthS));
}

/** Connects nodes in a row and returns the last one. */
export function connected(first: AudioNode, ...others: AudioNode[]): AudioNode {
  return others.reduce((from, to) => from.connect(to), first);
}

function filterNode(
  ctx: BaseAudioContext,
  { type, hz, q, toHz }: FilterShape,
  t: number,
  endS: number,
): BiquadFilterNode {
  const node = new BiquadFilterNode(ctx, { type, frequency: hz, Q: q });
  if (toHz !== undefined && toHz !== hz) {
    node.frequency.setValueAtTime(hz, t);
    node.frequency.exponentialRampToValueAtTime(Math.max(20, toHz), endS);
  }
  return node;
}

/** Stops the source at `endS`, and then disconnects everything behind it. */
function endWith(source: AudioScheduledSourceNode, last: AudioNode, endS: number): void {
  source.stop(endS);
  source.onended = () => last.disconnect();
}

export function playTone({ ctx, dest, t: start }: VoiceOut, voice: ToneVoice): void {
  const { at = 0, type = "sine", hz, toHz, path = [], detune = 0, vibrato, filter, lengthS } = voice;
  const t = start + at;
  const endS = t + lengthS;
  const source = new OscillatorNode(ctx, { type, frequency: hz, detune });
  source.frequency.setValueAtTime(hz, t);
  if (toHz !== undefined) source.frequency.exponentialRampToValueAtTime(Math.max(20, toHz), endS);
  for (const [afterS, to] of path) source.frequency.linearRampToValueAtTime(to, t + afterS);
  if (vibrato) {
    const sway = new OscillatorNode(ctx, { frequency: vibrato.rateHz });
    connected(sway, new GainNode(ctx, { gain: vibrato.depthHz })).connect(source.frequency);
    sway.start(t);
    sway.stop(endS + tailS);
  }
  const gain = new GainNode(ctx, { gain: 0 });
  writeEnvelope(gain.gain, t, voice);
  if (filter) connected(source, filterNode(ctx, filter, t, endS), gain, dest);
  else connected(source, gain, dest);
  source.start(t);
  endWith(source, gain, endS + tailS);
}

/** Plays a burst of noise, or nothing if there is no noise to cut it from. */
export function playNoise({ ctx, dest, t: start, noise, random }: VoiceOut, voice: NoiseVoice): void {
  if (!noise) return;
  const { at = 0, filter, lengthS, offsetS } = voice;
  const t = start + at;
  const endS = t + lengthS;
  const source = new AudioBufferSourceNode(ctx, { buffer: noise, loop: true });
  const gain = new GainNode(ctx, { gain: 0 });
  writeEnvelope(gain.gain, t, voice);
  connected(source, filterNode(ctx, filter, t, endS), gain, dest);
  source.start(t, offsetS ?? random() * Math.min(1.5, noise.duration));
  endWith(source, gain, endS + tailS);
}

export function playVoice(out: VoiceOut, voice: Voice): void {
  if ("hz" in voice) playTone(out, voice);
  else playNoise(out, voice);
}

/** Puts samples into an audio buffer with one channel. */
export function bufferOf(ctx: BaseAudioContext, data: Float32Array, rate: number): AudioBuffer {
  const buffer = ctx.createBuffer(1, data.length, rate);
  buffer.getChannelData(0).set(data);
  return buffer;
}

/** Returns a gain node that plays into `dest` from a place between left (−1) and right (1). */
export function panned(ctx: BaseAudioContext, dest: AudioNode, gain: number, pan: number): GainNode {
  const node = new GainNode(ctx, { gain });
  if (pan === 0) node.connect(dest);
  else connected(node, new StereoPannerNode(ctx, { pan: Math.min(1, Math.max(-1, pan)) }), dest);
  return node;
}

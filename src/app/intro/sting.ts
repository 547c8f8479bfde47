import { sleep } from "../../core/sleep";
import { hitMs } from "./introMotion";

export interface Sting {
  /** Falls silent within a few hundredths of a second. */
  fade: () => void;
  close: () => void;
}

interface Tone {
  hz: number;
  toHz?: number;
  afterS?: number;
  lastsS: number;
  peak: number;
}

const tones: readonly Tone[] = [
  { hz: 98, toHz: 42, lastsS: 0.48, peak: 0.85 },
  ...[
    [146.832, 0.09],
    [220, 0.075],
    [293.665, 0.06],
    [369.994, 0.045],
    [440, 0.035],
  ].map(([hz, peak]) => ({ hz, peak, lastsS: 1.1 })),
  { hz: 880, afterS: 0.36, lastsS: 0.32, peak: 0.045 },
];

/**
 * Schedules the intro's sound in an audio context. It swells until `hitS` on the context's clock, when the bass note
 * begins.
 */
export function scheduleSting(
  context: BaseAudioContext,
  output: AudioNode,
  hitS: number,
  random = Math.random,
): AudioScheduledSourceNode[] {
  return [swell(context, output, hitS, random), ...tones.map((tone) => play(context, output, hitS, tone))];
}

function swell(
  context: BaseAudioContext,
  output: AudioNode,
  hitS: number,
  random: () => number,
): AudioScheduledSourceNode {
  const nowS = context.currentTime;
  const buffer = context.createBuffer(1, Math.ceil((hitS + 0.1 - nowS) * context.sampleRate), context.sampleRate);
  const samples = buffer.getChannelData(0);
  for (let i = 0; i < samples.length; i++) samples[i] = random() * 2 - 1;
  const noise = new AudioBufferSourceNode(context, { buffer });
  const filter = new BiquadFilterNode(context, { type: "lowpass", frequency: 250 });
  filter.frequency.setValueAtTime(250, nowS);
  filter.frequency.exponentialRampToValueAtTime(2400, hitS);
  const gain = new GainNode(context, { gain: 0.0001 });
  gain.gain.setValueAtTime(0.0001, nowS);
  gain.gain.exponentialRampToValueAtTime(0.13, hitS - 0.02);
  gain.gain.exponentialRampToValueAtTime(0.0001, hitS + 0.1);
  noise.connect(filter).connect(gain).connect(output);
  noise.start(nowS);
  noise.stop(hitS + 0.12);
  return noise;
}

function play(
  context: BaseAudioContext,
  output: AudioNode,
  hitS: number,
  { hz, toHz, afterS = 0, lastsS, peak }: Tone,
): AudioScheduledSourceNode {
  const startS = hitS + afterS;
  const endS = startS + lastsS;
  const tone = new OscillatorNode(context, { frequency: hz });
  if (toHz) {
    tone.frequency.setValueAtTime(hz, startS);
    tone.frequency.exponentialRampToValueAtTime(toHz, endS);
  }
  const gain = new GainNode(context, { gain: 0 });
  gain.gain.setValueAtTime(0, startS);
  gain.gain.linearRampToValueAtTime(peak, startS + 0.012);
  gain.gain.exponentialRampToValueAtTime(0.0001, endS);
  tone.connect(gain).connect(output);
  tone.start(startS);
  tone.stop(endS + 0.02);
  return tone;
}

interface Options {
  canPlay: () => Promise<boolean>;
  elapsedMs: () => number;
  isOver: () => boolean;
  warn: (step: string, error: unknown) => void;
}

/** Plays the intro's sound on time or not at all: browsers may let an audio context run only after a press. */
export async function startSting({ canPlay, elapsedMs, isOver, warn }: Options): Promise<Sting | undefined> {
  let context: AudioContext | undefined;
  const close = () => {
    if (!context || context.state === "closed") return;
    context.close().catch((error: unknown) => warn("Ton schließen", error));
  };
  try {
    if (!(await canPlay()) || isOver() || typeof AudioContext === "undefined" || elapsedMs() > 980) return undefined;
    context = new AudioContext();
    if (context.state !== "running") await Promise.race([context.resume(), sleep(800)]);
    if (isOver() || elapsedMs() > 1020 || context.state !== "running") {
      close();
      return undefined;
    }
    const master = new GainNode(context, { gain: 0.16 });
    master.connect(context.destination);
    const sources = scheduleSting(context, master, context.currentTime + (hitMs - elapsedMs()) / 1000);
    return {
      fade: () => master.gain.setTargetAtTime(0, master.context.currentTime, 0.018),
      close: () => {
        for (const source of sources)
          try {
            source.stop();
          } catch (error) {
            warn("Ton stoppen", error);
          }
        close();
      },
    };
  } catch (error) {
    warn("Ton", error);
    close();
    return undefined;
  }
}

import type { SoundKit } from "../ride/soundKit";
import { connected, playTone } from "../synth/voice";
import { partyCutoff, type CityPlaceKind } from "./places";

const bedScale = 1.8;
const silentS = 8;
const beatS = 60 / 124;
/** Pitch of a drum beat over time: it falls from 110 to 48 Hz, fast at first. */
const drumSkin = [0.25, 0.5, 0.75, 1].map((share) => [0.12 * share, 110 * (48 / 110) ** share] as const);
const chords = [
  [262, 330, 392],
  [349, 440, 523],
  [392, 494, 587],
  [262, 330, 392],
];
const chordS = 2.2;
const chordChanges = 280;

interface Playing {
  out: GainNode;
  pan: StereoPannerNode;
  lowPass: BiquadFilterNode | null;
  sources: AudioScheduledSourceNode[];
  sampled: boolean;
  level: number;
  nextBeatS: number;
}

/**
 * The continuous sound of a place in the city: music, murmur or a beat. Frees its audio nodes after a while of silence.
 */
export class PlaceBed {
  #playing: Playing | null = null;
  #idleS = 0;

  constructor(
    private readonly kind: CityPlaceKind,
    private readonly kit: SoundKit,
    private readonly noise: () => AudioBuffer,
  ) {}

  update(gain: number, pan: number, stepS: number): void {
    const { now } = this.kit.mix;
    if (gain <= 0.002) {
      if (!this.#playing) return;
      this.#playing.out.gain.setTargetAtTime(0, now, 0.5);
      this.#idleS += stepS;
      if (this.#idleS > silentS) this.#end(0.1);
      return;
    }
    this.#idleS = 0;
    const recording = this.#recording();
    if (this.#playing && !this.#playing.sampled && recording) {
      this.#playing.out.gain.setTargetAtTime(0, now, 0.4);
      this.#end(2);
    }
    const playing = (this.#playing ??= this.#start(recording));
    playing.out.gain.setTargetAtTime(gain * bedScale * playing.level, now, 0.4);
    playing.pan.pan.setTargetAtTime(pan, now, 0.3);
    if (this.kind !== "party" || !playing.lowPass) return;
    playing.lowPass.frequency.setTargetAtTime(partyCutoff(gain), now, 0.3);
    while (playing.nextBeatS < now + 0.25) {
      if (playing.nextBeatS < now) playing.nextBeatS = now + 0.02;
      const out = {
        ctx: this.kit.mix.ctx,
        dest: playing.lowPass,
        t: playing.nextBeatS,
        noise: null,
        random: this.kit.random,
      };
      playTone(out, { hz: 110, path: drumSkin, peak: 0.28, attackS: 0.004, lengthS: 0.32 });
      playing.nextBeatS += beatS;
    }
  }

  stop(): void {
    if (!this.#playing) return;
    this.#playing.out.gain.setTargetAtTime(0, this.kit.mix.now, 0.2);
    this.#end(1);
  }

  #recording(): AudioBuffer | null {
    const id = this.kind === "musik" ? "so_music_street_01" : this.kind === "brauhaus" ? "so_amb_pub" : null;
    return id && this.kit.bank.get(id);
  }

  #start(recording: AudioBuffer | null): Playing {
    const { mix, random } = this.kit;
    const { ctx, now } = mix;
    const out = new GainNode(ctx, { gain: 0 });
    const pan = new StereoPannerNode(ctx);
    connected(out, pan, mix.input("ambient"));
    const playing: Playing = {
      out,
      pan,
      lowPass: null,
      sources: [],
      sampled: recording !== null,
      level: recording && this.kind === "brauhaus" ? 0.65 : 1,
      nextBeatS: now + 0.1,
    };
    if (recording) {
      const source = new AudioBufferSourceNode(ctx, { buffer: recording, loop: true });
      source.connect(out);
      source.start(now, random() * Math.max(0, recording.duration - 0.1));
      playing.sources.push(source);
    } else if (this.kind === "party") {
      playing.lowPass = new BiquadFilterNode(ctx, { type: "lowpass", frequency: 400 });
      playing.lowPass.connect(out);
    } else if (this.kind === "brauhaus") {
      playing.sources.push(...this.#murmur(out));
    } else {
      playing.sources.push(...this.#band(out));
    }
    return playing;
  }

  #murmur(out: GainNode): AudioScheduledSourceNode[] {
    const { ctx } = this.kit.mix;
    const voices = new AudioBufferSourceNode(ctx, { buffer: this.noise(), loop: true });
    const gain = new GainNode(ctx, { gain: 0.16 });
    connected(voices, new BiquadFilterNode(ctx, { type: "bandpass", frequency: 620, Q: 0.8 }), gain, out);
    const sway = new OscillatorNode(ctx, { frequency: 0.7 });
    sway.connect(new GainNode(ctx, { gain: 0.06 })).connect(gain.gain);
    for (const source of [voices, sway]) source.start();
    return [voices, sway];
  }

  #band(out: GainNode): AudioScheduledSourceNode[] {
    const { ctx, now } = this.kit.mix;
    const lowPass = new BiquadFilterNode(ctx, { type: "lowpass", frequency: 1800 });
    lowPass.connect(out);
    return [0, 1, 2].flatMap((voice) =>
      [-4, 5].map((detune) => {
        const reed = new OscillatorNode(ctx, { type: "sawtooth", detune, frequency: chords[0][voice] });
        for (let change = 0; change < chordChanges; change++)
          reed.frequency.setValueAtTime(chords[change % chords.length][voice], now + 0.05 + change * chordS);
        connected(reed, new GainNode(ctx, { gain: 0.03 }), lowPass);
        reed.start();
        return reed;
      }),
    );
  }

  #end(afterS: number): void {
    const playing = this.#playing;
    this.#playing = null;
    if (!playing) return;
    const {
      mix: { now },
      later,
    } = this.kit;
    for (const source of playing.sources) source.stop(now + afterS);
    later(() => playing.pan.disconnect(), afterS + 0.1);
  }
}

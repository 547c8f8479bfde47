import { clamp, finiteOr } from "../../core/numbers";
import { cityEggSoundSpots } from "../../world/city/sites/eggs";
import type { WorldLayout } from "../../world/records";
import { soundIdsWithPrefix } from "../catalog/soundCatalog";
import { randomInterval } from "../mixer/curves";
import { cathedralPosition, headingPan, topLevels } from "../ride/placement";
import type { SoundFrameState } from "../ride/soundFrame";
import type { SoundKit, SoundPart } from "../ride/soundKit";
import { whiteNoise } from "../synth/noise";
import { bufferOf, panned, playVoice, type Voice } from "../synth/voice";
import { ApproachGate, bellDistanceGain, hourStrike, pealStrokes } from "./cathedral";
import { PlaceBed } from "./placeBed";
import { placeGain, placeKinds, placePosition, PlaceTrigger, type CityPlace, type CityPlaceKind } from "./places";
import { bellVoices, clinkVoices, flutterVoices, tuschVoices } from "./placeVoices";

const sampleScale = 1.1;
const bellScale = 2;
const hourEveryS = 0.5;
const strokeGapS = 3.4;
const bellsHz = [196, 262, 330];

const preloaded: Readonly<Record<CityPlaceKind, readonly string[]>> = {
  tauben: ["so_pigeons_"],
  karneval: ["so_brass_", "so_crowd_cheer_"],
  brauhaus: ["so_glass_", "so_amb_pub"],
  musik: ["so_music_street_"],
  party: [],
};

function soundPlaces(world: WorldLayout): readonly CityPlace[] {
  try {
    return cityEggSoundSpots(world);
  } catch (error) {
    console.warn("Klang: Köln-Klangorte nicht lesbar", error);
    return [];
  }
}

interface PlaceState {
  place: CityPlace;
  trigger: PlaceTrigger;
  bed: PlaceBed | null;
  clinkAtS: number;
  pan: number;
}

/**
 * A city's own sounds: the bells of its cathedral, and places one can hear before one sees them. Silent on routes that
 * have neither.
 */
export class CitySoundscape implements SoundPart {
  readonly #kit: SoundKit;
  readonly #dom: { x: number; z: number } | undefined;
  readonly #places: readonly PlaceState[];
  readonly #gains: number[];
  readonly #bedGains: number[];
  readonly #gate = new ApproachGate(320, 900);
  readonly #now: () => Date;
  /**
   * Output of all bells and greetings. Bells are scheduled up to 40 seconds ahead, and disconnecting this silences them
   * after a ride.
   */
  readonly #out: GainNode;
  readonly #sounding = new Set<AudioScheduledSourceNode>();
  #hourKey: number;
  #hourS = 0;
  #clockS = 0;
  #noise: AudioBuffer | null = null;
  #disposed = false;

  constructor(
    world: WorldLayout,
    kit: SoundKit,
    places: readonly CityPlace[] = soundPlaces(world),
    now: () => Date = () => new Date(),
  ) {
    this.#kit = kit;
    this.#now = now;
    this.#dom = cathedralPosition(world);
    this.#out = new GainNode(kit.mix.ctx);
    this.#out.connect(kit.mix.input("ambient"));
    this.#places = places.map((place) => ({
      place,
      trigger: new PlaceTrigger(place.kind),
      bed: placeKinds[place.kind].hasBed ? new PlaceBed(place.kind, kit, () => this.#noiseBuffer()) : null,
      clinkAtS: 0,
      pan: 0,
    }));
    this.#gains = places.map(() => 0);
    this.#bedGains = places.map(() => 0);
    this.#hourKey = hourStrike(now()).key;
    if (this.active) {
      const kinds = new Set(places.map(({ kind }) => kind));
      void kit.bank.preload(
        ["so_bell_big_", ...[...kinds].flatMap((kind) => preloaded[kind])].flatMap(soundIdsWithPrefix),
      );
    }
  }

  get active(): boolean {
    return this.#dom !== undefined || this.#places.length > 0;
  }

  frame(state: SoundFrameState): void {
    if (this.#disposed || !this.active) return;
    const step = clamp(finiteOr(state.dt, 0), 0, 0.25);
    const isRiding = state.phase !== "loading" && state.phase !== "paused";
    if (isRiding) this.#clockS += step;
    if (this.#dom) this.#ring(this.#dom, state, step, isRiding);
    if (this.#places.length > 0) this.#playPlaces(state, step, isRiding);
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    for (const { bed } of this.#places) bed?.stop();
    const {
      mix: { now },
      later,
    } = this.#kit;
    for (const source of this.#sounding) source.stop(now + 1.2);
    later(() => this.#out.disconnect(), 1.3);
  }

  #ring(
    dom: { x: number; z: number },
    { x, z, dirX, dirZ, phase }: SoundFrameState,
    step: number,
    isRiding: boolean,
  ): void {
    const distanceM = Math.hypot(dom.x - x, dom.z - z);
    const gain = bellScale * bellDistanceGain(distanceM);
    const pan = headingPan(dirX, dirZ, dom.x - x, dom.z - z);
    this.#hourS -= step;
    if (this.#hourS <= 0) {
      this.#hourS = hourEveryS;
      const time = this.#now();
      const { count, key } = hourStrike(time);
      if (count > 0 && key !== this.#hourKey) {
        this.#hourKey = key;
        if (isRiding && time.getSeconds() < 30)
          for (let k = 0; k < count; k++) this.#bell(0, 0.3 + strokeGapS * k, gain, pan);
      }
    }
    if (!this.#gate.update(distanceM) || !isRiding || phase === "countdown") return;
    const bells = soundIdsWithPrefix("so_bell_big_").length || 3;
    for (const stroke of pealStrokes(bells))
      this.#bell(stroke.bell, stroke.atS, gain * stroke.gain, pan + 0.15 * (stroke.bell - 1));
  }

  #playPlaces({ x, z, dirX, dirZ }: SoundFrameState, step: number, isRiding: boolean): void {
    const { budget, random } = this.#kit;
    const distances = this.#places.map((state, i) => {
      const at = placePosition(state.place, this.#clockS);
      const distanceM = Math.hypot(at.x - x, at.z - z);
      this.#gains[i] = isRiding ? placeGain(distanceM, state.place.r) : 0;
      state.pan = headingPan(dirX, dirZ, at.x - x, at.z - z);
      return distanceM;
    });
    const heard = topLevels(this.#gains, budget.cityPlaces);
    this.#places.forEach(({ bed }, i) => {
      this.#bedGains[i] = bed && heard.has(i) ? this.#gains[i] : 0;
    });
    const playing = topLevels(this.#bedGains, budget.cityBeds);
    this.#places.forEach((state, i) => {
      const { place, trigger, bed, pan } = state;
      const gain = heard.has(i) && (!bed || playing.has(i)) ? this.#gains[i] : 0;
      bed?.update(gain, pan, step);
      if (
        isRiding &&
        trigger.update(distances[i] - (placeKinds[place.kind].edgeM ?? 0), place.r, this.#clockS) &&
        heard.has(i)
      )
        this.#greet(place.kind, gain, pan);
      if (place.kind !== "brauhaus" || gain <= 0.3 || this.#clockS < state.clinkAtS) return;
      state.clinkAtS = this.#clockS + randomInterval(7, 3, random());
      this.#clink(0.7 * gain, pan);
    });
  }

  #greet(kind: CityPlaceKind, gain: number, pan: number): void {
    const g = Math.max(0.35, gain);
    const { random } = this.#kit;
    if (kind === "tauben" && !this.#sample("so_pigeons_", 0, sampleScale * g, pan))
      this.#voices(flutterVoices(random), 0.9 * g, pan);
    if (kind === "karneval") {
      if (!this.#sample("so_brass_", 0, sampleScale * g, pan)) this.#voices(tuschVoices(random), 0.55 * g, pan);
      this.#sample("so_crowd_cheer_", 0.5, sampleScale * g, pan);
    }
    if (kind === "brauhaus") this.#clink(g, pan);
  }

  #clink(gain: number, pan: number): void {
    if (!this.#sample("so_glass_", 0, sampleScale * 0.8 * gain, pan))
      this.#voices(clinkVoices(this.#kit.random), 0.5 * gain, pan);
  }

  #bell(bell: number, afterS: number, gain: number, pan: number): void {
    if (gain < 0.005) return;
    const buffer = this.#recording(soundIdsWithPrefix("so_bell_big_")[bell]);
    if (buffer) this.#playBuffer(buffer, afterS, gain, pan, 1);
    else this.#voices(bellVoices(bellsHz[bell % bellsHz.length]), gain, pan, afterS);
  }

  #recording(id: string | undefined): AudioBuffer | null {
    return id === undefined ? null : this.#kit.bank.get(id);
  }

  #sample(prefix: string, afterS: number, gain: number, pan: number): boolean {
    const ids = soundIdsWithPrefix(prefix);
    const { random } = this.#kit;
    const buffer = this.#recording(ids[Math.min(ids.length - 1, Math.floor(random() * ids.length))]);
    if (buffer) this.#playBuffer(buffer, afterS, gain, pan, 0.96 + 0.08 * random());
    return buffer !== null;
  }

  #playBuffer(buffer: AudioBuffer, afterS: number, gain: number, pan: number, playbackRate: number): void {
    const { mix } = this.#kit;
    const source = new AudioBufferSourceNode(mix.ctx, { buffer, playbackRate });
    const out = panned(mix.ctx, this.#out, gain, pan);
    source.connect(out);
    source.start(mix.now + afterS);
    this.#sounding.add(source);
    source.onended = () => {
      this.#sounding.delete(source);
      out.disconnect();
    };
  }

  #voices(voices: readonly Voice[], gain: number, pan: number, afterS = 0): void {
    const { mix, random } = this.#kit;
    const out = {
      ctx: mix.ctx,
      dest: panned(mix.ctx, this.#out, gain, pan),
      t: mix.now + afterS,
      noise: this.#noiseBuffer(),
      random,
    };
    for (const voice of voices) playVoice(out, voice);
  }

  #noiseBuffer(): AudioBuffer {
    const { ctx } = this.#kit.mix;
    return (this.#noise ??= bufferOf(ctx, whiteNoise(ctx.sampleRate, 2, 5), ctx.sampleRate));
  }
}

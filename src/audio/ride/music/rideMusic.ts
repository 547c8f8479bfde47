import { programUrl } from "../../../core/platform";
import { soundEntry, soundIdsWithPrefix } from "../../catalog/soundCatalog";
import type { SoundFrameState } from "../soundFrame";
import type { SoundKit, SoundPart } from "../soundKit";
import { MusicSlot } from "./musicSlot";
import { crossfadeS, nearEnd, ShuffleOrder } from "./order";

const offFadeS = 1.2;
const retryS = 2;

/** Plays one piece of music after the other and blends them, as long as the rider wants music. */
export class RideMusic implements SoundPart {
  readonly #kit: SoundKit;
  readonly #ids: readonly string[];
  readonly #order: ShuffleOrder;
  /** Null where music can't be played at all. */
  #slots: readonly [MusicSlot, MusicSlot] | null | undefined;
  #current: MusicSlot | null = null;
  readonly #bad = new Set<number>();
  #on = false;
  #started = false;
  #held = false;
  #retryAtS = 0;
  #disposed = false;

  constructor(
    kit: SoundKit,
    private readonly createElement: () => HTMLAudioElement = () => new Audio(),
    ids = soundIdsWithPrefix("so_music_ride_"),
  ) {
    this.#kit = kit;
    this.#ids = ids;
    this.#order = new ShuffleOrder(ids.length, kit.random);
  }

  frame({ phase }: SoundFrameState): void {
    if (this.#disposed || this.#ids.length === 0) return;
    const { mix, settings } = this.#kit;
    if (settings().rideMusic === 0 || phase === "loading") {
      if (this.#on) this.#stop(offFadeS);
      return;
    }
    if (this.#slots === undefined) this.#slots = this.#makeSlots();
    const slots = this.#slots;
    if (!slots) return;
    this.#on = true;
    this.#hold(!mix.running);
    if (mix.running) this.#goOn(slots);
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#stop(0.5);
    this.#disposed = true;
    const slots = this.#slots;
    if (!slots) return;
    this.#kit.later(() => {
      for (const slot of slots) {
        slot.release();
        slot.disconnect();
      }
    }, 0.7);
  }

  #goOn(slots: readonly [MusicSlot, MusicSlot]): void {
    const current = this.#current;
    if (current && (current.el.ended || current.el.error)) {
      if (current.el.error) this.#bad.add(current.idx);
      current.release();
      this.#current = null;
    }
    const next = this.#nextSlot(slots);
    if (!next) return;
    if (next.state === "loading" && next.el.error) {
      this.#bad.add(next.idx);
      next.release();
    }
    if (next.state === "loading" && next.isLoaded) next.state = "ready";
    const lengthS = this.#current?.lengthS ?? null;
    const positionS = this.#current?.el.currentTime ?? 0;
    if (next.state === "idle") {
      if (!this.#current || (lengthS !== null && nearEnd(positionS, lengthS - crossfadeS(lengthS)))) this.#load(next);
      return;
    }
    if (next.state !== "ready" || this.#kit.mix.now < this.#retryAtS) return;
    if (!this.#current) this.#start(next, this.#started ? 1 : 4);
    else if (lengthS !== null && lengthS - positionS <= crossfadeS(lengthS)) {
      this.#start(next, Math.min(next.lengthS === null ? 4 : crossfadeS(next.lengthS), lengthS - positionS));
    }
  }

  #nextSlot(slots: readonly [MusicSlot, MusicSlot]): MusicSlot | undefined {
    if (!this.#current)
      return (
        slots.find(({ state }) => state === "ready" || state === "loading") ??
        slots.find(({ state }) => state === "idle")
      );
    const other = slots[0] === this.#current ? slots[1] : slots[0];
    return other.state === "fading" ? undefined : other;
  }

  #load(slot: MusicSlot): void {
    if (this.#bad.size >= this.#ids.length) return;
    let idx = this.#order.next();
    for (let tries = 1; this.#bad.has(idx) && tries < this.#ids.length; tries++) idx = this.#order.next();
    const file = soundEntry(this.#ids[idx])?.file;
    if (file && !this.#bad.has(idx)) slot.load(idx, new URL(programUrl(`assets/audio/${file}`), document.baseURI).href);
  }

  #start(slot: MusicSlot, fade: number): void {
    const startS = this.#kit.mix.now + 0.05;
    const fadeS = Math.max(0.3, fade);
    const before = this.#current;
    slot.state = "playing";
    slot.ramp(startS, fadeS, true);
    slot.el.currentTime = 0;
    const playing = slot.el.play();
    before?.fadeOut(startS, fadeS);
    this.#current = slot;
    this.#started = true;
    playing.catch((error: unknown) => this.#takeBack(slot, before, error));
  }

  /** Undoes a start that the browser has refused, as it may before the rider has pressed something. */
  #takeBack(slot: MusicSlot, before: MusicSlot | null, error: unknown): void {
    if (this.#disposed) return;
    console.warn("Klang: Musik startet nicht", error);
    if (slot.state === "playing") {
      slot.state = "ready";
      slot.silence();
    }
    if (this.#current === slot) {
      this.#current = before?.isAudible ? before : null;
      if (before?.state === "fading") before.rise();
    }
    this.#retryAtS = this.#kit.mix.now + retryS;
  }

  #hold(held: boolean): void {
    if (held === this.#held || !this.#slots) return;
    this.#held = held;
    for (const slot of this.#slots) {
      if (!slot.isAudible) continue;
      if (held) slot.el.pause();
      else slot.el.play().catch((error: unknown) => console.warn("Klang: Musik setzt nicht fort", error));
    }
  }

  #stop(fadeS: number): void {
    this.#on = this.#started = false;
    this.#current = null;
    for (const slot of this.#slots ?? []) {
      if (slot.isAudible) slot.fadeOut(this.#kit.mix.now + 0.02, fadeS);
      else if (slot.state !== "idle") slot.release();
    }
  }

  #makeSlots(): readonly [MusicSlot, MusicSlot] | null {
    const { ctx } = this.#kit.mix;
    if (typeof AudioContext === "undefined" || !(ctx instanceof AudioContext)) return null;
    try {
      const slot = () => new MusicSlot(this.createElement(), this.#kit, ctx);
      return [slot(), slot()];
    } catch (error) {
      console.warn("Klang: Musik in der Fahrt nicht möglich", error);
      return null;
    }
  }
}

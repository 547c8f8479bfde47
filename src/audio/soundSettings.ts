import { Emitter, type Unsubscribe } from "../core/emitter";
import { pageStore, type TextStore } from "../core/storage";
import { flag, number, record } from "../core/storedFields";

/** What is heard during a ride. Volumes go from 0 to 1. */
export interface SoundSettings {
  /** Birds, water, weather and town. */
  ambient: number;
  rideMusic: number;
  /** Short tones that tell of an event. */
  cues: boolean;
  /** The rider's own breath when it gets hard. */
  breath: boolean;
}

const storageKey = "tarnwell.klang.v1";
const normalizeSoundSettings = record<SoundSettings>({
  ambient: number(0.7, 0, 1),
  rideMusic: number(0, 0, 1),
  cues: flag(true),
  breath: flag(true),
});

export class SoundSettingsStore {
  readonly #changes = new Emitter<SoundSettings>();
  readonly #store: TextStore;
  readonly #warn: (message: string) => void;
  #value: SoundSettings;

  constructor(store: TextStore, warn: (message: string) => void) {
    this.#store = store;
    this.#warn = warn;
    this.#value = this.#load();
  }

  get value(): Readonly<SoundSettings> {
    return this.#value;
  }

  set(changed: Partial<SoundSettings>): void {
    this.#value = normalizeSoundSettings({ ...this.#value, ...changed });
    const text = JSON.stringify(this.#value);
    this.#store.set(storageKey, text);
    // A full or blocked storage drops the write without a word.
    if (this.#store.get(storageKey) !== text) this.#warn("Klang: Einstellungen nicht gespeichert");
    this.#changes.emit(this.#value);
  }

  on(listener: (value: SoundSettings) => void): Unsubscribe {
    return this.#changes.on(listener);
  }

  #load(): SoundSettings {
    try {
      return normalizeSoundSettings(JSON.parse(this.#store.get(storageKey) ?? "null"));
    } catch {
      this.#warn("Klang: Einstellungen unlesbar, Vorgaben gelten");
      return normalizeSoundSettings();
    }
  }
}

export const soundSettingsStore = new SoundSettingsStore(pageStore, (message) => console.warn(message));
export const onSoundSettings = (listener: (value: SoundSettings) => void): Unsubscribe =>
  soundSettingsStore.on(listener);
export const currentSoundSettings = (): Readonly<SoundSettings> => soundSettingsStore.value;

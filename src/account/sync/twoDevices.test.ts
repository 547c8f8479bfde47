import { afterAll, beforeAll, expect, it } from "vitest";
import { Emitter } from "../../core/emitter";
import { defaultSettings, syncedRiderKeys, syncedSettingsKeys, type AppSettings } from "../../core/settings";
import { TextStore } from "../../core/storage";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { startService } from "../../../tests/tools/service";
import { AccountClient } from "../client/accountClient";
import type { Fetch } from "../client/exchange";
import { servicePath } from "../client/protocol";
import { isPlainObject } from "../client/values";
import { heldVault } from "../session/vaults";
import { settingsSyncSource } from "./settingsSource";
import { SyncDocument, type SyncSource } from "./syncDocument";
import { SyncMarks } from "./syncMarks";
import { SyncScheduler } from "./syncScheduler";

let service: Awaited<ReturnType<typeof startService>>;
beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.close());

type Random = () => number;
const seededRandom = (seed: number): Random => {
  let state = (seed % 2_147_483_646) + 1;
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
};
const pick = <T>(random: Random, list: readonly T[]) => list[Math.floor(random() * list.length)];

const edits: { [Name in keyof AppSettings]?: readonly AppSettings[Name][] } = {
  theme: ["system", "dark"],
  riderKg: [75, 90],
  music: [true, false],
  bikeType: ["road", "gravel", "aero"],
  limits: [defaultSettings.limits, { ...defaultSettings.limits, maxWatt: 300 }],
};

/** A device with the program's own client and sync, on a line that loses requests and replies. */
class Device {
  readonly store = new TextStore(() => this.#storage);
  readonly client: AccountClient;
  rides: Record<string, true> = {};
  readonly changed = new Map<string, unknown>();
  readonly onChange = new Emitter();
  settings: AppSettings = defaultSettings;
  isGoodLine = true;
  scheduler = new SyncScheduler([]);
  documents: SyncDocument[] = [];
  readonly #storage = new FakeStorage();
  readonly #random: Random;

  constructor(random: Random, url: string, clockAheadMs: number) {
    this.#random = random;
    this.client = new AccountClient({
      base: url + servicePath,
      client: "windows",
      vault: heldVault(),
      now: () => Date.now() + clockAheadMs,
      fetch: this.#fetch,
    });
  }

  readonly #fetch: Fetch = async (address, init) => {
    if (this.isGoodLine) return fetch(address, init);
    const fate = this.#random();
    if (this.#random() < 0.3) this.edit();
    if (fate < 0.2) throw new Error("request lost");
    const reply = await fetch(address, init);
    if (this.#random() < 0.3) this.edit();
    if (fate < 0.45) throw new Error("reply lost");
    return reply;
  };

  applySettings(settings: AppSettings): void {
    this.settings = settings;
  }

  edit(): void {
    const name = pick(this.#random, Object.keys(edits)) as keyof typeof edits;
    const value = pick<unknown>(this.#random, edits[name] ?? []);
    if (this.settings[name] === value) return;
    this.settings = { ...this.settings, [name]: value };
    this.changed.set(name, value);
  }

  ride(name: string): void {
    this.rides = { ...this.rides, [name]: true };
  }

  /** Starts the program again. */
  start(): void {
    this.scheduler.stop();
    const marks = new SyncMarks(this.store);
    const progress: SyncSource<Record<string, true>> = {
      key: "progress",
      read: () => ({ ...this.rides }),
      write: (rides) => {
        this.rides = rides;
      },
      parse: (value) => (isPlainObject(value) ? (value as Record<string, true>) : null),
      merge: (local, remote) => ({ ...remote, ...local }),
      onChange: (listener) => this.onChange.on(listener),
    };
    this.documents = [
      new SyncDocument(progress, this.client, marks),
      new SyncDocument(settingsSyncSource("settings", syncedSettingsKeys, this), this.client, marks),
      new SyncDocument(settingsSyncSource("rider", syncedRiderKeys, this), this.client, marks),
    ] as SyncDocument[];
    this.scheduler = new SyncScheduler(this.documents);
  }
}

it("two devices on a bad line end alike, and no change of one of them is lost", async () => {
  const seed = Number(process.env.SEED ?? 1);
  const rounds = Number(process.env.ROUNDS ?? 25);
  const random = seededRandom(seed);
  const email = `${seed}@tarnwell.test`;
  const password = "zwölf Kurbeln";
  // The second device's clock is ahead, so that it refreshes its session before each request.
  const devices = [new Device(random, service.url, 0), new Device(random, service.url, 20 * 60_000)];
  expect(await devices[0].client.register(email, password, "Ada", "de")).toMatchObject({ ok: true });
  expect(await devices[1].client.login(email, password)).toMatchObject({ ok: true });
  for (const device of devices) device.start();
  let rides = 0;
  for (let round = 0; round < rounds; round++) {
    const where = `seed ${seed}, round ${round}`;
    const before = devices[0].settings;
    for (const device of devices) {
      device.changed.clear();
      device.isGoodLine = false;
    }
    for (let step = 0; step < 12; step++) {
      const device = pick(random, devices);
      const what = random();
      if (what < 0.4) device.edit();
      else if (what < 0.5) device.ride(`ride ${++rides}`);
      else if (what < 0.8) await device.scheduler.pushAll();
      else if (what < 0.9) await device.scheduler.pullAll();
      else device.start();
    }
    for (const device of devices) device.isGoodLine = true;
    for (const device of [...devices, ...devices]) expect(await device.scheduler.pullAll(), where).toBe("ok");

    const [one, other] = devices;
    expect(
      [...one.documents, ...other.documents].some((document) => document.dirty()),
      where,
    ).toBe(false);
    expect(one.settings, where).toEqual(other.settings);
    expect(one.rides, where).toEqual(other.rides);
    expect(Object.keys(one.rides).length, where).toBe(rides);
    for (const name of Object.keys(edits) as (keyof typeof edits)[]) {
      const changes = devices.filter(({ changed }) => changed.has(name)).map(({ changed }) => changed.get(name));
      if (changes.length < 2)
        expect(one.settings[name], `${name}, ${where}`).toEqual(changes.length === 1 ? changes[0] : before[name]);
    }
  }
  for (const device of devices) device.scheduler.stop();
});

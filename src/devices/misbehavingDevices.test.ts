import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { FakeBluetooth } from "../../tests/tools/fakeBluetooth";
import { bikeData, FakeHeartRateStrap, FakeSmartTrainer, type Pedalling } from "../../tests/tools/fakeSmartTrainer";
import { deviceLogChanged, deviceLogEntries } from "../core/deviceLog";
import type { Unsubscribe } from "../core/emitter";
import type { DeviceState } from "../core/records";
import { TrainerHub } from "../core/trainerHub";
import { Bluetooth } from "./bluetooth/bluetooth";
import { ftmsUuids } from "./bluetooth/uuids";
import { DeviceConnector } from "./deviceConnector";
import { deviceHints, type HintInput } from "./diagnostics/deviceHints";
import type { FoundDevice } from "./foundDevices";
import { loadSavedDevices } from "./savedDevices";

/** Titles of the hints on the help card, judged by the last line of the log. */
const hintsFor = (trainer: HintInput["trainer"]) =>
  deviceHints({
    env: { browser: "chrome", os: "linux", bluetooth: "ok" },
    btOn: null,
    otherTabs: 0,
    log: deviceLogEntries().slice(-1),
    now: Date.now(),
    trainer,
    heartRate: null,
  }).map(({ title }) => title);

/** Pedalling after a stop until the trainer gets the full watts: ten seconds, and a little more. */
const launchMs = 11_000;

/** The command to simulate a flat road without air resistance. */
const easy = [0x11, 0, 0, 0, 0, 40, 0];

const noControl = "Trainer gibt keine Kontrolle frei. Andere App verbunden?";

describe.each([
  { system: "browser", isAndroid: false },
  { system: "Android app", isAndroid: true },
])("in the $system", ({ isAndroid }) => {
  let central: FakeBluetooth;
  let hub: TrainerHub;
  let connector: DeviceConnector;
  let trainer: FakeSmartTrainer;
  let stored: Map<string, string>;
  let stopLog: Unsubscribe;
  let page: EventTarget;
  const log: string[] = [];
  const states: DeviceState[] = [];

  beforeEach(() => {
    vi.useFakeTimers();
    page = new EventTarget();
    for (const name of ["addEventListener", "removeEventListener"] as const) vi.stubGlobal(name, page[name].bind(page));
    log.length = states.length = 0;
    stopLog = deviceLogChanged.on(({ source, text }) => log.push(`${source}: ${text}`));
    central = new FakeBluetooth({ isAndroid });
    hub = new TrainerHub({ saveSettings: () => undefined });
    stored = new Map();
    connector = new DeviceConnector(hub, new Bluetooth(central, isAndroid), {
      get: (key) => stored.get(key) ?? null,
      set: (key, text) => stored.set(key, text),
    });
    trainer = central.add(new FakeSmartTrainer());
    hub.start();
  });
  afterEach(async () => {
    hub.stop();
    hub.setTrainer(null);
    hub.setHeartRate(null);
    hub.setCadenceSensor(null);
    await vi.advanceTimersByTimeAsync(20_000);
    stopLog();
    expect({ timers: vi.getTimerCount(), link: trainer.link, overlaps: central.overlaps }).toEqual({
      timers: 0,
      link: undefined,
      overlaps: 0,
    });
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  /** The trainer as a scan finds it: its protocol is known. */
  const found = (device = trainer): FoundDevice => ({
    deviceId: device.id,
    name: device.name,
    kind: "trainer",
    proto: "ftms",
  });

  async function ride(ms: number, pedalling: Pedalling | null = {}): Promise<void> {
    for (let passed = 0; passed < ms; passed += 250) {
      if (pedalling) trainer.say(bikeData(pedalling));
      await vi.advanceTimersByTimeAsync(250);
    }
  }

  /** Connects a device. Returns the message that the rider would read, empty if there is none. */
  async function connect(device = found(), ms = 2000): Promise<string> {
    let banner = "";
    connector.connectDevice(device).catch((error: Error) => {
      banner = error.message;
    });
    hub.trainer?.onState.on((state) => states.push(state));
    await vi.advanceTimersByTimeAsync(ms);
    return banner;
  }

  it("agrees: watts climb from the rider's own", async () => {
    await connect();
    await ride(launchMs);
    hub.setTarget({ kind: "erg", watts: 250 });
    await ride(2000);
    expect(hub.trainer).toMatchObject({
      state: "connected",
      info: {
        Hersteller: "AB",
        Funktionen: "cadence, power, resistanceTarget, powerTarget, simulation",
        Leistungsbereich: "0 bis 2000 W",
      },
    });
    expect(hub.live).toMatchObject({
      powerW: 120,
      cadenceRpm: 85,
      trainerSpeedKmh: 25,
      heartRateBpm: 130,
      lastCommand: "ERG 250 W",
      lastResult: { ok: true, text: "ok" },
    });
    expect(trainer.watts).toEqual([158, 195, 233, 250]);
  });

  it.each([
    {
      mood: "refuses control",
      word: (op: number) => [0x80, op, op === 0 ? 4 : 1],
      result: noControl,
      commands: 0,
      line: `Trainer: ${noControl}`,
    },
    {
      mood: "never answers commands",
      word: (op: number) => (op === 5 ? undefined : [0x80, op, 1]),
      result: "keine Antwort",
      commands: 1,
      line: "Trainer: ERG 120 W 05 78 00",
    },
    {
      mood: "answers an older command",
      word: (op: number) => [0x80, op === 5 ? 0x11 : op, 1],
      result: "keine Antwort",
      commands: 1,
      line: "Trainer: CP 80 11 01",
    },
    {
      mood: "finds the watts too high",
      word: (op: number) => [0x80, op, op === 5 ? 3 : 1],
      result: "ungültiger Wert",
      commands: 1,
      line: "Trainer: CP 80 05 03",
    },
  ])("$mood: values go on, and the rider reads why nothing gets harder", async ({ word, result, commands, line }) => {
    trainer.word = word;
    await connect();
    await ride(launchMs);
    hub.setTarget({ kind: "erg", watts: 120 });
    await ride(3750);
    expect(hub.live).toMatchObject({ powerW: 120, lastResult: { ok: false, text: result } });
    expect(trainer.watts).toHaveLength(commands);
    expect(log).toContain(line);
    trainer.word = (op) => [0x80, op, 1];
    hub.setTarget({ kind: "erg", watts: 130 });
    await ride(1000);
    expect(hub.live).toMatchObject({ lastCommand: "ERG 130 W", lastResult: { ok: true } });
  });

  it("takes control away once: asked again, the same bytes again, one good result", async () => {
    await connect();
    await ride(launchMs);
    trainer.writes.length = 0;
    let isTaken = true;
    trainer.word = (op) => {
      const result = op === 5 && isTaken ? 5 : 1;
      if (op === 5) isTaken = false;
      return [0x80, op, result];
    };
    hub.setTarget({ kind: "erg", watts: 120 });
    await ride(1000);
    expect(trainer.writes).toEqual([[5, 120, 0], [0], [7], [5, 120, 0]]);
    expect(hub.live.lastResult).toMatchObject({ ok: true, text: "ok" });
  });

  it("has no control point: values, and the word that it only measures", async () => {
    trainer = central.add(new FakeSmartTrainer({ hasControlPoint: false }));
    await connect();
    await ride(1000);
    expect(hub.trainer).toMatchObject({ state: "connected", info: { Steuerung: "nein" } });
    expect(hub.live).toMatchObject({ powerW: 120, lastResult: { ok: false, text: "nur Messung" } });
    expect(log).toContain("Trainer: kein Control Point, nur Messwerte: Characteristic not found.");
  });

  it("has a control point that never answers: values from the second link on, and soon again after a loss", async () => {
    const stopWatch = deviceLogChanged.on(({ text }) => {
      if (!text.startsWith("Widerstandsbereich")) return;
      // Deaf to the next request only.
      trainer.isDeaf = true;
      setTimeout(() => {
        trainer.isDeaf = false;
      }, 1000);
    });
    await connect(found(), 18_000);
    await ride(1000);
    expect(hub.trainer).toMatchObject({ state: "connected", info: { Steuerung: "nein" } });
    expect(hub.live).toMatchObject({ powerW: 120, lastResult: { ok: false, text: "nur Messung" } });
    trainer.drop();
    await ride(12_000, { powerW: 210 });
    stopWatch();
    expect([trainer.attempts.length, hub.trainer?.state, hub.live.powerW]).toEqual([3, "connected", 210]);
  });

  it("is a treadmill: the rider reads that it gives no bike's values", async () => {
    delete trainer.services[ftmsUuids.service]?.[ftmsUuids.indoorBikeData];
    expect(await connect()).toBe("Weder Leistung noch Trittfrequenz gefunden.");
  });

  it("refuses the connect: told, tried once, free for others, not remembered", async () => {
    trainer.mood = "refuses";
    expect(await connect(found(), 20_000)).toBe("Connection refused");
    expect(hub.trainer?.state).toBe("error");
    expect([
      trainer.attempts.length,
      trainer.link,
      loadSavedDevices({ get: (key) => stored.get(key) ?? null, set() {} }),
    ]).toEqual([1, undefined, {}]);
  });

  it("never answers the connect: after 15 s the rider reads what helps", async () => {
    trainer.mood = "hangs";
    const { proto: _, ...chosen } = found();
    expect(await connect(chosen, 14_900)).toBe("");
    await vi.advanceTimersByTimeAsync(200);
    expect([log.at(-1), hintsFor(null)]).toEqual([
      "Trainer: Verbindung: keine Antwort nach 15 s",
      ["Trainer antwortet nicht"],
    ]);
  });

  it("drops the link during the first opening: never looks connected", async () => {
    trainer.mood = "drops";
    expect(await connect()).toBe("Verbindung verloren");
    expect([hub.trainer?.state, states]).toEqual(["error", ["error"]]);
  });

  it.each<{ how: string; before?: () => void; leave: () => void }>([
    { how: "removed", leave: () => hub.setTrainer(null) },
    { how: "replaced by another", leave: () => void connector.connectSimulatedTrainer() },
    { how: "chosen again", leave: () => void connector.connectDevice(found()) },
    {
      how: "removed just when new watts are on their way",
      before: () => hub.setTarget({ kind: "erg", watts: 250 }),
      leave: () => hub.setTrainer(null),
    },
    {
      how: "removed after it has taken control away",
      before: () => {
        trainer.word = (op) => [0x80, op, 5];
      },
      leave: () => hub.setTrainer(null),
    },
    {
      how: "removed while it needs 2 s for each order",
      before: () => {
        trainer.operationMs = 2000;
        hub.setTarget({ kind: "erg", watts: 250 });
      },
      leave: () => hub.setTrainer(null),
    },
    { how: "left with the page", leave: () => page.dispatchEvent(new Event("pagehide")) },
  ])("is $how while it holds 200 W: the last that it hears is an easy road", async ({ before, leave }) => {
    await connect();
    hub.setTarget({ kind: "erg", watts: 200 });
    await ride(launchMs);
    before?.();
    await ride(250);
    expect(trainer.commands.at(-1)).not.toEqual(easy);
    hub.stop();
    leave();
    await vi.advanceTimersByTimeAsync(5000);
    expect(trainer.commands.at(-1)).toEqual(easy);
  });

  it("hears nobody any more, is removed and chosen again: a new link heals it", async () => {
    await connect();
    trainer.isDeaf = true;
    hub.setTrainer(null);
    trainer.onLoss = () => {
      trainer.isDeaf = false;
    };
    // In a browser, the protocol isn't known yet: the trainer has to be asked first.
    await connect({ ...found(), proto: undefined }, 6000);
    expect([hub.trainer?.state, trainer.attempts.length]).toEqual(["connected", 2]);
  });

  it("hears nobody any more while it is removed: free for others after 5 s", async () => {
    await connect();
    trainer.isDeaf = true;
    hub.setTrainer(null);
    await vi.advanceTimersByTimeAsync(4990);
    expect(trainer.link).toBeDefined();
    await vi.advanceTimersByTimeAsync(20);
    expect(trainer.link).toBeUndefined();
  });

  it("falls silent while it connects: connected anew, since it does take commands", async () => {
    const stopWatch = deviceLogChanged.on(({ text }) => {
      if (text.startsWith("Widerstandsbereich")) trainer.isDeaf = true;
    });
    await connect(found(), 5000);
    stopWatch();
    trainer.isDeaf = false;
    await ride(4000 + launchMs);
    hub.setTarget({ kind: "erg", watts: 120 });
    await ride(500);
    expect([trainer.attempts.length, hub.trainer?.state, trainer.watts]).toEqual([2, "connected", [120]]);
  });

  it("drops the link on a ride: tried every 2.5 s, then the target again from its gentle end", async () => {
    await connect();
    hub.setTarget({ kind: "erg", watts: 200 });
    await ride(2000);
    trainer.mood = "refuses";
    trainer.attempts.length = trainer.writes.length = 0;
    trainer.drop();
    const lostAt = Date.now();
    await ride(6000);
    expect(hub.trainer?.state).toBe("reconnecting");
    expect(trainer.attempts.map((at) => Math.round((at - lostAt) / 100) / 10)).toEqual([2.5, 5.1]);
    trainer.mood = "connects";
    await ride(6000);
    expect(hub.trainer?.state).toBe("connected");
    expect(trainer.watts.slice(0, 5)).toEqual([78, 115, 153, 190, 200]);
    expect(log).toContain("Trainer: Verbindung verloren, verbinde neu");

    hub.setTarget({ kind: "grade", pct: 4 });
    trainer.drop();
    trainer.writes.length = 0;
    await ride(6000);
    expect(trainer.commands.map(([, , , grade]) => grade)).toEqual([100, 200, 300 - 256, 400 - 256]);
  });

  it("drops it again during the reconnect: the next attempt gets values", async () => {
    await connect();
    trainer.mood = "drops";
    trainer.drop();
    await ride(3500);
    expect(states).toEqual(["connected", "reconnecting"]);
    trainer.mood = "connects";
    await ride(4000, { powerW: 210 });
    expect([states.at(-1), hub.live.powerW]).toEqual(["connected", 210]);
  });

  it("is removed while it connects: the link closes and nothing arrives any more", async () => {
    await connect(found(), 70);
    expect(hub.trainer?.state).toBe("connecting");
    const driver = hub.trainer;
    hub.setTrainer(null);
    await ride(2000);
    expect([driver?.state, trainer.link, hub.live.lastSampleAt, stored.size]).toEqual(["idle", undefined, 0, 0]);
  });

  it("keeps an old subscription after a reconnect: every value counts once", async () => {
    trainer.keepsSubscriptions = true;
    await connect();
    trainer.drop();
    await ride(4000);
    let samples = 0;
    hub.onSample.on(() => samples++);
    trainer.say(bikeData());
    expect(samples).toBe(1);
  });

  it("sends a cut message, and views into larger memory: the last whole values stand", async () => {
    trainer.sendsViews = true;
    await connect();
    trainer.say(bikeData({ powerW: 180 }));
    for (let length = 0; length < bikeData().length; length++) trainer.say(bikeData({ powerW: 250 }).slice(0, length));
    expect(hub.live).toMatchObject({ powerW: 180, cadenceRpm: 85, heartRateBpm: 130 });
  });

  it("reports cadence 0 but counts its crank: the crank's cadence, also when the legs stop", async () => {
    await connect();
    for (const rpm of [90, 0]) {
      for (let i = 0; i < 5; i++) {
        trainer.turnCrank(rpm);
        await ride(750, { cadenceRpm: 0 });
      }
      expect(hub.live).toMatchObject({ cadenceRpm: rpm, cadenceSource: "trainer" });
    }
  });

  it("falls silent while connected: the rider rolls out, and gets a hint", async () => {
    await connect();
    await ride(10_000, { powerW: 200 });
    await ride(3250, null);
    const { speedMs } = hub.live;
    expect(hub.live).toMatchObject({ powerW: 0, heartRateBpm: 130 });
    await ride(2000, null);
    expect(hub.live.heartRateBpm).toBeNull();
    expect(hub.live.speedMs).toBeLessThan(speedMs);
    await ride(7000, null);
    expect(
      hintsFor({ state: "connected", connectedMs: 20_000, sampleAgoMs: Date.now() - hub.live.lastSampleAt }),
    ).toEqual(["Keine Messwerte vom Trainer"]);
  });

  it("also serves as cadence sensor, which is then removed: still under control", async () => {
    await connect();
    await connect({ ...found(), kind: "cadence" });
    trainer.turnCrank();
    trainer.turnCrank();
    expect([hub.cadenceSensor?.state, hub.live.cadenceSource, hub.live.cadenceRpm]).toEqual([
      "connected",
      "sensor",
      60,
    ]);
    hub.setCadenceSensor(null);
    hub.setTarget({ kind: "resistance", level: 4.2 });
    await ride(1000);
    expect([hub.trainer?.state, trainer.attempts.length, trainer.commands.at(-1)]).toEqual(["connected", 1, [4, 42]]);
    expect(hub.live.powerW).toBe(120);
  });

  it("is chosen again while attached: the new driver takes over", async () => {
    await connect();
    const { proto: _, ...chosen } = found();
    await connect(chosen, 3000);
    await ride(500, { powerW: 175 });
    expect([hub.trainer?.state, hub.live.powerW, hub.live.lastResult?.ok]).toEqual(["connected", 175, true]);
  });

  it("a strap goes out of range: no pulse after 5 s, and the trainer's commands stay on time", async () => {
    const strap = central.add(new FakeHeartRateStrap());
    await connect();
    await connect({ deviceId: strap.id, name: strap.name, kind: "hr" });
    await ride(launchMs);
    strap.beat(151);
    await ride(250);
    expect(hub.live.heartRateBpm).toBe(151);
    strap.mood = "hangs";
    strap.drop();
    await ride(5000);
    expect([hub.heartRate?.state, hub.live.heartRateBpm, strap.attempts.length]).toEqual(["reconnecting", null, 2]);
    hub.setTarget({ kind: "erg", watts: 120 });
    await ride(500);
    expect(trainer.watts).toEqual([120]);
  });
});

import { normaliseSettings } from "../../src/core/settings";
import { TrainerHub } from "../../src/core/trainerHub";
import type { RideParts } from "../../src/ride/session/rideContext";
import { quietPorts } from "../../src/ride/session/ridePorts";
import { RideRecorder } from "../../src/training/record/rideRecorder";
import type { RideRecord, RideSample } from "../../src/training/records";
import { defaultLook } from "../../src/world/riders/looks";
import { DrawnView, type drawnLands } from "./drawnView";
import { FakeStrap, FakeTrainer } from "./fakeDrivers";

interface Options {
  land?: keyof typeof drawnLands;
  pulse?: boolean;
  ghostMs?: number;
  stores?: boolean;
  /** Mean power; the legs vary around it. */
  powerW?: number;
  frameMs?: number;
}

/** A ride whose hours pass in seconds: its clocks, its trainer and its rider's legs all follow `pass`. */
export class FastRide {
  readonly parts: RideParts;
  view: DrawnView | undefined;
  readonly saved: RideRecord[] = [];
  readonly trainer = new FakeTrainer();
  readonly #strap = new FakeStrap();
  #nowMs = 0;
  #frame: ((stampMs: number) => void) | undefined;

  /** Mean power; the legs vary around it. */
  powerW: number;
  readonly #frameMs: number;

  constructor({ land, pulse = true, ghostMs, stores = true, powerW = 215, frameMs = 50 }: Options = {}) {
    this.powerW = powerW;
    this.#frameMs = frameMs;
    const clocks = { steadyMs: () => this.#nowMs, wallMs: () => 1_700_000_000_000 + this.#nowMs };
    const hub = new TrainerHub({
      ...clocks,
      saveSettings() {},
      isHidden: () => false,
      onVisibility: () => () => {},
      onNextFrame() {},
    });
    hub.applySettings({ ...normaliseSettings(), ftpW: 250, riderKg: 72 });
    hub.setTrainer(this.trainer);
    if (pulse) hub.setHeartRate(this.#strap);
    this.trainer.answer = { ok: true, ackMs: 0, text: "" };
    const recorder = new RideRecorder({ hub, ...clocks, save: async (ride) => stores && this.saved.push(ride) > 0 });
    this.parts = {
      hub,
      recorder,
      page: {
        ...clocks,
        isHidden: () => false,
        onVisibility: () => () => {},
        prefersReducedMotion: () => false,
        requestFrame: (run) => {
          this.#frame = run;
          return 1;
        },
        cancelFrame: () => {
          this.#frame = undefined;
        },
      },
      history: {
        bestRidesOfRoute: async () => [],
        loadGhostRide: async () => (ghostMs === undefined ? null : steadyRide(ghostMs)),
      },
      ports: {
        ...quietPorts,
        ownLook: () => defaultLook,
        createView: (host) => (this.view = new DrawnView(host, land)),
      },
    };
  }

  pass(seconds: number): void {
    const { hub, recorder } = this.parts;
    for (let i = 0; i < Math.round((seconds * 1000) / this.#frameMs); i++) {
      const beforeMs = this.#nowMs;
      this.#nowMs += this.#frameMs;
      const isTimeFor = (everyMs: number) => Math.floor(this.#nowMs / everyMs) > Math.floor(beforeMs / everyMs);
      if (isTimeFor(250)) {
        const t = this.#nowMs / 1000;
        // Harder and easier, as on a real road.
        const powerW = Math.round(this.powerW + 55 * Math.sin(t / 47) + 28 * Math.sin(t / 9) + 12 * Math.sin(t * 2));
        if (this.trainer.state === "connected")
          this.trainer.report({
            t: this.parts.page.wallMs(),
            powerW,
            cadenceRpm: Math.round(88 + 5 * Math.sin(t / 13)),
            speedKmh: 30,
          });
        if (hub.heartRate) this.#strap.onBpm.emit(Math.round(146 + 14 * Math.sin(t / 60) - 40 * Math.exp(-t / 60)));
        hub.tick();
      }
      if (isTimeFor(1000) && recorder.active) recorder.tick();
      const frame = this.#frame;
      this.#frame = undefined;
      frame?.(this.#nowMs);
    }
  }
}

/** Three hours at one speed. */
function steadyRide(speedMs: number): RideRecord {
  const samples = Array.from({ length: 10_800 }, (_, s): RideSample => ({
    s,
    distanceM: (s + 1) * speedMs,
    speedMs,
    cadenceRpm: 85,
    powerW: 200,
    heartRateBpm: null,
    gradePct: 0,
    altM: 0,
    gear: 9,
  }));
  return {
    id: "1",
    kind: "world",
    title: "",
    startedAt: 1,
    ftpW: 250,
    durationS: samples.length,
    distanceM: samples.length * speedMs,
    avgPowerW: 200,
    maxPowerW: 200,
    avgHr: null,
    ascentM: 0,
    kcal: 0,
    samples,
  };
}

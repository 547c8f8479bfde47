import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { TrainerCommand } from "../../core/records";
import { seededRandom, textHash } from "../../core/random";
import { rideEvents, type RideEvent } from "../../core/rideEvents";
import { normaliseSettings } from "../../core/settings";
import { TrainerHub } from "../../core/trainerHub";
import { SimTrainer } from "../../devices/sensors/simTrainer";
import { formatElapsed } from "../../i18n/format";
import { ProgressStore } from "../../training/progress/progressStore";
import { SegmentSession } from "../../training/progress/segmentSession";
import { RideRecorder } from "../../training/record/rideRecorder";
import type { RideSlice } from "../../training/record/runningRides";
import type { RideRecord, RideSample } from "../../training/records";
import type { RidePhase, RiderSnapshot, WorldFrameState } from "../../world/records";
import { defaultLook } from "../../world/riders/looks";
import { routeEntryById, routePathFor } from "../../world/routes/catalog";
import { detectCourseMarks } from "../../world/routes/courseMarks";
import { ViewQuality } from "../../world/view/viewQuality";
import type { RideHudState } from "../hud/hudState";
import { emptySnapshot } from "../riders/selfRider";
import type { RideOptions } from "./rideContext";
import type { Guest } from "./rideField";
import type { RidePage } from "./ridePage";
import { quietPorts, type RideWorldView, type ViewRiderKind } from "./ridePorts";
import { RideSession } from "./rideSession";

const def = routeEntryById("domrunde")!;
const frameMs = 100;
/** Highest speed in m/s that the hub allows. */
const fastestMs = 33;

/** A page whose frames and visibility the test decides on. */
class TestPage implements RidePage {
  hidden = false;
  movesLess = false;
  #frame: ((stampMs: number) => void) | undefined;
  readonly #watchers = new Set<() => void>();
  steadyMs = () => performance.now();
  wallMs = () => Date.now();
  requestFrame = (run: (stampMs: number) => void) => {
    this.#frame = run;
    return 1;
  };
  cancelFrame = () => {
    this.#frame = undefined;
  };
  isHidden = () => this.hidden;
  prefersReducedMotion = () => this.movesLess;
  onVisibility = (listener: () => void) => {
    this.#watchers.add(listener);
    return () => {
      this.#watchers.delete(listener);
    };
  };

  get watchers(): number {
    return this.#watchers.size;
  }
  get draws(): boolean {
    return this.#frame !== undefined;
  }

  show(visible: boolean): void {
    this.hidden = !visible;
    for (const watch of this.#watchers) watch();
  }

  draw(): void {
    const frame = this.#frame;
    this.#frame = undefined;
    frame?.(performance.now());
  }
}

/** A view that draws nothing and remembers who rode along. */
class BlindView implements RideWorldView {
  readonly scene = null;
  readonly camera = null;
  riders: string[] = [];
  last: WorldFrameState | undefined;
  disposed = 0;
  build = async (progress: (share: number) => void) => {
    progress(1);
  };
  warmUp = async () => {};
  startWarmer = async () => {};
  follow = () => {};
  addRider = (id: string, kind: ViewRiderKind) => {
    if (kind !== "oncoming") this.riders.push(id);
  };
  removeRider = (id: string) => {
    this.riders = this.riders.filter((known) => known !== id);
  };
  setNameMarks = () => {};
  setFocusRoute = () => {};
  hideSignposts = () => {};
  showIn = () => {};
  burstAt = () => {};
  camKick = () => {};
  weatherFx = () => null;
  frame = (state: WorldFrameState) => {
    this.last = state;
  };
  dispose = () => {
    this.disposed++;
  };
}

let hub: TrainerHub;
let trainer: SimTrainer;
let page: TestPage;
let view: BlindView;
let saved: RideRecord[];
/** Parts of the recording that would be left after a crash. */
let slices: RideSlice[];
let session: RideSession;
let events: RideEvent[];
let stopEvents: () => void;

beforeEach(async () => {
  vi.useFakeTimers();
  hub = new TrainerHub({
    saveSettings: () => {},
    isHidden: () => false,
    onVisibility: () => () => {},
    onNextFrame: (run) => {
      run();
    },
  });
  hub.applySettings({ ...normaliseSettings(), ftpW: 300, limits: { ...normaliseSettings().limits, maxGradePct: 20 } });
  trainer = new SimTrainer(() => 0.5);
  trainer.riderPowerW = 380;
  hub.setTrainer(trainer);
  hub.start();
  await trainer.connect();
  page = new TestPage();
  view = new BlindView();
  saved = [];
  slices = [];
  events = [];
  stopEvents = rideEvents.on((event) => events.push(event));
});
afterEach(async () => {
  session.dispose();
  stopEvents();
  hub.stop();
  await trainer.disconnect();
  vi.useRealTimers();
});

async function open(more: Partial<RideOptions> = {}, ghostRide: RideRecord | null = null): Promise<RidePhase[]> {
  const recorder = new RideRecorder({
    hub,
    save: async (ride) => saved.push(ride) > 0,
    steadyMs: () => performance.now(),
    wallMs: () => Date.now(),
    running: {
      hold: () => () => {},
      keep: async (slice) => {
        slices.push(slice);
      },
      drop: async () => {},
    },
  });
  session = new RideSession(
    {} as HTMLElement,
    { def, laps: 1, bots: 0, ghost: ghostRide !== null, collect: false, quality: 0, ...more },
    {
      hub,
      page,
      recorder,
      history: { bestRidesOfRoute: async () => (ghostRide ? [ghostRide] : []), loadGhostRide: async () => ghostRide },
      ports: {
        ...quietPorts,
        createView: () => view,
        ownLook: () => defaultLook,
        createSegments: (courseId, marks, { length, loop }) =>
          new SegmentSession(courseId, marks, length, loop, new ProgressStore({ load: () => null, save() {} })),
      },
    },
  );
  const phases: RidePhase[] = [];
  session.onPhase = (phase) => phases.push(phase);
  const loaded = session.load(() => {});
  await vi.advanceTimersByTimeAsync(100);
  await loaded;
  return phases;
}

async function pass(seconds: number, each: () => void = () => {}): Promise<void> {
  for (let i = 0; i < (seconds * 1000) / frameMs; i++) {
    await vi.advanceTimersByTimeAsync(frameMs);
    page.draw();
    each();
  }
}

it("rides two laps with a side road, a ghost and eight others to the end, on the climbs that the road has", async () => {
  const samples = Array.from({ length: 6000 }, (_, s): RideSample => ({
    s,
    distanceM: (s + 1) * 9,
    speedMs: 9,
    cadenceRpm: 85,
    powerW: 220,
    heartRateBpm: null,
    gradePct: 0,
    altM: 0,
    gear: 9,
  }));
  const sent: TrainerCommand[] = [];
  const send = trainer.send.bind(trainer);
  trainer.send = (command) => {
    sent.push(command);
    return send(command);
  };
  const targets = vi.spyOn(hub, "setTarget");
  await open({ laps: 2, bots: 8, collect: true }, { samples } as unknown as RideRecord);
  expect(view.riders).toEqual(["self", "ghost", ...Array.from({ length: 8 }, (_, i) => `bot${i}`)]);

  const totalM = session.stage!.course.totalM;
  let steepest = 0;
  let hud: RideHudState | undefined;
  const marked = new Set<string>();
  session.onHud = (next) => {
    hud = next;
    const { course } = session.stage!;
    const road = course.mainOverLaps() === null ? "side road" : course.tookSideRoad ? "main road again" : "main road";
    marked.add(`${road}: ${next.others.length} others, ${next.ghostDistM === null ? "no" : "a"} ghost`);
  };
  let picked = false;
  while (session.phase !== "finish") {
    await pass(1, () => {
      if (session.phase !== "ride") return;
      const { course } = session.stage!;
      const target = hub.target.kind === "ride" ? hub.target.gradePct : 0;
      // The target may be a quarter of a second old, and a draft takes a little off.
      const around = [-6, 0, 3, 6].map((m) => course.lapRoute.gradeAt(course.lapM + m));
      expect(target).toBeLessThanOrEqual(Math.max(...around) + 1.7);
      expect(target).toBeGreaterThanOrEqual(Math.min(...around) - 1.6);
      steepest = Math.max(steepest, target);
    });
    // Picks the side road at the first fork of the second lap.
    const fork = hud?.fork;
    if (!picked && hud?.lap === 2 && fork && fork.inM < 300) {
      const [side] = fork.options.filter(({ dir }) => dir !== 0);
      session.forkPick(0);
      picked = session.forkPick(side.dir);
    }
  }

  const { finish } = session;
  expect(session.stage!.course.tookSideRoad).toBe(true);
  expect([...marked]).toEqual([
    "main road: 8 others, a ghost",
    "side road: 0 others, no ghost",
    "main road again: 8 others, a ghost",
  ]);
  expect(finish).toMatchObject({ early: false, saved: true, newBest: false, ghostDeltaS: null, prevBestS: null });
  const sideLapM = session.stage!.course.lapRoute.length;
  expect(sideLapM).not.toBeCloseTo(totalM / 2, 0);
  expect(finish!.distM).toBeCloseTo(totalM / 2 + sideLapM, 5);
  expect(await finish!.stored).toBe(true);
  expect(saved[0]).toMatchObject({ routeId: "domrunde-s2-x2-kurz", kind: "world" });
  expect(Math.abs(saved[0].distanceM - finish!.distM)).toBeLessThan(60);
  expect(finish!.rings).toBeGreaterThan(15);
  expect(new Set(finish!.award?.segs.map(({ kind }) => kind))).toEqual(
    new Set(detectCourseMarks(routePathFor(def)).map(({ kind }) => kind)),
  );
  const kept = slices.flatMap(({ marks }) => marks?.segs ?? []);
  expect(kept.length).toBeGreaterThan(1);
  expect(kept.map(({ key, timeS }) => [key, timeS])).toEqual(
    finish!.award?.segs.slice(0, kept.length).map(({ key, timeS }) => [key, timeS]),
  );
  expect(slices.at(-1)).toMatchObject({
    ride: { routeId: "domrunde-s2-x2-kurz" },
    marks: { courseId: finish!.award?.segs[0].key.split("/")[0] },
  });
  expect(steepest).toBeGreaterThan(3);
  const gapsMs = targets.mock.calls.length;
  expect(gapsMs).toBeLessThan(finish!.timeS * 4);
  expect(sent.length).toBeGreaterThan(100);
  expect(events.filter(({ kind }) => kind === "forkTaken").length).toBeGreaterThan(1);
  // The others ride on, the rider rolls out.
  await pass(10);
  expect(session.stage!.own.snapshot.speedMs).toBe(0);
});

it("picks a way at a fork with a tap, not by holding the key, and steers with both", async () => {
  await open();
  await pass(10);
  const {
    course,
    own,
    world: {
      layout: { junctions },
    },
  } = session.stage!;
  const [{ atM, side }] = junctions.toSorted((a, b) => a.atM - b.atM);
  course.distM = atM - 500;
  await pass(0.2);
  const movesIn = async (heldS: number) => {
    const fromM = own.lateralM;
    session.steerKey("key", side, true);
    await pass(heldS);
    session.steerKey("key", side, false);
    await pass(1);
    return Math.abs(own.lateralM - fromM);
  };
  expect(await movesIn(0.6)).toBeGreaterThan(0.3);
  expect(session.stage!.forkHint()).toMatchObject({ set: false });
  expect(await movesIn(0.1)).toBeGreaterThan(0.3);
  expect(session.stage!.forkHint()).toMatchObject({ set: true, pick: side });
});

/** Friends count each lap anew. */
const friend = (id: string): Guest => ({
  id: `net:${id}`,
  kind: "remote",
  name: id,
  snapshot: { ...emptySnapshot(), speedMs: 9 },
});

it("leads an idle rider to somebody's wheel again, as soon as a side road is behind them", async () => {
  await open();
  const {
    course,
    field,
    own,
    world: {
      layout: { junctions },
    },
  } = session.stage!;
  await pass(5);
  const [first] = junctions.toSorted((a, b) => a.atM - b.atM);
  course.distM = first.atM - 100;
  await pass(0.2);
  session.forkPick(first.side);
  const ada = friend("ada");
  const lead = () =>
    Object.assign(ada.snapshot, {
      distM: (course.mainOverLaps() ?? course.lapM) + 6,
      lateralM: 0.6,
      speedMs: own.speedMs,
    });
  field.join({ rider: ada, look: defaultLook });
  while (!course.tookSideRoad) await pass(0.1, lead);
  await pass(10, lead);
  expect([course.mainOverLaps(), own.lateralM]).toEqual([null, expect.closeTo(1.9, 1)]);
  while (course.mainOverLaps() === null || session.stage!.forkHint()) {
    course.distM += 10;
    await pass(0.1, lead);
  }
  await pass(10, lead);
  expect(own.lateralM).toBeCloseTo(0.6, 1);
});

it("takes friends in and lets them go in mid-ride: figures, map, marks, draft and pack follow", async () => {
  await open({ laps: 2, bots: 1 });
  let hud: RideHudState | undefined;
  session.onHud = (next) => {
    hud = next;
  };
  const { course, field, own } = session.stage!;
  const lapM = course.mainTotalM / 2;
  const [bot] = field.bots;
  // The companion is so far ahead that the rider never comes into its wind shadow.
  bot.snapshot.distM = 1500;
  await pass(20);
  // Moves everybody into the second lap.
  course.distM += lapM;
  bot.snapshot.distM += lapM;
  await pass(1);
  const state = () => [
    [...view.riders],
    [...field.snaps.keys()],
    hud!.map!.others.map(({ kind }) => kind),
    field.racers(0).map(({ name }) => name),
  ];
  const alone = state();
  expect([field.draft, bot.draft]).toEqual([{ factor: 0, saving: 0 }, 0]);

  const [ada, ben] = [friend("ada"), friend("ben")];
  const lead = (guest: Guest, { distM, lateralM }: RiderSnapshot) =>
    Object.assign(guest.snapshot, { distM: (distM % lapM) + 3, lateralM });
  for (let i = 0; i < 50; i++) {
    for (const rider of [ada, ben]) field.join({ rider, look: defaultLook });
    await pass(1, () => {
      lead(ada, own.snapshot);
      lead(ben, bot.snapshot);
    });
    expect(state().map((list) => list.length)).toEqual(alone.map((list) => list.length + 2));
    expect([field.draft.factor, field.draft.saving, bot.draft]).toEqual([
      expect.closeTo(0.6, 1),
      expect.closeTo(0.2, 1),
      expect.closeTo(1, 1),
    ]);
    field.leave(ada.id);
    field.leave(ben.id);
    await pass(4);
    expect(state()).toEqual(alone);
    expect([field.draft.factor, field.draft.saving, bot.draft]).toEqual([
      expect.closeTo(0, 2),
      expect.closeTo(0, 2),
      0,
    ]);
  }

  const [{ kind, startM, endM }] = detectCourseMarks(routePathFor(def));
  ada.snapshot.distM = startM - 20;
  field.join({ rider: ada, look: defaultLook });
  while (ada.snapshot.distM < endM + 20)
    await pass(0.1, () => {
      ada.snapshot.distM += 5;
    });
  await pass(0.3);
  expect(hud!.jerseys.get(ada.id)).toEqual([kind]);

  field.leave(bot.id);
  await pass(1);
  expect([hud!.others, view.riders]).toEqual([[], ["self", ada.id]]);
});

describe("a ride", () => {
  it("counts down, pauses when nobody looks, and frees the legs at once", async () => {
    const phases = await open();
    const shown = new Set<number>();
    session.onHud = ({ countdown }) => shown.add(countdown);
    await pass(3.7);
    expect([...shown]).toEqual([3, 2, 1, 0]);
    await pass(20);
    const { distM } = session.stage!.course;
    expect([phases.at(-1), distM > 60]).toEqual(["ride", true]);
    page.show(false);
    expect([session.phase, hub.target.kind, page.draws]).toEqual(["paused", "free", false]);
    page.show(true);
    await pass(30);
    expect([session.phase, session.stage!.course.distM]).toEqual(["paused", distM]);
    session.resume();
    await pass(2.2);
    expect([session.phase, hub.target.kind]).toEqual(["ride", "ride"]);
  });

  it("begins and goes on together with companions of equal strength, however hard the rider pedals while they wait", async () => {
    trainer.riderPowerW = 240;
    await open({ def: routeEntryById("spiegelsee")!, bots: 3 });
    const { course, field } = session.stage!;
    const gapsM = () => field.bots.map(({ snapshot }) => Math.abs(snapshot.distM - course.distM));
    await pass(3.6);
    expect([session.phase, hub.live.speedMs < 0.5]).toEqual(["ride", true]);
    await pass(30);
    expect(Math.max(...gapsM())).toBeLessThan(8);

    const { speedMs } = hub.live;
    session.pause();
    trainer.riderPowerW = 0;
    await pass(60);
    session.resume();
    trainer.riderPowerW = 240;
    await pass(2);
    expect([session.phase, hub.live.speedMs]).toEqual(["ride", expect.closeTo(speedMs, 0)]);
    await pass(10);
    expect(Math.max(...gapsM())).toBeLessThan(8);
  });

  it.each([
    { movesLess: false, calmCamera: false, calm: false, flies: true },
    { movesLess: false, calmCamera: true, calm: true, flies: true },
    { movesLess: true, calmCamera: false, calm: true, flies: false },
  ])(
    "of a rider who asked the system for less motion ($movesLess) or the program for a calm camera ($calmCamera)",
    async ({ movesLess, calmCamera, calm, flies }) => {
      page.movesLess = movesLess;
      hub.applySettings({ ...hub.settings, calmCamera });
      await open();
      await pass(1);
      expect([view.last!.calm, view.last!.intro < 1]).toEqual([calm, flies]);
    },
  );

  it("is felt one thing at a time: the longest of a frame, and a longer one after a shorter one", async () => {
    await open();
    await pass(10);
    const felt: string[] = [];
    vi.spyOn(hub, "vibrateAll").mockImplementation(async (ms) => {
      felt.push(`${ms} after ${Math.round(performance.now() - fromMs)}`);
    });
    const fromMs = performance.now();
    for (const [ms, thenS] of [
      [80, 0],
      [90, 0.3],
      [750, 0.5],
      [500, 0.2],
      [500, 1],
      [120, 1],
    ]) {
      session.vibrate(ms);
      await pass(thenS);
    }
    expect(felt).toEqual(["90 after 100", "750 after 700", "120 after 2100"]);
  });

  it("has fewer pixels where each picture takes seconds, but not for pauses and hidden pages", async () => {
    await open();
    const quality = new ViewQuality(0, true, "low");
    let changes = 0;
    view.frame = ({ time }) => {
      if (quality.watch(time, true)) changes++;
    };
    const draw = async (ms: number) => {
      await vi.advanceTimersByTimeAsync(ms);
      page.draw();
    };
    for (let i = 0; i < 300; i++) await draw(16);
    for (let i = 0; i < 10; i++) {
      page.show(false);
      await vi.advanceTimersByTimeAsync(3000);
      page.show(true);
      await draw(16);
    }
    expect(changes).toBe(0);
    for (let i = 0; i < 12; i++) await draw(3000 * quality.scaler.scale ** 2);
    expect(quality.scaler.scale).toBeLessThan(0.7);
  });

  it("moves a tenth of a second at most after a long stop of the page", async () => {
    await open();
    await pass(30);
    const { distM } = session.stage!.course;
    await vi.advanceTimersByTimeAsync(2000);
    page.draw();
    expect(session.stage!.course.distM - distM).toBeLessThan(2);
  });

  it.each(["alone", "late"])("that begins %s counts 3, 2, 1 also where each picture takes seconds", async (how) => {
    await open(
      how === "late"
        ? {
            event: {
              id: "e1",
              title: "Abendrunde",
              kind: "race",
              startAt: Date.now() - 20_000,
              wkg: null,
              together: false,
            },
          }
        : {},
    );
    const shown = new Set<number>();
    session.onHud = ({ countdown }) => shown.add(countdown);
    while (session.phase === "countdown") {
      await vi.advanceTimersByTimeAsync(3000);
      page.draw();
    }
    expect([...shown]).toEqual([3, 2, 1, 0]);
  });

  it("that begins for all at once loses nothing of it where each picture takes seconds", async () => {
    const startAt = Date.now() + 17_000;
    await open({ event: { id: "e1", title: "Abendrunde", kind: "race", startAt, wkg: null, together: false } });
    while (session.phase === "countdown") {
      await vi.advanceTimersByTimeAsync(4000);
      page.draw();
    }
    const passedS = (Date.now() - startAt) / 1000;
    expect([passedS, session.rideS]).toEqual([expect.closeTo(3.1, 1), expect.closeTo(3.1, 0)]);
  });

  it.each([0.25, 1.5, 4])(
    "keeps time with the trainer on a machine that needs %d s for each picture",
    async (frameS) => {
      await open({ bots: 1 });
      await pass(10);
      const drawSlowly = async () => {
        await vi.advanceTimersByTimeAsync(frameS * 1000);
        page.draw();
      };
      // The first slow frames can't be told from a standstill of the page.
      for (let i = 0; i < 3; i++) await drawSlowly();
      const fromS = session.rideS;
      const { own, course, field } = session.stage!;
      const fromM = course.distM;
      const botM = field.bots[0].snapshot.distM;
      const hubM = hub.live.distanceM;
      for (let i = 0; i < 24 / frameS; i++) await drawSlowly();
      expect(session.rideS - fromS).toBeCloseTo(24, 5);
      expect(Math.abs(course.distM - fromM - (hub.live.distanceM - hubM))).toBeLessThan(own.speedMs * frameS);
      expect((field.bots[0].snapshot.distM - botM) / (course.distM - fromM)).toBeGreaterThan(0.6);
      expect(view.last!.dt).toBeLessThanOrEqual(0.1);
    },
  );

  it.each(["domrunde", "spiegelsee", "buchenhoehen"])(
    "on %s is stored as the rider read it, whatever the pictures, forks and pauses do",
    async (routeId) => {
      const random = seededRandom(textHash(routeId));
      await open({ def: routeEntryById(routeId)!, laps: 2 });
      let hud: RideHudState | undefined;
      session.onHud = (next) => {
        hud = next;
      };
      const { course } = session.stage!;
      await pass(10);
      const drawAfter = async (frameS: number) => {
        const fromM = course.distM;
        await vi.advanceTimersByTimeAsync(frameS * 1000);
        page.draw();
        expect(course.distM - fromM).toBeGreaterThanOrEqual(0);
        expect(course.distM - fromM).toBeLessThan(fastestMs * Math.max(0.1, frameS));
      };
      for (let round = 0; round < 40; round++) {
        // Seconds for each frame: from quick ones to long stops in a row.
        const frameS = [0.02, 0.3, 1.2, 3, 7][Math.floor(random() * 5)];
        for (let i = 0; i < 12; i++) await drawAfter(frameS * (0.8 + random() * 0.9));
        if (random() < 0.5) session.forkPick([-1, 0, 1][Math.floor(random() * 3)] as -1 | 0 | 1, true);
        if (random() < 0.2) {
          session.pause();
          await drawAfter(6);
          session.resume();
          await drawAfter(6);
        }
      }
      while (session.phase === "countdown") await pass(0.1);
      const before = hud!.map!.self;
      await pass(1);
      const { x, z, hdg } = hud!.map!.self;
      expect(Math.cos(hdg - Math.atan2(x - before.x, z - before.z))).toBeGreaterThan(0.9);
      session.endEarly();
      const { timeS, distM, ride } = session.finish!;
      expect([ride!.durationS, ride!.distanceM]).toEqual([timeS, distM]);
      expect(Math.abs(timeS - hud!.timeS)).toBeLessThan(1);
      expect(Math.abs(distM - hud!.distM)).toBeLessThan(fastestMs);
      const stepsM = ride!.samples.map(({ distanceM }, i) => distanceM - (ride!.samples[i - 1]?.distanceM ?? 0));
      expect(Math.min(...stepsM)).toBeGreaterThanOrEqual(0);
      expect(Math.max(...stepsM)).toBeLessThan(fastestMs);
    },
  );

  it("holds fixed watts up and down, and sends a step at once", async () => {
    await open();
    await pass(10);
    const road = hub.target;
    session.toggleErg();
    // The target keeps the road's grade, which still moves the rider.
    expect(hub.target).toEqual({ ...road, kind: "erg", watts: 380 });
    session.stepErg(5);
    expect(hub.target).toMatchObject({ watts: 385 });
    session.toggleErg();
    expect(hub.target.kind).toBe("ride");
  });

  it.each([
    { seconds: 59, saves: false },
    { seconds: 64, saves: true },
  ])("of $seconds s is kept: $saves", async ({ seconds, saves }) => {
    await open();
    await pass(3.6 + seconds);
    session.endEarly();
    expect(session.finish).toMatchObject({ early: true, saved: saves, newBest: false });
    expect(saved.length).toBe(saves ? 1 : 0);
  });

  it.each([
    { ghostS: 68, storedS: 80, newBest: false, told: true },
    { ghostS: 78, storedS: 80, newBest: true, told: true },
    // Ahead of the ghost, but not of the whole seconds that are stored.
    { ghostS: 72.9, storedS: 72, newBest: false, told: false },
  ])(
    "of 73 s against a ghost of $ghostS s, stored as $storedS s: new best $newBest, gap told $told",
    async ({ ghostS, storedS, newBest, told }) => {
      const totalM = routePathFor(def).length;
      const samples = Array.from({ length: 80 }, (_, s) => ({
        s,
        distanceM: (totalM * (s + 1.6)) / ghostS,
        speedMs: 9,
        cadenceRpm: 85,
        powerW: 220,
      }));
      await open({}, { samples, durationS: storedS } as unknown as RideRecord);
      await pass(3.6 + 72);
      const { course } = session.stage!;
      course.distM = course.totalM - 10;
      let hud: RideHudState | undefined;
      session.onHud = (next) => {
        hud = next;
      };
      while (session.phase !== "finish") await pass(0.05);
      expect(session.finish).toMatchObject({ saved: true, newBest });
      const { timeS, ghostDeltaS } = session.finish!;
      expect(ghostDeltaS !== null).toBe(told);
      expect(ghostDeltaS! < 0).toBe(newBest);
      // From the first picture after the line on, the display tells what the result does.
      expect(hud).toMatchObject({ timeS, ghost: told ? { s: ghostDeltaS } : null });
    },
  );

  it.each([
    { startsInS: 40, late: false, shown: [0, 3, 2, 1] },
    { startsInS: -20, late: true, shown: [3, 2, 1, 0] },
  ])(
    "that starts for everybody in $startsInS s runs on the common clock, pauses included",
    async ({ startsInS, late, shown }) => {
      const startAt = Date.now() + startsInS * 1000;
      await open({
        bots: 2,
        event: { id: "e1", title: "Abendrunde", kind: "race", startAt, wkg: [2.5, 3.5], together: false },
      });
      const counted = new Set<number>();
      const toasts: string[] = [];
      session.onHud = ({ countdown }) => counted.add(countdown);
      session.onToast = ({ text }) => toasts.push(text);
      while (session.phase === "countdown") await pass(0.1);
      const goAt = Date.now();
      expect([[...counted], toasts]).toEqual([shown, ["Los!", "Tempo der Gruppe: 2,5 bis 3,5 W/kg"]]);
      const { course, field } = session.stage!;
      expect(field.bots.map(({ spec }) => spec.wkg)).toEqual([2.8, 3]);

      await pass(5);
      session.pause();
      await pass(30);
      session.resume();
      course.distM = course.totalM - 10;
      while (session.phase !== "finish") await pass(0.1);
      const timeS = (Date.now() - (late ? goAt : startAt)) / 1000 - course.beyondS;
      expect(session.rideS).toBeLessThan(20);
      expect(session.finish).toMatchObject({
        early: false,
        timeS: expect.closeTo(timeS, 1),
        event: { late, offline: true },
      });
      expect(session.stage!.ranking.results).toEqual([["self", "Du", expect.closeTo(timeS, 1), late ? 1 : 0]]);
    },
  );

  it("that is cancelled is one like any other for whoever rides it alone, and starts at once", async () => {
    await open({
      event: {
        id: "gr-abcdef",
        title: "Abendrunde",
        kind: "group",
        startAt: Date.now() + 60_000,
        wkg: [2.5, 3.5],
        together: false,
      },
    });
    await pass(1);
    session.cancelEvent();
    // Waits until long after the others would have started.
    await pass(90);
    const told: unknown[] = [];
    session.onHud = ({ event }) => told.push(event?.waitS);
    session.onToast = ({ text }) => told.push(text);
    session.resume();
    expect(told).toEqual([null]);
    await pass(4);
    expect(told.filter((text) => text !== null)).toEqual(["Los!"]);
    const { course, ranking } = session.stage!;
    course.distM = course.totalM - 10;
    while (session.phase !== "finish") await pass(0.1);
    expect([session.finish?.event, session.finish?.timeS, ranking.results]).toEqual([
      null,
      expect.closeTo(session.rideS - course.beyondS, 1),
      [],
    ]);
  });

  it("that starts for everybody while the page stands still begins with the next picture, and others hear of the rider in each", async () => {
    await open({
      event: { id: "e1", title: "Abendrunde", kind: "group", startAt: Date.now() + 60_000, wkg: null, together: true },
    });
    await pass(1);
    const tell = vi.spyOn(session.stage!.online, "tell");
    for (const [stoodS, phase] of [
      [20, "countdown"],
      [100, "ride"],
    ] as const) {
      await vi.advanceTimersByTimeAsync(stoodS * 1000);
      page.draw();
      expect([session.phase, tell.mock.lastCall![0]]).toEqual([phase, expect.closeTo(stoodS, 1)]);
    }
    expect(session.clock.late).toBe(true);
  });

  it("shows the same time at the finish as in its evaluation, also when the line comes just before a second is full", async () => {
    await open();
    await pass(5);
    // From here on, seconds are written down between two pictures, and a little early.
    await vi.advanceTimersByTimeAsync(50);
    page.draw();
    while (session.rideS < 60.9) await pass(0.1);
    const { course } = session.stage!;
    course.distM = course.totalM - 0.01;
    while (session.phase !== "finish") await pass(0.1);
    const { timeS, ride } = session.finish!;
    expect([session.rideS, timeS, ride!.durationS].map(formatElapsed)).toEqual(["1:01", "1:00", "1:00"]);
  });

  it("that is left while the world is being built leaves nothing behind", async () => {
    let finishBuild = () => {};
    view.build = () =>
      new Promise((resolve) => {
        finishBuild = resolve;
      });
    const opening = open();
    await vi.advanceTimersByTimeAsync(50);
    session.dispose();
    finishBuild();
    await vi.advanceTimersByTimeAsync(200);
    await opening;
    expect([view.disposed, view.riders.length, page.watchers, hub.target.kind, session.phase]).toEqual([
      1,
      0,
      0,
      "free",
      "loading",
    ]);
  });
});

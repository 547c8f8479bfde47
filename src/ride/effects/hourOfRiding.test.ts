import { afterEach, expect, it, vi } from "vitest";
import { blindView } from "../../../tests/tools/blindView";
import { FastRide } from "../../../tests/tools/fastRide";
import { feedbackStyle } from "../../core/feedback/feedbackStyle";
import type { RideMoment } from "../../core/feedback/rideMoment";
import { type RideEvent, rideEvents } from "../../core/rideEvents";
import { formatMarkTime } from "../../training/progress/courseMarks";
import { ProgressStore } from "../../training/progress/progressStore";
import { SegmentSession } from "../../training/progress/segmentSession";
import { MomentQueue } from "../../ui/moments/momentQueue";
import { routeCatalog, routeEntryById, routePathFor } from "../../world/routes/catalog";
import { detectCourseMarks } from "../../world/routes/courseMarks";
import type { RouteEntry } from "../../world/records";
import { RideSession } from "../session/rideSession";
import { EffectsDirector } from "./effectsDirector";

interface At<T> {
  atS: number;
  it: T;
}

interface Heard {
  moments: At<RideMoment>[];
  toasts: At<string>[];
  events: At<RideEvent>[];
}

async function ride(
  def: RouteEntry,
  frameMs: number,
  on: (fast: FastRide, session: RideSession) => void,
): Promise<Heard> {
  const fast = new FastRide({ ghostMs: 8.5, frameMs });
  const laps = Math.max(1, Math.round(30_000 / routePathFor(def).length));
  const session = new RideSession(
    {} as HTMLElement,
    { def, laps, bots: 8, ghost: true, collect: false, quality: 2 },
    {
      ...fast.parts,
      ports: {
        ...fast.parts.ports,
        createView: blindView,
        createEffects: (parts) => new EffectsDirector(parts),
        createSegments: (courseId, marks, { length, loop }) =>
          new SegmentSession(courseId, marks, length, loop, new ProgressStore({ load: () => null, save() {} })),
      },
    },
  );
  const heard: Heard = { moments: [], toasts: [], events: [] };
  const note = <T>(list: At<T>[], one: T) => {
    list.push({ atS: session.wallS, it: one });
  };
  session.onMoment = (moment) => note(heard.moments, moment);
  session.onToast = ({ text }) => note(heard.toasts, text);
  const stop = rideEvents.on((event) => note(heard.events, event));
  await session.load(() => {});
  on(fast, session);
  stop();
  session.dispose();
  return heard;
}

/** Seconds that each moment waits for its turn on the screen. Hints that nobody sees aren't among them. */
function waits(moments: Heard["moments"]): number[] {
  vi.useFakeTimers();
  const queue = new MomentQueue();
  const shownS = new Map<number, number>();
  const startMs = performance.now();
  const nowS = () => (performance.now() - startMs) / 1000;
  queue.onChange.on(({ big, band, hints }) => {
    for (const shown of [big, band, ...hints]) if (shown && !shownS.has(shown.m.id)) shownS.set(shown.m.id, nowS());
  });
  for (const { atS, it: m } of moments) {
    vi.advanceTimersByTime(1000 * (atS - nowS()));
    queue.add({ m, tier: feedbackStyle(m, "full", 2).tier!, flash: false });
  }
  vi.advanceTimersByTime(60_000);
  return moments.flatMap(({ atS, it: { id } }) => (shownS.has(id) ? [shownS.get(id)! - atS] : []));
}

afterEach(() => {
  vi.useRealTimers();
});

it.each(routeCatalog.map((def) => [def.id, def] as const))(
  "on %s, every mark has its time, no moment waits long, and none comes as a toast too",
  async (_, def) => {
    const { moments, toasts, events } = await ride(def, 100, (fast) => fast.pass(3600));
    const times = events.flatMap(({ it: event }) => (event.kind === "markEnd" ? [formatMarkTime(event.timeS)] : []));
    const told = moments.filter(({ it: { mark } }) => mark);
    expect(told.map(({ it: { sub } }, i) => sub.includes(times[i]))).toEqual(times.map(() => true));

    const waited = waits(moments);
    expect(waited.length).toBeGreaterThan(0.9 * moments.length);
    expect(Math.max(...waited)).toBeLessThan(10);

    const twice = toasts.filter(({ atS, it: text }) =>
      moments.some(
        ({ atS: momentS, it: { title, sub, kind } }) =>
          Math.abs(momentS - atS) < 5 &&
          (text.includes(title) ||
            (kind === "overtake" && text.startsWith("Du überholst") && sub.includes(text.split(" ")[2]))),
      ),
    );
    expect(twice).toEqual([]);
  },
);

it.each([100, 400])("times the sprint of who turns off where it ends, with a picture every %d ms", async (frameMs) => {
  const def = routeEntryById("spiegelsee")!;
  const { moments } = await ride(def, frameMs, (fast, session) => {
    fast.pass(10);
    const {
      course,
      world: {
        layout: { route, junctions },
      },
    } = session.stage!;
    const { startM, endM } = detectCourseMarks(route)[0];
    const exit = junctions.find(({ atM }) => Math.abs(atM - endM) < 1)!;
    course.distM = startM - 30;
    fast.pass(5);
    expect(session.forkPick(exit.side)).toBe(true);
    while (!course.tookSideRoad) fast.pass(1);
    fast.pass(2);
  });
  expect(moments.filter(({ it: { mark } }) => mark).map(({ it: { title, pts } }) => [title, pts])).toEqual([
    ["Sprintwertung", 20],
  ]);
});

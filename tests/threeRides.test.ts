import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { sleep } from "../src/core/sleep";
import { eventResultLines } from "../src/online/groups/event/eventResults";
import { GroupRideSocket } from "../src/online/groups/live/groupRideSocket";
import { groupRoomId, parseGroupRide } from "../src/online/groups/protocol/rides";
import type { SocialNote } from "../src/ride/online/greetingRules";
import type { RideHudState } from "../src/ride/hud/hudState";
import { RideSession } from "../src/ride/session/rideSession";
import { routeEntryById } from "../src/world/routes/catalog";
import { blindView } from "./tools/blindView";
import { FastRide } from "./tools/fastRide";
import { startService } from "./tools/service";

const ending: (() => Promise<void> | void)[] = [];
afterEach(async () => {
  for (const end of ending.splice(0).reverse()) await end();
  vi.unstubAllGlobals();
});

/** Longest wait for anything to happen. The three rides share the machine with all else that it does. */
const patienceMs = 120_000;

it("takes three friends from a planned start to one list at the finish", async () => {
  vi.stubGlobal("WebSocket", WebSocket);
  const service = await startService();
  ending.push(service.close);
  const plannedMs = Date.now();
  const startAt = plannedMs + 3000;
  // The riders' clock stands still until all have loaded. Otherwise, they would come too late on a busy machine.
  let loadedMs: number | undefined;
  const wallMs = () => plannedMs + (loadedMs === undefined ? 0 : Date.now() - loadedMs);
  // A route that the service doesn't know: on one that it knows, it would believe no finish after a few seconds.
  const planned = await fetch(`${service.url}/api/groups/create`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({
      key: "a".repeat(32),
      name: "Ada",
      ride: { title: 0, route: "unknown", start: startAt, laps: 1, pace: { m: "t" }, bots: 1 },
    }),
  });
  const { code } = parseGroupRide(((await planned.json()) as { ride: unknown }).ride)!;

  const riders = await Promise.all(
    ["Ada", "Ben", "Cora"].map(async (riderName, i) => {
      const fast = new FastRide({ powerW: 150 + 60 * i });
      fast.parts.hub.applySettings({ ...fast.parts.hub.settings, riderName, online: true });
      const session = new RideSession(
        {} as HTMLElement,
        {
          def: routeEntryById("rebenhang")!,
          laps: 1,
          bots: 1,
          ghost: false,
          collect: false,
          quality: 0,
          event: {
            id: groupRoomId(code),
            title: "Runde",
            kind: "group",
            startAt,
            wkg: null,
            together: true,
            token: `token${i}${i}${i}`,
          },
        },
        {
          ...fast.parts,
          page: { ...fast.parts.page, wallMs },
          ports: {
            ...fast.parts.ports,
            createView: blindView,
            joinRoom: (room, name, handlers, bike) =>
              new GroupRideSocket(`${service.url.replace("http", "ws")}/api/groups/live`, room, name, handlers, bike),
          },
        },
      );
      ending.push(() => session.dispose());
      const notes: SocialNote[] = [];
      const seen = { hud: undefined as RideHudState | undefined };
      session.onNote.on((note) => notes.push(note));
      session.onHud = (hud) => {
        seen.hud = hud;
      };
      await session.load(() => {});
      return { fast, session, notes, seen };
    }),
  );
  loadedMs = Date.now();
  const rideUntil = async (isDone: () => boolean) => {
    const endMs = Date.now() + patienceMs;
    for (let beforeMs = Date.now(); !isDone() && beforeMs < endMs;) {
      await sleep(50);
      const passedMs = Date.now() - beforeMs;
      beforeMs += passedMs;
      for (const { fast } of riders) fast.pass(passedMs / 1000);
    }
  };

  const [ada, ben] = riders;
  await rideUntil(() =>
    riders.every(({ session, seen }) => session.phase === "ride" && (seen.hud?.nearby?.length ?? 0) === 4),
  );
  expect(ada.seen.hud!.nearby!.map(({ name }) => name)).toEqual(expect.arrayContaining(["Ada", "Ben", "Cora"]));
  ben.session.greet(1);
  await rideUntil(() => ada.notes.some(({ name }) => name === "Ben"));
  expect(ada.notes).toContainEqual({
    dir: "in",
    name: "Ben",
    count: 1,
    peer: expect.stringMatching(/^net:/) as string,
    greet: 1,
  });

  // One after the other, the first one last.
  for (const { session } of riders.toReversed()) {
    const { course } = session.stage!;
    course.distM = course.totalM - 1;
    await rideUntil(() => session.phase === "finish");
  }
  await rideUntil(() => riders.every(({ session }) => session.stage!.ranking.results.length === 3));
  const lists = riders.map(({ session }) => eventResultLines(session.stage!.ranking.results, session.ownIds));
  expect(lists.map(({ lines }) => lines.map(({ name }) => name))).toEqual(riders.map(() => ["Cora", "Ben", "Ada"]));
  expect(lists.map(({ place }) => place)).toEqual([3, 2, 1]);
  expect(ada.session.finish).toMatchObject({ event: { late: false, offline: false }, newBest: false });
});

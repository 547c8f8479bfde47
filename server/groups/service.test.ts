import { EventEmitter } from "node:events";
import type { IncomingMessage } from "node:http";
import { expect, it, onTestFinished } from "vitest";
import type { WebSocket } from "ws";
import { groupRoomId } from "../../src/online/groups/protocol/rides";
import { emptyDatabase } from "../../tests/tools/emptyDatabase";
import { hashText } from "../storage/tokens";
import { openFinishes } from "./finishes";
import { dayMs, openClearing } from "./keptFor";
import { openMembers } from "./rides/members";
import { openPlannedRides } from "./rides/plannedRides";
import { openGroupService } from "./service";

const hourMs = 3_600_000;

it("forgets rides after 30 days, riders after 180 and finishes after 4 hours, unless somebody still rides", async () => {
  const database = emptyDatabase();
  const [members, rides, finishes] = [
    openMembers(database),
    openPlannedRides(database, () => false),
    openFinishes(database),
  ];
  const ridden = new Set(["gr-long"]);
  const clear = openClearing(database, (room) => ridden.has(room));
  const ada = members.greet("a".repeat(32), "Ada", 0);
  const { code } = (await rides.plan(
    ada,
    { title: 0, route: "rebenhang", start: hourMs, laps: 1, pace: { m: "t" } },
    0,
  ))!;
  for (const room of ["gr-long", "gr-short"])
    await finishes.add(room, hashText("token"), ["peer", "Ada", 3600.5, 0], hourMs);
  const left = async () => [
    (await finishes.read("gr-long")).size,
    (await finishes.read("gr-short")).size,
    (await rides.courseOf(code)) !== undefined,
    members.byCode(ada.code) !== undefined,
  ];

  clear(5 * hourMs - 1);
  expect(await left()).toEqual([1, 1, true, true]);
  clear(5 * hourMs);
  expect(await left()).toEqual([1, 0, true, true]);
  expect(await finishes.read("gr-long")).toEqual(new Map([[hashText("token"), ["peer", "Ada", 3600.5, 0]]]));
  ridden.clear();
  clear(30 * dayMs + hourMs);
  expect(await left()).toEqual([0, 0, false, true]);
  members.find("a".repeat(32), 100 * dayMs);
  clear(280 * dayMs - 1);
  expect(await left()).toEqual([0, 0, false, true]);
  clear(280 * dayMs);
  expect(await left()).toEqual([0, 0, false, false]);
});

it("keeps the results of a long ride while somebody is still on it", async () => {
  const now = () => 5 * hourMs;
  const [database, peers] = [emptyDatabase(), new EventEmitter()];
  const rides = openPlannedRides(database, () => false);
  const ada = openMembers(database).greet("a".repeat(32), "Ada", 0);
  const { code } = (await rides.plan(
    ada,
    { title: 0, route: "rebenhang", start: hourMs / 2, laps: 5, pace: { m: "t" } },
    0,
  ))!;
  const finishes = openFinishes(database);
  for (const room of [groupRoomId(code), "gr-over"])
    await finishes.add(room, hashText("token"), ["peer", "Ben", 14_000, 0], hourMs / 2);

  const service = openGroupService({
    database,
    now,
    steadyNow: now,
    log: (fault) => {
      throw new Error(fault);
    },
    addressOf: () => "::1",
  });
  onTestFinished(service.close);
  const socket = Object.assign(peers, {
    OPEN: 1,
    readyState: 1,
    bufferedAmount: 0,
    send() {},
    ping: () => peers.emit("pong"),
    terminate() {},
  });
  service.socketRoute.open(socket as unknown as WebSocket, {} as IncomingMessage);
  socket.emit(
    "message",
    Buffer.from(JSON.stringify({ t: "hi", v: 1, room: groupRoomId(code), name: "Ada", f: 1 })),
    false,
  );
  await expect.poll(service.counts).toEqual({ clients: 1, rooms: 1, events: 0, groupRides: 1 });
  service.clear(now());
  expect([(await finishes.read(groupRoomId(code))).size, (await finishes.read("gr-over")).size]).toEqual([1, 0]);
});

it("keeps no key in the clear", () => {
  const database = emptyDatabase();
  openMembers(database).greet("a".repeat(32), "Ada", 0);
  expect(database.prepare("SELECT key FROM groupMembers").get()).toEqual({ key: hashText("a".repeat(32)) });
});

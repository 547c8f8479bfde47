import { cleanRiderName } from "../../../src/core/groupResults";
import { membersOf } from "../../../src/account/client/values";
import { phraseIndex } from "../../../src/online/groups/protocol/messages";
import {
  groupSchedule,
  normaliseInviteCode,
  parseRidePlan,
  rideCancellable,
  ridePhase,
  startInWindow,
  type GroupRide,
} from "../../../src/online/groups/protocol/rides";
import { Limit, networkOf } from "../../http/limit";
import type { Call, Reply, Route } from "../../http/route";
import type { Codes } from "../codes";
import type { Member, Members } from "./members";
import type { PlannedRides } from "./plannedRides";

export interface RideRouteOptions {
  members: Members;
  rides: PlannedRides;
  codes: Codes;
  /** Tells riders who wait at the line that their ride is cancelled. */
  onCancel: (code: string) => void;
  now: () => number;
  steadyNow: () => number;
}

/** HTTP status of each error code. The program turns these codes into words for riders. */
const errors = { input: 400, forbidden: 403, gone: 404, full: 409, limit: 429, rate: 429 } as const;
type GroupErrorCode = keyof typeof errors;

/**
 * How often something may happen within 15 minutes. `unknownFriends` is large, since programs ask for friends who are
 * gone each time that they list rides.
 */
const most = { unknownFriends: 1000, newMembers: 100, lines: 60 } as const;
const mostFriends = 100;

/** Friends and planned rides, below `/api/groups/`. */
export function rideRoutes({ members, rides, codes, onCancel, now, steadyNow }: RideRouteOptions): readonly Route[] {
  const unknownFriends = new Limit(most.unknownFriends, steadyNow);
  const newMembers = new Limit(most.newMembers, steadyNow);
  const lines = new Limit(most.lines, steadyNow);

  const refused = (error: GroupErrorCode): Reply => ({ status: errors[error], body: { error, now: now() } });
  const ok = (body: object): Reply => ({ status: 200, body: { ...body, now: now() } });
  const keyOf = ({ body }: Call): string | undefined => {
    const { key } = membersOf(body);
    return typeof key === "string" && /^[0-9a-f]{32}$/.test(key) ? key : undefined;
  };

  /** Returns the calling rider under the name that they send. New riders are added. */
  function greet(call: Call): Member | GroupErrorCode {
    const key = keyOf(call);
    if (!key) return "input";
    if (!members.find(key, now()) && !newMembers.take(networkOf(call.remoteAddress))) return "rate";
    return members.greet(key, cleanRiderName(membersOf(call.body).name), now());
  }

  const byCode = <Found>({ params, remoteAddress }: Call, find: (code: string) => Promise<Found | undefined>) =>
    codes.find(params.code, remoteAddress, find);

  const post = (path: string, handle: Route["handle"]): Route => ({
    method: "POST",
    path: `/api/groups/${path}`,
    handle,
  });

  /** Makes a route by which a rider does something with a ride. */
  const rideRoute = (
    action: string,
    handle: (ride: GroupRide, member: Member, call: Call) => Promise<GroupErrorCode | undefined>,
    who: (call: Call) => Member | GroupErrorCode,
  ) =>
    post(`ride/:code/${action}`, async (call) => {
      const member = who(call);
      if (typeof member === "string") return refused(member);
      const ride = await byCode(call, (code) => rides.find(code, member.key));
      if (typeof ride === "string") return refused(ride);
      const error = await handle(ride, member, call);
      return error ? refused(error) : ok({ ride: await rides.find(ride.code, member.key) });
    });
  const known = (call: Call): Member | GroupErrorCode => {
    const key = keyOf(call);
    return key ? (members.find(key, now()) ?? "forbidden") : "input";
  };

  return [
    post("me", async (call) => {
      const member = greet(call);
      return typeof member === "string" ? refused(member) : ok({ me: { code: member.code, name: member.name } });
    }),
    {
      method: "GET",
      path: "/api/groups/friend/:code",
      async handle(call) {
        const friend = await byCode(call, async (code) => members.byCode(code));
        return typeof friend === "string" ? refused(friend) : ok({ friend });
      },
    },
    post("list", async (call) => {
      const member = known(call);
      if (typeof member === "string") return refused(member);
      const { friends } = membersOf(call.body);
      const friendCodes = Array.isArray(friends)
        ? (friends as unknown[]).slice(0, mostFriends).flatMap((code) => normaliseInviteCode(code) ?? [])
        : [];
      // Limited, since whoever guesses codes here would read the rides of strangers.
      const network = networkOf(call.remoteAddress);
      if (friendCodes.some((code) => !members.byCode(code) && !unknownFriends.take(network))) return refused("rate");
      const listed = await rides.list(member.key, friendCodes, now() - groupSchedule.lateMs, now());
      for (const { code } of listed) codes.tell(code, call.remoteAddress);
      return ok({ rides: listed });
    }),
    post("create", async (call) => {
      const plan = parseRidePlan(membersOf(call.body).ride);
      if (!plan || !startInWindow(plan.start, now())) return refused("input");
      const member = greet(call);
      if (typeof member === "string") return refused(member);
      const ride = await rides.plan(member, { ...plan, start: Math.round(plan.start) }, now());
      if (!ride) return refused("limit");
      codes.tell(ride.code, call.remoteAddress);
      return ok({ ride });
    }),
    post("ride/:code", async (call) => {
      const key = keyOf(call);
      const ride = key ? await byCode(call, (code) => rides.find(code, members.find(key, now())?.key)) : "input";
      return typeof ride === "string" ? refused(ride) : ok({ ride });
    }),
    rideRoute(
      "join",
      async ({ code, start }, member) => {
        if (ridePhase(start, now()) === "over") return "forbidden";
        return (await rides.join(code, member, now())) ? undefined : "full";
      },
      greet,
    ),
    // Without its organiser nobody could cancel a ride.
    rideRoute(
      "leave",
      async ({ code, mine }, { key }) => {
        if (mine) return "forbidden";
        await rides.leave(code, key);
        return undefined;
      },
      known,
    ),
    rideRoute(
      "cancel",
      async (ride) => {
        if (!rideCancellable(ride, now())) return "forbidden";
        await rides.cancel(ride.code);
        onCancel(ride.code);
        return undefined;
      },
      known,
    ),
    rideRoute(
      "chat",
      async ({ code, joined }, member, { body }) => {
        const phrase = phraseIndex(membersOf(body).m);
        if (phrase === undefined) return "input";
        if (!joined) return "forbidden";
        if (!lines.take(member.code)) return "rate";
        await rides.say(code, member.key, phrase, now());
        return undefined;
      },
      known,
    ),
  ];
}

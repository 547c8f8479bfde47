import { membersOf } from "../../../account/client/values";
import { scopedKey } from "../../../core/accountStorage";
import { Emitter, type Unsubscribe } from "../../../core/emitter";
import { parseJson } from "../../../core/json";
import { pageStore, type TextStore } from "../../../core/storage";
import { cleanSlug, wholeNumber } from "../protocol/messages";
import { normaliseInviteCode, titleCount, type GroupRide } from "../protocol/rides";
import { readFriend, type Friend } from "./groupCalls";

export type RememberedRide = Pick<GroupRide, "code" | "start" | "title" | "route">;

export interface GroupStore {
  /** Random key by which the service knows this rider, without leading to an account. */
  readonly key: string;
  readonly code: string | null;
  readonly friends: readonly Friend[];
  readonly rides: readonly RememberedRide[];
  /** Rides that the rider has been reminded of, by their `reminderKey`. */
  readonly reminded: readonly string[];
  readonly notify: boolean;
}

const storageKey = "tarnwell.groups.v1";
const mostFriends = 100;
const mostRides = 50;
export const mostReminded = 100;

export const randomHex = (bytes: number): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(bytes)), (byte) => byte.toString(16).padStart(2, "0")).join("");
export const newGroupKey = (): string => randomHex(16);

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

function rideOf(value: unknown): RememberedRide[] {
  const fields = membersOf(value);
  const [code, title, route] = [
    normaliseInviteCode(fields.code),
    wholeNumber(fields.title, 0, titleCount - 1),
    cleanSlug(fields.route),
  ];
  const { start } = fields;
  return code === undefined ||
    title === undefined ||
    route === undefined ||
    typeof start !== "number" ||
    !Number.isFinite(start)
    ? []
    : [{ code, start, title, route }];
}

/** Makes a valid store of whatever was kept, with a new key unless there is one. */
export function normaliseGroupStore(stored: unknown): GroupStore {
  const { key, code, friends, rides, reminded, notify } = membersOf(stored);
  const known = listOf(friends).flatMap((friend) => readFriend(friend) ?? []);
  return {
    key: typeof key === "string" && /^[0-9a-f]{32}$/.test(key) ? key : newGroupKey(),
    code: normaliseInviteCode(code) ?? null,
    friends: known
      .filter((friend, i) => known.findIndex((other) => other.code === friend.code) === i)
      .slice(0, mostFriends),
    rides: listOf(rides).slice(0, mostRides).flatMap(rideOf),
    reminded: listOf(reminded)
      .filter((text): text is string => typeof text === "string" && text.length <= 40)
      .slice(-mostReminded),
    notify: notify === true,
  };
}

/** Updates the remembered rides after the service has told about some of them, or about all (`replaceAll`). */
export function mergeJoinedRides(
  stored: readonly RememberedRide[],
  fresh: readonly GroupRide[],
  replaceAll: boolean,
): RememberedRide[] {
  const kept = replaceAll ? [] : stored.filter(({ code }) => !fresh.some((ride) => ride.code === code));
  const joined = fresh
    .filter((ride) => ride.joined)
    .map(({ code, start, title, route }) => ({ code, start, title, route }));
  return [...kept, ...joined].sort((a, b) => a.start - b.start).slice(-mostRides);
}

/** Friends and joined rides, which stay on this device. Each account has its own. */
export class GroupMemory {
  readonly onChange = new Emitter();
  #known: { place: string; store: GroupStore; text: string | null } | undefined;

  constructor(
    private readonly texts: Pick<TextStore, "get" | "set">,
    private readonly place = () => scopedKey(storageKey),
  ) {}

  get store(): GroupStore {
    const place = this.place();
    const text = this.texts.get(place);
    // Another tab may have added a friend. A missing text isn't read: another tab leaves none when it deletes the
    // account.
    if (this.#known?.place !== place || (text !== null && text !== this.#known.text)) {
      this.#known = { place, store: normaliseGroupStore(parseJson(text)), text };
      // Keeps a new key at once: otherwise the next page would be somebody else to the service.
      if (text === null) this.#write();
    }
    return this.#known.store;
  }

  update(changes: Partial<GroupStore>): void {
    const store = { ...this.store, ...changes };
    this.#known = { place: this.place(), store, text: null };
    this.#write();
    this.onChange.emit();
  }

  remember(ride: GroupRide): void {
    this.update({ rides: mergeJoinedRides(this.store.rides, [ride], false) });
  }
  forget(code: string): void {
    this.update({ rides: this.store.rides.filter((ride) => ride.code !== code) });
  }

  addFriend({ code, name }: Friend): boolean {
    const { friends, code: own } = this.store;
    if (friends.length >= mostFriends || code === own) return false;
    this.update({ friends: [...friends.filter((friend) => friend.code !== code), { code, name }] });
    return true;
  }

  removeFriend(code: string): void {
    this.update({ friends: this.store.friends.filter((friend) => friend.code !== code) });
  }

  #write(): void {
    if (!this.#known) return;
    const { place, store } = this.#known;
    this.texts.set(place, JSON.stringify(store));
    // When the storage is full, it still has the old text.
    this.#known.text = this.texts.get(place);
  }
}

const memory = new GroupMemory(pageStore);

export const groupStore = (): GroupStore => memory.store;
export const updateGroupStore = (changes: Partial<GroupStore>): void => memory.update(changes);
export const onGroupStore = (listener: () => void): Unsubscribe => memory.onChange.on(listener);
export const rememberRide = (ride: GroupRide): void => memory.remember(ride);
export const forgetRide = (code: string): void => memory.forget(code);
export const addFriend = (friend: Friend): boolean => memory.addFriend(friend);
export const removeFriend = (code: string): void => memory.removeFriend(code);

/**
 * Token that proves that a finish is this rider's. It stays the same after a reload, so that nobody is listed twice,
 * and differs from ride to ride.
 */
export const finishToken = (startAt: number): string => `${startAt.toString(36)}${groupStore().key.slice(0, 16)}`;

import { cleanRiderName } from "../../../core/groupResults";
import { parseJsonObject } from "../../../core/json";
import {
  cleanBikeType,
  cleanRiderRow,
  cleanSlug,
  greetingKind,
  isPeerId,
  mostAddressees,
  numberInRange,
  phraseIndex,
  protocolVersion,
  type ClientMessage,
} from "./messages";

const longestToken = 64;
const mostEvents = 12;

const addressees = (value: unknown): string[] | undefined =>
  Array.isArray(value) ? (value as unknown[]).slice(0, mostAddressees).filter(isPeerId) : undefined;
const cleanToken = (value: unknown): string | undefined =>
  typeof value === "string" && value.length > 0 && value.length <= longestToken ? value : undefined;

type Fields = Readonly<Record<string, unknown>>;

const readers: { [T in ClientMessage["t"]]: (message: Fields) => Extract<ClientMessage, { t: T }> | undefined } = {
  hi({ v, room, name, b }) {
    const [id, bike] = [cleanSlug(room), cleanBikeType(b)];
    return v === protocolVersion && id !== undefined
      ? {
          t: "hi",
          v: protocolVersion,
          room: id,
          name: cleanRiderName(name),
          f: 1,
          ...(bike !== undefined && { b: bike }),
        }
      : undefined;
  },
  tm({ c }) {
    const sent = numberInRange(c, 0, 1e14);
    return sent === undefined ? undefined : { t: "tm", c: sent };
  },
  s({ d, l, v, c, p, j }) {
    const row = cleanRiderRow({ d, l, v, c, p, j });
    return row && { t: "s", ...row };
  },
  fin({ s, k, late }) {
    const [timeS, token] = [numberInRange(s, 0, 86_400), cleanToken(k)];
    return timeS !== undefined && token !== undefined && typeof late === "boolean"
      ? { t: "fin", s: timeS, k: token, late }
      : undefined;
  },
  g({ k, to }) {
    const [kind, peers] = [greetingKind(k), addressees(to)];
    return kind !== undefined && peers && peers.length > 0 ? { t: "g", k: kind, to: peers } : undefined;
  },
  m({ m, to }) {
    const phrase = phraseIndex(m);
    if (phrase === undefined) return undefined;
    if (to === undefined) return { t: "m", m: phrase };
    const peers = addressees(to);
    return peers && peers.length > 0 ? { t: "m", m: phrase, to: peers } : undefined;
  },
  reg({ e, k, on }) {
    const [event, token] = [cleanSlug(e), cleanToken(k)];
    return event !== undefined && token !== undefined && typeof on === "boolean"
      ? { t: "reg", e: event, k: token, on }
      : undefined;
  },
  q: ({ e }) =>
    Array.isArray(e)
      ? { t: "q", e: (e as unknown[]).slice(0, mostEvents).flatMap((event) => cleanSlug(event) ?? []) }
      : undefined,
};

/** Reads a client's message; undefined for anything that this program wouldn't send. */
export function parseClientMessage(text: string): ClientMessage | undefined {
  const message = parseJsonObject(text);
  const read =
    message && typeof message.t === "string" && Object.hasOwn(readers, message.t)
      ? readers[message.t as ClientMessage["t"]]
      : undefined;
  return read?.(message!);
}

import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import type { SocketRoute } from "../../http/acceptSockets";
import { Limit, networkOf } from "../../http/limit";
import { keptForMs } from "../keptFor";
import { parseClientMessage } from "../../../src/online/groups/protocol/clientMessages";
import type { ServiceMessage } from "../../../src/online/groups/protocol/messages";
import { randomLetters } from "../../storage/tokens";
import { Room, roomAddress, type Member, type RoomOptions, type RoomPlan, type Seat } from "./room";

export interface LiveRidesOptions extends Omit<RoomOptions, "newFinishes"> {
  addressOf: (request: IncomingMessage) => string;
  /** "end" for a ride that doesn't exist or is long over, "full" for whoever may try again later. */
  planOf: (room: string, address: string) => Promise<RoomPlan | "end" | "full">;
  lobby: Lobby;
}

/** Registrations for the fixed events. */
export interface Lobby {
  register: (event: string, token: string, isOn: boolean, address: string) => void;
  registered: (event: string) => number;
}

const rowsEveryMs = 250;
/**
 * Number of groups in which rooms send one after the other. If all rooms sent at once, everybody else would wait for
 * them.
 */
export const turns = 10;
const pingEveryMs = 10_000;
const longestSilenceMs = 1.5 * pingEveryMs;
/** How long a client has for its first message, which may come many seconds after the connection over a slow line. */
const firstWordMs = 2.5 * pingEveryMs;
/** Most messages between two pings. Programs send about 50. */
const mostSaid = 500;
const mostUnreadBytes = 1024 * 1024;
/** New finishes from one network in one ride: half as many as programs list. */
const mostNewFinishes = 150;
const idLetters = "abcdefghijklmnopqrstuvwxyz0123456789";
/** Random and as long as the protocol allows, so that no id comes twice, not even after a restart. */
const newPeerId = () => randomLetters(idLetters, 16);

/** The rooms of all rides under way. */
export class LiveRides {
  readonly #rooms = new Map<string, Room[]>();
  /** Rooms by their turn: each is in one of these sets. */
  readonly #turns = Array.from({ length: turns }, () => new Set<Room>());
  #turn = 0;
  readonly #options: LiveRidesOptions;
  readonly #roomOptions: RoomOptions;
  #ticking: NodeJS.Timeout | undefined;

  constructor(options: LiveRidesOptions) {
    const { exchange, nowMs, steadyMs } = options;
    const leadMs = nowMs() - steadyMs();
    this.#options = options;
    this.#roomOptions = {
      exchange,
      steadyMs,
      newFinishes: new Limit(mostNewFinishes, steadyMs, keptForMs.finishes),
      // Somebody may set the machine's clock back during a ride, and the steady one stands still while the machine
      // sleeps.
      nowMs: () => Math.max(nowMs(), steadyMs() + leadMs),
    };
  }

  get riders(): number {
    return [...this.#rooms.values()].flat().reduce((sum, { count }) => sum + count, 0);
  }
  get roomIds(): string[] {
    return [...this.#rooms.keys()];
  }
  /** How many riders are in the rooms with this id now. */
  present(id: string): number {
    return (this.#rooms.get(id) ?? []).reduce((sum, { count }) => sum + count, 0);
  }

  /**
   * Tells everybody who waits at the line that their planned ride is cancelled, whichever machine they are connected
   * to.
   */
  cancel(id: string): void {
    this.#options.exchange.emit(roomAddress(id, 0), { t: "end" });
  }

  readonly route: SocketRoute = {
    path: "/api/groups/live",
    payloadLimit: 2048,
    open: (socket, request) => this.#open(socket, request),
  };

  close(): void {
    clearInterval(this.#ticking);
  }

  /** Tells the riders of some rooms of each other. After as many calls as there are turns, everybody has heard. */
  tick(): void {
    this.#turn = (this.#turn + 1) % turns;
    for (const room of this.#turns[this.#turn]) room.tick();
  }

  #open(socket: WebSocket, request: IncomingMessage): void {
    let seated: { room: Room; member: Member } | null = null;
    let isGreeting = false;
    let hasSpoken = false;
    let said = 0;
    // Read now, since nobody knows the address any more once the connection is lost.
    const address = this.#options.addressOf(request);
    const seat: Seat = {
      get waitingBytes() {
        return socket.bufferedAmount;
      },
      send(text) {
        // Whoever never reads would fill the memory, also without asking anything.
        if (socket.bufferedAmount > mostUnreadBytes) socket.terminate();
        else if (socket.readyState === socket.OPEN) socket.send(text, { binary: false });
      },
    };
    let heardMs = this.#options.steadyMs();
    const hear = () => {
      heardMs = this.#options.steadyMs();
    };
    const alive = setInterval(() => {
      // A connection may hang without closing. Its rider comes back by a new one, and would ride beside their old self.
      if (this.#options.steadyMs() - heardMs > (hasSpoken ? longestSilenceMs : firstWordMs)) socket.terminate();
      else socket.ping();
      said = 0;
    }, pingEveryMs);
    // Pongs only count after a first message: a client that does nothing but answer pings wants nothing.
    socket.on("pong", () => {
      if (hasSpoken) hear();
    });
    socket.on("close", () => {
      clearInterval(alive);
      if (seated) this.#leave(seated.room, seated.member.id);
      seated = null;
    });
    socket.on("message", async (data: Buffer, isBinary: boolean) => {
      // Messages that came before the end of the connection still arrive here.
      if (socket.readyState !== socket.OPEN) return;
      // Whoever floods the service would spoil the rides of all others.
      if (++said > mostSaid) {
        socket.terminate();
        return;
      }
      const message = isBinary ? undefined : parseClientMessage(data.toString());
      if (!message) return;
      hasSpoken = true;
      // Over a slow line, what riders tell of themselves comes in time, and their answers to pings too late.
      hear();
      if (message.t === "tm") {
        seat.send(JSON.stringify({ t: "tm", c: message.c, s: this.#options.nowMs() } satisfies ServiceMessage));
      } else if (message.t === "reg") {
        this.#options.lobby.register(message.e, message.k, message.on, address);
      } else if (message.t === "q") {
        // Only fixed events are counted. Counts of planned rides would help to guess their rooms, and whoever knows a
        // room may join it.
        const events = message.e.filter((id) => id.startsWith("ev-"));
        seat.send(
          JSON.stringify({
            t: "n",
            e: events.map((event) => [event, this.#options.lobby.registered(event), this.present(event)]),
          }),
        );
      } else if (message.t === "hi") {
        if (seated || isGreeting) return;
        isGreeting = true;
        const plan = await this.#options.planOf(message.room, address);
        if (socket.readyState !== socket.OPEN) return;
        if (typeof plan !== "string") seated = this.#seat(seat, networkOf(address), plan, message);
        if (!seated) seat.send(JSON.stringify({ t: plan === "end" ? plan : "full" } satisfies ServiceMessage));
      } else {
        seated?.room.take(seated.member, message);
      }
    });
  }

  #seat(
    seat: Seat,
    network: string,
    plan: RoomPlan,
    { room: id, name, b: bike }: { room: string; name: string; b?: string },
  ): { room: Room; member: Member } | null {
    const rooms = this.#rooms.get(id) ?? [];
    let room = rooms.find((each) => each.hasSeatFor(network));
    if (!room) {
      // A planned ride or event has only one room, with one list of results. On a free ride, further riders meet in
      // another room.
      if (rooms.length > 0 && plan.startMs !== null) return null;
      const numbers = new Set(rooms.map(({ number }) => number));
      let number = 0;
      while (numbers.has(number)) number++;
      room = new Room(id, number, plan, this.#roomOptions);
      this.#rooms.set(id, [...rooms, room]);
      this.#turns.reduce((least, turn) => (turn.size < least.size ? turn : least)).add(room);
    }
    const member: Member = {
      id: newPeerId(),
      name,
      bike,
      network,
      seat,
      row: "",
      rowAtMs: 0,
      distanceM: 0,
      saysAgainMs: 0,
    };
    seat.send(JSON.stringify({ t: "hi", id: member.id, now: this.#options.nowMs(), f: 1 } satisfies ServiceMessage));
    room.join(member);
    this.#ticking ??= setInterval(() => this.tick(), rowsEveryMs / turns);
    return { room, member };
  }

  #leave(room: Room, id: string): void {
    room.leave(id);
    if (room.count > 0) return;
    room.close();
    for (const turn of this.#turns) turn.delete(room);
    const left = (this.#rooms.get(room.id) ?? []).filter((other) => other !== room);
    if (left.length > 0) this.#rooms.set(room.id, left);
    else this.#rooms.delete(room.id);
    if (this.#rooms.size > 0) return;
    clearInterval(this.#ticking);
    this.#ticking = undefined;
  }
}

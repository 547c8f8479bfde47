import { cleanRiderName } from "../../core/groupResults";
import { bikeTypes, type AppSettings } from "../../core/settings";
import { translate } from "../../i18n/translate";
import type { GroupRow } from "../../online/groups/protocol/messages";
import type { RoutePath, WorldLayout } from "../../world/records";
import { bikeZone, pickBikeType } from "../../world/riders/bikeCatalog";
import { botLooks, type RiderLook } from "../../world/riders/looks";
import { lapFromCode } from "../../world/routes/lapCode";
import { RemoteRider, type RemoteWorld } from "../riders/remoteRider";
import type { FieldRider } from "../session/rideField";
import type { JoinRoom, RoomLink } from "./joinRoom";

interface Parts {
  layout: WorldLayout;
  /** Where riders meet: a route, or a ride that somebody planned. */
  room: string;
  settings: Pick<AppSettings, "riderName" | "bikeType">;
  joinRoom: JoinRoom;
  field: { join: (rider: FieldRider) => void; leave: (id: string) => void };
}

const sendEveryS = 0.25;

/** The same on every machine. */
export function remoteLook(peerId: string): RiderLook {
  let hash = 0;
  for (let i = 0; i < peerId.length; i++) hash = Math.imul(hash, 31) + peerId.charCodeAt(i) >>> 0;
  return botLooks[hash % 4];
}

/** Riders from elsewhere, who share the road for as long as they are connected. */
export class OnlineRiders {
  readonly #riders = new Map<string, RemoteRider>();
  readonly #link: RoomLink | null;
  readonly #field: Parts["field"];
  #sinceSentS = 0;
  #disposed = false;

  constructor({ layout, room, settings: { riderName, bikeType }, joinRoom, field }: Parts) {
    this.#field = field;
    const world = remoteWorld(layout);
    this.#link = joinRoom(room, cleanRiderName(riderName || translate("Fahrer")), {
      onJoin: (id, name, bike) => {
        if (this.#disposed) return;
        const rider = new RemoteRider(`net:${id}`, name, world);
        this.#riders.set(id, rider);
        const ridden = bikeTypes.find((type) => type === bike) ?? pickBikeType(id, bikeZone(layout.def));
        field.join({ rider, look: remoteLook(id), key: id, bikeType: ridden });
      },
      onLeave: (id) => this.#leave(id),
      onRows: (rows, delaysMs) => rows.forEach((row, i) => this.#riders.get(row.id)?.push(row, delaysMs[i] / 1000)),
    }, bikeType);
  }

  /** Null for a ride without a service. */
  get state(): RoomLink["state"] | null { return this.#link?.state ?? null; }
  get count(): number { return this.#riders.size; }

  /** Once a step, before anybody looks at them. */
  update(stepS: number): void {
    for (const rider of this.#riders.values()) rider.update(stepS);
  }

  /** Four times a second, whatever the picture's pace. `row` is only asked for when it goes out. */
  tell(stepS: number, row: () => GroupRow): void {
    if (!this.#link) return;
    this.#sinceSentS += stepS;
    if (this.#sinceSentS < sendEveryS) return;
    this.#sinceSentS = Math.min(this.#sinceSentS - sendEveryS, sendEveryS);
    this.#link.send(row());
  }

  dispose(): void {
    this.#disposed = true;
    this.#link?.close();
  }

  #leave(id: string): void {
    if (this.#riders.delete(id) && !this.#disposed) this.#field.leave(`net:${id}`);
  }
}

function remoteWorld(layout: WorldLayout): RemoteWorld {
  const { route } = layout;
  const known = new Map<number, RoutePath | undefined>();
  const lapOf = (code: number) => {
    if (!known.has(code)) known.set(code, lapFromCode(layout, code)?.route);
    return known.get(code);
  };
  return {
    loop: route.loop,
    lengthOf: (code) => (code < 0 ? route : lapOf(code) ?? route).length,
    pathOf: (code) => code < 0 ? undefined : lapOf(code),
  };
}

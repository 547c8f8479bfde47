import { bleUuid } from "../bleUuid";

/** The same three characteristics stand in either service. */
export const controllerUuids = {
  service: "00000001-19ca-4651-86e5-fa29dcdd09d1",
  rideService: bleUuid(0xfc82),
  /** Notifies keys and battery. */
  async: "00000002-19ca-4651-86e5-fa29dcdd09d1",
  /** Takes greetings and vibrations. */
  syncRx: "00000003-19ca-4651-86e5-fa29dcdd09d1",
  /** Brings the answers to greetings. */
  syncTx: "00000004-19ca-4651-86e5-fa29dcdd09d1",
  companyId: 0x094a,
} as const;

/** The first byte of every message. */
export const controllerMessageIds = {
  playKeys: 7,
  haptic: 18,
  idle: 21,
  battery: 25,
  batteryStatus: 26,
  rideKeys: 35,
  clickKeys: 55,
  rideOn: 82,
} as const;

/** First bytes of unencrypted messages. One that begins otherwise is encrypted, or noise. */
export const knownMessageIds: ReadonlySet<number> = new Set([7, 21, 25, 26, 35, 42, 55, 60, 62, 82, 254, 255]);

export const rideOnHello = new TextEncoder().encode("RideOn");
/** First bytes of the greeting that asks for encryption. The program's public key follows. */
export const rideOnKeyPrefix = Uint8Array.of(...rideOnHello, 1, 2);
export const hapticPulse = Uint8Array.of(controllerMessageIds.haptic, 0x12, 8, 10, 6, 8, 2, 0x10, 0, 0x18, 0x20);

import type { BedKind } from "./ambienceBeds";
import type { CallKind } from "./ambienceCalls";

// Gains that make synthesised sounds as loud as their recordings: −20 LUFS for beds, −16 LUFS in the loudest 0.4 s of
// calls.

export const bedTrimsDb: Readonly<Record<BedKind, number>> = {
  forest: 11,
  meadow: 18,
  night: 13,
  lake: 12,
  surf: 7,
  stream: 9,
  wind: 14,
  rain: 3,
  city: 8,
  winter: 19,
  desert: 17,
  cicadas: 15,
};

export const callTrimsDb: Readonly<Record<CallKind, number>> = {
  bird: 7,
  owl: 6,
  crow: 19,
  gull: 19,
  raptor: 4,
  cuckoo: 5,
  woodpecker: 17,
  duck: 21,
  frog: 24,
  cow: 12,
  sheep: 17,
  cowbell: 6,
  horse: 13,
  goat: 17,
  dog: 19,
  thunder: 4,
  bell: -3,
  tramBell: 3,
  tramPass: 9,
};

import { seededRandom } from "../../../../core/random";
import { eastPortal, trackOffsets, westPortal } from "../../sites/railway";

/** How a pair of tracks' trains look, and how long and fast they are. */
export interface TrainKind {
  koerper: number;
  band: number;
  tuer: number;
  dach: number;
  /** Whether its ends are long noses. */
  spitz: boolean;
  wagen: number;
  v: number;
}

export const trainKinds: readonly TrainKind[] = [
  { koerper: 0xd6dadd, band: 0x1c2f5e, tuer: 0xc4c9cc, dach: 0xb7bcc0, spitz: true, wagen: 8, v: 22 },
  { koerper: 0xb4b9bf, band: 0x2f5fa8, tuer: 0x2f5fa8, dach: 0x9a9fa5, spitz: false, wagen: 6, v: 18 },
  { koerper: 0xe6e6e1, band: 0x1f7f84, tuer: 0x1f7f84, dach: 0xa9adb0, spitz: false, wagen: 6, v: 15 },
];

/** One track's train, which passes again and again. */
export interface TrainRun {
  gleis: number;
  /** Index of its kind in `trainKinds`. */
  art: number;
  /** 1 along the bridge's axis, -1 against it. */
  dir: 1 | -1;
  v: number;
  /** Seconds between two passages. */
  pause: number;
  phase: number;
  wagen: number;
}

export const carPitchM = 25;
const portalsM = eastPortal.face - westPortal.face;
/** About how far each track's train has come 15 s after the ride began, in passages. */
const headStarts = [0.42, 0.62, 1.2, 0.25, 0.8, 1.6];
const fewTracks = [2, 3];
const fewCars = 4;

/** All six tracks, or two of them with short trains. */
export function trainRuns(seed: number, isFull: boolean): TrainRun[] {
  const random = seededRandom(seed + 8233);
  return (isFull ? trackOffsets.map((_, gleis) => gleis) : fewTracks).map((gleis) => {
    const art = Math.floor(gleis / 2);
    const kind = trainKinds[art];
    const wagen = isFull ? kind.wagen : fewCars;
    return {
      gleis,
      art,
      dir: gleis % 2 === 1 ? 1 : -1,
      wagen,
      v: kind.v * (0.9 + 0.2 * random()),
      pause: 18 + 45 * random(),
      phase: (headStarts[gleis] * (portalsM + wagen * carPitchM)) / (0.95 * kind.v) - 15,
    };
  });
}

/**
 * Where a train's front is along the bridge's axis, from one portal on until its last car is gone. Null while the track
 * is empty.
 */
export function trainHeadAt({ v, pause, phase, wagen, dir }: TrainRun, timeS: number): number | null {
  const passageS = (portalsM + wagen * carPitchM) / v;
  const roundS = passageS + pause;
  const sinceS = (((timeS + phase) % roundS) + roundS) % roundS;
  if (sinceS >= passageS) return null;
  return dir === 1 ? westPortal.face + sinceS * v : eastPortal.face - sinceS * v;
}

/** Place of a car's middle along the bridge's axis. */
export const carAlong = ({ dir }: TrainRun, head: number, car: number): number => head - dir * (car + 0.5) * carPitchM;

/**
 * Whether a car is drawn: not while all of it is in the dark behind a portal. That dark is longer than a car, so
 * nothing else needs cutting off.
 */
export const isCarShown = (along: number): boolean =>
  along + carPitchM / 2 > westPortal.face && along - carPitchM / 2 < eastPortal.face;

import { clamp } from "../../../../core/numbers";
import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import { FacadeCell } from "../../atlas/facadeCells";
import { onTramLine, type TramStretch } from "../../sites/tramLines";
import { placeLamp } from "../placeLamp";
import { addLitterBin } from "../props/furniture";
import { addBufferStop, addCatenaryMast, addTramStop, addWireHanger, catenaryArmY } from "../props/tramStop";
import { tramPavementM } from "../sidewalk";
import { addChatter, addPerson } from "../streetPeople";
import {
  facing,
  isInBlock,
  routeYaw,
  sideFrame,
  type SideFrame,
  sideYaw,
  spotAt,
  type StreetLifeContext,
} from "../streetLifeContext";
import { pave, slabPaving } from "./paving";

/** Distances from the road's middle to the middle of each track. */
export const trackMiddlesM = [7.5, 10.6] as const;
const halfGaugeM = 0.72;
type Band = "grass" | "beam" | "edge";
/** Strips of the track bed: the distance from the road's middle at which each begins, and its kind. */
const tramBedBands: readonly (readonly [out: number, kind: Band | "end"])[] = [
  [6.1, "edge"],
  [6.42, "grass"],
  [6.62, "beam"],
  [6.94, "grass"],
  [8.06, "beam"],
  [8.38, "grass"],
  [9.72, "beam"],
  [10.04, "grass"],
  [11.16, "beam"],
  [11.48, "grass"],
  [11.58, "edge"],
  [11.9, "end"],
];
const bedColors = { beam: 0x77705f, edge: 0x8f887b };
const stepM = 5;
const mastsM = 32;
const wireM = 5.9;
const mastOutM = 12.35;
const armM = 5.45;
const mastFootM = 0.1;
/** Distance from the end of the rails back to the buffers. */
const bufferM = 0.9;
const up: Point = [0, 1, 0];

/** Builds two tracks in grass with their wires, and a stop near the middle. */
export function* buildTramTrack(ctx: StreetLifeContext, line: TramStretch): Steps {
  yield* layBed(ctx, line);
  for (const end of [-1, 1] as const) closeTrack(ctx, line, end);
  yield;
  hangWires(ctx, line);
  yield;
  buildStop(ctx, line);
}

function* layBed({ w, out: { walk }, rnd, late }: StreetLifeContext, { side, d0, d1 }: TramStretch): Steps {
  walk.frame();
  let last = sideFrame(w, d0, side);
  for (let d = d0 + stepM; d <= d1; d += stepM) {
    const next = sideFrame(w, d, side);
    const point = (frame: SideFrame, out: number, y: number): Point => {
      const { x, z } = spotAt(frame, out);
      return [x, frame.alt + y, z];
    };
    const flat = (from: number, to: number, y: number, color: number, scale?: number) => {
      const points = [point(last, from, y), point(last, to, y), point(next, to, y), point(next, from, y)];
      walk.panel(points, color, up, scale === undefined ? undefined : { roof: FacadeCell.ROOFFLAT, roofScale: scale });
    };
    const upright = (out: number, low: number, high: number, color: number, away: 1 | -1) => {
      walk.panel(
        [point(last, out, low), point(next, out, low), point(next, out, high), point(last, out, high)],
        color,
        [away * next.rx, 0, away * next.rz],
      );
    };
    flat(5.7, 6.1, 0.13, 0xc8c5be);
    upright(5.7, -0.1, 0.13, 0xb5b2aa, -1);
    for (let band = 0; band < tramBedBands.length - 1; band++) {
      const [from, kind] = tramBedBands[band];
      const [to] = tramBedBands[band + 1];
      if (kind === "grass") flat(from, to, 0.09, grassColor(band, d, rnd), 0.9);
      else if (kind !== "end") flat(from, to, 0.095, bedColors[kind], 0.6);
    }
    flat(11.9, tramPavementM, 0.13, 0xc8c5be);
    pave(
      walk,
      [
        point(last, tramPavementM, 0.125),
        point(last, 12.5, 0.12),
        point(next, 12.5, 0.12),
        point(next, tramPavementM, 0.125),
      ],
      slabPaving,
    );
    for (const track of trackMiddlesM) {
      for (const away of [-1, 1] as const) {
        const rail = track + away * halfGaugeM;
        flat(rail - 0.04, rail + 0.04, 0.2, 0xc4c7ca);
        upright(rail - away * 0.04, 0.09, 0.2, 0x5a4c40, -away as 1 | -1);
      }
    }
    last = next;
    if (late()) yield;
  }
}

/** Adds buffers where the rails end, and paving from there to where the next pavement reaches up to the road. */
function closeTrack({ w, blocks, paved, out }: StreetLifeContext, { side, d0, d1 }: TramStretch, end: -1 | 1): void {
  const railsEnd = end < 0 ? d0 : d0 + Math.floor((d1 - d0) / stepM) * stepM;
  const buffer = sideFrame(w, railsEnd - end * bufferM, side);
  for (const track of trackMiddlesM) {
    const { x, z } = spotAt(buffer, track);
    addBufferStop(out.chunks.at(railsEnd - end * bufferM).detail.frame(x, buffer.alt + 0.09, z, routeYaw(buffer)), end);
  }
  // Pavements beside the line begin behind the tracks, even where they reach beyond the line's end.
  const beside = [
    ...blocks.map((block) => ({ side: block.side, from: block.at - block.w / 2, to: block.at + block.w / 2 })),
    ...paved,
  ].filter((one) => one.side === side && onTramLine([{ side, d0, d1 }], (one.from + one.to) / 2, side, 2));
  const reach =
    end < 0 ? Math.min(d0, ...beside.map(({ from }) => from)) : Math.max(railsEnd, ...beside.map(({ to }) => to));
  const pieces = Math.ceil(Math.abs(reach - railsEnd) / stepM);
  for (let piece = 0; piece < pieces; piece++) {
    const [near, far] = [piece, piece + 1].map((step) =>
      sideFrame(w, railsEnd + ((reach - railsEnd) * step) / pieces, side),
    );
    const point = (frame: SideFrame, outM: number): Point => {
      const { x, z } = spotAt(frame, outM);
      return [x, frame.alt + 0.125, z];
    };
    pave(out.walk, [point(near, 5.6), point(near, 12.6), point(far, 12.6), point(far, 5.6)], slabPaving);
  }
}

/** Colour of the grass, greener and drier by turns. */
function grassColor(band: number, d: number, random: () => number): number {
  if (random() < 0.06) return 0xa09e64;
  const share = clamp(
    0.5 + 0.3 * Math.sin(0.043 * d + 1.7 * band) + 0.2 * Math.sin(0.17 * d + 0.6 * band) + 0.25 * (random() - 0.5),
    0,
    1,
  );
  const mix = (shift: number) =>
    Math.round(((0x6e8c44 >> shift) & 255) * (1 - share) + ((0x93ad5c >> shift) & 255) * share) << shift;
  return mix(16) | mix(8) | mix(0);
}

function hangWires({ w, out: { chunks }, taken }: StreetLifeContext, { side, d0, d1 }: TramStretch): void {
  const spans = Math.floor((d1 - d0 - 12) / mastsM);
  // The first and the last mast have the wires tied to their arms, all others hold them from above.
  const isEnd = (mast: number) => mast === 0 || mast === spans;
  const heightM = (mast: number, track: number) =>
    isEnd(mast) ? mastFootM + catenaryArmY(armM, wireM, mastOutM - track) : wireM;
  let last: SideFrame | undefined;
  for (let mast = 0; mast <= spans; mast++) {
    const d = d0 + 6 + mast * mastsM;
    const frame = sideFrame(w, d, side);
    const { detail } = chunks.at(d);
    const { x, z } = spotAt(frame, mastOutM);
    taken.take({ x, z }, 0, 0.25);
    detail.frame(x, frame.alt + mastFootM, z, sideYaw(frame, side));
    addCatenaryMast(detail, armM, wireM);
    if (!isEnd(mast)) for (const track of trackMiddlesM) addWireHanger(detail, armM, wireM, mastOutM - track);
    if (last) {
      detail.frame();
      for (const track of trackMiddlesM) {
        const [a, b] = [spotAt(last, track), spotAt(frame, track)];
        detail.beam(
          [a.x, last.alt + heightM(mast - 1, track), a.z],
          [b.x, frame.alt + heightM(mast, track), b.z],
          0.03,
          0.03,
          0x2b2d30,
        );
      }
    }
    last = frame;
  }
}

const platformM = 13.5;
const platformTopM = 0.32;
const platformLengthM = 34;

function buildStop(ctx: StreetLifeContext, { side, stopAt: d }: TramStretch): void {
  const { w, rnd, out, taken, blocks } = ctx;
  const frame = sideFrame(w, d, side);
  const { detail } = out.chunks.at(d);
  const { x, z } = spotAt(frame, platformM);
  addTramStop(detail.frame(x, frame.alt, z, sideYaw(frame, side)), platformLengthM, platformTopM);
  // The shelter with its bench, and the sign beside it.
  taken.take(spotAt(frame, platformM + 0.8), routeYaw(frame), 7.6, 0.5);
  for (const along of [-12, 12]) placeLamp(ctx, { d: d + along, side, outM: platformM - 0.7, isOld: false }, true);
  const y = frame.alt + platformTopM;
  const toRoad = facing(-frame.rx, -frame.rz);
  for (let i = 0; i < 8; i++) {
    const spot = spotAt(frame, platformM + 1.2 * (rnd() - 0.5), 28 * (rnd() - 0.5));
    const yaw = toRoad + 1.4 * (rnd() - 0.5);
    if (taken.hasRoom(spot, 0.3) && !blocks.some((block) => isInBlock(block, spot.x, spot.z, 0.4, 0.4)))
      addPerson(ctx, d, spot, y, yaw);
  }
  const ahead = facing(frame.dx, frame.dz);
  for (const along of [-9, 7, 12]) {
    const pair = [spotAt(frame, platformM, along), spotAt(frame, platformM, along + 0.85)];
    if (!pair.every((spot) => taken.hasRoom(spot, 0.3))) continue;
    pair.forEach((spot, i) => {
      addChatter(ctx, d, spot, y, ahead + i * Math.PI);
    });
  }
  for (const along of [-0.9, 0.7]) if (rnd() < 0.75) addPerson(ctx, d, spotAt(frame, 14.12, along), y, toRoad, true);
  const bin = spotAt(frame, 14.4, 4.6);
  taken.take(bin, 0, 0.4);
  addLitterBin(out.chunks.at(d).standing(0.5, bin.x, y, bin.z), 0, 0);
  // Keeps people who are added later off the platform. It is higher than the pavement, and they would stand in it.
  taken.take({ x, z }, routeYaw(frame), platformLengthM, 2.8);
}

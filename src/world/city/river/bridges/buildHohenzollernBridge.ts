import type { BufferGeometry, Material } from "three";
import { seededRandom } from "../../../../core/random";
import type { Steps } from "../../../../core/steps";
import type { SightData } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { Span } from "../../../records";
import type { GroundPoint } from "../../mesh/atlasMeshBuilder";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { type FacetModel, FacetModelAssembler, yawMatrix } from "../../mesh/facetModel";
import { pave, slabPaving } from "../../street/setPieces/paving";
import { archTruss } from "./archTruss";
import { addLamps, hohenzollernLamp, lampLights } from "./bridgeLamps";
import type { BridgeOptions } from "./bridgeOptions";
import { bridgePalette } from "./bridgePalette";
import { bridgePier } from "./bridgePier";
import { besideDeck, type DeckStation } from "./deckAxis";
import { addHohenzollernEnd } from "./hohenzollernEnds";
import {
  fencesRight,
  footpath,
  girderFootM,
  type HohenzollernLength,
  hohenzollernLength,
  lampsRight,
  ledge,
  outerPlanes,
  pathTopM,
  pierSpan,
  trussPlanes,
} from "./hohenzollernLayout";
import { addCatenary, addTracks } from "./hohenzollernTracks";
import { lockFence } from "./lockFence";
import { bridgeRailing } from "./railing";

const { truss, stone, trim, trackDeck, path, pathTop, darkSteel } = bridgePalette;
/** Least height of a cross beam above the deck, so that trains and riders fit below it. */
const bracedFromM = 9.5;
const bracketEveryM = 6;
const pathFootM = -0.55;
/** Height of the paving slabs above what carries them. */
const slabsM = 0.02;

export interface HohenzollernOptions extends BridgeOptions {
  /** Seed for the padlocks on the fences. */
  seed: number;
  /** Spans of the arches. */
  boegen: readonly number[];
  /** Length of the masonry at each end. */
  widerlager: number;
  /** Middle of the road while it runs over the river. Without it, the road is straight. */
  achse?: readonly DeckStation[];
  /** What the city's footpaths are drawn with. Without it, those on the bridge are bare. */
  pflaster?: Material;
}

/** Three steel arches in four planes with six tracks between them. The road runs beside them on the left. */
export function* buildHohenzollernBridge(options: HohenzollernOptions): Steps<FacetModel> {
  const { detail, mats, seed, boegen, widerlager, wasserY, bodenY, pflaster } = options;
  const isDetailed = detail === "high";
  const length = hohenzollernLength(boegen, widerlager);
  const { start, end, arches: spans } = length;
  const [deck, arches, fence] = Array.from({ length: 3 }, () => new FacetMeshBuilder());
  // From afar, all that doesn't shine at night is one mesh.
  const [steel, stonework, ballast, fine] = Array.from({ length: 4 }, () =>
    isDetailed ? new FacetMeshBuilder() : deck,
  );
  stonework.saat(7).streuung = 0.08;

  for (const [from, to] of spans) {
    yield* addSpan({ steel, arches, deck }, from, to, isDetailed);
    yield;
  }
  for (const x of [spans[0][0], ...spans.map(([, to]) => to)]) addPier(stonework, x, options);
  yield;
  addHohenzollernEnd(stonework, { arch: spans[0][0], end: start, way: -1 }, bodenY, wasserY, isDetailed);
  addHohenzollernEnd(stonework, { arch: spans.at(-1)![1], end, way: 1 }, bodenY, wasserY, isDetailed);
  yield;
  addTracks(deck, ballast, steel, length, isDetailed);
  if (isDetailed) addCatenary(fine, length);
  yield;

  deck.box(start, pathFootM, footpath[0], end, pathTopM, footpath[1], path, { top: pathTop });
  const ledgePieces = ledgeOutlines([start, end], options.achse ?? []);
  for (const outline of ledgePieces) deck.prisma(outline, pathFootM, pathTopM, path, { top: pathTop });
  if (isDetailed) {
    for (let x = start + bracketEveryM / 2; x < end - 2; x += bracketEveryM) {
      steel.balken([x, -2, 39.3], [x, -0.6, 43.9], 0.25, 0.3, truss, { ohneEnden: true });
    }
  }
  yield;
  bridgeRailing(fine, start + 0.5, end - 0.5, 44.14, pathTopM, darkSteel, isDetailed ? 2 : 14, isDetailed);
  yield;
  // The plain bridge has neither locks nor lamps: where it stands in for the fine one, they are finer than a pixel.
  const random = seededRandom(seed);
  if (isDetailed) {
    for (const z of fencesRight) {
      lockFence(fence, fine, start + 1, end - 1, z, pathTopM, random);
      yield;
    }
  }

  const model = new FacetModelAssembler("hohenzollernbruecke");
  if (isDetailed) {
    const lamps = [];
    for (let x = start + 12; x < end - 6; x += 24) lamps.push(yawMatrix(x, pathTopM, lampsRight));
    addLamps(model, "hz-laternen", hohenzollernLamp(), lamps, options, lampLights.hohenzollern);
  }
  yield* model.netSteps("hz-boegen", arches, mats.bogen, { uv: true });
  yield* model.netSteps("hz-deck", deck, mats.matt);
  if (isDetailed) {
    yield* model.netSteps("hz-stahl", steel, mats.stahl);
    yield* model.netSteps("hz-stein", stonework, mats.stein);
    yield* model.netSteps("hz-fein", fine, mats.stahl);
    yield* model.netSteps("hz-gleis", ballast, mats.gleis, { uv: true, schatten: false });
  }
  if (isDetailed && pflaster) {
    const slabs = new ColorMeshBuilder();
    const [near, far] = footpath;
    for (const outline of [
      ...ledgePieces,
      [
        [start, near],
        [end, near],
        [end, far],
        [start, far],
      ] as const,
    ]) {
      pave(
        slabs,
        outline.map(([x, z]): Point => [x, pathTopM + slabsM, z]),
        slabPaving,
      );
    }
    model.boden("hz-pflaster", slabs, pflaster);
  }
  yield* model.netSteps("hz-zaun", fence, mats.zaun, { uv: true, schatten: false });
  Object.assign(model.group.userData as SightData, { sight: sightShape(length) });
  return model.fertig();
}

/** Cameras don't look through the lattice: for them it is a wall. */
function sightShape({ start, end }: HohenzollernLength): BufferGeometry {
  const shape = new FacetMeshBuilder();
  shape.box(start, girderFootM, ledge[1] - 0.5, end, 8, footpath[1], 0);
  for (const x of [start + 3.5, end - 3.5]) shape.box(x - 3.6, 0, -14, x + 3.6, 22, -7, 0);
  return shape.geometrie();
}

/** Outlines of the ledge beside the road. It reaches over to the road, also where that begins to turn away. */
function ledgeOutlines([start, end]: Span, axis: readonly DeckStation[]): GroundPoint[][] {
  const [near, far] = ledge;
  const bend = axis
    .map((station) => besideDeck(station, near, 0))
    .filter(([x, , z]) => start < x && x < end && z < near - 0.02);
  const edge = [
    [start, near],
    ...bend.map(([x, , z]) => [x, z]),
    ...(bend.length > 0 ? [[bend.at(-1)![0], near]] : []),
    [end, near],
  ];
  return edge.slice(1).flatMap(([x1, z1], k) => {
    const [x0, z0] = edge[k];
    return x1 > x0
      ? [
          [
            [x0, z0],
            [x1, z1],
            [x1, far],
            [x0, far],
          ],
        ]
      : [];
  });
}

type SpanBuilders = Record<"steel" | "arches" | "deck", FacetMeshBuilder>;

/** One arch in each plane, with girders, deck and wind bracing. */
function* addSpan({ steel, arches, deck }: SpanBuilders, from: number, to: number, isDetailed: boolean): Steps {
  const segments = isDetailed ? 24 : 12;
  const trusses: ReturnType<typeof archTruss>[] = [];
  for (const z of trussPlanes) {
    trusses.push(archTruss(arches, from, to, z, segments, isDetailed));
    steel.box(from + 0.6, girderFootM, z - 0.4, to - 0.6, -0.1, z + 0.4, truss);
    yield;
  }
  deck.box(from + 0.6, -2, outerPlanes[0], to - 0.6, -0.4, outerPlanes[1], trackDeck);
  const [{ top }] = trusses;
  const nodes = Array.from({ length: segments / 2 + 1 }, (_, k) => (2 * k) / segments)
    .filter((share) => top(share) >= bracedFromM)
    .map((share) => ({ x: from + 1.2 + (to - from - 2.4) * share, y: top(share) }));
  for (let bay = 1; bay < trussPlanes.length; bay++) {
    const [near, far] = [trussPlanes[bay - 1], trussPlanes[bay]];
    nodes.forEach(({ x, y }, k) => {
      const options = { uv: isDetailed, ohneEnden: true };
      arches.balken([x, y, near], [x, y, far], 0.4, 0.5, truss, options);
      if (!isDetailed || k === 0) return;
      const before = nodes[k - 1];
      arches.balken([before.x, before.y, near], [x, y, far], 0.22, 0.22, truss, options);
      arches.balken([before.x, before.y, far], [x, y, near], 0.22, 0.22, truss, options);
    });
  }
}

function addPier(builder: FacetMeshBuilder, x: number, { detail, wasserY, bodenY }: HohenzollernOptions): void {
  const [left, right] = pierSpan;
  const ground = [x - 3, x, x + 3].flatMap((at) => [left, (left + right) / 2, right].map((z) => bodenY(at, z)));
  bridgePier(builder, x, 8, left, right, Math.min(...ground, wasserY) - 2.5, girderFootM, wasserY, stone, {
    isHewn: detail === "high",
  });
  for (const z of trussPlanes) {
    builder.box(x - 2.6, girderFootM - 1.5, z - 1.1, x + 2.6, girderFootM, z + 1.1, trim, { ohneUnten: true });
  }
}

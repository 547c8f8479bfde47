import { BufferAttribute, BufferGeometry, type Vector3 } from "three";
import type { Steps } from "../../../core/steps";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import type { HeightAt } from "../../landscape/buildSite";
import { footprintOf } from "../placement/footprint";
import { houseModel } from "../placement/houseModel";
import { type HousePlot, housePlot, placeBeside } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { villageHomes } from "../villages/homes";
import type { EggSink } from "./eggSink";

/** Ground that something covers. A piece of a row goes on in the next one, along its longer side. */
interface Foot extends HousePlot {
  isInRow?: boolean;
}

const dark = [0.012, 0.012, 0.01] as const;
/**
 * Share of the light that a shade takes: usually, in snow, which throws light under everything, and where the sun casts
 * no shadows.
 */
const covers = { usual: 0.7, inSnow: 0.4, alone: 0.8 };
/**
 * Metres that a shade reaches beyond its thing. From the saddle, ground is seen at a flat angle: with less, the shade
 * would be a line.
 */
const softM = 0.8;
const aboveM = 0.05;
/** Length above which a side follows the ground between its ends as well. */
const stepM = 4;
/** Height below which things have no shade. */
const leastHeightM = 0.3;
/**
 * Metres above the ground up to which something stands on it, and not on something else. Over a slope, a large thing
 * may stand higher, by a share of its size.
 */
const mostAboveM = 0.35;
const mostRise = 0.06;
/** Ratio of length to width above which a thing counts as a wall, or as a piece of a fence. */
const rowShare = 5;
/** Greatest width of a sign's shade: the sign itself is wider than its post. */
const signM = 0.5;
const person = { x: 0.5, y: 1.7, z: 0.4 };

/**
 * Adds a dark edge around the feet of all that stands beside a section, whoever builds it: ground sees less of the sky
 * there. Without it, things look pasted on, above all where a bright sky fills their shadows. The edge lies on the
 * land, among the sink's decals.
 */
export function* addFootShades(
  placer: SectionPlacer,
  { decal, group: { position } }: Pick<EggSink, "decal" | "group">,
  hasSunShadows: boolean,
): Steps {
  const { snowLine } = placer.world.theme.ground;
  const cover = snowLine < 0 ? covers.inSnow : hasSunShadows ? covers.usual : covers.alone;
  const corners: number[] = [];
  let count = 0;
  for (const foot of feet(placer)) {
    addShade(corners, foot, placer.groundAt);
    if (++count % 16 === 0) yield;
  }
  if (corners.length > 0) decal.push(shadeGeometry(corners, position, cover));
}

function* feet(placer: SectionPlacer): Iterable<Foot> {
  const { placed, people, animals, shelf, groundAt, world, section, ground } = placer;
  for (const thing of [...placed, ...people, ...animals]) {
    const size = "isBehind" in thing ? person : shelf.size(thing.name);
    if (!size || size.y < leastHeightM || ("swims" in thing && thing.swims)) continue;
    const foot = footprintOf(thing, size);
    if (Math.abs(thing.y - groundAt(thing.x, thing.z)) > mostAboveM + mostRise * Math.max(foot.w, foot.d)) continue;
    // A lamp is wider at its top than at its foot.
    const slim = Math.min(1, (2.5 * Math.max(size.x, size.z)) / size.y);
    yield { ...foot, w: slim * foot.w, d: slim * foot.d, isInRow: isLong(foot) };
  }
  const houses = section.villages.flatMap((village) => villageHomes(world, village).houses);
  for (const house of houses) if (!houseModel(shelf, world.theme, house)) yield housePlot(placer, house);
  for (const { a, b, left, right, isKeptFree } of ground.road.things) {
    const [from, to] = [Math.max(a, section.a), Math.min(b, section.b)];
    if (isKeptFree || to <= from) continue;
    const isRow = b - a > stepM;
    const pieces = Math.ceil((to - from) / stepM);
    for (let k = 0; k < pieces; k++) {
      const atM = from + ((k + 0.5) * (to - from)) / pieces;
      const [x, z] = ground.side(atM, (left + right) / 2);
      yield {
        x,
        z,
        yaw: ground.roadYaw(atM),
        w: isRow ? right - left : Math.min(signM, right - left),
        d: (to - from) / pieces,
        isInRow: isRow,
      };
    }
  }
}

const isLong = ({ w, d }: HousePlot) => Math.max(w, d) > rowShare * Math.min(w, d);

/**
 * Places along one side of a foot, from its middle, and how dark it is there: 1 as far as the thing reaches, then
 * fading.
 */
function linesAcross(lengthM: number, isOpen: boolean): (readonly [atM: number, shade: number])[] {
  const pieces = Math.ceil(lengthM / stepM);
  const inside = Array.from({ length: pieces + 1 }, (_, k) => [(k / pieces - 0.5) * lengthM, 1] as const);
  return isOpen ? inside : [[-lengthM / 2 - softM, 0], ...inside, [lengthM / 2 + softM, 0]];
}

/** Appends triangles, four numbers for each corner: its place and its shade. */
function addShade(corners: number[], foot: Foot, groundAt: HeightAt): void {
  const { w, d, isInRow = false } = foot;
  const across = linesAcross(w, isInRow && w > d);
  const ahead = linesAcross(d, isInRow && d >= w);
  const spots = across.map(([acrossM, left]) =>
    ahead.map(([aheadM, right]) => {
      const [x, z] = placeBeside(foot, acrossM, aheadM);
      return [x, groundAt(x, z) + aboveM, z, left * right] as const;
    }),
  );
  for (let i = 1; i < across.length; i++) {
    for (let k = 1; k < ahead.length; k++) {
      const [a, b, c, e] = [spots[i - 1][k - 1], spots[i - 1][k], spots[i][k], spots[i][k - 1]];
      // At the corners of a shade, the diagonal is chosen so that one triangle has no shade at all, and is left out.
      const halves =
        a[3] + c[3] > b[3] + e[3]
          ? [
              [a, b, e],
              [b, c, e],
            ]
          : [
              [a, b, c],
              [a, c, e],
            ];
      for (const half of halves) if (half.some(([, , , shade]) => shade > 0)) corners.push(...half.flat());
    }
  }
}

function shadeGeometry(corners: readonly number[], origin: Readonly<Vector3>, cover: number): BufferGeometry {
  const count = corners.length / 4;
  const [position, normal, color] = [
    new Float32Array(3 * count),
    new Float32Array(3 * count),
    new Float32Array(4 * count),
  ];
  for (let i = 0; i < count; i++) {
    position.set([corners[4 * i] - origin.x, corners[4 * i + 1] - origin.y, corners[4 * i + 2] - origin.z], 3 * i);
    normal[3 * i + 1] = 1;
    color.set([...dark, cover * corners[4 * i + 3]], 4 * i);
  }
  return new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("normal", new BufferAttribute(normal, 3))
    .setAttribute("color", new BufferAttribute(color, 4))
    .setAttribute("aSurf", new BufferAttribute(new Uint8Array(count).fill(surfaceKinds.none), 1));
}

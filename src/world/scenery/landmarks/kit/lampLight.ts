import { BufferAttribute, BufferGeometry, Mesh } from "three";
import type { Steps } from "../../../../core/steps";
import type { Point, Triple } from "../../../mesh/polygons";
import { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { landmarkMaterials } from "./landmarkMaterials";

export interface Lamp {
  at: Point;
  /** Distance at which the light has faded to half. */
  reachM: number;
  brightness: number;
  /** Colour of the light; white without one. */
  colour?: Point;
}

/** A builder for all that shines. It also knows which lamps light up what is around them. */
export class LampBuilder extends StoneMeshBuilder {
  readonly lamps: Lamp[] = [];
  /** Lamps that light the ground only: how they light walls is part of the stone's material. */
  readonly floodlights: Lamp[] = [];
  /** Surfaces that others draw and that all lamps light up as well: the ground around a building, or a road. */
  readonly ground = new StoneMeshBuilder(1);
}

/** Metres between the film of light and the faces that it lights. */
const aboveM = 0.02;
/** Brightness taken off all light, so that it ends without an edge where one no longer sees it. */
const darkest = 0.06;
const pauseEvery = 250;
const mostCuts = 10;

/** A corner of a lit face: where it is, where it looks, and its paint. */
interface Corner {
  place: Point;
  normal: Point;
  albedo: Point;
}

/**
 * Builds what lamps light up at night, as a film of light over a model's faces. Large faces are cut until a lamp's pool
 * of light shows on them.
 */
export function* lampLight(
  name: string,
  model: BufferGeometry,
  { lamps, floodlights, ground }: LampBuilder,
): Steps<Mesh | undefined> {
  const film: Film = { positions: [], colours: [] };
  if (lamps.length > 0) yield* lightSurface(film, model, lamps);
  if (ground.triangles > 0) yield* lightSurface(film, ground.toGeometry(), [...lamps, ...floodlights]);
  if (film.positions.length === 0) return undefined;
  const geometry = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(new Float32Array(film.positions), 3))
    .setAttribute("color", new BufferAttribute(new Float32Array(film.colours), 3));
  return Object.assign(new Mesh(geometry, landmarkMaterials().shine), { name: `${name}-lampenschein` });
}

function* lightSurface(film: Film, surface: BufferGeometry, lamps: readonly Lamp[]): Steps {
  const { position, normal, color } = surface.attributes as Record<string, BufferAttribute>;
  const { array: index } = surface.index!;
  const middle: Triple = [0, 0, 0];
  let done = 0;
  for (let first = 0; first < index.length; first += 3) {
    if (first / 3 + film.positions.length / 9 > done + pauseEvery) {
      done = first / 3 + film.positions.length / 9;
      yield;
    }
    const places = [0, 1, 2].map((corner) => tripleAt(position, index[first + corner]));
    for (let axis = 0; axis < 3; axis++) middle[axis] = (places[0][axis] + places[1][axis] + places[2][axis]) / 3;
    const sizeM = Math.max(...places.map((place) => distance(middle, place)));
    const near = lamps.filter(
      ({ at, reachM, brightness }) =>
        distance(at, middle) - sizeM < reachM * Math.sqrt(Math.max(0, brightness / darkest - 1)),
    );
    if (near.length === 0) continue;
    const corners = places.map((place, corner): Corner => ({
      place,
      normal: tripleAt(normal, index[first + corner]),
      albedo: tripleAt(color, index[first + corner]),
    }));
    lightFace(film, corners, near, mostCuts);
  }
}

interface Film {
  positions: number[];
  colours: number[];
}

const tripleAt = (list: BufferAttribute, i: number): Triple => [list.getX(i), list.getY(i), list.getZ(i)];
const distance = (a: Point, b: Point): number =>
  Math.sqrt((a[0] - b[0]) ** 2 + (a[1] - b[1]) ** 2 + (a[2] - b[2]) ** 2);
const between = (a: Point, b: Point): Triple => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, (a[2] + b[2]) / 2];

function lightFace(film: Film, corners: readonly Corner[], lamps: readonly Lamp[], cuts: number): void {
  const edges = corners.map(({ place }, i) => distance(place, corners[(i + 1) % 3].place));
  const longest = edges.indexOf(Math.max(...edges));
  const [from, to, beyond] = [0, 1, 2].map((k) => corners[(longest + k) % 3]);
  const middle = between(from.place, to.place);
  // Faces are cut near lamps only: the further away a lamp is, the more evenly it shines.
  if (
    cuts > 0 &&
    lamps.some(
      ({ at, reachM }) => edges[longest] > 0.8 * reachM + Math.max(0, distance(at, middle) - edges[longest] / 2),
    )
  ) {
    const cut: Corner = {
      place: middle,
      normal: between(from.normal, to.normal),
      albedo: between(from.albedo, to.albedo),
    };
    lightFace(film, [from, cut, beyond], lamps, cuts - 1);
    lightFace(film, [cut, to, beyond], lamps, cuts - 1);
    return;
  }
  const lights = corners.map((corner) => lightAt(corner, lamps));
  if (Math.max(...lights.flat()) === 0) return;
  corners.forEach(({ place, normal, albedo }, corner) => {
    for (let axis = 0; axis < 3; axis++) {
      film.positions.push(place[axis] + aboveM * normal[axis]);
      film.colours.push(lights[corner][axis] * albedo[axis]);
    }
  });
}

const white: Point = [1, 1, 1];

function lightAt({ place, normal }: Corner, lamps: readonly Lamp[]): Triple {
  const light: Triple = [0, 0, 0];
  for (const { at, reachM, brightness, colour = white } of lamps) {
    const far = distance(at, place);
    const facing =
      ((at[0] - place[0]) * normal[0] + (at[1] - place[1]) * normal[1] + (at[2] - place[2]) * normal[2]) / far;
    if (facing <= 0) continue;
    const share = (brightness * facing) / (1 + (far / reachM) ** 2);
    for (let axis = 0; axis < 3; axis++) light[axis] += share * colour[axis];
  }
  const seen = Math.max(0, 1 - darkest / Math.max(darkest, ...light));
  return [seen * light[0], seen * light[1], seen * light[2]];
}

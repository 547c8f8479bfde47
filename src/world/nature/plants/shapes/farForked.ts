import { type BufferGeometry, Vector3 } from "three";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import { addTrunk, barkOf, type Corner, Form, meanColour, middleOf } from "./farForm";

/** Greatest number of balls of leaves in a far tree, each at the end of a bare limb. */
const tufts = 7;

/** A Joshua tree and its like: a ball of leaves at the end of each limb, and the sky between them. */
export function farForkedGeometry(like: BufferGeometry): BufferGeometry {
  const { position, color, aSurf } = like.attributes;
  const [leaves, wood]: [Tuft[], Vector3[]] = [[], []];
  for (let i = 0; i < position.count; i += 3) {
    const corners = [0, 1, 2].map((k) => new Vector3().fromBufferAttribute(position, i + k));
    if (aSurf.getX(i) === surfaceKinds.rinde) wood.push(...corners);
    else leaves.push({ at: middleOf(corners), color: [color.getX(i), color.getY(i), color.getZ(i)] });
  }
  const form = new Form(0);
  const trunkTop = new Vector3(0, 0.45 * leaves.reduce((most, { at }) => Math.max(most, at.y), 0), 0);
  addTrunk(form, wood, trunkTop, like, 0.8);
  const bark = barkOf(like);
  for (const own of gathered(leaves, tufts)) {
    const middle = middleOf(own.map(({ at }) => at));
    const radiusM = (1.6 * own.reduce((sum, { at }) => sum + at.distanceTo(middle), 0)) / own.length;
    addBall(form, middle, radiusM, meanColour(own));
    addLimb(form, trunkTop, middle, bark);
  }
  return form.geometry();
}

interface Tuft {
  at: Vector3;
  color: readonly number[];
}

/** Divides leaves into at most `most` groups of neighbours. */
function gathered(all: readonly Tuft[], most: number): Tuft[][] {
  const middles = [all[0].at.clone()];
  const nearest = (at: Vector3) =>
    middles.reduce(
      (best, middle, i) => (middle.distanceToSquared(at) < middles[best].distanceToSquared(at) ? i : best),
      0,
    );
  const awayM = ({ at }: Tuft) => at.distanceTo(middles[nearest(at)]);
  while (middles.length < most)
    middles.push(all.reduce((best, one) => (awayM(one) > awayM(best) ? one : best)).at.clone());
  let groups: Tuft[][] = [];
  for (let round = 0; round < 5; round++) {
    groups = middles.map(() => []);
    for (const one of all) groups[nearest(one.at)].push(one);
    groups.forEach((own, i) => {
      if (own.length > 0) middles[i] = middleOf(own.map(({ at }) => at));
    });
  }
  return groups.filter(({ length }) => length > 0);
}

function addBall(form: Form, middle: Vector3, radiusM: number, color: readonly number[]): void {
  const corner = (x: number, y: number, z: number): Corner => {
    const normal = new Vector3(x, y, z);
    return {
      at: normal.clone().multiplyScalar(radiusM).add(middle),
      normal,
      color: color.map((value) => value * (1 + 0.25 * y)),
      leaf: 1,
    };
  };
  const rim = [0, 1, 2, 3].map((i) =>
    corner(Math.cos((i * Math.PI) / 2 + middle.x), 0, Math.sin((i * Math.PI) / 2 + middle.x)),
  );
  rim.forEach((here, i) => {
    const next = rim[(i + 1) % 4];
    form.add(corner(0, 1, 0), next, here);
    form.add(corner(0, -1, 0), here, next);
  });
}

function addLimb(form: Form, from: Vector3, to: Vector3, color: readonly number[]): void {
  const along = to.clone().sub(from);
  const normal = new Vector3(along.x, 0, along.z).normalize();
  const aside = new Vector3(-normal.z, 0.4, normal.x).setLength(0.035 * along.length() + 0.05);
  const corner = (at: Vector3): Corner => ({ at, normal, color, leaf: 0 });
  form.add(corner(from.clone().add(aside)), corner(from.clone().sub(aside)), corner(to));
}

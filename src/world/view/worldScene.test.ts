import {
  Bone,
  BoxGeometry,
  Color,
  DirectionalLight,
  Group,
  InstancedMesh,
  LOD,
  Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  PerspectiveCamera,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from "three";
import { expect, it, vi } from "vitest";
import { countingRenderer } from "../../../tests/tools/countingRenderer";
import { WorldScene } from "./worldScene";

/** A group with somebody in it who stands still there, 1 m up. */
function standing(): { group: Group; one: Object3D; scene: WorldScene } {
  const scene = new WorldScene();
  const one = Object.assign(new Object3D(), { matrixAutoUpdate: false });
  one.matrix.makeTranslation(0, 1, 0);
  const group = new Group().add(one);
  scene.add(group);
  return { group, one, scene };
}

const placeOf = ({ matrixWorld }: Object3D) => new Vector3().setFromMatrixPosition(matrixWorld).toArray();

it.each<{ what: string; change: (things: ReturnType<typeof standing>) => void; place: number[] }>([
  { what: "comes into the scene", change: () => {}, place: [0, 1, 0] },
  {
    what: "hangs on what has moved",
    change: ({ group }) => {
      group.position.x = 5;
    },
    place: [5, 1, 0],
  },
  {
    what: "hangs on what had moved before it was shown",
    place: [5, 1, 0],
    change: ({ group, one, scene }) => {
      one.visible = false;
      group.position.x = 5;
      scene.updateMatrixWorld();
      Object.assign(group, { matrixAutoUpdate: false });
      scene.updateMatrixWorld();
      one.visible = true;
    },
  },
  {
    what: "was moved while all around it was hidden",
    place: [5, 2, 0],
    change: ({ group, one, scene }) => {
      group.visible = false;
      group.position.x = 5;
      one.matrix.makeTranslation(0, 2, 0);
      one.matrixWorldNeedsUpdate = true;
      scene.updateMatrixWorld();
      group.visible = true;
    },
  },
  {
    what: "is turned, then scaled, without being moved",
    place: [0, 0, 2],
    change: ({ group, scene }) => {
      group.rotation.x = Math.PI / 2;
      scene.updateMatrixWorld();
      group.scale.setScalar(2);
    },
  },
  {
    what: "changes over to something else that stands",
    place: [0, 1, 7],
    change: ({ one, scene }) => {
      const other = Object.assign(new Group(), { matrixAutoUpdate: false });
      other.matrix.makeTranslation(0, 0, 7);
      scene.add(other);
      scene.updateMatrixWorld();
      other.add(one);
    },
  },
])("knows where something is that $what", ({ change, place }) => {
  const things = standing();
  things.scene.updateMatrixWorld();
  change(things);
  things.scene.updateMatrixWorld();
  placeOf(things.one).forEach((metres, axis) => {
    expect(metres).toBeCloseTo(place[axis]);
  });
});

it("has each level of a thing in place, since only drawing decides which is shown", () => {
  const { group, one, scene } = standing();
  scene.add(new LOD().addLevel(group, 0));
  group.visible = false;
  group.position.x = 5;
  scene.updateMatrixWorld();
  expect(placeOf(one)).toEqual([5, 1, 0]);
});

it("leaves to what has bones how it follows them", () => {
  const { group, scene } = standing();
  const body = new SkinnedMesh(new BoxGeometry(), new MeshBasicMaterial());
  body.bind(new Skeleton([new Bone()]), new Matrix4());
  group.add(body);
  group.position.x = 5;
  scene.updateMatrixWorld();
  expect(body.bindMatrixInverse.elements[12]).toBe(-5);
});

it.each([true, false])(
  "computes nothing for what stands or is hidden, whether it places itself (%s) or not",
  (matrixAutoUpdate) => {
    const { group, scene } = standing();
    group.matrixAutoUpdate = matrixAutoUpdate;
    const hidden = Object.assign(new Mesh(), { visible: false });
    scene.add(hidden);
    scene.updateMatrixWorld();
    for (const { matrixWorld } of [group, hidden]) matrixWorld.makeTranslation(9, 9, 9);
    scene.updateMatrixWorld();
    expect([group, hidden].map(placeOf)).toEqual([
      [9, 9, 9],
      [9, 9, 9],
    ]);
  },
);

it("draws the shadows of single things and of instances without looking for their shaders again", () => {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  const scene = new WorldScene();
  const box = new BoxGeometry();
  // Each thing has a material of its own, so that only their shadows could share one.
  const material = () => new MeshBasicMaterial();
  const coloured = new InstancedMesh(box, material(), 1);
  coloured.setColorAt(0, new Color());
  const things = [
    new Mesh(box, material()),
    new InstancedMesh(box, material(), 1),
    new Mesh(box, material()),
    coloured,
  ];
  for (const thing of things) Object.assign(thing, { castShadow: true, frustumCulled: false });
  scene.add(Object.assign(new DirectionalLight(), { castShadow: true }), ...things);
  const camera = new PerspectiveCamera();
  renderer.render(scene, camera);
  const lookUp = vi.spyOn(Material.prototype, "customProgramCacheKey");
  renderer.render(scene, camera);
  expect(lookUp).not.toHaveBeenCalled();
  lookUp.mockRestore();
});

import { BoxGeometry, Group, InstancedMesh, Matrix4, Mesh, MeshBasicMaterial, Scene, SphereGeometry } from "three";
import { bench } from "../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { StepRunner } from "../../../core/steps";
import { vec } from "./cameraRecords";
import { SightTester } from "./sightTester";

bench("a line of sight past 300 houses and 5,000 trees", ({ count, time }) => {
  const scene = new Scene();
  const material = new MeshBasicMaterial();
  const houses = Object.assign(new Group(), { name: "buildings" });
  for (let i = 0; i < 300; i++)
    houses.add(new Mesh(new BoxGeometry(8, 7, 8).translate(12 * (i % 20), 3.5, 12 * Math.floor(i / 20)), material));
  const trees = new InstancedMesh(new SphereGeometry(3, 16, 12), material, 5000);
  for (let i = 0; i < trees.count; i++)
    trees.setMatrixAt(i, new Matrix4().setPosition(8 * (i % 70), 3, 8 * Math.floor(i / 70)));
  scene.add(houses, Object.assign(new Group(), { name: "vegetation" }).add(trees));
  scene.updateMatrixWorld(true);

  const sight = new SightTester(scene);
  new StepRunner(sight.prepareScene()).runUntil(Infinity);
  const from = vec(60, 1.2, 0);
  const to = vec(60, 2, 5);
  let z = 0;
  const look = () => {
    z = (z + 0.15) % 180;
    from.z = z;
    to.z = z + 5;
    return sight.hit(from, to);
  };
  for (let i = 0; i < 10_000; i++) look();
  count("bytes per question", bytesPerCall(look), 1000);
  time("a question", look);

  const shape = new SphereGeometry(3, 200, 100);
  const sort = () =>
    new SightTester(new Scene().add(Object.assign(new Mesh(shape, material), { name: "decor" }))).prepareScene();
  time("sorting 40,000 triangles", () => new StepRunner(sort()).runUntil(Infinity));
  let steps = sort();
  time("a step of that: see the worst", () => {
    if (steps.next().done) steps = sort();
  });
});

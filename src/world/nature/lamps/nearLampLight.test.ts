import { BoxGeometry, Group, InstancedMesh, Matrix4, PerspectiveCamera, type PointLight, Scene } from "three";
import { expect, it } from "vitest";
import { NearLampLight } from "./nearLampLight";

it("lights the lamps ahead, and moves none while it shines", () => {
  const scene = new Scene();
  const bulbs = new InstancedMesh(new BoxGeometry(), undefined, 12);
  for (let i = 0; i < 12; i++) bulbs.setMatrixAt(i, new Matrix4().makeTranslation(4, 5, -40 * i));
  scene.add(Object.assign(new Group().add(bulbs), { name: "lamps" }));
  const light = new NearLampLight(scene, 1);
  const lights = light.group.children as PointLight[];
  const camera = new PerspectiveCamera();
  const shining = () =>
    lights
      .filter(({ intensity }) => intensity > 5)
      .map(({ position }) => -position.z)
      .sort((a, b) => a - b);
  const rideTo = (z: number) => {
    for (let i = 0; i < 240; i++) {
      camera.position.z += (z - camera.position.z) / (240 - i);
      const before = lights.map(({ position: { z: at }, intensity }) => [at, intensity]);
      light.update(1 / 60, camera);
      lights.forEach(({ position }, k) => {
        if (position.z !== before[k][0]) expect(before[k][1]).toBeLessThan(0.1);
      });
    }
    return shining();
  };
  expect([rideTo(0), rideTo(-60), rideTo(-150)]).toEqual([
    [0, 40, 80],
    [40, 80, 120],
    [120, 160, 200],
  ]);
  expect(lights).toHaveLength(4);
});

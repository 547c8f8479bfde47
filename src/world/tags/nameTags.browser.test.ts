import { Group, PerspectiveCamera, type Sprite } from "three";
import { afterEach, expect, it } from "vitest";
import { countingRenderer, held } from "../../../tests/tools/countingRenderer";
import { createNameTags } from "./createNameTags";
import { NameTagLayer } from "./nameTagLayer";

afterEach(() => {
  document.body.replaceChildren();
});

const camera = new PerspectiveCamera(60, 16 / 9);
camera.updateMatrixWorld();

/** A rider `awayM` metres ahead, and `sideM` to the side so that no two names meet. */
function riderAt(awayM: number, sideM = 0): Group {
  const root = new Group();
  root.position.set(sideM, -1.8, -awayM);
  return root;
}
const spritesOf = ({ scene }: Pick<NameTagLayer, "scene">) => scene.children.slice(1) as Sprite[];

it("names the nearest ten, and keeps them until somebody else is clearly nearer", () => {
  const layer = new NameTagLayer(10);
  const roots = Array.from({ length: 12 }, (_, i) => riderAt(20 + i, 2 * i - 11));
  roots.forEach((root, i) => layer.set(`${i}`, `R${i}`, root));
  const seen = () => {
    for (let i = 0; i < 10; i++) layer.update(camera, "always", 0.1);
    return spritesOf(layer).flatMap(({ visible }, i) => (visible ? [i] : []));
  };
  const nearest = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9];
  expect(seen()).toEqual(nearest);
  roots[10].position.z = -27;
  expect(seen()).toEqual(nearest);
  roots[10].position.z = -22;
  expect(seen()).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 10]);
  // Whoever is behind the camera takes nobody's place.
  for (const root of roots.slice(0, 3)) root.position.z = 20;
  expect(seen()).toEqual([3, 4, 5, 6, 7, 8, 9, 10, 11]);
  layer.dispose();
});

it("makes no tower of a group far ahead, and leaves one's own head alone", () => {
  const layer = new NameTagLayer(10);
  for (let i = 0; i < 9; i++) layer.set(`${i}`, "Ada", riderAt(100 + i));
  /** How far the names that are seen stand above the group, in pixels. */
  const heights = () => {
    for (let i = 0; i < 20; i++) layer.update(camera, "always", 0.1);
    return spritesOf(layer)
      .filter(({ visible }) => visible)
      .map(({ position }) => position.y - 360);
  };
  expect(heights()).toEqual([0, 20, 40]);
  // The group rides just above one's helmet, then all but their heads are behind it.
  Object.assign(layer.self, { left: 600, right: 680, top: 368, bottom: 700 });
  expect(heights()).toEqual([0, 20, 40]);
  layer.self.top = 361;
  expect(heights()).toEqual([]);
  layer.dispose();
});

it.each<[who: string, isPerson: boolean, nearM: number, lowerM: number]>([
  ["a companion", false, 8, 1.5],
  ["a friend", true, 8, 1.5],
  ["a friend who is too low to climb over the head", true, 3.6, 3.4],
])("writes the name of %s across nobody's face who rides before them", (_, isPerson, nearM, lowerM) => {
  const layer = new NameTagLayer(10);
  layer.set("near", "Kira", riderAt(nearM));
  // The far rider is further down the road: just above their head is the near one's face.
  const far = riderAt(40);
  far.position.y -= lowerM;
  layer.set("far", "Bestzeit", far, isPerson);
  for (let i = 0; i < 20; i++) layer.update(camera, "always", 0.1);
  const {
    visible,
    position: { x, y },
    scale,
  } = spritesOf(layer)[1];
  const face = { high: 160 / nearM, halfWide: 40 / nearM };
  expect({
    visible,
    isClear:
      y >= 360 || y + scale.y <= 360 - face.high || x >= 640 + face.halfWide || x + scale.x <= 640 - face.halfWide,
  }).toEqual({ visible: true, isClear: true });
  layer.dispose();
});

it("puts a friend's name beside one's own figure that hides the friend, on the side where they are", () => {
  const layer = new NameTagLayer(10);
  const ben = riderAt(12, -0.1);
  layer.set("ben", "Ben", ben, true);
  layer.set("bot", "Lena", riderAt(14));
  Object.assign(layer.self, { left: 600, right: 680, top: 355, bottom: 700 });
  const middle = () => {
    for (let i = 0; i < 20; i++) layer.update(camera, "always", 0.1);
    const [friend, companion] = spritesOf(layer);
    expect([friend.visible, companion.visible]).toEqual([true, false]);
    return friend.position.x + friend.scale.x / 2;
  };
  expect(middle()).toBeLessThan(600);
  ben.position.x = 0.1;
  expect(middle()).toBeLessThan(600);
  ben.position.x = 0.5;
  expect(middle()).toBeGreaterThan(680);
  layer.dispose();
});

it("shares one picture among equal names, paints anew only when a jersey changes hands, and gives everything back", async () => {
  const renderer = countingRenderer();
  const layer = new NameTagLayer(10);
  await renderer.compileAsync(layer.scene, camera);
  const linked = renderer.info.programs!.length;
  layer.set("a", " Ada ", riderAt(10, -2));
  layer.set("b", "Ada", riderAt(10, 2));
  layer.set("c", "  ", riderAt(10));
  const [ada, other] = spritesOf(layer);
  const maps = () => [ada, other].map(({ material }) => material.map);
  expect([spritesOf(layer).length, maps()[0] === maps()[1]]).toEqual([2, true]);

  const plain = maps();
  layer.setMarks(new Map([["b", ["kom"]]]));
  const [, red] = maps();
  expect([
    maps()[0] === plain[0],
    red === plain[1],
    (red!.image as HTMLCanvasElement).width > (plain[0]!.image as HTMLCanvasElement).width,
  ]).toEqual([true, false, true]);
  const { version } = red!;
  layer.setMarks(new Map([["b", ["kom"]]]));
  expect([maps()[1] === red, red!.version]).toEqual([true, version]);
  layer.setMarks(new Map());
  expect(maps()).toEqual(plain);

  layer.update(camera, "always", 1);
  layer.render(renderer);
  expect([layer.visible, renderer.info.render.calls, renderer.info.programs!.length - linked]).toEqual([2, 2, 0]);
  for (let i = 0; i < 60; i++) {
    layer.set("a", `Guest ${i}`, riderAt(10, -2));
    layer.update(camera, "always", 1);
    layer.render(renderer);
  }
  // Textures of the names in the picture, and of the last 24 that nobody needs.
  expect(renderer.info.memory.textures).toBeLessThanOrEqual(2 + 24);
  for (const id of ["a", "b"]) layer.remove(id);
  layer.set("a", "Ada", riderAt(10));
  layer.update(camera, "always", 1);
  layer.render(renderer);
  expect(renderer.info.programs!.length - linked).toBe(0);
  layer.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("grows with the display, keeps clear of it and stands on whole pixels", () => {
  const stage = document.createElement("main");
  stage.innerHTML = `<div></div><div class="w-hud" style="position:absolute;inset:0;font-size:25.92px">
    <div class="w-turn" style="position:absolute;left:600px;top:340px;width:80px;height:30px"></div>
    <div class="w-panel" style="position:absolute;left:0;top:0;width:900px;height:700px;opacity:0"></div></div>`;
  stage.style.cssText = "position:fixed;left:0;top:0;width:1280px;height:720px";
  document.body.append(stage);
  const renderer = countingRenderer();
  renderer.setSize(1280, 720, false);
  const tags = createNameTags(10, stage.firstElementChild as HTMLElement);
  // In the middle of the picture, where the sign for the next turn is.
  const root = riderAt(20.3);
  tags.add("a", "Ada", root, false);
  for (let i = 0; i < 20; i++) {
    root.position.x = i / 100;
    tags.render(renderer, camera, "always", 0.1, { left: 0.2, top: 0.5, right: 0.3, bottom: 0.9 });
  }
  const [
    {
      visible,
      position: { x, y },
      scale,
    },
  ] = spritesOf(tags);
  const sign = { top: 720 - 340, bottom: 720 - 370 };
  expect({
    visible,
    height: scale.y,
    isOnPixels: [x, y, scale.x].every(Number.isInteger),
    isClear: y >= sign.top || y + scale.y <= sign.bottom,
  }).toEqual({ visible: true, height: 27, isOnPixels: true, isClear: true });
  // A slow machine draws half as many pixels each way.
  renderer.setPixelRatio(0.5);
  for (let i = 0; i < 5; i++) tags.render(renderer, camera, "always", 0.1, { left: 0, top: 0, right: 0, bottom: 0 });
  expect(scale.y).toBe(15);
  tags.dispose();
});

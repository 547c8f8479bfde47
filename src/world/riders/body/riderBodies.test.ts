import { Object3D, SkinnedMesh, Vector3 } from "three";
import { expect, it } from "vitest";
import { riderBodies } from "../../../../tests/tools/riderBodies";
import { botLooks, oncomingLooks } from "../looks";
import { mapCanonical } from "./canonical";
import { readFaceAtlas } from "./faceAtlas";
import { headBackAt } from "./headBack";
import { skinTint } from "./kitUniforms";
import { riderBodyOf } from "./loadRiderModels";
import { chooseSkin, seededUnit } from "./skinChoice";

const { female, ...man } = await riderBodies();

/** A copy of the man's file as it comes from the loader, for tests to break. */
function file(): Object3D {
  const scene = man.scene.clone();
  scene.userData = structuredClone(man.scene.userData);
  const meshes: SkinnedMesh[] = [];
  scene.traverse((part) => {
    if (part instanceof SkinnedMesh) meshes.push(part);
  });
  for (const mesh of meshes) {
    mesh.geometry = mesh.geometry.clone();
    mesh.geometry.setAttribute("_tpose", mesh.geometry.attributes.tpose).deleteAttribute("tpose");
    mesh.skeleton = mesh.skeleton.clone();
    mesh.skeleton.bones = mesh.skeleton.bones.map((bone) => scene.getObjectByName(bone.name) as typeof bone);
  }
  return scene;
}
const part = (scene: Object3D, name: string) => scene.getObjectByName(name) as SkinnedMesh;

it("ends a kit where the limbs of each body have it", () => {
  const { RB_SLEEVE: sleeve, RB_HEM_LEG: shorts, RB_SOCK: sock } = man.edges.ends;
  for (const [i, wanted] of [0.138, 0.371, 0.302].entries()) expect([sleeve, shorts, sock][i]).toBeCloseTo(wanted, 3);
  // She is smaller, and her socks are a little shorter.
  expect(female!.edges.ends.RB_SOCK).toBeCloseTo(0.95 * (0.542 - 0.235), 3);
});

it("makes slim riders slimmer, but not their hands, feet and heads", () => {
  const [normal, slim] = man.hd.geos.map(({ attributes }) => attributes.position);
  const thinnerMm = (x: number, y: number) => {
    let most = 0;
    for (let i = 0; i < normal.count; i++) {
      if (Math.hypot(Math.abs(man.hd.canon[3 * i]) - x, man.hd.canon[3 * i + 1] - y) > 0.04) continue;
      most = Math.max(
        most,
        new Vector3().fromBufferAttribute(normal, i).distanceTo(new Vector3().fromBufferAttribute(slim, i)),
      );
    }
    return Math.round(1000 * most);
  };
  expect({
    chest: thinnerMm(0.1, 1.3),
    arm: thinnerMm(0.4, 1.43),
    hand: thinnerMm(0.78, 1.43),
    foot: thinnerMm(0.11, 0.05),
    head: thinnerMm(0, 1.7),
  }).toEqual({ chest: 5, arm: 3, hand: 0, foot: 0, head: 0 });
});

it("measures a body by a fixed figure, and finds the way back", () => {
  const places = [0.5, 1.44, 0.1, -0.05, 1.9, -0.2, 0, 0.3, 0];
  const there = mapCanonical(female!.frame, places, true);
  expect(there[4]).toBeGreaterThan(1.95);
  for (const [i, value] of mapCanonical(female!.frame, there, false).entries()) expect(value).toBeCloseTo(places[i], 5);
});

it("knows the back of the head for helmets and hair", () => {
  expect(headBackAt(man.back, 0)).toBeLessThan(-0.08);
  expect([headBackAt(man.back, -1), headBackAt(man.back, 1)]).toEqual([man.back[0], man.back[80]]);
});

it.each([
  {
    file: "has only the near body",
    change: (scene: Object3D) => {
      for (const name of ["Fahrer_schlicht", "Fahrer_fern"]) part(scene, name).removeFromParent();
    },
    gives: "one mesh",
  },
  {
    file: "has no body for afar",
    change: (scene: Object3D) => {
      part(scene, "Fahrer_fern").removeFromParent();
    },
    gives: "two meshes",
  },
  {
    file: "doesn't say how the body stands in its T-pose",
    change: (scene: Object3D) => {
      part(scene, "Fahrer").geometry.deleteAttribute("_tpose");
    },
    gives: "nothing",
  },
  {
    file: "lacks a bone",
    change: (scene: Object3D) => {
      scene.getObjectByName("foot_r")!.name = "paw";
    },
    gives: "nothing",
  },
  {
    file: "has a head as low as its neck",
    change: (scene: Object3D) => {
      scene.getObjectByName("Head")!.position.set(0, 0, 0);
    },
    gives: "nothing",
  },
  {
    file: "has a list of skins with a broken first one",
    change: ({ userData }: Object3D) => {
      userData.haut.varianten["hell-jung"].datei = "rider_x.png";
    },
    gives: "three meshes without skins",
  },
])("a file that $file gives $gives", ({ change, gives }) => {
  const scene = file();
  change(scene);
  const model = riderBodyOf(scene, false);
  const count =
    model && ["no", "one mesh", "two meshes", "three meshes"][new Set([model.hd, model.low, model.far]).size];
  expect(count ? count + (model.face ? "" : " without skins") : "nothing").toBe(gives);
});

it("reads no skins from what isn't a list of them", () => {
  expect([undefined, "page", [], { atlas: null, haut: { varianten: 3 } }].map(readFaceAtlas)).toEqual([
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
});

it("gives everybody a face of their own, and keeps one's own as it is", () => {
  expect(seededUnit("abc", 1)).toBeCloseTo(0.464304, 6);
  // All machines must read an emoji alike: only the first of its two UTF-16 halves counts.
  expect(seededUnit("Mia 🚴", 1)).toBe(seededUnit("Mia \ud83d", 1));
  const tones = [...botLooks, ...oncomingLooks].map(({ skin }) => chooseSkin("Lena", skin, false).tone);
  expect(tones).toEqual(["hell", "hell", "mittel", "hell", "hell", "hell", "mittel", "hell", "hell", "dunkel", "hell"]);
  expect(chooseSkin("Lena", 0, true)).toEqual({ tone: "dunkel", age: "jung", skin: "dunkel-jung", morph: {} });
  const faces = ["Lena", "Jonas", "Mara", "Tarek", "Kira", "Ben"].map((name) =>
    JSON.stringify(chooseSkin(name, 0xc68b67, false)),
  );
  expect(new Set(faces).size).toBe(6);
});

it("tints a skin no further than its picture bears", () => {
  expect(skinTint(0xffffff, [0.04, 0.5, 1], 1).toArray()).toEqual([2.2, 2, 1, 0]);
  expect(skinTint(0, [0.04, 0.5, 1], 0.55).toArray()).toEqual([0.45, 0.45, 0.45, 0]);
});

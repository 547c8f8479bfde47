import { Box3, PerspectiveCamera, Vector3 } from "three";
import { expect, it } from "vitest";
import { seededRandom } from "../../space/random";
import { ViewVolume } from "./viewVolume";

/** Looks north, towards -z, and a little down. */
function camera(): PerspectiveCamera {
  const made = new PerspectiveCamera(60, 16 / 9, 0.3, 9000);
  made.position.set(0, 3, 0);
  made.lookAt(0, 1, -20);
  return made;
}

function sees(box: Box3, sunDir: Vector3, longestM: number, groundY = 0, eye = camera()): boolean {
  const view = new ViewVolume({ sunDir: sunDir.normalize(), shadows: { longestM } });
  view.aim(eye);
  return view.sees(box, groundY);
}

const box = (z: number, heightM: number, y = 0) =>
  new Box3(new Vector3(-30, y, z - 30), new Vector3(30, y + heightM, z + 30));
const fromSouth = new Vector3(0, 0.5, 1);
const fromNorth = new Vector3(0, 0.5, -1);

it.each([
  { what: "houses ahead", at: box(-300, 10), sun: fromNorth, isSeen: true },
  { what: "houses behind", at: box(200, 10), sun: fromSouth, isSeen: false },
  { what: "a tower behind that throws its shadow ahead", at: box(200, 120), sun: fromSouth, isSeen: true },
  { what: "the same against the sun", at: box(200, 120), sun: fromNorth, isSeen: false },
  { what: "the same on a picture without shadows", at: box(200, 120), sun: fromSouth, longestM: 0, isSeen: false },
  { what: "houses behind, high above the valley", at: box(200, 10, 110), sun: fromSouth, isSeen: true },
  { what: "nothing yet", at: new Box3(), sun: fromSouth, isSeen: false },
])("$what: $isSeen", ({ at, sun, longestM = 400, isSeen }) => {
  expect(sees(at, sun, longestM)).toBe(isSeen);
});

it("never misses a thing in the picture, nor its shadow", () => {
  const random = seededRandom(3);
  const between = (from: number, to: number) => from + (to - from) * random();
  let [seen, missed] = [0, 0];
  for (let i = 0; i < 400; i++) {
    const at = new Vector3(between(-400, 400), between(-20, 60), between(-400, 400));
    const things = new Box3(at, at.clone().add(new Vector3(between(5, 200), between(2, 80), between(5, 200))));
    const sunDir = new Vector3(between(-1, 1), between(0.15, 1), between(-1, 1)).normalize();
    const eye = camera();
    eye.rotateX(between(-0.5, 0.3));
    eye.updateMatrixWorld();
    const groundY = between(-25, at.y);
    const isSeen = sees(things, sunDir, 300, groundY, eye);
    if (isSeen) seen++;
    // Follows the light from random places in the box to the ground.
    for (let k = 0; k < 200 && !isSeen; k++) {
      const top = new Vector3(
        between(things.min.x, things.max.x),
        between(things.min.y, things.max.y),
        between(things.min.z, things.max.z),
      );
      const place = top.clone().addScaledVector(sunDir, -between(0, Math.min(300, (top.y - groundY) / sunDir.y)));
      const { x, y, z } = place.project(eye);
      if (Math.max(Math.abs(x), Math.abs(y), Math.abs(z)) < 1) missed++;
    }
  }
  expect(missed).toBe(0);
  expect(seen).toBeLessThan(150);
});

import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  SRGBColorSpace,
  Triangle,
  Vector3,
} from "three";
import { expect, it } from "vitest";
import { bakedModel } from "./bakedModel";

/** A texture that is red on the left and blue on the right. Its first texels are transparent, and mustn't count. */
function twoColours(): CanvasTexture {
  const canvas = Object.assign(document.createElement("canvas"), { width: 64, height: 16 });
  const context = canvas.getContext("2d")!;
  for (const [colour, x] of [
    ["#f00", 0],
    ["#00f", 32],
  ] as const) {
    context.fillStyle = colour;
    context.fillRect(x, 0, 32, 16);
  }
  context.clearRect(0, 0, 8, 16);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

const firstColour = ({ attributes: { color } }: BufferGeometry) => [color.getX(0), color.getY(0), color.getZ(0)];

it("gives each triangle one colour of its texture, times the material's colour", () => {
  // Two squares side by side: the left one shows the red half, the right one the blue half.
  const plane = new PlaneGeometry(2, 1, 2, 1);
  const paint = new MeshStandardMaterial({ name: "putz", map: twoColours(), color: 0xffffff });
  paint.color.setRGB(0.5, 0.5, 0.5);
  const { parts, size } = bakedModel("wall", new Mesh(plane, paint))!;
  expect(parts.map(({ name }) => name)).toEqual(["putz"]);
  const { position, color } = parts[0].geometry.attributes;
  for (let i = 0; i < position.count; i += 3) {
    const isLeft = position.getX(i) + position.getX(i + 1) + position.getX(i + 2) < 0;
    for (let corner = i; corner < i + 3; corner++)
      expect([color.getX(corner), color.getZ(corner)]).toEqual(isLeft ? [0.5, 0] : [0, 0.5]);
  }
  expect(size.toArray()).toEqual([2, 1, 0]);
});

it("stands on the middle of its box, has a part for each material and ignores stored colours", () => {
  const low = new Mesh(new BoxGeometry(1, 1, 1), new MeshStandardMaterial({ name: "a" }));
  low.geometry.setAttribute("color", new BufferAttribute(new Float32Array(24 * 3), 3));
  low.position.set(0, -1.5, 0);
  const far = new Mesh(new BoxGeometry(1, 1, 1), new MeshStandardMaterial({ name: "a" }));
  far.position.set(9, 0, 0);
  const { parts, size } = bakedModel("two", new Group().add(low, far))!;
  expect(parts.map(({ name }) => name)).toEqual(["a", "a"]);
  expect(size.toArray()).toEqual([10, 2.5, 1]);
  expect(parts[0].geometry.boundingBox!.min.toArray()).toEqual([-5, 0, -0.5]);
  expect(firstColour(parts[0].geometry)).toEqual([1, 1, 1]);
});

it("reads packed positions, groups and the second set of coordinates", () => {
  const packed = new BufferGeometry()
    .setAttribute(
      "position",
      new BufferAttribute(
        new Int16Array([0, 0, 0, 32767, 0, 0, 0, 32767, 0, 0, 0, 0, 0, 32767, 0, 32767, 0, 0]),
        3,
        true,
      ),
    )
    .setAttribute("uv", new Float32BufferAttribute(Array(12).fill(0.3), 2))
    .setAttribute("uv1", new Float32BufferAttribute(Array(12).fill(0.9), 2));
  packed.addGroup(0, 3, 0);
  packed.addGroup(3, 3, 1);
  const map = twoColours();
  map.channel = 1;
  const { parts, size } = bakedModel(
    "leaf",
    new Mesh(packed, [new MeshStandardMaterial({ name: "front", map }), new MeshStandardMaterial({ name: "back" })]),
  )!;
  expect(parts.map(({ name }) => name)).toEqual(["front", "back"]);
  expect(size.toArray()).toEqual([1, 1, 0]);
  expect(firstColour(parts[0].geometry)).toEqual([0, 0, 1]);
  expect(parts[0].geometry.attributes.normal.getZ(0)).toBe(1);
});

it("shows a mirrored mesh from its outside", () => {
  const mirrored = new Mesh(new PlaneGeometry(), new MeshStandardMaterial());
  mirrored.scale.x = -1;
  const { position, normal } = bakedModel("door", mirrored)!.parts[0].geometry.attributes;
  const [a, b, c] = [0, 1, 2].map((i) => new Vector3().fromBufferAttribute(position, i));
  expect(Triangle.getNormal(a, b, c, new Vector3()).z).toBe(normal.getZ(0));
});

it("is nothing without a mesh", () => expect(bakedModel("empty", new Group())).toBeUndefined());

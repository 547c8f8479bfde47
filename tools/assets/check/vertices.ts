import type { Document } from "@gltf-transform/core";
import { Matrix4, Vector3 } from "three";

/** Returns where the vertices of one material are at a share of an animation clip, in the file's metres. */
export function posedVertices(document: Document, material: string, clipName: string, share: number): Vector3[] {
  const root = document.getRoot();
  const clip = root.listAnimations().find((animation) => animation.getName() === clipName);
  for (const channel of clip?.listChannels() ?? []) {
    const [node, output] = [channel.getTargetNode()!, channel.getSampler()!.getOutput()!];
    const key = Math.round(share * (output.getCount() - 1));
    if (channel.getTargetPath() === "rotation")
      node.setRotation(output.getElement<[number, number, number, number]>(key, [0, 0, 0, 1]));
    else node.setTranslation(output.getElement<[number, number, number]>(key, [0, 0, 0]));
  }
  return root.listNodes().flatMap((node) => {
    const skin = node.getSkin();
    if (!skin) return [];
    const toBones = skin.getInverseBindMatrices()!;
    const moves = skin
      .listJoints()
      .map((joint, i) =>
        new Matrix4()
          .fromArray(joint.getWorldMatrix())
          .multiply(new Matrix4().fromArray(toBones.getElement(i, Array<number>(16).fill(0)))),
      );
    return node
      .getMesh()!
      .listPrimitives()
      .filter((primitive) => primitive.getMaterial()?.getName() === material)
      .flatMap((primitive) => {
        const [places, joints, weights] = ["POSITION", "JOINTS_0", "WEIGHTS_0"].map((name) =>
          primitive.getAttribute(name)!,
        );
        return Array.from({ length: places.getCount() }, (_, vertex) => {
          const rest = new Vector3().fromArray(places.getElement(vertex, [0, 0, 0]));
          const [bones, shares] = [joints.getElement(vertex, [0, 0, 0, 0]), weights.getElement(vertex, [0, 0, 0, 0])];
          return bones.reduce(
            (sum, bone, i) => sum.addScaledVector(rest.clone().applyMatrix4(moves[bone]), shares[i]),
            new Vector3(),
          );
        });
      });
  });
}

/**
 * Returns where the vertices of a model that stands still are, of one material or of all. `leastUp` leaves out those
 * whose normal has a smaller y: 1 is straight up.
 */
export function vertices(document: Document, material?: string, leastUp = -Infinity): Vector3[] {
  return document
    .getRoot()
    .listNodes()
    .flatMap((node) => {
      const place = new Matrix4().fromArray(node.getWorldMatrix());
      const primitives =
        node
          .getMesh()
          ?.listPrimitives()
          .filter((primitive) => !material || primitive.getMaterial()?.getName() === material) ?? [];
      return primitives.flatMap((primitive) => {
        const [places, normals] = ["POSITION", "NORMAL"].map((name) => primitive.getAttribute(name)!);
        return Array.from({ length: places.getCount() }, (_, vertex) => vertex)
          .filter((vertex) => normals.getElement(vertex, [0, 0, 0])[1] >= leastUp)
          .map((vertex) => new Vector3().fromArray(places.getElement(vertex, [0, 0, 0])).applyMatrix4(place));
      });
    });
}

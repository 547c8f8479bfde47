import type { Document } from "@gltf-transform/core";

/**
 * Returns how many metres a clip carries somebody in one round, from how fast feet on the ground move backwards. 0 if
 * none does.
 */
export function cycleM(document: Document, name: string, frames: number): number {
  const root = document.getRoot();
  const clip = root.listAnimations().find((animation) => animation.getName() === name)!;
  const feet = ["foot_l", "foot_r"].map((foot) => root.listNodes().find((node) => node.getName() === foot)!);
  const durationS = Math.max(...clip.listSamplers().map((sampler) => sampler.getInput()!.getMax([])[0]));
  const tracks = Array.from({ length: frames }, (_, frame) => {
    for (const channel of clip.listChannels()) {
      const [node, output] = [channel.getTargetNode()!, channel.getSampler()!.getOutput()!];
      const key = Math.round((frame / frames) * (output.getCount() - 1));
      if (channel.getTargetPath() === "rotation")
        node.setRotation(output.getElement<[number, number, number, number]>(key, [0, 0, 0, 1]));
      else node.setTranslation(output.getElement<[number, number, number]>(key, [0, 0, 0]));
    }
    return feet.map((foot) => foot.getWorldTranslation());
  });
  const speeds = feet
    .flatMap((_, foot) => {
      const lowest = Math.min(...tracks.map((places) => places[foot][1]));
      return tracks.flatMap((places, frame) => {
        const [, y, z] = places[foot];
        const [, nextY, nextZ] = tracks[(frame + 1) % frames][foot];
        const speed = (z - nextZ) / (durationS / frames);
        return Math.max(y, nextY) < lowest + 0.03 && speed > 0 ? [speed] : [];
      });
    })
    .sort((a, b) => a - b);
  return (speeds[speeds.length >> 1] ?? 0) * durationS;
}

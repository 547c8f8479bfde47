import type { Puppet } from "./puppet";
import type { Bone, Clip } from "./skeleton";

/** Poses a puppet at a share of a clip, 0 to 1. */
export type Pose = (body: Puppet, share: number) => void;

interface Recording {
  name: string;
  durationS: number;
  frames: number;
  /** The bone that carries the others from place to place. */
  carrier: string;
}

/** Records what a puppet does, as a clip that ends as it begins. */
export function recorded(
  body: Puppet,
  bones: readonly Bone[],
  { name, durationS, frames, carrier }: Recording,
  pose: Pose,
): Clip {
  const timesS = Array.from({ length: frames + 1 }, (_, frame) => (frame / frames) * durationS);
  const moves = Object.fromEntries(bones.map((bone) => [bone.name, [] as number[]]));
  const translation: number[] = [];
  for (let frame = 0; frame <= frames; frame++) {
    body.reset();
    pose(body, (frame % frames) / frames);
    for (const { name: bone } of bones) moves[bone].push(...body.bone(bone).quaternion.toArray());
    translation.push(...body.bone(carrier).position.toArray());
  }
  const turned = Object.entries(moves).map(([bone, rotation]) => [
    bone,
    bone === carrier ? { rotation, translation } : { rotation },
  ]);
  return { name, timesS, bones: Object.fromEntries(turned) as Clip["bones"] };
}

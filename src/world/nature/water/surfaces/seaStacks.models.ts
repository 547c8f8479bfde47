import type { Model } from "../../../../../tests/tools/models";
import { raiseStacks, type SeaStack } from "./seaStacks";

const rocks: SeaStack[] = [
  { x: -34, z: 0, radius: 15, height: 49, yaw: 0.4, flat: 0.8 },
  { x: 0, z: 0, radius: 8, height: 45, yaw: 2.1, flat: 0.95 },
  { x: 30, z: 0, radius: 13, height: 31, yaw: 4, flat: 0.75 },
];

export default [
  {
    name: "sea-stacks",
    build() {
      const stacks = raiseStacks(rocks, { level: 6, rock: 0x9b958a, seed: 71 });
      return {
        group: stacks,
        dispose: () => {
          stacks.geometry.dispose();
          stacks.material.dispose();
          stacks.dispose();
        },
      };
    },
  },
] satisfies Model[];

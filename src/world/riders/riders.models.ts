import type { Model } from "../../../tests/tools/models";
import type { AvatarPose } from "../records";
import { applyBikePose, disposeBikeInstance } from "./bikes/bikeParts";
import { buildProceduralBike } from "./bikes/road/buildProceduralBike";
import { RiderAvatar } from "./avatar/riderAvatar";
import { shadowTexture } from "./figure/shadowShapes";
import { defaultLook } from "./looks";

const pose: AvatarPose = {
  x: 0,
  y: 0,
  z: 0,
  yaw: 0,
  pitch: 0,
  lean: 0,
  cadenceRpm: 80,
  speedMs: 8,
  powerW: 180,
  wheelRad: 0,
};

export default [
  {
    name: "bike",
    levels: ["high", "medium", "low"],
    *build(_site, detail) {
      const bike = yield* buildProceduralBike({ color: 0xc8281e, detail });
      applyBikePose(bike, { crank: 0.9, wheel: 0.3 });
      return { group: bike.root, dispose: () => disposeBikeInstance(bike) };
    },
  },
  {
    name: "rider",
    momentsS: [0, 0.25, 0.5],
    build({ daylight }) {
      const blob = shadowTexture();
      const figure = new RiderAvatar(defaultLook, { blob });
      figure.setEnvironment?.(null, daylight());
      const turnCranks = (timeS: number) => {
        for (let i = 0; i < 60; i++) figure.update({ ...pose, crankRad: 0.6 + (2 * Math.PI * timeS * 80) / 60 }, 0.1);
      };
      return {
        group: figure.root,
        update: turnCranks,
        dispose: () => [figure, blob].forEach((made) => made.dispose()),
      };
    },
  },
] satisfies Model[];

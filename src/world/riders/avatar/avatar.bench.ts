import { DataTexture } from "three";
import { bench } from "../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { riderBodies } from "../../../../tests/tools/riderBodies";
import type { AvatarPose } from "../../records";
import { BikeBuildCache } from "../bikes/cache/bikeBuildCache";
import { botLooks, defaultLook } from "../looks";
import { RiderAvatar } from "./riderAvatar";

bench("cyclist", async ({ count, time }) => {
  const blob = new DataTexture(new Uint8Array(4));
  const bikes = new BikeBuildCache({ schedule: null });
  const real = { bodies: await riderBodies(), bikes };
  const simple = new RiderAvatar(defaultLook, { blob });
  const figure = new RiderAvatar(defaultLook, { blob }, real);
  const pose: AvatarPose = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, lean: 0, cadenceRpm: 80, speedMs: 8, crankRad: 0, wheelRad: 0, standing: false };
  const riding = (rider: RiderAvatar) => () => {
    pose.crankRad! += 0.1;
    pose.yaw += 0.05;
    rider.update(pose, 0.016);
  };
  time("pose", riding(figure), riding(simple));
  count("bytes per pose", bytesPerCall(riding(figure)), 64);
  let look = 0;
  time("one more rider in new clothes", () => new RiderAvatar({ ...botLooks[0], jersey: look++ }, { blob }, real).dispose());
  simple.dispose();
  figure.dispose();
  bikes.dispose();
});

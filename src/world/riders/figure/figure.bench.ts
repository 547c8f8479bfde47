import { DataTexture } from "three";
import { bench } from "../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import type { AvatarPose } from "../../records";
import { botLooks, defaultLook } from "../looks";
import { RiderAvatar } from "./riderAvatar";

bench("cyclist", ({ count, time }) => {
  const blob = new DataTexture(new Uint8Array(4));
  const figure = new RiderAvatar(defaultLook, { blob });
  const pose: AvatarPose = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, lean: 0, cadenceRpm: 80, speedMs: 8, crankRad: 0, wheelRad: 0, standing: false };
  const ride = () => {
    pose.crankRad! += 0.1;
    pose.yaw += 0.05;
    figure.update(pose, 0.016);
  };
  time("pose", ride);
  count("bytes per pose", bytesPerCall(ride), 100);
  let look = 0;
  time("one more rider in new clothes", () => new RiderAvatar({ ...botLooks[0], jersey: look++ }, { blob }).dispose());
  figure.dispose();
});

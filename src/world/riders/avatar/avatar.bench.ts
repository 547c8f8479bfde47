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
  const pose: AvatarPose = {
    x: 0,
    y: 0,
    z: 0,
    yaw: 0,
    pitch: 0,
    lean: 0,
    cadenceRpm: 80,
    speedMs: 8,
    crankRad: 0,
    wheelRad: 0,
    standing: false,
  };
  const ride = () => {
    pose.crankRad! += 0.1;
    pose.yaw += 0.05;
    pose.lean = 0.2 * Math.sin(pose.yaw);
  };
  const riding = (rider: RiderAvatar) => () => {
    ride();
    rider.update(pose, 0.016);
  };
  const group = [figure, ...botLooks.map((look, i) => new RiderAvatar(look, { blob, key: `bot${i}` }, real))];
  while (group.length < 10) group.push(new RiderAvatar(botLooks[0], { blob, key: `more${group.length}` }, real));
  // At most 300 bytes of garbage: with that of forty people beside the road, a frame may leave 500.
  count(
    "bytes for ten riders in a frame",
    bytesPerCall(() => {
      ride();
      for (const rider of group) rider.update(pose, 0.016);
    }),
    300,
  );
  time("pose", riding(figure), riding(simple));
  let look = 0;
  time("one more rider in new clothes", () =>
    new RiderAvatar({ ...botLooks[0], jersey: look++ }, { blob }, real).dispose(),
  );
  simple.dispose();
  for (const rider of group) rider.dispose();
  bikes.dispose();
});

import { bench } from "../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { hillyLoop } from "../../../../tests/tools/hillyWorld";
import { CameraRig } from "./cameraRig";
import type { CameraInput, CameraWorld } from "./cameraRecords";

const world: CameraWorld = { ground: () => 0, ceiling: () => Infinity };

bench("the camera for one frame", ({ count, time }) => {
  for (const mode of ["chase", "ego", "tv"] as const) {
    const rig = new CameraRig();
    const route = hillyLoop();
    const input: CameraInput = {
      dt: 1 / 60,
      time: 0,
      mode,
      route,
      distM: 0,
      lateralM: 1,
      speedMs: 9,
      cadenceRpm: 85,
      powerW: 200,
      headingRad: 0,
      leanRad: 0,
      intro: 1,
      orbit: false,
      rough: 0.3,
      calm: false,
      aspect: 1.8,
      kick: 0,
    };
    const frame = () => {
      input.time += 1 / 60;
      input.distM = route.wrap(input.distM + 0.15);
      rig.update(input, world);
    };
    // Warms up: in the first seconds of a ride, memory is still set aside for the numbers in the camera's records.
    for (let i = 0; i < 100_000; i++) frame();
    count(`bytes in the view ${mode}`, bytesPerCall(frame), 1600);
    time(mode, frame);
  }
});

import type { RideWorldView } from "../../src/ride/session/ridePorts";

/** A view for tests that need no picture. */
export const blindView = (): RideWorldView => ({
  scene: null,
  camera: null,
  build: async () => {},
  warmUp: async () => {},
  startWarmer: async () => {},
  addRider() {},
  removeRider() {},
  setNameMarks() {},
  setFocusRoute() {},
  hideSignposts() {},
  showIn() {},
  burstAt() {},
  camKick() {},
  weatherFx: () => null,
  follow() {},
  frame() {},
  dispose() {},
});

import type { PerspectiveCamera } from "three";
import type { RideWorldView } from "../../src/ride/session/ridePorts";

export const drawnLands = {
  summer: { sky: ["#4f9ad6", "#d6ecf6"], far: "#7fa7a0", near: "#5f8f45", road: "#8b8f92" },
  snow: { sky: ["#bcd8ee", "#ffffff"], far: "#e3eef6", near: "#fbfdff", road: "#cfd8de" },
  night: { sky: ["#02060e", "#0d1c2e"], far: "#071220", near: "#050d14", road: "#10161c" },
} as const;

/** A painted landscape in the place of the real one: enough to ride in front of, and to judge what stands over it. */
export class DrawnView implements RideWorldView {
  readonly scene = null;
  readonly camera: PerspectiveCamera | null = null;
  readonly riders: string[] = [];
  frames = 0;
  disposed = false;
  readonly #canvas = document.createElement("canvas");

  constructor(host: HTMLElement, land: keyof typeof drawnLands = "summer") {
    const [width, height] = ([this.#canvas.width, this.#canvas.height] = [
      Math.max(1, host.clientWidth),
      Math.max(1, host.clientHeight),
    ]);
    host.append(this.#canvas);
    const pen = this.#canvas.getContext("2d")!;
    const { sky, far, near, road } = drawnLands[land];
    const horizon = 0.52 * height;
    const air = pen.createLinearGradient(0, 0, 0, horizon);
    sky.forEach((colour, i) => air.addColorStop(i, colour));
    const shape = (colour: string | CanvasGradient, points: readonly (readonly [x: number, y: number])[]) => {
      pen.fillStyle = colour;
      pen.beginPath();
      for (const [x, y] of points) pen.lineTo(x * width, y * height);
      pen.fill();
    };
    shape(air, [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ]);
    shape(far, [
      [0, 0.42],
      [0.2, 0.3],
      [0.36, 0.43],
      [0.55, 0.27],
      [0.78, 0.44],
      [1, 0.33],
      [1, 1],
      [0, 1],
    ]);
    shape(near, [
      [0, 0.54],
      [0.4, 0.5],
      [1, 0.56],
      [1, 1],
      [0, 1],
    ]);
    shape(road, [
      [0.49, 0.51],
      [0.51, 0.51],
      [0.74, 1],
      [0.26, 1],
    ]);
    shape("#ff5a2e", [
      [0.488, 0.57],
      [0.512, 0.57],
      [0.522, 0.7],
      [0.478, 0.7],
    ]);
    shape("#14161a", [
      [0.482, 0.7],
      [0.518, 0.7],
      [0.503, 0.82],
      [0.497, 0.82],
    ]);
  }

  build = async (progress: (share: number) => void) => {
    progress(1);
  };
  warmUp = async () => {};
  startWarmer = async () => {};
  addRider = (id: string) => {
    this.riders.push(id);
  };
  removeRider = () => {};
  setNameMarks = () => {};
  setFocusRoute = () => {};
  hideSignposts = () => {};
  showIn: RideWorldView["showIn"] = () => {};
  burstAt = () => {};
  camKick = () => {};
  weatherFx = () => null;
  follow = () => {};
  frame: RideWorldView["frame"] = () => {
    this.frames++;
  };
  dispose = () => {
    this.disposed = true;
    this.#canvas.remove();
  };
}

import { Group, PerspectiveCamera } from "three";
import { bench } from "../../../tests/tools/bench";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { NameTagLayer } from "./nameTagLayer";

bench("names of ten riders", ({ count, time }) => {
  // Node paints nothing, and letters have no part in a frame.
  Object.assign(globalThis, { document: { createElement: () => ({ width: 92, height: 18, getContext: () => null }) } });
  const layer = new NameTagLayer(10);
  layer.boxes = Array.from({ length: 15 }, (_, i) => ({ left: 80 * i, right: 80 * i + 70, top: 300, bottom: 340 }));
  const roots = Array.from({ length: 12 }, () => new Group());
  roots.forEach((root, i) => layer.set(`${i}`, `Rider ${i}`, root));
  const camera = new PerspectiveCamera(60, 16 / 9);
  const marks = new Map([["3", ["kom"] as const]]);
  let rolled = 0;
  const frame = () => {
    rolled += 0.02;
    for (let i = 0; i < roots.length; i++)
      roots[i].position.set(2 * Math.sin(rolled + i), -1, -12 - 2 * i - 4 * Math.sin(rolled * 0.7 + 2 * i));
    layer.setMarks(marks);
    layer.update(camera, "always", 0.016);
  };
  time("frame", frame);
  count("bytes per frame", bytesPerCall(frame), 640);
  layer.dispose();
});

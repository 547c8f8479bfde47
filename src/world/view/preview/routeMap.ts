import type { RoutePath, WorldLayout } from "../../records";
import { expandBox } from "../../space/cells";
import { drawRelief } from "./relief";
import type { Place } from "./places";

const colours: Record<Place["kind"], string> = {
  start: "#1d9a4b",
  climb: "#222",
  village: "#c8452e",
  fork: "#f08a24",
  bridge: "#fff",
  tunnel: "#888",
  coast: "#1a5fb4",
  lake: "#58b8c9",
  landmark: "#7a2fb0",
};

/** The route from above, with all that one can jump to. */
export class RouteMap {
  readonly #rider: HTMLElement;
  readonly #project: (x: number, z: number) => readonly [px: number, py: number];

  constructor(host: HTMLElement, world: WorldLayout, places: readonly Place[], jumpTo: (distanceM: number) => void) {
    const { route, links } = world;
    const box = expandBox(route.bounds(), 300);
    const scale = Math.min(260 / (box.maxX - box.minX), 220 / (box.maxZ - box.minZ));
    const [width, height] = [Math.ceil((box.maxX - box.minX) * scale), Math.ceil((box.maxZ - box.minZ) * scale)];
    this.#project = (x, z) => [(x - box.minX) * scale, (z - box.minZ) * scale];
    this.#rider = host.querySelector<HTMLElement>("#rider")!;

    const canvas = Object.assign(host.querySelector("canvas")!, { width, height });
    const context = canvas.getContext("2d")!;
    const ground = drawRelief(world, box, width, height);
    context.putImageData(
      new ImageData(
        Uint8ClampedArray.from({ length: 4 * width * height }, (_, i) =>
          i % 4 === 3 ? 255 : ground[(i >> 2) * 3 + (i % 4)],
        ),
        width,
      ),
      0,
      0,
    );
    for (const link of links) this.#draw(context, link.route, "#f08a24", 1.5);
    this.#draw(context, route, "#fff", 4);
    this.#draw(context, route, "#26282c", 2);
    canvas.onclick = ({ offsetX, offsetY }) => {
      const hit = world.index.nearest(box.minX + offsetX / scale, box.minZ + offsetY / scale, 15 / scale);
      if (hit) jumpTo((hit.i + hit.t) * route.ds);
    };

    host.querySelectorAll("button").forEach((button) => button.remove());
    for (const { kind, name, atM } of places) {
      const button = Object.assign(document.createElement("button"), {
        title: `${name}, km ${(atM / 1000).toFixed(1)}`,
        onclick: () => jumpTo(atM),
      });
      button.style.background = colours[kind];
      place(button, this.#project(...onRoute(route, atM)));
      host.append(button);
    }
    host.hidden = false;
  }

  showRider(route: RoutePath, distanceM: number): void {
    place(this.#rider, this.#project(...onRoute(route, distanceM)));
  }

  #draw(context: CanvasRenderingContext2D, route: RoutePath, colour: string, width: number): void {
    context.beginPath();
    for (let at = 0; at <= route.length; at += 20) context.lineTo(...this.#project(...onRoute(route, at)));
    Object.assign(context, { strokeStyle: colour, lineWidth: width });
    context.stroke();
  }
}

function onRoute(route: RoutePath, distanceM: number): [x: number, z: number] {
  const { x, z } = route.pointAt(distanceM);
  return [x, z];
}

function place(element: HTMLElement, [px, py]: readonly [number, number]): void {
  Object.assign(element.style, { left: `${px}px`, top: `${py}px` });
}

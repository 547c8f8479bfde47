import { type Camera, type Object3D, Vector2, type WebGLRenderer } from "three";
import type { MarkKind } from "../../core/rideEvents";
import { collectHudRects, displayGrowth } from "./hudAreas";
import { NameTagLayer } from "./nameTagLayer";
import type { NameMode } from "./tagOpacity";
import type { Area } from "./tagPlaces";

const lookEveryS = 0.25;
/** Room that names leave above one's own head, in heights of the figure. */
const headroom = 0.05;
/**
 * Least number of drawn pixels for each pixel of a name. Slow machines draw fewer than the window has: names then grow,
 * or nobody could read them.
 */
const leastScale = 0.85;

/**
 * Creates the names over the riders of a world, `most` of them at most. They keep clear of the display beside the host,
 * and grow with it.
 */
export function createNameTags(most: number, host: HTMLElement) {
  const layer = new NameTagLayer(most);
  const size = new Vector2();
  let growth = 1;
  let lookInS = 0;
  const look = (pixelRatio: number) => {
    lookInS = lookEveryS;
    growth = Math.max(displayGrowth(host), leastScale / pixelRatio);
    layer.boxes = collectHudRects(host).map(({ left, top, right, bottom }) => ({
      left: left / growth,
      top: top / growth,
      right: right / growth,
      bottom: bottom / growth,
    }));
  };
  return {
    scene: layer.scene,
    add: (id: string, label: string, root: Object3D, isPerson: boolean) => layer.set(id, label, root, isPerson),
    remove: (id: string) => layer.remove(id),
    setMarks: (marks: ReadonlyMap<string, readonly MarkKind[]>) => layer.setMarks(marks),
    render(renderer: WebGLRenderer, camera: Camera, mode: NameMode, stepS: number, rider: Readonly<Area>) {
      lookInS -= stepS;
      const pixelRatio = renderer.getPixelRatio();
      if (lookInS <= 0 && mode !== "off") look(pixelRatio);
      renderer.getDrawingBufferSize(size);
      layer.resize(size.x, size.y, pixelRatio * growth);
      layer.self.left = rider.left * layer.viewW;
      layer.self.right = rider.right * layer.viewW;
      layer.self.top = (rider.top - headroom * (rider.bottom - rider.top)) * layer.viewH;
      layer.self.bottom = rider.bottom * layer.viewH;
      layer.update(camera, mode, stepS);
      layer.render(renderer);
    },
    dispose: () => layer.dispose(),
  };
}

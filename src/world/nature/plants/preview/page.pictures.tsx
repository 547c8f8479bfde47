// Shows the plants of one kind in all their forms: ?theme=lake&kind=broadleaf&graphics=high. Where one form follows
// another, both are shown as large as a rider sees them there, and enlarged.
import { Group, InstancedMesh, type Material, Matrix4, Mesh, WebGLRenderer } from "three";
import { whole } from "../../../../core/steps";
import { preloadModels } from "../../../files/models/worldModels";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { isSoftwareRenderer } from "../../../quality/gpuName";
import { qualityPreset } from "../../../quality/preset";
import { rendererName } from "../../../quality/probeGraphics";
import type { Tier } from "../../../quality/tiers";
import type { ThemeId } from "../../../records";
import { routeCatalog } from "../../../routes/catalog";
import { loadPerson } from "../../../view/preview/models/person";
import { Studio } from "../../../view/preview/models/studio";
import type { VegetationLayer } from "../layer/vegetationLayer";
import { vegetationModelNames } from "../vegetationModels";
import { VegetationSystem } from "../vegetationSystem";

const query = new URLSearchParams(location.search);
const theme = (query.get("theme") ?? "lake") as ThemeId;
const kind = query.get("kind") ?? "broadleaf";
const preset = qualityPreset((query.get("graphics") ?? "high") as Tier, false);

/** Angle of view and height of a ride's picture. */
const [fovDegrees, linesPx] = [62, 1080];
/** Share of a studio picture that the thing fills. */
const filled = 0.92;
const enlarged = 3;
const closePx = 300;
const front = { turn: 20, pitch: 6 };

function add<K extends keyof HTMLElementTagNameMap>(
  host: HTMLElement,
  tag: K,
  content: string | Node = "",
  style = "",
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  element.append(content);
  element.style.cssText = style;
  host.append(element);
  return element;
}

/** One plant of a stage without any fading, in a frame that is the same for all stages. */
function single({ stages, palette }: VegetationLayer, stage: number): Group {
  const { geo, mesh, fade, mode } = stages[stage];
  fade.set(-2, -1, 1e8, 1e9);
  mode.set(1, 0, 1, 0);
  const plant = new InstancedMesh(geo, mesh.material as Material, 1);
  plant.setMatrixAt(0, new Matrix4());
  plant.setColorAt(0, palette[0]);
  plant.customDepthMaterial = mesh.customDepthMaterial;
  plant.castShadow = plant.receiveShadow = true;
  const frame = new Mesh(stages[0].geo);
  frame.visible = false;
  return new Group().add(plant, frame);
}

function show(layer: VegetationLayer, studio: Studio): void {
  const bounds = [...layer.bounds()];
  const triangles = layer.stages.map(({ geo }) => (geo.index ?? geo.attributes.position).count / 3);
  add(
    document.body,
    "h2",
    `${layer.group.name || layer.kind}: ${triangles.join(" / ")} triangles`,
    "margin: 12px 0 4px; font-size: 16px; font-weight: 400",
  );
  const row = add(document.body, "section", "", "display: flex; flex-wrap: wrap; align-items: end; gap: 6px");
  const photograph = (stage: number, heightPx: number, caption: string, scale = 1) => {
    const plant = single(layer, stage);
    const { x, y, z } = studio.place(plant);
    const height = Math.max(8, Math.ceil(heightPx));
    const width = Math.max(8, Math.ceil(height * Math.min(2, (1.1 * Math.hypot(x, z)) / y)));
    const [picture] = studio.photograph([front], width, height);
    picture.style.cssText = `display: block; width: ${width * scale}px; image-rendering: pixelated`;
    const figure = add(row, "figure", picture, "margin: 0; font-size: 12px");
    add(figure, "figcaption", caption);
    (plant.children[0] as InstancedMesh).dispose();
    return y;
  };
  let heightM = 1;
  for (const stage of layer.stages.keys())
    heightM = photograph(stage, closePx, ["near", ...(layer.hasMid ? ["light"] : []), "far"][stage]);
  for (let stage = 1; stage < layer.stages.length; stage++) {
    const px = (linesPx * heightM) / (2 * bounds[stage] * Math.tan((fovDegrees * Math.PI) / 360)) / filled;
    // Whatever is large by itself needs no enlargement.
    for (const scale of px * enlarged > 1.2 * closePx ? [1] : [1, enlarged])
      for (const form of [stage - 1, stage])
        photograph(form, px, scale === 1 ? `${Math.round(bounds[stage])} m` : `× ${enlarged}`, scale);
  }
}

document.body.style.cssText =
  "margin: 0; padding: 12px; background: #1b1f26; color: #e8eaee; font: 15px/1.4 system-ui, sans-serif";
try {
  const renderer = new WebGLRenderer({ antialias: true });
  if (isSoftwareRenderer(rendererName(renderer.getContext()))) renderer.capabilities.getMaxAnisotropy = () => 1;
  const layout = buildWorldLayout(routeCatalog.find((entry) => entry.theme === theme && !entry.city)!);
  const studio = new Studio(renderer, await loadPerson(), layout.theme, preset);
  await studio.open("noon");
  const models = kind === "plain" ? new Map() : await preloadModels(vegetationModelNames(theme), 60_000);
  const plants = whole(VegetationSystem.steps(layout, () => 0, preset.veg, models, studio.site.photos));
  plants.setQuality(preset.veg);
  add(document.body, "h1", `${kind} in ${theme}`, "margin: 0; font-size: 22px");
  for (const layer of plants.layers) if (kind === "plain" || layer.kind === kind) show(layer, studio);
} finally {
  document.title = "ready";
}

// A single thing from all sides, by day and night, at every level of detail: ?name=start-arch&graphics=low. Without a
// name, a list of all.
// A click on a picture shows that side large.
import { InstancedMesh, Mesh, type Object3D, type Vector3, WebGLRenderer } from "three";
import type { Model } from "../../../../../tests/tools/models";
import { StepRunner } from "../../../../core/steps";
import { isSoftwareRenderer } from "../../../quality/gpuName";
import { qualityPreset } from "../../../quality/preset";
import { rendererName } from "../../../quality/probeGraphics";
import type { Tier } from "../../../quality/tiers";
import { themePresets } from "../../../routes/themes";
import type { SectionPiece } from "../../../landscape/buildSite";
import { models } from "./models.pictures";
import { loadPerson } from "./person";
import { type Angle, Studio } from "./studio";

const query = new URLSearchParams(location.search);
const preset = qualityPreset((query.get("graphics") ?? "high") as Tier, false);
const front: Angle = { turn: 20, pitch: 6 };
const large = query.has("turn") ? { turn: Number(query.get("turn")), pitch: Number(query.get("pitch")) } : undefined;
const sides: Record<string, Angle> = {
  "its left": { turn: 110, pitch: 6 },
  back: { turn: 200, pitch: 6 },
  "its right": { turn: 290, pitch: 6 },
};

/** Sizes of a picture in pixels: three wide ones or six tall ones fill a row. */
const [wide, tall] = [
  [548, 320],
  [271, 380],
];
const scaleIn = ([width, height]: readonly number[], { x, y, z }: Vector3) =>
  Math.min(width / Math.max(x, z), height / y);

function add<K extends keyof HTMLElementTagNameMap>(
  host: HTMLElement,
  tag: K,
  content: string | Node = "",
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  element.append(content);
  host.append(element);
  return element;
}

async function built({ build }: Model, studio: Studio, level: string): Promise<SectionPiece> {
  const made = await build(studio.site, level);
  if (!("next" in made)) return made;
  const job = new StepRunner(made);
  while (!job.runUntil(Infinity)) await new Promise(requestAnimationFrame);
  return job.result!;
}

/** Triangles and draw calls of a thing as it is drawn, without what its levels of detail hide. */
function costs(object: Object3D): string {
  let [triangles, calls] = [0, 0];
  object.traverseVisible((part) => {
    if (!(part instanceof Mesh)) return;
    const { geometry, material } = part as Mesh;
    triangles +=
      ((geometry.index ?? geometry.attributes.position).count / 3) * (part instanceof InstancedMesh ? part.count : 1);
    calls += Array.isArray(material) ? geometry.groups.length : 1;
  });
  return `${Math.round(triangles).toLocaleString("en")} triangles in ${calls} draw call${calls === 1 ? "" : "s"}`;
}

async function show(model: Model): Promise<void> {
  const { name, levels = [""], momentsS = [], theme = "hills" } = model;
  const renderer = new WebGLRenderer({ antialias: true });
  if (isSoftwareRenderer(rendererName(renderer.getContext()))) renderer.capabilities.getMaxAnisotropy = () => 1;
  const person = await loadPerson();
  add(document.body, "h1", name);
  const rows = levels
    .filter((level) => level === (query.get("level") ?? level))
    .map((level) => ({ level, title: add(document.body, "h2"), pictures: add(document.body, "section") }));
  for (const time of ["noon", "night"] as const) {
    const studio = new Studio(renderer, person, themePresets[theme], preset);
    await studio.open(time);
    for (const { level, title, pictures } of rows) {
      const piece = await built(model, studio, level);
      piece.update?.(momentsS[0] ?? 0);
      const size = studio.place(piece.group);
      // Takes whichever size shows the thing larger.
      const [width, height] = large ? [1656, 930] : scaleIn(wide, size) > scaleIn(tall, size) ? wide : tall;
      const take = (views: Record<string, Angle>) => {
        const taken = studio.photograph(Object.values(views), width, height);
        for (const [i, [caption, { turn, pitch }]] of Object.entries(views).entries()) {
          const figure = add(pictures, "figure");
          add(figure, "a", taken[i]).href =
            `?${new URLSearchParams({ name, level, turn: `${turn}`, pitch: `${pitch}` })}`;
          add(figure, "figcaption", caption);
        }
      };
      if (large) {
        take({ [time]: large });
      } else if (time === "night") {
        take({ night: front });
      } else {
        take({ front: { ...front, withPerson: true } });
        take(sides);
        take({ above: { turn: 40, pitch: 50 } });
        for (const momentS of momentsS.slice(1)) {
          piece.update?.(momentS);
          take({ [`${momentS} s`]: front });
        }
      }
      if (time === "noon") {
        if (level) add(title, "b", level);
        title.append(
          `${costs(piece.group)}, ${size
            .toArray()
            .map((sizeM) => sizeM.toFixed(2))
            .join(" × ")} m`,
        );
      }
      piece.dispose();
    }
    studio.dispose();
  }
  renderer.dispose();
}

try {
  const wanted = models.find(({ name }) => name === query.get("name"));
  if (wanted) await show(wanted);
  else for (const { name } of models) add(add(document.body, "p"), "a", name).href = `?name=${name}`;
} finally {
  document.title = "ready";
}

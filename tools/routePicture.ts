import sharp from "sharp";
import type { Box, RoutePath, RoutePoint, WorldLayout } from "../src/world/records";
import type { RouteEggKind } from "../src/world/scenery/eggs/egg";
import type { PlacedLandmark } from "../src/world/scenery/landmarks/siting/placedLandmark";
import { villageHomes } from "../src/world/scenery/villages/homes";
import { expandBox } from "../src/world/space/cells";
import type { DecorThing } from "./decorFaults";
import { isSight } from "./routeDecor";
import { drawProfile, profileHeight } from "./routeProfile";
import { drawRelief } from "../src/world/view/preview/relief";

const widthPx = 1600;
const tallestPx = 1300;
const roadColours = { asphalt: "#26282c", cobble: "#8e5a3c", gravel: "#d8b273" };
const linkColours = { short: "#f08a24", loop: "#3d7fe0", climb: "#d83a3a", spur: "#f4f1e6" };

const thingColours: Record<string, string> = {
  house: "#a33f26",
  farmhouse: "#a33f26",
  hut: "#a33f26",
  barn: "#a33f26",
  church: "#a33f26",
  lamp: "#ffd23e",
  animal: "#fff",
  boat: "#1d4f9a",
};

/** The map of a route with its ground and what stands beside the road, and its height profile below. */
export async function drawRoute(
  world: WorldLayout,
  file: string,
  things: readonly DecorThing[] = [],
  landmarks: readonly Landmark[] = [],
): Promise<void> {
  const around = expandBox(world.route.bounds(), 900);
  const scale = Math.min(widthPx / (around.maxX - around.minX), tallestPx / (around.maxZ - around.minZ));
  const wide = Math.max(0, widthPx / scale - (around.maxX - around.minX)) / 2;
  const box: Box = { ...around, minX: around.minX - wide, maxX: around.maxX + wide };
  const heightPx = Math.round((box.maxZ - box.minZ) * scale);
  const relief = { width: widthPx / 2, height: Math.ceil(heightPx / 2) };
  const ground = await sharp(drawRelief(world, box, relief.width, relief.height), { raw: { ...relief, channels: 3 } })
    .resize(widthPx, heightPx, { fit: "fill" })
    .png()
    .toBuffer();
  const dot = ({ x, z, kind, faults }: DecorThing) => {
    const [radius, fill] = faults.length > 0 ? [4, "#f0f"] : [1.3, thingColours[kind] ?? "#5a3a1a"];
    return `<circle cx="${((x - box.minX) * scale).toFixed(1)}" cy="${((z - box.minZ) * scale).toFixed(1)}" r="${radius}" fill="${fill}"/>`;
  };
  const shown = things.filter(({ x, z }) => x >= box.minX && x <= box.maxX && z >= box.minZ && z <= box.maxZ);
  const lines = `<svg xmlns="http://www.w3.org/2000/svg" width="${widthPx}" height="${heightPx + profileHeight}" font-family="sans-serif">
    ${shown.map(dot).join("")}
    ${drawMap(world, [...landmarks.map(landmarkSight), ...things.filter(isSight)], (x, z) => [(x - box.minX) * scale, (z - box.minZ) * scale], scale)}
    <g transform="translate(0 ${heightPx})">${drawProfile(world, widthPx)}${legend()}</g></svg>`;
  await sharp({ create: { width: widthPx, height: heightPx + profileHeight, channels: 3, background: "#fbf8f0" } })
    .composite([
      { input: ground, left: 0, top: 0 },
      { input: Buffer.from(lines), left: 0, top: 0 },
    ])
    .png()
    .toFile(file);
}

function legend(): string {
  return Object.entries({ ...roadColours, ...linkColours })
    .map(
      ([name, colour], i) =>
        `<path d="M${60 + 110 * i} 22h26" stroke="#888" stroke-width="7"/><path d="M${61 + 110 * i} 22h24" stroke="${colour}" stroke-width="5"/>
    <text x="${92 + 110 * i}" y="26" font-size="12">${name}</text>`,
    )
    .join("");
}

interface Sight {
  name: string;
  x: number;
  z: number;
}
type Landmark = Pick<PlacedLandmark, "x" | "z"> & { kind: PlacedLandmark["kind"] | RouteEggKind | "signpost" };

/** Walls and signposts are too many for a text each. */
const landmarkSight = ({ kind, x, z }: Landmark): Sight => ({
  name: kind === "stuetzmauer" || kind === "signpost" ? "" : kind,
  x,
  z,
});

type Project = (x: number, z: number) => readonly [px: number, py: number];

function drawMap(world: WorldLayout, sights: readonly Sight[], project: Project, scale: number): string {
  const { def, route, junctions, links, scenery, windGroups } = world;
  const labels = new Labels();
  const beside = ({ x, z, dirX, dirZ }: RoutePoint, offset: number) => project(x - dirZ * offset, z + dirX * offset);
  const at = (share: number) => route.pointAt(share * route.length);

  const sideRoads = links.map(({ junction, route: link }) => {
    const kind = junctions[junction]?.kind ?? "spur";
    return line(link, 0, link.length, project, linkColours[kind], 3);
  });
  const road = [
    line(route, 0, route.length + 1, project, "#fff", 7),
    line(route, 0, route.length + 1, project, roadColours.asphalt, 4),
    ...(def.surfaces ?? []).map(({ from, to, kind }) =>
      line(route, from * route.length, to * route.length, project, roadColours[kind], 5),
    ),
    ...route.tunnels.map(([from, to]) => line(route, from, to, project, "#fff", 2)),
  ];
  const buildings = [
    ...def.villages
      .flatMap((_, i) => villageHomes(world, i).houses)
      .map(({ x, z, rot, w, d }) => building(project(x, z), Math.PI / 2 - rot, w * scale, d * scale)),
    ...scenery
      .cityBlocks()
      .map(({ x, z, ax, az, w, d }) => building(project(x, z), Math.atan2(az, ax), w * scale, d * scale)),
  ];
  const turbines = windGroups
    .flatMap((_, i) => scenery.windmills(i))
    .map(({ x, z }) => {
      const [px, py] = project(x, z);
      return `<path d="M${px} ${py}v-7m0 0l-5 3m5 -3l5 3m-5 -3v-6" stroke="#fff" stroke-width="1.5"/>`;
    });
  const marks = [
    ...kilometres(route).map((km) => labels.dot(beside(route.pointAt(km * 1000), 0), "#fff", `${km}`, 9)),
    ...def.villages.map((village) =>
      labels.dot(beside(at(village.at), 0), "#c8452e", `${village.church ? "♱ " : ""}${village.houses} houses`, 12),
    ),
    ...scenery.landmarks().map(({ kind, x, z }) => labels.dot(project(x, z), "#7a2fb0", kind, 12)),
    ...sights.map(({ name, x, z }) => labels.dot(project(x, z), "#e0a100", name.replace(/^\w\w_/, ""), 12)),
    ...scenery.citySites().map(({ kind, x, z }) => labels.dot(project(x, z), "#1a5fb4", kind, 12)),
  ];
  const { x, z, dirX, dirZ } = at(0);
  const [px, py] = project(x, z);
  const start = `<path d="M-7 -9L12 0L-7 9Z" fill="#1d9a4b" stroke="#fff" stroke-width="2"
    transform="translate(${px} ${py}) rotate(${(Math.atan2(dirZ, dirX) * 180) / Math.PI})"/>`;
  const title = `<text x="20" y="40" font-size="28" font-weight="bold" ${halo}>${def.name()}</text>`;
  return [...sideRoads, ...road, ...buildings, ...turbines, ...marks, start, title].join("\n");
}

const halo = `fill="#1c1c1c" stroke="#fff" stroke-width="3" paint-order="stroke"`;

function building([px, py]: readonly [number, number], angle: number, w: number, d: number): string {
  const [width, depth] = [Math.max(w, 2), Math.max(d, 2)];
  return `<rect x="${-width / 2}" y="${-depth / 2}" width="${width}" height="${depth}" fill="#a33f26"
    transform="translate(${px} ${py}) rotate(${(angle * 180) / Math.PI})"/>`;
}

/** Kilometres that are marked: only so many that their numbers stay apart. */
function kilometres({ length }: RoutePath): number[] {
  const every = length > 50_000 ? 5 : 2;
  return Array.from({ length: Math.floor(length / 1000 / every) }, (_, i) => (i + 1) * every);
}

function line(path: RoutePath, from: number, to: number, project: Project, colour: string, width: number): string {
  const points: string[] = [];
  for (let at = from; at <= to; at += 10) {
    const { x, z } = path.pointAt(at);
    points.push(
      project(x, z)
        .map((px) => px.toFixed(1))
        .join(" "),
    );
  }
  return `<polyline points="${points.join(",")}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linejoin="round"/>`;
}

/** Puts each text where it hides no other. */
class Labels {
  readonly #taken: { x: number; y: number; w: number; h: number }[] = [];

  dot([px, py]: readonly [number, number], colour: string, text: string, size: number): string {
    const w = text.length * size * 0.58;
    const places = [
      [7, 4],
      [-7 - w, 4],
      [-w / 2, -9],
      [-w / 2, 17],
      [7, 18],
      [-7 - w, 18],
      [7, -12],
      [-7 - w, -12],
    ];
    const free =
      places.find(
        ([dx, dy]) =>
          !this.#taken.some(
            (box) =>
              px + dx < box.x + box.w && px + dx + w > box.x && py + dy - size < box.y + box.h && py + dy > box.y,
          ),
      ) ?? places[0];
    this.#taken.push({ x: px + free[0], y: py + free[1] - size, w, h: size });
    return `<circle cx="${px}" cy="${py}" r="4" fill="${colour}" stroke="#222"/><text x="${px + free[0]}" y="${py + free[1]}" font-size="${size}" ${halo}>${text}</text>`;
  }
}

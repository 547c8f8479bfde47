import { type BufferGeometry, type Mesh, Raycaster, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { whole } from "../../../../core/steps";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import type { Side, WorldLayout } from "../../../records";
import { routeCatalog } from "../../../routes/catalog";
import type { RouteId } from "../../../routes/routeList";
import { routePlace } from "../../../routes/routePlace";
import { RoutePath } from "../../../routes/routePath";
import { groundBeside } from "../../../view/scenery/groundBeside";
import { buildLandmark } from "../builders/buildLandmark";
import { groundOf } from "../builders/landmarkGround";
import { findSite, type SiteArea } from "./findSite";
import { tightBends } from "./kinds/retainingWalls";
import { summitsOf } from "./kinds/summits";
import { landmarkKeepouts } from "./landmarkKeepouts";
import type { PlacedLandmark } from "./placedLandmark";
import { isStoneBridge, isWalledIn, retainingWallAt } from "./roadStructures";
import { routeLandmarks } from "./routeLandmarks";
import type { SitingContext } from "./sitingContext";

const worlds = new Map<string, WorldLayout>();
function worldOf(id: string): WorldLayout {
  let world = worlds.get(id);
  if (!world) worlds.set(id, (world = buildWorldLayout(routeCatalog.find((entry) => entry.id === id)!)));
  return world;
}
const landmarksOf = (id: string) => routeLandmarks(id, worldOf(id));
const oneOf = (id: string, kind: PlacedLandmark["kind"]) => landmarksOf(id).find((landmark) => landmark.kind === kind)!;
/** A place given in the landmark's own coordinates: metres along its x axis and to its front. */
const placeAt = ({ x, z, yaw }: PlacedLandmark, along: number, ahead: number) =>
  [x + Math.cos(yaw) * along + Math.sin(yaw) * ahead, z - Math.sin(yaw) * along + Math.cos(yaw) * ahead] as const;

/** How many of each kind a route has beside its road. */
const landmarkCounts: Readonly<Record<RouteId, Partial<Record<PlacedLandmark["kind"], number>>>> = {
  rebenhang: { burg: 1, steinbruecke: 1, stuetzmauer: 3 },
  buchenhoehen: { steinbruecke: 3, wehr: 1, stuetzmauer: 2 },
  "falkenjoch-runde": { tunnelportal: 2, lawinengalerie: 1, passschild: 2, steinkreuz: 2, stuetzmauer: 23 },
  klippenkueste: { leuchtturm: 1, hafenmole: 1 },
  raureif: { holzkirche: 1, eisstockbahn: 1, passschild: 1, steinkreuz: 1, stuetzmauer: 7 },
  spiegelsee: { fischerhafen: 1 },
  rotfels: { felsbogen: 1, aussichtspunkt: 1, passschild: 1, steinkreuz: 1, stuetzmauer: 10 },
  weitblick: { marktplatz: 1, windmuehle: 1 },
  domrunde: {},
};

it("gives every route its landmarks", () => {
  const counts = (id: string) => {
    const kinds = landmarksOf(id).map(({ kind }) => kind);
    return Object.fromEntries(
      [...new Set(kinds)].map((kind) => [kind, kinds.filter((other) => other === kind).length]),
    );
  };
  expect(
    Object.fromEntries(routeCatalog.map(({ id }) => [id, counts(id)])),
    "Routes have other landmarks than `landmarkCounts` says. Correct it if that is meant; if not, look at `programmes` in siteRouteLandmarks.ts, and at the land that they search",
  ).toEqual(landmarkCounts);
  expect(routeLandmarks("spiegelsee", worldOf("rebenhang"))).toEqual([]);
  expect(routeLandmarks("rebenhang", worldOf("rebenhang"))).toBe(landmarksOf("rebenhang"));
});

it("puts the castle on its hill", () => {
  const { at, lat, y, r } = oneOf("rebenhang", "burg");
  expect([at, lat, y - worldOf("rebenhang").route.altAt(at), r].map(Math.round)).toEqual([15_451, -245, 78, 31]);
});

it.each([
  { id: "klippenkueste", kind: "leuchtturm", doorM: 5.5 },
  { id: "raureif", kind: "holzkirche", doorM: 9 },
  { id: "weitblick", kind: "marktplatz", doorM: 3 },
  { id: "weitblick", kind: "windmuehle", doorM: 5.5 },
] as const)("has the door of $kind where the ground is, and dry", ({ id, kind, doorM }) => {
  const landmark = oneOf(id, kind);
  const { grid, field } = worldOf(id);
  const door = placeAt(landmark, 0, doorM);
  expect(landmark.y).toBeCloseTo(grid.heightAt(...door), 6);
  expect(field.waterAt(...door) ?? -Infinity).toBeLessThan(landmark.y);
});

it("lets the viewpoint stand out over the slope", () => {
  const viewpoint = oneOf("rotfels", "aussichtspunkt");
  const { grid } = worldOf("rotfels");
  expect(
    grid.heightAt(...placeAt(viewpoint, 0, 3.5)) - grid.heightAt(...placeAt(viewpoint, 0, -7.5)),
  ).toBeGreaterThanOrEqual(3);
});

it("leaves water under boats and piers", () => {
  for (const [id, kind, ahead] of [
    ["spiegelsee", "fischerhafen", -30],
    ["klippenkueste", "hafenmole", 60],
    ["raureif", "eisstockbahn", 0],
  ] as const) {
    const landmark = oneOf(id, kind);
    const { field } = worldOf(id);
    const [x, z] = placeAt(landmark, 0, ahead);
    expect(field.waterAt(x, z)).toBe(landmark.y);
    expect(field.heightAt(x, z)).toBeLessThan(landmark.y);
  }
});

it("keeps whatever others plant and place out of long landmarks too", () => {
  const isTaken = (id: string, [x, z]: readonly [number, number]) =>
    landmarkKeepouts(worldOf(id)).some((circle) => Math.hypot(circle.x - x, circle.z - z) < circle.r);
  expect(isTaken("spiegelsee", placeAt(oneOf("spiegelsee", "fischerhafen"), 16, 6))).toBe(true);
  expect(isTaken("klippenkueste", placeAt(oneOf("klippenkueste", "hafenmole"), 7, 66))).toBe(true);
  const weir = oneOf("buchenhoehen", "wehr");
  expect(isTaken("buchenhoehen", placeAt(weir, -weir.p!.width! / 2 - 7, 0))).toBe(true);
  const gallery = oneOf("falkenjoch-runde", "lawinengalerie");
  const uphill = (lat: number) => {
    const { x, z, dirX, dirZ } = worldOf("falkenjoch-runde").route.pointAt(gallery.at);
    return [x - dirZ * lat * gallery.p!.side!, z + dirX * lat * gallery.p!.side!] as const;
  };
  expect([0, 10, 33, 60].map((lat) => isTaken("falkenjoch-runde", uphill(lat)))).toEqual([false, true, true, false]);
});

it("tells the road where walls and arches of landmarks are", () => {
  const world = worldOf("rebenhang");
  const { at, lat, p } = oneOf("rebenhang", "stuetzmauer");
  const side = Math.sign(lat) as Side;
  expect(
    [p!.from! - 3, p!.from! + 1, p!.to! - 1, p!.to! + 3].map((beyond) => retainingWallAt(world, at + beyond, side)),
  ).toEqual([false, true, true, false]);
  expect(retainingWallAt(world, at, side === 1 ? -1 : 1)).toBe(false);
  expect(world.bridges.spansIn(0, world.route.length).filter((span) => isStoneBridge(world, span))).toHaveLength(1);
  const gallery = oneOf("falkenjoch-runde", "lawinengalerie");
  expect([-40, -26, 0, 26, 40].map((beyond) => isWalledIn(worldOf("falkenjoch-runde"), gallery.at + beyond))).toEqual([
    false,
    true,
    true,
    true,
    false,
  ]);
});

/** Metres beside the road that riders and their pack need, and above it. */
const free = { lat: 5, up: 4 };
const besideRoad: readonly PlacedLandmark["kind"][] = [
  "steinbruecke",
  "tunnelportal",
  "lawinengalerie",
  "passschild",
  "stuetzmauer",
];

it("leaves every road its width, and no wall's foot in the air", () => {
  const faults = routeCatalog.flatMap(({ id }) =>
    landmarksOf(id)
      .filter(({ kind }) => besideRoad.includes(kind))
      .flatMap((placement) => {
        const world = worldOf(id);
        const { kind, at, x, y, z, yaw, path = [] } = placement;
        const ground = groundBeside(world, (atX, atZ) => world.grid.heightAt(atX, atZ));
        const model = whole(buildLandmark({ placement, level: "high", groundAt: groundOf(placement, ground) }));
        model.position.set(x, y, z);
        model.rotation.y = yaw;
        model.updateMatrixWorld(true);
        const {
          geometry: {
            attributes: { position },
          },
          matrixWorld,
        } = model.children[0] as Mesh<BufferGeometry>;
        const corner = new Vector3();
        let isInTheWay = false;
        for (let i = 0; i < position.count && !isInTheWay; i++) {
          corner.fromBufferAttribute(position, i).applyMatrix4(matrixWorld);
          if (world.grid.dRoadAt(corner.x, corner.z) > free.lat + 1) continue;
          const place = routePlace(world, corner.x, corner.z)!;
          const up = corner.y - world.route.altAt(place.d);
          isInTheWay = Math.abs(place.lat) < free.lat && up > 0.05 && up < free.up;
        }
        // Looks at the wall from the valley, just below the ground.
        const hangs =
          kind === "stuetzmauer" &&
          path.some(([px, pz, , , outX, outZ]) => {
            const [fromX, fromZ] = [x + px + 1.5 * outX, z + pz + 1.5 * outZ];
            const from = new Vector3(fromX, Math.min(ground(fromX, fromZ), ground(x + px, z + pz)) - 0.3, fromZ);
            return new Raycaster(from, new Vector3(-outX, 0, -outZ), 0, 3).intersectObject(model).length === 0;
          });
        return [isInTheWay && "narrows the road", hangs && "hangs in the air"]
          .filter(Boolean)
          .map((fault) => `${id}: ${kind} at ${Math.round(at)} ${fault}`);
      }),
  );
  expect(faults).toEqual([]);
});

describe("the search", () => {
  const context = (blocked: (x: number) => boolean) =>
    ({
      placed: [],
      sitePoint: (d: number, lat: number) => ({ x: d, z: lat }),
      roadDistanceAt: (x: number) => (blocked(x) ? 0 : 80),
      world: {
        field: { waterAt: () => undefined, riverClear: () => Infinity },
        links: [],
        windGroups: [],
        route: { wrap: (d: number) => d },
        scenery: { landmarks: () => [], villagesIn: () => [] },
      },
    }) as unknown as SitingContext;
  const area = (score: SiteArea["score"]): SiteArea => ({
    from: 0,
    to: 100,
    step: 10,
    sides: [1, -1],
    lats: [10, 20, 30],
    score,
  });

  it.each([
    { name: "takes the first of equals", score: () => 1, isBlocked: () => false, found: [0, 10] },
    {
      name: "refines what wide steps found",
      score: (x: number) => -Math.abs(x - 50),
      isBlocked: () => false,
      found: [50, 10],
    },
    {
      name: "goes around what is in the way",
      score: (x: number) => x,
      isBlocked: (x: number) => x > 65,
      found: [60, 10],
    },
  ])("$name", ({ score, isBlocked, found }) => {
    const site = whole(findSite(context(isBlocked), [area(score)], 5));
    expect([site?.d, site?.lat]).toEqual(found);
  });

  it("finds nothing where nothing fits", () => {
    expect(
      whole(
        findSite(
          context(() => true),
          [area(() => 1)],
          5,
        ),
      ),
    ).toBeUndefined();
    expect(
      whole(
        findSite(
          context(() => false),
          [area(() => undefined)],
          5,
        ),
      ),
    ).toBeUndefined();
  });
});

describe("along a road", () => {
  it.each([
    {
      name: "the higher of two near passes",
      tops: [
        [0.4, 400],
        [0.43, 300],
        [0.46, 450],
      ],
      at: [0.46],
    },
    {
      name: "the first where it is higher",
      tops: [
        [0.4, 450],
        [0.43, 300],
        [0.46, 400],
      ],
      at: [0.4],
    },
    { name: "no hill that is too low", tops: [[0.4, 220]], at: [] },
  ])("marks $name", ({ tops, at }) => {
    const length = 50_000;
    const route = new RoutePath({
      id: "passes",
      loop: false,
      path: { type: "turtle", start: [0, 0], heading: 0, steps: [{ len: length }] },
      elevation: [[0, 100], [0.3, 100], ...tops.map(([share, alt]) => [share, alt] as const), [0.56, 100], [1, 100]],
    });
    expect(summitsOf(route).map((d) => Math.round((100 * d) / length) / 100)).toEqual(at);
  });

  it.each([
    { radius: 30, bends: 1 },
    { radius: 40, bends: 0 },
  ])("holds up bends of $radius m: $bends", ({ radius, bends }) => {
    const steps = [{ len: 400 }, { len: radius * Math.PI, turn: 180 }, { len: 400 }];
    const found = tightBends(
      new RoutePath({
        id: "bend",
        loop: false,
        path: { type: "turtle", start: [0, 0], heading: 0, steps },
        elevation: [
          [0, 0],
          [1, 0],
        ],
      }),
    );
    expect(found).toHaveLength(bends);
    for (const { curvature } of found) expect(curvature).toBeGreaterThan(0);
  });
});

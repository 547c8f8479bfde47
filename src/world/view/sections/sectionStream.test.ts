import { BoxGeometry, Group, Mesh, MeshBasicMaterial, PerspectiveCamera, Scene, Vector3 } from "three";
import { afterAll, beforeAll, describe, expect, it, vi } from "vitest";
import { forkedWorld } from "../../../../tests/tools/forkedWorld";
import { Disposer } from "../../../core/disposer";
import type { SectionBuilder, SectionPiece } from "../../landscape/buildSite";
import { buildWorldLayout } from "../../landscape/worldLayout";
import type { WorldLayout, WorldSection } from "../../records";
import { createRoadKit, type RoadKit } from "../../road/roadKit";
import { routeEntryById } from "../../routes/catalog";
import { TerrainMaterial } from "../../terrain/surface/terrainMaterial";
import { texturePackFor } from "../../terrain/surface/texturePacks";
import { acquireWorldTextures, releaseWorldTextures } from "../../terrain/surface/worldTextures";
import { SightTester } from "../camera/sightTester";
import type { SectionKits } from "./sectionJob";
import { SectionStream } from "./sectionStream";

const away = 1e6;
const box = { minX: 0, maxX: 0, minZ: 0, maxZ: 0 };
const sectionM = 250;
const roads = forkedWorld([{ exit: 3000, join: 6000 }]);
const section = (i: number, a: number, link?: number): WorldSection => ({
  i,
  a,
  b: a + sectionM,
  box,
  featBox: box,
  villages: [],
  windGroups: [],
  lakes: [],
  ponds: [],
  landmarks: [],
  ...(link !== undefined && { link }),
});
const sections = Array.from({ length: 40 }, (_, i) => section(i, i * sectionM));
const world = {
  ...roads,
  sections,
  linkSections: [section(40, 0, 0), section(41, sectionM, 0)],
} as unknown as WorldLayout;
const noon = { sunDir: new Vector3(0, 1, 0), shadows: { longestM: 0 } };
/** Nothing is built here: the time is always up. */
const stream = () => new SectionStream(world, new Scene(), {} as SectionKits, noon);

it.each([
  { where: "on the road", d: 2300, order: [9, 8, 10, 11] },
  { where: "before the next lap", d: 9900, order: [39, 0, 38, 1] },
  { where: "on a side road", d: 3010, isAside: true, order: [40, 11, 41, 10] },
])("builds what comes soon before what lies behind: $where", ({ d, isAside, order }) => {
  const around = stream();
  if (isAside) around.focus(world.junctions[0].route);
  expect(around.wantedSections(d, away, away, 500).slice(0, 4)).toEqual(order);
});

it("looks for other sections after 20 m, and at once when the rider takes another road", () => {
  const around = stream();
  const look = vi.spyOn(around, "wantedSections");
  const looksAfter = (move: () => void) => {
    look.mockClear();
    move();
    return look.mock.calls.length;
  };
  const ride = (d: number) => () => {
    around.stream(d, away, away, 500, 0);
  };
  expect([ride(2900), ride(2919), ride(2921), ride(2925)].map(looksAfter)).toEqual([1, 0, 1, 0]);
  around.focus(world.junctions[0].route);
  expect([ride(2926), ride(2927)].map(looksAfter)).toEqual([1, 0]);
});

describe("on a real road", () => {
  const owned = new Disposer();
  const layout = buildWorldLayout(routeEntryById("spiegelsee")!);
  const nothing: SectionBuilder = {
    section: function* () {
      yield;
      return null;
    },
    dispose() {},
  };
  let road: RoadKit;

  beforeAll(() => {
    const textures = acquireWorldTextures(() => ({ getContext: () => null }) as unknown as HTMLCanvasElement);
    owned.defer(releaseWorldTextures);
    const ground = owned.own(
      new TerrainMaterial({ theme: layout.theme, seed: 1, textures, set: texturePackFor(layout.theme.id) }),
    );
    road = owned.own(createRoadKit(textures, ground.material));
  });
  afterAll(() => {
    owned.dispose();
  });

  function streamOf(builders: Partial<SectionKits>, sun = noon) {
    const scene = new Scene();
    const sight = new SightTester(scene);
    const lamps = {
      *ofGroup() {
        yield;
        return null;
      },
      setGlow() {},
      dispose() {},
    };
    const built = new SectionStream(
      layout,
      scene,
      { road, buildings: nothing, decor: nothing, lamps, sight, compileFirst: () => null, ...builders },
      sun,
    );
    return { scene, built };
  }

  it.each([
    { what: "a hut behind the rider", heightM: 5, look: "away", isShown: false },
    { what: "a tower behind the rider whose shadow lies ahead", heightM: 250, look: "away", isShown: true },
    { what: "the top of a tower", heightM: 250, look: "up", isShown: true },
    { what: "a hut far below the picture", heightM: 5, look: "up", isShown: false },
  ])("$what: shown $isShown", ({ heightM, look, isShown }) => {
    const {
      featBox: { maxX, minZ, maxZ },
    } = layout.sections[0];
    const foot = new Vector3(maxX, layout.route.altAt(0), (minZ + maxZ) / 2);
    const group = new Group().add(
      new Mesh(new BoxGeometry(8, heightM, 8).translate(foot.x, foot.y + heightM / 2, foot.z), new MeshBasicMaterial()),
    );
    const { built } = streamOf(
      {
        decor: {
          ...nothing,
          *section() {
            yield;
            return { group, dispose() {} };
          },
        },
      },
      { sunDir: new Vector3(-2, 1, 0).normalize(), shadows: { longestM: 700 } },
    );
    built.build(0, Infinity);
    const camera = new PerspectiveCamera(20, 1, 0.3, 9000);
    camera.position.copy(foot).add(new Vector3(200, 2, 0));
    if (look === "up") camera.lookAt(foot.x, foot.y + 240, foot.z);
    else camera.lookAt(foot.x + 300, foot.y, foot.z);
    built.cull(camera, Infinity, false);
    expect([group.visible, built.shownCount]).toEqual([isShown, isShown ? 1 : 0]);
    built.dispose();
  });

  it("misses only what failed", () => {
    const errors = vi.spyOn(console, "error").mockImplementation(() => {});
    const fail = () => {
      throw new Error("broken");
    };
    const named = (name: string, more: Partial<SectionPiece> = {}): SectionPiece => ({
      group: Object.assign(new Group(), { name }),
      dispose() {},
      ...more,
    });
    const update = vi.fn(fail);
    const decor: SectionBuilder = {
      ...nothing,
      *section({ i }) {
        yield;
        return i === 0 ? fail() : named("decor", { update, dispose: fail });
      },
    };
    const { scene, built } = streamOf({
      buildings: { ...nothing, section: fail },
      decor,
      lamps: {
        *ofGroup() {
          yield;
          return named("lamps");
        },
        setGlow() {},
        dispose() {},
      },
    });
    for (const i of [0, 1]) expect(built.build(i, Infinity)).toBe(true);
    expect(scene.children.map(({ name }) => name)).toEqual(["road", "road", "decor", "lamps"]);
    for (const time of [1, 2]) built.update(time);
    expect(update).toHaveBeenCalledOnce();
    built.dispose();
    expect(scene.children).toEqual([]);
    errors.mockRestore();
  });
});

import { Box3, type Mesh, type MeshStandardMaterial } from "three";
import { afterEach, expect, it, vi } from "vitest";
import { forkedWorld } from "../../../../tests/tools/forkedWorld";
import { whole } from "../../../core/steps";
import { setLanguage } from "../../../i18n/translate";
import { buildWorldLayout } from "../../landscape/worldLayout";
import type { Span, WorldLayout } from "../../records";
import { roadsideThings } from "../../road/section/roadsideThings";
import { routeCatalog } from "../../routes/catalog";
import { groundBeside } from "../../view/scenery/groundBeside";
import { RoadFurniture } from "../placement/roadFurniture";
import { buildSignposts } from "./buildSignposts";
import { paintSignpost, signpostLines } from "./paintSignpost";
import { postM, signpostM, signpostSites, standSignpost } from "./signpostSites";
import { signpostStyle, signpostStyles } from "./signpostStyles";

const worlds = routeCatalog.map((entry) => buildWorldLayout(entry));
const groundOf = (world: WorldLayout) => groundBeside(world, (x, z) => world.grid.heightAt(x, z));

afterEach(() => {
  vi.unstubAllGlobals();
  setLanguage("de");
});

it("announces each fork that has room for it", () => {
  const silent = worlds.flatMap((world) =>
    world.junctions
      .filter(({ id }) => !signpostSites(world).some(({ junction }) => junction === id))
      .map(({ atM }) => `${world.def.id} ${Math.round(atM)}`),
  );
  expect(worlds.flatMap(({ junctions }) => junctions)).toHaveLength(45);
  expect(silent).toEqual(["klippenkueste 31948"]);
});

it("stands on firm ground, clear of all that the road has beside it", () => {
  const faults = worlds.flatMap((world) =>
    signpostSites(world).flatMap((site) => {
      const { at, side } = site;
      const ground = groundOf(world);
      const { x, y, z, yaw, sinkM } = standSignpost(world, site, ground);
      const along = (right: number) => ground(x + Math.cos(yaw) * right, z - Math.sin(yaw) * right);
      const villages = world.sections.find(({ a, b }) => a <= at && at < b)!.villages;
      const middle = side * signpostM;
      const taken = whole(roadsideThings(world, { a: at - 20, b: at + 20, villages }, true)).some(
        ({ a, b, left, right }) => a < at + 0.2 && b > at - 0.2 && right > middle - 1.25 && left < middle + 1.25,
      );
      return [
        taken && "in something of the road's",
        along(-side * postM) < y - sinkM + 0.2 && "post in the air",
        Math.max(along(-1.25), along(1.25)) > y + 1 && "board in the slope",
      ]
        .filter(Boolean)
        .map((fault) => `${world.def.id} ${at}: ${fault}`);
    }),
  );
  expect(faults).toEqual([]);
});

it("takes its place before snow poles, logs and benches", () => {
  const world = worlds.find(({ def }) => def.id === "raureif")!;
  const free = signpostSites(world).filter((site) => {
    const furniture = new RoadFurniture(world);
    whole(
      furniture.take(
        world.sections.find(({ a, b }) => a <= site.at && site.at < b)!,
        true,
      ),
    );
    const { x, z } = standSignpost(world, site, groundOf(world));
    return !furniture.has(x, z, 0.1, 0.1);
  });
  expect(free).toEqual([]);
});

it.each<{ why: string; exit: number; bridges?: Span[]; aheadM: number | undefined }>([
  { why: "nothing is in the way", exit: 1000, aheadM: 80 },
  { why: "a bridge ends 4 m before", exit: 1000, bridges: [[900, 916]], aheadM: 60 },
  { why: "a bridge lies right before the fork", exit: 1000, bridges: [[915, 950]], aheadM: 100 },
  { why: "bridges leave the furthest place alone", exit: 1000, bridges: [[895, 950]], aheadM: 120 },
  { why: "the lap has only just begun", exit: 90, aheadM: 60 },
  { why: "the fork comes too early", exit: 70, aheadM: undefined },
])("stands $aheadM m ahead when $why", ({ exit, bridges = [], aheadM }) => {
  const world = {
    ...forkedWorld([{ exit, join: 3000 }]),
    bridges: { spansIn: () => bridges } as unknown as WorldLayout["bridges"],
  };
  expect(signpostSites(world).map(({ at }) => exit - at)).toEqual(aheadM === undefined ? [] : [aheadM]);
});

it("tells kind and lap in the rider's language", () => {
  const site = { kind: "climb", lapM: 12_400 } as const;
  expect(signpostLines(site)).toEqual(["Bergvariante", "Runde: 12,4 km"]);
  setLanguage("en");
  expect(signpostLines(site)).toEqual(["Climb route", "Lap: 12.4 km"]);
});

/** Records what is written on a canvas. Each letter is half as wide as it is high. */
function drawing() {
  const texts: { text: string; x: number; font: string }[] = [];
  const context = {
    font: "",
    fillRect() {},
    strokeRect: vi.fn(),
    beginPath() {},
    moveTo() {},
    bezierCurveTo: vi.fn(),
    stroke() {},
    measureText: (text: string) => ({ width: (text.length * Number(/(\d+)px/.exec(context.font)![1])) / 2 }),
    fillText: (text: string, x: number) => {
      texts.push({ text, x, font: context.font });
    },
  };
  return { texts, calls: context, context: context as unknown as CanvasRenderingContext2D };
}

it("shrinks a text until it fits beside the arrow's tip", () => {
  const { texts, calls, context } = drawing();
  paintSignpost(context, signpostStyles.wood, 1, ["Schleife", "Runde um den ganzen See: 127,9 km"], 977);
  expect(texts.map(({ x, font }) => [Math.round(x), font])).toEqual([
    [270, "700 82px system-ui, sans-serif"],
    [270, "600 29px system-ui, sans-serif"],
  ]);
  expect(calls.bezierCurveTo).toHaveBeenCalledTimes(14);
  expect(calls.strokeRect).not.toHaveBeenCalled();
  paintSignpost(context, signpostStyles.metal, -1, ["Schleife", "Runde: 27,9 km"], 977);
  expect(Math.round(texts[2].x)).toBe(370);
  expect(calls.strokeRect).toHaveBeenCalledExactlyOnceWith(115.2, 12, 512.8, 181);
  expect(calls.bezierCurveTo).toHaveBeenCalledTimes(14);
});

it("is of metal in towns, mountains and canyons", () => {
  expect([
    signpostStyle("lake", false),
    signpostStyle("lake", true),
    signpostStyle("alpine", false),
    signpostStyle("canyon", false),
  ]).toEqual(["wood", "metal", "metal", "metal"]);
});

it.each([
  { quality: 0, painted: 0 },
  { quality: 1, painted: 5 },
] as const)(
  "paints $painted boards at quality $quality, points away from the road and leaves nothing behind",
  ({ quality, painted }) => {
    vi.stubGlobal("document", { createElement: () => ({ getContext: () => drawing().context }) });
    const world = worlds.find(({ def }) => def.id === "spiegelsee")!;
    const { group, dispose } = whole(buildSignposts(world, quality, { groundAt: groundOf(world) }));
    group.updateMatrixWorld(true);
    const faces = group.children.map((signpost) => signpost.children[2] as Mesh<never, MeshStandardMaterial>);
    expect(faces.filter(({ material }) => material.map)).toHaveLength(painted);
    for (const [i, { side }] of signpostSites(world).entries()) {
      const [post, board] = group.children[i].children.map((part) => new Box3().setFromObject(part));
      const { x, z, dirX, dirZ } = world.route.pointAt(signpostSites(world)[i].at);
      const lateral = ({ min, max }: Box3) =>
        side * (((min.z + max.z) / 2 - z) * dirX - ((min.x + max.x) / 2 - x) * dirZ);
      expect(lateral(post)).toBeCloseTo(signpostM - postM, 0);
      expect(lateral(board)).toBeCloseTo(signpostM, 0);
    }
    const freed = vi.fn();
    for (const { geometry, material } of group.children.flatMap(
      ({ children }) => children as Mesh<never, MeshStandardMaterial>[],
    )) {
      for (const thing of new Set([geometry, material, material.map]))
        (thing as MeshStandardMaterial | null)?.addEventListener("dispose", freed);
    }
    dispose();
    // Five posts, two boards, two faces, three paints, and each painted face's material and texture. If faces are
    // painted, none wears the plain paint.
    expect(freed).toHaveBeenCalledTimes(5 + 2 + 2 + 3 + 2 * painted - (painted > 0 ? 1 : 0));
  },
);

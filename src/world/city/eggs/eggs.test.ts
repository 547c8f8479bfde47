import { Group, InstancedMesh, Mesh } from "three";
import { expect, it, vi } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { qualityPreset } from "../../quality/preset";
import { routeEntryById } from "../../routes/catalog";
import { CityKit } from "../kit";
import type { CityExtrasContext } from "../records";
import { cityEggSites, rodM } from "../sites/eggs";
import { plazaLevel } from "../sites/plaza";
import { buildCityEggs } from "./buildCityEggs";
import { eggGround } from "./eggScene";

const city = buildWorldLayout(routeEntryById("domrunde")!);

it("a scene that can't be built costs the town nothing else", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const sec = city.sections[1];
  const [broken, ...others] = cityEggSites(city).filter(({ d }) => sec.a <= d && d < sec.b);
  const heightAt = (x: number, z: number) => {
    if (x === broken.x && z === broken.z) throw new Error("no ground");
    return city.grid.heightAt(x, z);
  };
  const group = new Group();
  const kit = new CityKit({ preset: qualityPreset("high", false) });
  const context: CityExtrasContext = {
    w: city,
    sec,
    heightAt,
    kit,
    group,
    disposables: [],
    movers: [],
    roaming: { group, movers: new Set() },
    late: () => false,
  };
  whole(buildCityEggs(context));
  expect(group.children.map(({ name }) => name)).toEqual(others.map(({ kind }) => `city-ei-${kind}`));
  expect(warn).toHaveBeenCalledOnce();
  for (const one of context.disposables) one.dispose();
  kit.dispose();
});

it("no material changes its shader within a frame", () => {
  const kit = new CityKit({ preset: qualityPreset("high", false) });
  const group = new Group();
  const context = {
    w: city,
    heightAt: () => 0,
    kit,
    group,
    disposables: [],
    movers: [],
    roaming: { group, movers: new Set() },
    late: () => false,
  } satisfies Omit<CityExtrasContext, "sec">;
  for (const sec of city.sections) whole(buildCityEggs({ ...context, sec }));
  const uses = new Map<unknown, Set<string>>();
  group.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    const use = part instanceof InstancedMesh ? `many, ${part.instanceColor ? "coloured" : "plain"}` : "single";
    uses.set(part.material, (uses.get(part.material) ?? new Set()).add(use));
  });
  expect([...uses.values()].filter(({ size }) => size > 1)).toEqual([]);
  expect([...uses.values()].some((use) => use.has("many, coloured"))).toBe(true);
  for (const one of context.disposables as { dispose: () => void }[]) one.dispose();
  kit.dispose();
});

it("scenes stand on what covers the ground", () => {
  const heightAt = (x: number, z: number) => city.grid.heightAt(x, z);
  const sites = Object.fromEntries(cityEggSites(city).map((site) => [site.kind, site]));
  const ground = (kind: string) => eggGround({ w: city, heightAt }, sites[kind]);
  for (const kind of ["heinzel", "tuennes", "koebes"]) expect(ground(kind), kind).toBeCloseTo(sites[kind].alt + 0.12);
  expect(ground("tauben")).toBeCloseTo(plazaLevel(city)!);
  expect(ground("angler")).toBe(heightAt(sites.angler.x, sites.angler.z));
});

it("the angler stands on the shore, his line over water", () => {
  const { grid, field } = city;
  const { x, z, yaw } = cityEggSites(city).find(({ kind }) => kind === "angler")!;
  const aboveWaterM = (backM: number) => {
    const [px, pz] = [x - backM * Math.sin(yaw), z - backM * Math.cos(yaw)];
    return grid.heightAt(px, pz) - field.waterAt(px, pz)!;
  };
  expect(aboveWaterM(0)).toBeGreaterThan(0.2);
  expect(aboveWaterM(rodM)).toBeLessThan(-0.2);
});

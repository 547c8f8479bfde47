import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { cityEggSites } from "../sites/eggs";
import { plazaFrame } from "../sites/plaza";
import { eggGround } from "./eggScene";

it("scenes stand on what the ground is paved with", () => {
  const w = buildWorldLayout(routeEntryById("domrunde")!);
  const heightAt = (x: number, z: number) => w.grid.heightAt(x, z);
  const ground = Object.fromEntries(cityEggSites(w).map((site) => [site.kind, { y: eggGround({ w, heightAt }, site), site }]));
  for (const kind of ["heinzel", "tuennes", "koebes"]) expect(ground[kind].y, kind).toBeCloseTo(ground[kind].site.alt + 0.12);
  for (const kind of ["musik", "tauben"]) expect(ground[kind].y, kind).toBeCloseTo(plazaFrame(w)!.y);
  expect(ground.angler.y).toBe(heightAt(ground.angler.site.x, ground.angler.site.z));
});

import { Group, LOD } from "three";
import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import type { CityExtrasContext } from "../records";
import { buildBankPromenade } from "../river/bank/buildBankPromenade";
import { findBankEdges } from "../river/bank/findBankEdges";
import { inSightWedge, siteSightWedges } from "../street/sightWedges";

const aroundM = 12;
const farM = 240;
const treeMarginM = 4;

/** A walk must not lie lower than the ground beside it. */
export function bankTopHeight(heightAt: HeightAt): HeightAt {
  return (x, z) => {
    let highest = -Infinity;
    for (let k = 0; k < 8; k++) highest = Math.max(highest, heightAt(x + aroundM * Math.cos(k * Math.PI / 4), z + aroundM * Math.sin(k * Math.PI / 4)));
    return highest + 0.06;
  };
}

/** Promenades along the river, each plainer from afar. */
export function* buildBanks({ w, sec, heightAt, kit, group, disposables, late }: CityExtrasContext): Steps {
  const oben = bankTopHeight(heightAt);
  const views = siteSightWedges(w);
  const ohneBaum = (x: number, z: number) => inSightWedge(views, x, z, treeMarginM);
  // By the drawn ground, which is coarse from afar, the bank would lie elsewhere on each ride.
  for (const { kante, wasserSeite, wasser, unten } of yield* findBankEdges(w, sec, (x, z) => w.grid.heightAt(x, z), late)) {
    const middle = kante[Math.floor(kante.length / 2)];
    const lod = Object.assign(new LOD(), { name: "city-ufer" });
    lod.position.set(middle.x, 0, middle.z);
    for (const [detail, fromM] of [["high", 0], ["low", farM]] as const) {
      const model = buildBankPromenade(kante, { detail, mats: kit.rhein, wasserSeite, wasser, unten, oben, ohneBaum, seed: w.def.seed + sec.i });
      disposables.push(model);
      model.group.position.set(-middle.x, 0, -middle.z);
      lod.addLevel(new Group().add(model.group), fromM);
      if (late()) yield;
    }
    group.add(lod);
  }
}

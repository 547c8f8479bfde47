import { Group, LOD } from "three";
import { seededRandom } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import { standStill } from "../../mesh/standStill";
import type { InstancePlacement } from "../placements";
import type { CityExtrasContext } from "../records";
import { bankTrees } from "../river/bank/bankPlan";
import { bankSamples } from "../river/bank/bankSamples";
import { buildBankPromenade } from "../river/bank/buildBankPromenade";
import { findBankEdges } from "../river/bank/findBankEdges";
import { inSightWedge, shipSightWedges, siteSightWedges } from "../street/sightWedges";

const aroundM = 12;
const farM = 240;
/** Distance beyond which the quay is hidden: it would only be a line of two pixels. */
const goneM = 1100;
const treeMarginM = 4;
/** Width of the walk above the quay, and spacing of the points that follow its edge. */
const walkM = 12;
const sampleM = 4;

/**
 * Height of the walk above a quay: a little above the highest ground around, as a walk must not lie lower than that.
 */
export function bankTopHeight(heightAt: HeightAt): HeightAt {
  return (x, z) => {
    let highest = -Infinity;
    for (let k = 0; k < 8; k++)
      highest = Math.max(
        highest,
        heightAt(x + aroundM * Math.cos((k * Math.PI) / 4), z + aroundM * Math.sin((k * Math.PI) / 4)),
      );
    return highest + 0.06;
  };
}

/** Remembers heights, since both levels of detail of a promenade and its trees ask for the same places. */
function onceEach(heightAt: HeightAt): HeightAt {
  const known = new Map<string, number>();
  return (x, z) => {
    const place = `${x} ${z}`;
    const height = known.get(place) ?? heightAt(x, z);
    known.set(place, height);
    return height;
  };
}

/** Builds the promenades along the river, each with a simpler model for the distance. Adds their trees to `trees`. */
export function* buildBanks(
  { w, sec, heightAt, kit, group, disposables, late }: CityExtrasContext,
  trees: InstancePlacement[],
): Steps {
  const oben = onceEach(bankTopHeight(heightAt));
  const views = [...siteSightWedges(w), ...shipSightWedges(w)];
  const ohneBaum = (x: number, z: number) => inSightWedge(views, x, z, treeMarginM);
  for (const { kante, wasserSeite, wasser, unten, freierAnfang } of yield* findBankEdges(w, sec, late)) {
    const middle = kante[Math.floor(kante.length / 2)];
    const lod = Object.assign(new LOD(), { name: "city-ufer" });
    lod.position.set(middle.x, 0, middle.z);
    const levels = { high: new Group(), low: new Group() };
    for (const detail of ["high", "low"] as const) {
      const model = buildBankPromenade(kante, {
        detail,
        mats: kit.rhein,
        wasserSeite,
        wasser,
        unten,
        oben,
        freierAnfang,
      });
      disposables.push(model);
      model.group.position.set(-middle.x, 0, -middle.z);
      levels[detail].add(model.group);
      if (late()) yield;
    }
    trees.push(
      ...bankTrees(bankSamples(kante, wasserSeite, sampleM, oben), {
        widthM: walkM,
        isBare: ohneBaum,
        random: seededRandom(w.def.seed + sec.i),
      }),
    );
    lod.addLevel(levels.high, 0).addLevel(levels.low, farM).addLevel(new Group(), goneM);
    standStill(lod);
    group.add(lod);
  }
}

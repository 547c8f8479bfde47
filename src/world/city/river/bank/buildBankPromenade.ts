import type { SightData } from "../../../landscape/buildSite";
import type { Side } from "../../../records";
import { subtractSpans } from "../../../routes/spans";
import { type BridgeMaterials, sharedBridgeMaterials } from "../../materials/bridge/bridgeMaterials";
import type { DetailLevel } from "../../mesh/atlasMeshes";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { type FacetModel, FacetModelAssembler, yawMatrix } from "../../mesh/facetModel";
import { railingAlong } from "../bridges/railing";
import { bankLampGeometry, bankLampLight, benchGeometry, bollardGeometry } from "./bankFurniture";
import { addBankHead } from "./bankHead";
import { along, bankStairs, isOpen, openingOf } from "./bankPlan";
import { type BankPlace, bankPoint, type BankSample, bankSampleAt, bankSamples } from "./bankSamples";
import { addBank, addBankStair } from "./bankWalls";
import { towpathM } from "./findBankEdges";

const railing = 0x2f3437;
const railM = -0.18;

export interface BankOptions {
  detail: DetailLevel;
  mats?: BridgeMaterials;
  wasserSeite: Side;
  /** Height of the upper walk. */
  oben: number | ((x: number, z: number) => number);
  wasser: number;
  /** Height of the towpath. */
  unten?: number;
  /** Widths of walk and towpath. */
  breite?: number;
  leinpfad?: number;
  /** Metres from one stair to the next, 0 for none, and from one lamp to the next. */
  treppen?: number;
  laternen?: number;
  /** Whether its edge begins in the open, with nothing before it. */
  freierAnfang?: boolean;
}

/**
 * A walk with lamps and benches above a quay, and a towpath at the water below it. Its trees are those of the streets
 * (`bankTrees`).
 */
export function buildBankPromenade(edge: readonly BankPlace[], options: BankOptions): FacetModel {
  const {
    detail,
    wasserSeite,
    oben,
    wasser,
    unten = wasser + towpathM,
    breite = 12,
    leinpfad = 6,
    treppen = 80,
    laternen = 22,
    freierAnfang = false,
  } = options;
  const mats = sharedBridgeMaterials(options.mats);
  const isDetailed = detail === "high";
  const model = new FacetModelAssembler("rheinufer");
  Object.assign(model.group.userData as SightData, { sight: null });
  if (edge.length < 2) return model.fertig();
  const heightAt = typeof oben === "number" ? () => oben : oben;
  const samples = bankSamples(edge, wasserSeite, isDetailed ? 4 : 10, heightAt);

  // From afar all is one mesh: its materials differ only in how they shine, which nobody sees from there.
  const ground = new FacetMeshBuilder();
  const [walls, rails] = isDetailed ? [new FacetMeshBuilder(), new FacetMeshBuilder()] : [ground, ground];
  walls.saat(3).streuung = 0.12;
  addBank(ground, walls, samples, { walkM: breite, towpathM: leinpfad, towpath: unten, water: wasser });
  const stairs = bankStairs(samples, treppen, unten);
  for (const stair of stairs) addBankStair(walls, isDetailed ? rails : undefined, samples, stair, unten);
  const openings = stairs.map(openingOf);
  for (const [from, to] of subtractSpans(0.5, samples.at(-1)!.s - 0.4, openings)) {
    const path = [
      bankSampleAt(samples, from),
      ...samples.filter(({ s }) => from < s && s < to),
      bankSampleAt(samples, to),
    ];
    railingAlong(
      rails,
      path.map((sample) => bankPoint(sample, railM, sample.y)),
      railing,
      isDetailed ? 1.6 : 4,
      isDetailed,
    );
  }
  if (isDetailed && freierAnfang) railingAlong(rails, addBankHead(walls, samples, breite), railing, 1.6, true);
  if (isDetailed) addFurniture(ground, samples, leinpfad, unten, (s) => isOpen(openings, s));

  const lamps = along(samples, laternen / 2, laternen, 0)
    .filter((s) => !isOpen(openings, s))
    .map((s) => {
      const sample = bankSampleAt(samples, s);
      return bankPoint(sample, -0.9, sample.y);
    });
  if (isDetailed) {
    // Both levels have lamps at the same places: only these light the night.
    const lit = model.instanzen(
      "ufer-laternen",
      bankLampGeometry(true),
      mats.stahl,
      lamps.map((place) => yawMatrix(...place)),
    );
    if (lit) Object.assign(lit.userData, bankLampLight);
  } else {
    for (const place of lamps) bankLampGeometry(false, ground.rahmen(...place));
  }
  // The road is too far away for their shadows.
  const flat = { schatten: false };
  model.netz("ufer-flaeche", ground, mats.matt, flat);
  if (isDetailed) {
    model.netz("ufer-mauer", walls, mats.stein, flat);
    model.netz("ufer-gelaender", rails, mats.stahl, flat);
  }
  return model.fertig();
}

/** Benches that look at the water, and bollards for ships. */
function addFurniture(
  furniture: FacetMeshBuilder,
  samples: readonly BankSample[],
  towpathWidthM: number,
  towpath: number,
  isOpenAt: (s: number) => boolean,
): void {
  for (const s of along(samples, 10.5, 22, 2)) {
    const sample = bankSampleAt(samples, s);
    if (!isOpenAt(s))
      benchGeometry(furniture.rahmen(...bankPoint(sample, -2.3, sample.y), Math.atan2(sample.nx, sample.nz)));
  }
  for (const s of along(samples, 3, 18, 0))
    bollardGeometry(furniture.rahmen(...bankPoint(bankSampleAt(samples, s), towpathWidthM - 0.6, towpath)));
}

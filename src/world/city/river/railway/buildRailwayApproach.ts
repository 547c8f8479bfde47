import type { Material } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { CitySite } from "../../../records";
import type { Tile } from "../../mesh/atlasMeshBuilder";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { type FacetModel, FacetModelAssembler } from "../../mesh/facetModel";
import { eastPortal, railwayBand, trackOffsets, westPortal } from "../../sites/railway";
import { bridgePalette } from "../bridges/bridgePalette";
import { bedHalfM, gaugeHalfM, sleeperM, wireM } from "../bridges/hohenzollernTracks";
import { siteGroundFn, siteMatrix } from "../bridges/siteFrame";
import { buildPortalBlock, type PortalBuilders } from "./buildPortalBlock";

export type RailwayMaterials = Readonly<Record<"stein" | "stahl" | "glas" | "gleis", Material>>;

/** The bank on which the tracks go on behind the bridge. */
const bank = { from: 164.5, to: 330.5, pieceM: 12, left: 8, right: 39 } as const;
const { rail, railTop, wire } = bridgePalette;
const steel = 0x5d6b62;
/** Height of the ballast, as on the bridge. The ground between the tracks lies a little lower. */
const ballastY = -0.1;
const bedY = -0.14;
const mouth = 0x121314;
const open = { ohneUnten: true };

/**
 * What belongs to the railway beside the bridge: a hall at each end, into which trains vanish, and the bank between
 * bridge and eastern hall.
 */
export function* buildRailwayApproach(
  site: CitySite,
  mats: RailwayMaterials,
  heightAt: HeightAt,
  late: () => boolean,
): Steps<FacetModel> {
  const ground = siteGroundFn(site, site.alt, heightAt);
  const lowest = (...alongs: number[]) =>
    Math.min(...alongs.flatMap((along) => railwayBand.map((right) => ground(along, right))));
  const stone = new FacetMeshBuilder().saat(11);
  stone.streuung = 0.07;
  const [steelwork, glass, ballast] = [new FacetMeshBuilder(), new FacetMeshBuilder(), new FacetMeshBuilder()];
  const builders: PortalBuilders = { stone, ribs: steelwork, glass };

  const west = Math.min(0, lowest(westPortal.face, (westPortal.face + westPortal.back) / 2, westPortal.back));
  buildPortalBlock(builders, { ...westPortal, base: west - 1.5, top: 9, colour: 0x9a8c78, mouth });
  if (late()) yield;
  buildPortalBlock(builders, {
    ...eastPortal,
    base: Math.min(0, lowest(eastPortal.face, eastPortal.back)) - 1.5,
    top: 10,
    colour: 0x8c5a48,
    mouth,
  });
  if (late()) yield;
  for (let from = bank.from; from < bank.to; from += bank.pieceM) {
    const to = Math.min(bank.to, from + bank.pieceM);
    bankPiece(stone, from, to, lowest(from, to) - 1);
    if (late()) yield;
  }
  tracks(ballast, steelwork);

  const model = new FacetModelAssembler("city-bahndamm");
  model.netz("bahn-stein", stone, mats.stein);
  const seeThrough = [
    model.netz("bahn-stahl", steelwork, mats.stahl),
    model.netz("bahn-glas", glass, mats.glas),
    model.netz("bahn-gleis", ballast, mats.gleis, { uv: true, schatten: false }),
  ];
  for (const mesh of seeThrough) if (mesh) mesh.userData.sight = null;
  model.group.applyMatrix4(siteMatrix(site, site.alt));
  return model.fertig();
}

/** A piece of the bank, with a dark arcade where it is high. */
function bankPiece(stone: FacetMeshBuilder, from: number, to: number, foot: number): void {
  stone.box(from, foot, bank.left, to, -0.5, bank.right, 0x8a5644, open);
  stone.box(from, -0.9, 7.7, to, bedY, 39.3, 0x6d655c);
  const arcadeTop = Math.min(-1.6, foot + 4.4);
  if (arcadeTop - foot <= 2 || to - from < 8) return;
  for (const z of [bank.left - 0.02, bank.right + 0.02]) {
    const wall: Point[] = [
      [from + 2, foot, z],
      [to - 2, foot, z],
      [to - 2, arcadeTop, z],
      [from + 2, arcadeTop, z],
    ];
    stone.flaecheAussen(wall, null, 0x2b201b, [from, foot, 23.5]);
  }
}

function tracks(ballast: FacetMeshBuilder, steelwork: FacetMeshBuilder): void {
  const { from, to } = bank;
  const repeats = (to - from) / sleeperM;
  const tiles: Tile[] = [
    [0, 0],
    [repeats, 0],
    [repeats, 1],
    [0, 1],
  ];
  for (const track of trackOffsets) {
    const [near, far] = [track - bedHalfM, track + bedHalfM];
    ballast.flaecheAussen(
      [
        [from, ballastY, near],
        [to, ballastY, near],
        [to, ballastY, far],
        [from, ballastY, far],
      ],
      tiles,
      0xffffff,
      [from, -9, track],
    );
    for (const z of [track - gaugeHalfM, track + gaugeHalfM])
      steelwork.balken([from, 0, z], [to, 0, z], 0.08, 0.16, rail, { top: railTop });
    steelwork.balken([from, wireM, track], [to, wireM, track], 0.04, 0.04, wire, { ohneEnden: true });
  }
  for (const x of [194.5, 239.5, 284.5]) {
    for (const z of [8.3, 38.7]) steelwork.box(x - 0.15, -0.4, z - 0.15, x + 0.15, 7.3, z + 0.15, steel);
    steelwork.balken([x, 7, 8.3], [x, 7, 38.7], 0.2, 0.25, steel, { ohneEnden: true });
  }
}

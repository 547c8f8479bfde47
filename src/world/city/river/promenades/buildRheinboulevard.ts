import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import { sectionIndexAt } from "../../../landscape/worldSections";
import type { Point } from "../../../mesh/polygons";
import { boxFaces } from "../../../mesh/solids";
import type { RoutePath, Span } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { FacetModelAssembler } from "../../mesh/facetModel";
import type { CityExtrasContext } from "../../records";
import type { Paving } from "../../street/setPieces/paving";
import { addSquare, groundOf, pavePiece, pavingM, pavings } from "./paving";
import { addPeople, thinOut } from "./people";
import { planRiverSteps, squareBeyondM, stepsFrom, stepsTo } from "./planRiverSteps";

/** Colours of a step's front and top, in turn. */
const stones = [
  { front: 0xb7b0a2, top: 0xcbc5b8 },
  { front: 0xa9a294, top: 0xc2bcae },
] as const;
const slabM = 15;
const pavedM = 8;
/**
 * Width of the walls at both ends of the steps. They cover the end of the river wall: in one plane, the two would
 * flicker.
 */
const cheekM = 2.2;

/** The square on the other bank, with wide steps down to the river on which people sit in the sun. */
export function* buildRheinboulevard(ctx: CityExtrasContext): Steps {
  const { w, sec, kit, group, disposables, late } = ctx;
  if (sectionIndexAt(w, (stepsFrom + stepsTo) / 2) !== sec.i) return;
  const { tier } = kit.site.preset;
  const plan = planRiverSteps(w, tier);
  if (!plan) return;
  const isLow = tier === "low";
  const stone = new FacetMeshBuilder().saat(5);
  stone.streuung = 0.05;
  const pieceM = isLow ? stepsTo - stepsFrom : slabM;
  for (const [j, { inner, outer, top }] of plan.steps.entries()) {
    const { front, top: tread } = stones[j % 2];
    for (let from = stepsFrom; from < stepsTo; from += pieceM) {
      block(stone, w.route, [from, Math.min(stepsTo, from + pieceM)], [inner, outer], [plan.base, top], front, tread);
    }
    if (late()) yield;
  }
  const { inner: brink, top } = plan.steps[0];
  const quay = plan.steps.at(-1)!.outer;
  const middle = (brink + quay) / 2;
  for (const end of [stepsFrom, stepsTo - cheekM]) {
    block(stone, w.route, [end, end + cheekM], [brink, middle], [plan.base, top + 0.5], stones[1].front, stones[0].top);
    block(
      stone,
      w.route,
      [end, end + cheekM],
      [middle, quay + 0.4],
      [plan.base, top - 2.6],
      stones[1].front,
      stones[0].top,
    );
  }

  const ground = new ColorMeshBuilder();
  const heightAt = groundOf(w);
  // The square ends at the height of the first step.
  const upToBrink: HeightAt = (x, z) => Math.max(heightAt(x, z), top - pavingM);
  const lay = (piece: Span, inner: number, outer: number, paving: Paving, height = heightAt) =>
    pavePiece(ground, w, height, piece, [-inner, -outer], paving);
  for (let from = stepsFrom - squareBeyondM; from < stepsTo + squareBeyondM; from += pavedM) {
    const piece: Span = [from, Math.min(stepsTo + squareBeyondM, from + pavedM)];
    lay(piece, 33.7, 34, pavings.band);
    lay(piece, 34, 48, pavings.light);
    lay(piece, 48, 49.2, pavings.band);
    lay(piece, 49.2, plan.squareTo, pavings.dark);
    const atSteps: Span = [Math.max(from, stepsFrom), Math.min(from + pavedM, stepsTo)];
    if (atSteps[0] < atSteps[1]) {
      for (const [inner, outer] of [
        [plan.squareTo, brink - 4],
        [brink - 4, brink - 2],
        [brink - 2, brink],
      ])
        lay(atSteps, inner, outer, pavings.light, upToBrink);
    }
    if (late()) yield;
  }

  addSquare(ctx, ground, "rb-boden");
  const model = new FacetModelAssembler("city-rheinboulevard");
  model.netz("rb-stufen", stone, kit.rhein.stein);
  model.group.userData.sight = null;
  group.add(model.group);
  disposables.push(model.fertig());
  addPeople(ctx, "sitter", thinOut(plan.seated, isLow ? 12 : 55), "rb-sitzend");
}

/** Adds a straight block between two route distances, and between two distances to the left of the road. */
function block(
  stone: FacetMeshBuilder,
  route: RoutePath,
  [from, to]: Span,
  [inner, outer]: Span,
  [base, top]: Span,
  front: number,
  tread: number,
): void {
  const corners = [0, 1, 2, 3, 4, 5, 6, 7].map((k): Point => {
    const { x, z } = besideRoute(route, k & 1 ? to : from, -(k & 4 ? outer : inner));
    return [x, k & 2 ? top : base, z];
  });
  stone.hull(corners, boxFaces, front, { ohneUnten: true, top: tread });
}

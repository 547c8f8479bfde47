import type { Group, Material } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import type { CitySite, Span, WorldLayout } from "../../../records";
import type { BridgeMaterials } from "../../materials/bridge/bridgeMaterials";
import type { FacetModel } from "../../mesh/facetModel";
import { ontoLandM, severinSize, severinSpan } from "../../sites/severinBridge";
import type { BridgeOptions } from "./bridgeOptions";
import { buildDeutzBridge } from "./buildDeutzBridge";
import { buildHohenzollernBridge } from "./buildHohenzollernBridge";
import { buildSeverinApproach } from "./buildSeverinApproach";
import { buildSeverinBridge } from "./buildSeverinBridge";
import type { DeckStation } from "./deckAxis";
import { placeBridge } from "./placeBridge";
import { siteGroundFn, siteMatrix } from "./siteFrame";

/** Metres from one point of the road's middle to the next, for the detailed bridge. */
const stepM = 4;
/** Height of the girder bridge above the road beside the river. */
const deutzAboveRoadM = 1.2;

interface BridgePlan {
  world: WorldLayout;
  heightAt: HeightAt;
  mats: BridgeMaterials;
  /** Material of the city's footpaths. */
  paving?: Material;
  group: Group;
  disposables: { dispose: () => void }[];
  /** Whether to build only its simple model, without what leads up to it. */
  isFar?: boolean;
}

/** Builds the bridge of a city site into the section's group, for near and far. Other sites get nothing. */
export function* buildRiverBridge(
  site: CitySite,
  { world, heightAt, mats, paving, group, disposables, isFar = false }: BridgePlan,
): Steps {
  const water = world.field.riverAt(site.x, site.z)?.alt ?? site.alt - 7;
  function* place(height: number, build: (options: BridgeOptions) => FacetModel | Steps<FacetModel>): Steps {
    const common = { mats, wasserY: water - height, bodenY: siteGroundFn(site, height, heightAt) };
    if (isFar) {
      const steps = build({ ...common, detail: "low" });
      const model = "next" in steps ? yield* steps : steps;
      disposables.push(model);
      model.group.applyMatrix4(siteMatrix(site, height));
      group.add(model.group);
      return;
    }
    const made: FacetModel[] = [];
    try {
      for (const detail of ["high", "low"] as const) {
        const steps = build({ ...common, detail });
        made.push("next" in steps ? yield* steps : steps);
        yield;
      }
      const [high, low] = made.splice(0);
      placeBridge({ high, low }, site, height, group, disposables);
    } finally {
      for (const model of made) model.dispose();
    }
  }
  const axisOf = (stretch: Span, { detail }: BridgeOptions) =>
    roadAxis(world, site, stretch, detail === "high" ? stepM : 3 * stepM);

  switch (site.kind) {
    case "hohenzollern": {
      const span = spanOf(world, site) ?? [site.at, site.at];
      yield* place(site.alt, (options) =>
        buildHohenzollernBridge({
          ...options,
          seed: world.def.seed,
          boegen: [100, 116, 100],
          widerlager: 7,
          achse: axisOf(span, options),
          pflaster: paving,
        }),
      );
      break;
    }
    case "severin": {
      const [from, to] = severinSpan(severinSize).map((x) => site.at + x);
      yield* place(site.alt, (options) =>
        buildSeverinBridge({ ...options, ...severinSize, achse: axisOf([from, to], options) }),
      );
      const span = spanOf(world, site);
      if (!span || isFar) break;
      const [first, last] = [span[0] - ontoLandM, span[1] + ontoLandM];
      // Each approach leads away from the bridge.
      if (first < from)
        yield* place(site.alt, (options) =>
          buildSeverinApproach({ ...options, achse: axisOf([from, first], options) }),
        );
      if (last > to)
        yield* place(site.alt, (options) => buildSeverinApproach({ ...options, achse: axisOf([to, last], options) }));
      break;
    }
    case "deutzerBruecke":
      yield* place(site.alt + deutzAboveRoadM, (options) => buildDeutzBridge({ ...options, felder: [68, 104, 68] }));
  }
}

/** Part of the route that runs over the river at a site. Undefined where the road itself doesn't cross it. */
function spanOf({ bridges }: WorldLayout, { at }: CitySite): Span | undefined {
  return bridges.spansIn(at - 300, at + 300).find(([from, to]) => from <= at && at <= to);
}

/**
 * The road's middle in the site's frame, also from a later place to an earlier one. Directions are those of the road
 * itself, so that decks end in the same line where they meet.
 */
function roadAxis(
  { route }: WorldLayout,
  { x, z, alt, angle }: CitySite,
  [from, to]: Span,
  spacingM: number,
): DeckStation[] {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  const turned = (dx: number, dz: number) => [dx * cos + dz * sin, dz * cos - dx * sin] as const;
  const way = Math.sign(to - from);
  const pieces = Math.ceil(Math.abs(to - from) / spacingM);
  return pieces < 1
    ? []
    : Array.from({ length: pieces + 1 }, (_, k): DeckStation => {
        const road = route.pointAt(from + ((to - from) * k) / pieces);
        const [along, aside] = turned(road.x - x, road.z - z);
        return { at: [along, road.alt - alt, aside], right: turned(-way * road.dirZ, way * road.dirX) };
      });
}

import { clamp, fract } from "../../core/numbers";
import type { LayoutInput, ScatterRules } from "../records";
import { hash3 } from "../space/random";

/** What may grow where: the theme's rules, changed by the zones along the route. */
export class ScatterZones {
  readonly #inp: LayoutInput;
  /** Complete rules of each zone: the theme's, with the zone's own changes. */
  readonly #rules: readonly ScatterRules[];

  constructor(inp: LayoutInput) {
    this.#inp = inp;
    this.#rules = inp.def.zones.map(({ scatter }) => ({ ...inp.theme.scatter, ...scatter }));
  }

  rulesAt(x: number, z: number, ix: number, iz: number): ScatterRules {
    const {
      def: { zones, seed },
      route,
      field,
      theme,
    } = this.#inp;
    const sample = zones.length > 0 ? field.nearestIdx(x, z) : -1;
    if (sample < 0) return theme.scatter;
    const share = (sample * route.ds + (hash3(ix, iz, seed + 71) - 0.5) * 250) / route.length;
    const at = route.loop ? fract(share) : clamp(share, 0, 1);
    const zone = zones.findIndex(({ from, to }) => (from > to ? at >= from || at < to : at >= from && at < to));
    return zone < 0 ? theme.scatter : this.#rules[zone];
  }
}

import type { Group } from "three";
import type { HeightAt } from "../landscape/buildSite";
import type { WorldLayout, WorldSection } from "../records";
import type { CityKit } from "./kit";

export interface CityDisposable {
  dispose: () => void;
}
export interface CityMover {
  update: (timeS: number) => void;
}

/** Things that move far, such as ships: they aren't hidden with the section that built them. */
export interface Roaming {
  group: Group;
  movers: Set<CityMover>;
}

/** What everybody gets who adds something to one section of a city. */
export interface CityExtrasContext {
  w: WorldLayout;
  sec: WorldSection;
  heightAt: HeightAt;
  kit: CityKit;
  /** Goes into the scene with the section. */
  group: Group;
  disposables: CityDisposable[];
  movers: CityMover[];
  roaming: Roaming;
  /** Whether it is time to pause. */
  late: () => boolean;
}

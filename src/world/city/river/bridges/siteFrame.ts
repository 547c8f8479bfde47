import { Matrix4 } from "three";
import type { HeightAt } from "../../../landscape/buildSite";
import type { CitySite } from "../../../records";
import { siteLocalPoint } from "../../sites/railway";

type SiteFrame = Pick<CitySite, "x" | "z" | "angle">;

/** Height of the ground above the frame's own, `along` a site's axis and to the `right` of it. */
export type GroundBeside = (along: number, right: number) => number;

/** Matrix from a frame whose x runs along the site's axis and whose z points to the right. */
export function siteMatrix({ x, z, angle }: SiteFrame, height: number): Matrix4 {
  return new Matrix4().makeRotationY(-angle).setPosition(x, height, z);
}

export function siteGroundFn(site: SiteFrame, height: number, heightAt: HeightAt): GroundBeside {
  return (along, right) => heightAt(...siteLocalPoint(site, along, right)) - height;
}

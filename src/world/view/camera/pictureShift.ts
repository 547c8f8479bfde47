import { type PerspectiveCamera, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { RoutePoint } from "../../records";
import { KeptArea } from "../../tags/tagPlaces";
import { eased } from "./spring";

/** A part of a picture, in shares of its size from the top left. */
export interface PictureArea {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export const wholePicture: Readonly<PictureArea> = { left: 0, top: 0, right: 1, bottom: 1 };

/** Half the length, half the width and the height of somebody on a bike. */
const [halfLengthM, halfWidthM, heightM] = [0.92, 0.3, 1.6];
/** Distance ahead at which the road is taken to meet the sky. */
const farM = 250;
const marginShare = 0.012;
const mostShare = 0.42;
const nearestM = 0.3;
const corner = new Vector3();

/**
 * The least move that brings the span `from`–`to` between `least` and `most`. A span that is too long ends at `most`.
 */
function moveInto(from: number, to: number, least: number, most: number): number {
  return to > most ? most - to : Math.min(Math.max(0, least - from), most - to);
}

/** Moves the picture, not the camera, until the whole bike is seen between the panels. */
export class PictureShift {
  /** Part of the picture that no panel covers. */
  area: Readonly<PictureArea> = wholePicture;
  /** Shift to the right, in shares of the picture's width. */
  x = 0;
  /** Shift downwards, in shares of the picture's height. */
  y = 0;
  /** Where the rider and the bike are seen. Empty in a view that shows nobody. */
  readonly rider: PictureArea = new KeptArea();
  readonly #box: PictureArea = new KeptArea();

  /**
   * Moves the picture towards where the rider is best seen. `rider` is where the wheels are, null in a view that shows
   * nobody. From behind, the road is kept in view up to the sky, too; somebody who rests stands in the middle of the
   * free part.
   */
  follow(
    camera: PerspectiveCamera,
    rider: RoutePoint | null,
    view: "behind" | "around" | "resting",
    stepS: number,
    isCut: boolean,
  ): void {
    const { area } = this;
    let x = 0;
    let y = 0;
    const isSeen = rider !== null && this.#measure(camera, rider);
    if (isSeen) {
      const { left, top, right, bottom } = this.#box;
      const isWide = right - left > area.right - area.left - 2 * marginShare;
      x =
        view === "resting" || isWide
          ? (area.left + area.right - left - right) / 2
          : moveInto(left, right, area.left + marginShare, area.right - marginShare);
      y = moveInto(
        view === "behind" ? Math.min(top, this.#skyline(camera, rider)) : top,
        bottom,
        area.top,
        area.bottom - marginShare,
      );
    }
    const share = isCut ? 1 : eased(stepS, 2.5);
    this.x += (clamp(x, -mostShare, mostShare) - this.x) * share;
    this.y += (clamp(y, -mostShare, mostShare) - this.y) * share;
    this.rider.left = isSeen ? this.#box.left + this.x : 0;
    this.rider.right = isSeen ? this.#box.right + this.x : 0;
    this.rider.top = isSeen ? this.#box.top + this.y : 0;
    this.rider.bottom = isSeen ? this.#box.bottom + this.y : 0;
  }

  #skyline({ matrixWorldInverse, fov }: PerspectiveCamera, { x, z, dirX, dirZ, alt }: RoutePoint): number {
    corner.set(x + dirX * farM, alt, z + dirZ * farM).applyMatrix4(matrixWorldInverse);
    // For a camera that looks back, the road ahead lies behind it: there is no sky to keep clear.
    return corner.z > -farM / 2 ? Infinity : 0.5 + corner.y / corner.z / Math.tan((fov * Math.PI) / 360) / 2;
  }

  /** Where the rider would be in a picture that isn't moved. False when the camera is too close to say. */
  #measure(
    { matrixWorldInverse, fov, aspect }: PerspectiveCamera,
    { x, z, dirX, dirZ, alt, grade }: RoutePoint,
  ): boolean {
    const box = this.#box;
    box.left = box.top = Infinity;
    box.right = box.bottom = -Infinity;
    const half = Math.tan((fov * Math.PI) / 360);
    for (let i = 0; i < 8; i++) {
      const along = i & 1 ? halfLengthM : -halfLengthM;
      const across = i & 2 ? halfWidthM : -halfWidthM;
      corner
        .set(
          x + dirX * along - dirZ * across,
          alt + (along * grade) / 100 + (i & 4 ? heightM : 0),
          z + dirZ * along + dirX * across,
        )
        .applyMatrix4(matrixWorldInverse);
      const awayM = -corner.z;
      if (awayM < nearestM) return false;
      const toRight = 0.5 + corner.x / awayM / half / aspect / 2;
      const down = 0.5 - corner.y / awayM / half / 2;
      box.left = Math.min(box.left, toRight);
      box.right = Math.max(box.right, toRight);
      box.top = Math.min(box.top, down);
      box.bottom = Math.max(box.bottom, down);
    }
    return true;
  }
}

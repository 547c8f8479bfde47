import type { Object3D, Vector3 } from "three";
import type { QualityLevel } from "../../quality/tiers";
import type { RoutePath, RoutePoint, TrafficSlot } from "../../records";
import { roadsideHeight } from "../../road/section/profiles";
import { bakedStyles } from "./bake/bakedStyles";
import { runningCut } from "./clothesCut";
import { createCrowd } from "./createCrowd";
import { MovingState } from "./movingState";
import type { CrowdMember, CrowdScene, PedestrianCrowd } from "./records";

export const joggerStyles: readonly string[] = ["woman_casual", "man_sleeves"];
const joggerTops = [0xff5a7a, 0x2f7fd0, 0xe0b030, 0x18a86b, 0xf2f2f2, 0xe07020] as const;
const joggerBottoms = [0x26262b, 0x2d3d5c, 0x3a3a3f, 0x14161a] as const;
const qualities = ["low", "medium", "high"] as const;
const parkedY = -500;

interface JoggerOptions {
  /** How people are dressed in this world. */
  scene?: CrowdScene;
  /** Height of the ground above the road's altitude. */
  heightAt?: (distanceM: number, lateralM: number) => number;
  styles?: typeof bakedStyles;
}

/** The joggers of a ride, drawn where its traffic has them run. */
export class JoggerCrowd {
  readonly #crowd: PedestrianCrowd;
  readonly #states: MovingState[];
  readonly #heightAt: (distanceM: number, lateralM: number) => number;
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

  constructor(
    scene: Object3D,
    private readonly route: RoutePath,
    quality: QualityLevel,
    slots: number,
    {
      scene: weather = "cold",
      styles = bakedStyles,
      heightAt = (_, lateralM) => roadsideHeight(lateralM),
    }: JoggerOptions = {},
  ) {
    this.#heightAt = heightAt;
    this.#states = Array.from({ length: slots }, () => Object.assign(new MovingState(), { y: parkedY }));
    const members = this.#states.map((state, i): CrowdMember => {
      const style = joggerStyles[i % 2];
      return {
        x: state.x,
        y: state.y,
        z: state.z,
        dirRad: 0,
        speed: 0,
        phase: 0.37 * i,
        style,
        coat: false,
        cut: runningCut(style, weather, i),
        top: joggerTops[i % joggerTops.length],
        bottom: joggerBottoms[i % joggerBottoms.length],
      };
    });
    this.#crowd = createCrowd(scene, members, qualities[quality], { pool: true, standing: [], styles });
  }

  /** Settles when they can be seen. */
  get ready(): Promise<void> {
    return this.#crowd.ready;
  }

  update(elapsedS: number, slots: readonly TrafficSlot[], camera: Vector3): void {
    for (let i = 0; i < this.#states.length; i++) this.#place(this.#states[i], slots[i]);
    this.#crowd.update(elapsedS, this.#states, camera);
  }

  dispose(): void {
    this.#crowd.dispose();
  }

  #place(state: MovingState, slot: TrafficSlot | undefined): void {
    if (!slot?.snap.visible) {
      state.y = parkedY;
      state.speed = 0;
      return;
    }
    const { distM, lateralM, speedMs, reverse = false } = slot.snap;
    const { x, z, dirX, dirZ, alt } = this.route.pointAt(this.route.wrap(distM), this.#point);
    state.x = x - dirZ * lateralM;
    state.y = alt + this.#heightAt(distM, lateralM);
    state.z = z + dirX * lateralM;
    state.dirRad = Math.atan2(dirX, dirZ) + (reverse ? Math.PI : 0);
    state.speed = speedMs;
  }
}

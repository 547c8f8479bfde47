import { CustomToneMapping, PerspectiveCamera, Vector3, WebGLRenderer } from "three";
import { Disposer } from "../../src/core/disposer";
import { colorGradeFor } from "../../src/world/nature/air/colorGrade";
import { installToneMapping, restoreToneMapping } from "../../src/world/nature/air/toneMapping";
import { isSoftwareRenderer } from "../../src/world/quality/gpuName";
import { qualityPreset, setCurrentQuality } from "../../src/world/quality/preset";
import { rendererName } from "../../src/world/quality/probeGraphics";
import type { Tier } from "../../src/world/quality/tiers";
import type { RoutePoint, WorldLayout } from "../../src/world/records";
import { trackCameraMove } from "../../src/world/shaders/motionSmear";
import { BareWorld } from "./bareWorld";

/** Where the camera is, seen from the rider. */
export interface Look {
  /** Degrees; 0 is behind, 90 on the left. */
  turn: number;
  awayM: number;
}

/** Shows a bare world from its road. */
export class GroundView {
  readonly #renderer: WebGLRenderer;
  readonly #camera = new PerspectiveCamera(62, 0, 0.3, 9000);
  readonly #owned = new Disposer();
  readonly #bare: BareWorld;
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
  readonly #rider = new Vector3();

  constructor(private readonly canvas: HTMLCanvasElement, private readonly world: WorldLayout, tier: Tier) {
    const quality = qualityPreset(tier, false);
    setCurrentQuality(quality);
    this.#renderer = this.#owned.own(new WebGLRenderer({ canvas, antialias: tier !== "low" }));
    // Ground seen edge-on would keep a processor busy for minutes.
    if (isSoftwareRenderer(rendererName(this.#renderer.getContext()))) this.#renderer.capabilities.getMaxAnisotropy = () => 1;
    installToneMapping(colorGradeFor(world.theme.id));
    this.#owned.defer(restoreToneMapping);
    this.#renderer.toneMapping = CustomToneMapping;
    this.#renderer.toneMappingExposure = world.theme.light.exposure;
    this.#renderer.shadowMap.enabled = quality.shadowMapSize > 0;
    this.#bare = this.#owned.own(new BareWorld(this.#renderer, world, quality));
  }

  /** Goes there, and on with building for about `budgetMs`. True once nothing is missing. */
  build(distanceM: number, look: Look, budgetMs: number): boolean {
    const before = this.#rider.clone();
    this.#place(distanceM, look);
    trackCameraMove(this.#camera.position);
    return this.#bare.update(this.#camera.position, this.#rider, this.#rider.distanceTo(before), budgetMs);
  }

  draw(): void {
    this.#renderer.render(this.#bare.scene, this.#camera);
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #place(distanceM: number, { turn, awayM }: Look): void {
    const { clientWidth, clientHeight } = this.canvas;
    if (clientWidth / clientHeight !== this.#camera.aspect) {
      this.#renderer.setSize(clientWidth, clientHeight, false);
      this.#camera.aspect = clientWidth / clientHeight;
      this.#camera.updateProjectionMatrix();
    }
    const { x, z, alt, dirX, dirZ } = this.world.route.pointAt(distanceM, this.#point);
    const [cos, sin] = [Math.cos(turn * Math.PI / 180), Math.sin(turn * Math.PI / 180)];
    const [toX, toZ] = [dirX * cos - dirZ * sin, dirX * sin + dirZ * cos];
    this.#rider.set(x, alt, z);
    const { position } = this.#camera;
    position.set(x - toX * awayM, 0, z - toZ * awayM);
    position.y = Math.max(alt + 1.2 + 0.25 * awayM, this.#bare.terrain.heightAt(position.x, position.z) + 1.5);
    this.#camera.lookAt(x + toX * 8, alt + 1, z + toZ * 8);
  }
}

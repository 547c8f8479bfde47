import {
  AdditiveBlending,
  CircleGeometry,
  type DataTexture,
  DataUtils,
  Mesh,
  MeshBasicMaterial,
  PMREMGenerator,
  type Scene,
  TextureSource,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from "three";
import type { LinearColour } from "../../core/colour";

/** Degrees below the horizon within which haze lies over all land. */
const hazeDeg = 6;

/** The light that a sky throws on everything in a scene, and the land below it back up. */
export class SceneEnvironment {
  #made: WebGLRenderTarget | undefined;

  constructor(private readonly scene: Scene) {}

  /** Makes the light from a panorama. `land` is what the land adds to it. */
  renewFromPhoto(renderer: WebGLRenderer, sky: DataTexture, land: Readonly<LinearColour>): void {
    const lit = withLand(sky, land);
    this.#renew(renderer, (generator) => generator.fromEquirectangular(lit));
    lit.dispose();
  }

  /**
   * Makes the light from a scene that is nothing but sky, as seen from its middle. Nothing in it may be further away
   * than `farM`.
   */
  renewFromScene(
    renderer: WebGLRenderer,
    sky: Scene,
    land: Readonly<LinearColour>,
    { blur = 0, farM }: { blur?: number; farM: number },
  ): void {
    const heightM = 10;
    const disc = new Mesh(
      new CircleGeometry(heightM / Math.tan((hazeDeg * Math.PI) / 180), 32)
        .rotateX(-Math.PI / 2)
        .translate(0, -heightM, 0),
      new MeshBasicMaterial({ blending: AdditiveBlending, depthTest: false, fog: false, toneMapped: false }),
    );
    disc.material.color.fromArray(land);
    disc.renderOrder = 1;
    sky.add(disc);
    this.#renew(renderer, (generator) => generator.fromScene(sky, blur, 1, farM));
    sky.remove(disc);
    disc.geometry.dispose();
    disc.material.dispose();
  }

  dispose(): void {
    if (this.scene.environment === this.#made?.texture) this.scene.environment = null;
    this.#made?.dispose();
  }

  /** Puts a new environment in place of the one before. */
  #renew(renderer: WebGLRenderer, make: (generator: PMREMGenerator) => WebGLRenderTarget): void {
    const generator = new PMREMGenerator(renderer);
    try {
      const made = make(generator);
      this.#made?.dispose();
      this.#made = made;
      this.scene.environment = made.texture;
    } finally {
      generator.dispose();
    }
  }
}

/** Returns a copy of a panorama with the land's light in it: photos are shared by worlds with other land. */
function withLand(sky: DataTexture, land: Readonly<LinearColour>): DataTexture {
  const { width, height, data } = sky.image as { width: number; height: number; data: Uint16Array };
  const lit = data.slice();
  for (let i = 4 * width * Math.ceil(height * (0.5 + hazeDeg / 180)); i < lit.length; i++) {
    if (i % 4 < 3) lit[i] = DataUtils.toHalfFloat(DataUtils.fromHalfFloat(lit[i]) + land[i % 4]);
  }
  const copy = sky.clone();
  copy.source = new TextureSource({ width, height, data: lit });
  copy.needsUpdate = true;
  return copy;
}

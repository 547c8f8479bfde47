import {
  BufferAttribute,
  BufferGeometry,
  CustomBlending,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  OneFactor,
  OneMinusSrcAlphaFactor,
  Sphere,
  Texture,
  Vector3,
} from "three";
import { Disposer } from "../../../core/disposer";
import { smoothStep } from "../../../core/easing";
import { materialPatch } from "../../shaders/shaderPatch";
import { fadedAt } from "./seeThrough";
import { shadowShapes } from "./shadowShapes";

/** Height of the shadow above the road, which is no plane. */
const heightM = 0.03;
/** Size of the soft spot that is drawn without a direction of the sun. */
const round = { widthM: 0.9, lengthM: 2 };
/**
 * Size of the dark patch below rider and bike, where the sky's light doesn't reach. It is there in every light: without
 * it, bikes hover in the shade of houses, and where their own shadow hides behind them.
 */
const below = { widthM: 1.3, lengthM: 2.6 };
/** Height in metres for which `setSun` is told the shadow's length. */
const toldForM = 1.5;

/**
 * Veil in the wheels of plain bikes, in place of spokes: these would fall apart into dots where they are narrower than
 * a pixel.
 */
const veil = { widthM: 0.62, axleM: 0.34, awayM: 0.495, darkness: 0.13 };

const quads = ["spot", "side", "behind", "below", "spokes", "spokes"] as const;
const [spot, side, behind, under, frontSpokes, rearSpokes] = quads.keys();
/**
 * Least share of the sun's direction that goes across the bike. With the sun in line with the bike, its outline from
 * the side would otherwise have no width.
 */
const leastAside = 0.02;

/**
 * Makes one shadow of the outlines from the side and from behind: where one lies on the other, the road is no darker
 * than below the darker one.
 */
const asOneShadow = materialPatch("one shadow", {
  key: "one-shadow",
  edit({ vertex, fragment }) {
    vertex.declare("attribute vec2 beside;\nvarying vec2 vBeside;");
    vertex.after("#include <begin_vertex>", "vBeside = beside;");
    fragment.declare("varying vec2 vBeside;");
    fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
vec2 besideUv = vBeside * vec2( ${shadowShapes.side.u[1].toFixed(2)}, 1.0 );
vec2 besideDx = dFdx( besideUv );
vec2 besideDy = dFdy( besideUv );
if ( clamp( vBeside, 0.0, 1.0 ) == vBeside ) {
  float besideShade = opacity * textureGrad( map, besideUv, besideDx, besideDy ).a;
  diffuseColor.a = max( 0.0, diffuseColor.a - besideShade ) / max( 1.0 - besideShade, 0.01 );
}`,
    );
  },
  samples: (apply) => [apply(new MeshBasicMaterial({ map: new Texture(), vertexColors: true }), undefined)],
});
const bounds = new Sphere(new Vector3(), 5);

/**
 * Draws what a rider without a real shadow lays on the road: their outline, drawn out from both wheels away from the
 * sun, or a soft spot. The dark patch below them and the veil in their wheels are drawn with it.
 */
export class BlobShadow {
  /** Hangs where the rider is, but doesn't lean with them. */
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly #owned = new Disposer();
  readonly #corners = new BufferAttribute(new Float32Array(12 * quads.length), 3);
  readonly #shades = new BufferAttribute(new Float32Array(16 * quads.length).fill(1), 4);
  /**
   * Where each corner lies in the outline from the side, both values from 0 to 1. Corners of other shapes lie outside
   * of it, at −1.
   */
  readonly #besides = new BufferAttribute(new Float32Array(8 * quads.length).fill(-1), 2);
  #opacity = 0.75;
  /** How far the rider has faded, 0 to 1. */
  #faded = 0;
  #sunX = 0;
  #sunZ = 0;
  #stretchM = 0;
  #placedYaw = NaN;
  #placedTilt = 0;
  #hasVeil = false;
  /**
   * What the next quad needs: metres beside and ahead, and its shade. Handed on as numbers, they would be garbage in
   * every frame of a bend.
   */
  readonly #next = new Float64Array(3);

  /** `texture` shows the `shadowShapes`; `rider` has the place and heading. */
  constructor(
    texture: Texture,
    private readonly rider: Object3D,
  ) {
    const geometry = this.#owned.own(new BufferGeometry());
    const uvs = quads.flatMap((name) => {
      const { u, v } = shadowShapes[name];
      return [u[0], v[0], u[1], v[0], u[0], v[1], u[1], v[1]];
    });
    geometry
      .setAttribute("position", this.#corners)
      .setAttribute("color", this.#shades)
      .setAttribute("beside", this.#besides)
      .setAttribute("uv", new BufferAttribute(new Float32Array(uvs), 2));
    geometry.setIndex(quads.flatMap((_, i) => [0, 1, 2, 2, 1, 3].map((corner) => 4 * i + corner)));
    // Drawn after the world and before riders: as it lies above the road, it would otherwise cover the lower end of
    // their tyres. The blending keeps the picture opaque, or the page would shine through.
    const paint = this.#owned.own(
      asOneShadow(
        new MeshBasicMaterial({
          map: texture,
          vertexColors: true,
          blending: CustomBlending,
          blendSrcAlpha: OneFactor,
          blendDstAlpha: OneMinusSrcAlphaFactor,
          opacity: this.#opacity,
          side: DoubleSide,
          depthWrite: false,
          polygonOffset: true,
          polygonOffsetFactor: -4,
          polygonOffsetUnits: -50,
        }),
        undefined,
      ),
    );
    geometry.boundingSphere = bounds;
    this.mesh = new Mesh(geometry, paint);
    this.mesh.renderOrder = 1;
    this.place();
  }

  show(opacity: number): void {
    this.mesh.visible = opacity > 0;
    this.#opacity = opacity;
    this.#placedYaw = NaN;
    this.place();
  }

  /** Sets where the shadow falls: the direction leads away from the sun. */
  setSun(x: number, z: number, stretchM: number): void {
    if (x === this.#sunX && z === this.#sunZ && stretchM === this.#stretchM) return;
    this.#sunX = x;
    this.#sunZ = z;
    this.#stretchM = stretchM;
    this.#placedYaw = NaN;
    this.place();
  }

  /**
   * Lays the shadow on the road. `z` is how far the bike leans to its right, `hasVeil` whether it lacks spokes. Both
   * stay as they were when only the light changes.
   */
  place(tilt?: { readonly z: number }, hasVeil = this.#hasVeil): void {
    if (!this.mesh.visible) return;
    const tiltRad = tilt ? tilt.z : this.#placedTilt;
    const yaw = this.rider.rotation.y;
    const faded = fadedAt(this.rider.position);
    if (
      faded === this.#faded &&
      Math.abs(yaw - this.#placedYaw) < 0.01 &&
      Math.abs(tiltRad - this.#placedTilt) < 0.01 &&
      hasVeil === this.#hasVeil
    )
      return;
    this.#placedTilt = tiltRad;
    this.#hasVeil = hasVeil;
    this.#faded = faded;
    this.#placedYaw = yaw;
    this.mesh.material.opacity = this.#opacity * (1 - faded);
    const besideSun = this.#sunX * Math.cos(yaw) - this.#sunZ * Math.sin(yaw);
    const alongSun = this.#sunX * Math.sin(yaw) + this.#sunZ * Math.cos(yaw);
    const perM = this.#stretchM / toldForM;
    const isRound = perM <= 0;
    this.#next[2] = isRound ? 1 : 0;
    this.#lie(spot, round);
    const next = this.#next;
    next[0] = Math.abs(besideSun) < leastAside ? leastAside * perM : besideSun * perM;
    next[1] = alongSun * perM;
    next[2] = isRound ? 0 : 1;
    this.#stand(side);
    // The outline from behind is only needed where that from the side is narrow.
    next[2] = isRound ? 0 : smoothStep(0.6, 0.95, Math.abs(alongSun));
    this.#stand(behind);
    this.#placeBeside(isRound);
    // The patch below and the veil are equally dark in every light, so the material's opacity is taken out again.
    next[2] = 1 / Math.max(this.#opacity, 0.01);
    this.#lie(under, below);
    next[2] = hasVeil ? veil.darkness / Math.max(this.#opacity, 0.01) : 0;
    this.#fillWheel(frontSpokes, veil.awayM);
    this.#fillWheel(rearSpokes, -veil.awayM);
    this.#corners.needsUpdate = this.#shades.needsUpdate = this.#besides.needsUpdate = true;
  }

  #lie(quad: number, { widthM, lengthM }: Readonly<typeof round>): void {
    for (let corner = 0; corner < 4; corner++) {
      this.#set(4 * quad + corner, ((corner % 2) - 0.5) * widthM, (Math.floor(corner / 2) - 0.5) * lengthM, heightM);
    }
  }

  /**
   * Lays an outline down on the road: each metre of its height reaches as far to the side and ahead as `#next` says.
   */
  #stand(quad: number): void {
    const { across, up } = shadowShapes[quads[quad]];
    const next = this.#next;
    for (let corner = 0; corner < 4; corner++) {
      const a = across[corner % 2];
      const y = up[Math.floor(corner / 2)];
      this.#set(
        4 * quad + corner,
        y * next[0] + (quad === behind ? a : 0),
        y * next[1] + (quad === side ? a : 0),
        heightM,
      );
    }
  }

  #placeBeside(isRound: boolean): void {
    const { across, up } = shadowShapes.side;
    const next = this.#next;
    for (let vertex = 4 * behind; vertex < 4 * behind + 4; vertex++) {
      const y = isRound ? 0 : this.#corners.array[3 * vertex] / next[0];
      const a = this.#corners.array[3 * vertex + 2] - y * next[1];
      this.#besides.array[2 * vertex] = isRound ? -1 : (a - across[0]) / (across[1] - across[0]);
      this.#besides.array[2 * vertex + 1] = isRound ? -1 : (y - up[0]) / (up[1] - up[0]);
    }
  }

  #fillWheel(quad: number, z: number): void {
    const sin = Math.sin(this.#placedTilt);
    const cos = Math.cos(this.#placedTilt);
    for (let corner = 0; corner < 4; corner++) {
      const y = veil.axleM + (Math.floor(corner / 2) - 0.5) * veil.widthM;
      this.#set(4 * quad + corner, -sin * y, z + ((corner % 2) - 0.5) * veil.widthM, cos * y);
    }
  }

  #set(vertex: number, x: number, z: number, y: number): void {
    const { array } = this.#corners;
    array[3 * vertex] = x;
    array[3 * vertex + 1] = y;
    array[3 * vertex + 2] = z;
    this.#shades.array[4 * vertex + 3] = this.#next[2];
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

import {
  AdditiveBlending,
  Box3,
  CanvasTexture,
  CircleGeometry,
  CustomToneMapping,
  Group,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PCFShadowMap,
  PerspectiveCamera,
  RepeatWrapping,
  Scene,
  SRGBColorSpace,
  Vector3,
  type WebGLRenderer,
} from "three";
import { Disposer } from "../../../../core/disposer";
import type { WorldTime } from "../../../../core/settings";
import type { BuildSite } from "../../../landscape/buildSite";
import { boxCorners } from "../../../mesh/solids";
import { createWeather } from "../../../nature/weather/createWeather";
import { type QualityPreset, setCurrentQuality } from "../../../quality/preset";
import type { ThemePreset } from "../../../records";
import { disposeChurchMaterials } from "../../../scenery/stone/churchMaterials";
import { PhotoTexturePacks } from "../../../terrain/surface/photoTexturePacks";
import { texturePackFor, texturePackKey } from "../../../terrain/surface/texturePacks";
import { acquireWorldTextures, releaseWorldTextures } from "../../../terrain/surface/worldTextures";
import { lampGlow } from "../../light/lampGlow";
import { WorldLight } from "../../light/worldLight";

const groundM = 1500;
const fovDegrees = 22;
/** Angle at which the sun stands to the left of somebody who looks at a thing's front. */
const sunAside = (-40 * Math.PI) / 180;
const personM = 1.8;
const personWidthM = 0.6;
/** Distance from a thing to the person's middle. */
const besideM = 0.5;

const up = new Vector3(0, 1, 0);

/** What a world hands to its builders, but for the route and the models: level ground, and the light of one moment. */
export type ModelSite = Omit<BuildSite, "layout" | "models">;

/** Degrees; 0 looks at the front, 90 at the side towards +x. */
export interface Angle {
  turn: number;
  pitch: number;
  /** Whether a person has to fit in beside the thing, also where that makes it small. */
  withPerson?: boolean;
}

/** Whether a mesh is a beam of light. It reaches far beyond its lamp, and isn't measured. */
const isLight = ({ material }: Mesh): boolean => !Array.isArray(material) && material.blending === AdditiveBlending;

/** A level place in a world's light, marked every metre and every ten. */
export class Studio {
  readonly site: ModelSite;
  readonly #scene = new Scene();
  /** Turned so that the sun lights the front of what stands on it. */
  readonly #table = new Group();
  readonly #things = new Group();
  readonly #box = new Box3();
  readonly #camera = new PerspectiveCamera(fovDegrees, 1, 0.1, 9000);
  readonly #owned = new Disposer();
  readonly #light: WorldLight;
  readonly #photos: PhotoTexturePacks;
  readonly #glow = { value: 0 };

  /** `person` stands beside everything, to show its size. */
  constructor(
    private readonly renderer: WebGLRenderer,
    private readonly person: Object3D,
    private readonly theme: ThemePreset,
    private readonly preset: QualityPreset,
  ) {
    const { tier } = preset;
    setCurrentQuality(preset);
    renderer.toneMapping = CustomToneMapping;
    renderer.shadowMap.enabled = true;
    renderer.shadowMap.type = PCFShadowMap;
    const textures = acquireWorldTextures();
    this.#owned.defer(releaseWorldTextures);
    this.#owned.defer(disposeChurchMaterials);
    this.#photos = this.#owned.own(new PhotoTexturePacks(tier, false, texturePackFor(texturePackKey(theme.id, false))));
    const light = (this.#light = this.#owned.own(new WorldLight(renderer, this.#scene, theme, async () => {})));
    this.#scene.add(this.#table);
    this.#table.add(this.#ground(), this.#things);
    this.site = {
      heightAt: () => 0,
      groundAt: () => 0,
      textures,
      photos: this.#photos,
      preset,
      daylight: () => light.daylight,
      sunDir: light.sunDir,
      lampGlow: this.#glow,
      camera: this.#camera,
    };
  }

  async open(time: WorldTime): Promise<void> {
    const { theme, preset } = this;
    await this.#light.setup(preset.skyHires);
    const weather = this.#owned.own(
      createWeather(this.#scene, {
        theme,
        baseY: 0,
        quality: preset.legacy,
        city: false,
        time,
        weather: "sun",
        seed: 7,
      }),
    );
    this.#light.bindWeather(weather);
    weather.update(0.1, this.#camera, 0, 0);
    this.#glow.value = lampGlow(this.#light.daylight, theme.id);
    const { x, z } = this.#light.sunDir;
    this.#table.rotation.y = Math.atan2(x, z) - sunAside;
    await this.#photos.ready();
  }

  /** Puts a thing on the table in place of the last one, and returns its size above the ground. */
  place(thing: Object3D): Vector3 {
    this.#things.clear();
    // Measured before it joins the scene, along its own axes.
    const box = this.#box.makeEmpty();
    thing.updateMatrixWorld(true);
    thing.traverse((part) => {
      if (part instanceof Mesh && !isLight(part)) box.expandByObject(part, true);
    });
    box.min.y = Math.max(0, box.min.y);
    this.#things.add(thing, this.person);
    return box.getSize(new Vector3());
  }

  /** Takes pictures of the thing from several sides, all on one scale. */
  photograph(angles: readonly Angle[], width: number, height: number): HTMLCanvasElement[] {
    const { renderer } = this;
    this.#camera.aspect = width / height;
    const awayM = Math.max(...angles.map((angle) => this.#aim(angle)));
    return angles.map((angle) => {
      this.#aim(angle, awayM);
      renderer.setSize(width, height, false);
      renderer.render(this.#scene, this.#camera);
      const picture = Object.assign(document.createElement("canvas"), { width, height });
      picture.getContext("2d")!.drawImage(renderer.domElement, 0, 0);
      return picture;
    });
  }

  /**
   * Aims the camera at the thing, with the person to the right of it. Returns the distance from which it fits into the
   * picture.
   */
  #aim({ turn, pitch, withPerson = false }: Angle, awayM = 1): number {
    const camera = this.#camera;
    const { min, max } = this.#box;
    const angle = (turn * Math.PI) / 180;
    const right = new Vector3(Math.cos(angle), 0, -Math.sin(angle));
    const towards = new Vector3().setFromSphericalCoords(1, ((90 - pitch) * Math.PI) / 180, angle);
    const middle = this.#box.getCenter(new Vector3());
    const corners = boxCorners(min.x, min.y, min.z, max.x, max.y, max.z).map((corner) =>
      new Vector3(...corner).sub(middle),
    );
    const halfM = Math.max(...corners.map((corner) => corner.dot(right)));
    this.person.position
      .copy(middle)
      .addScaledVector(right, halfM + besideM)
      .setY(0);
    this.person.rotation.y = angle;
    this.person.visible = withPerson || max.y > personM;

    const above = new Vector3().crossVectors(towards, right);
    const eye = middle.clone();
    const seen = corners.map((corner) => corner.add(middle));
    if (withPerson) {
      eye.addScaledVector(right, (besideM + personWidthM / 2) / 2).setY(Math.max(eye.y, personM / 2));
      seen.push(
        ...[0, personM].map((y) =>
          this.person.position
            .clone()
            .addScaledVector(right, personWidthM / 2)
            .setY(y),
        ),
      );
    }
    const half = 0.92 * Math.tan((fovDegrees * Math.PI) / 360);
    const reachesM = seen.map((place) => {
      place.sub(eye);
      return (
        place.dot(towards) + Math.max(Math.abs(place.dot(right)) / camera.aspect, Math.abs(place.dot(above))) / half
      );
    });

    const size = min.distanceTo(max);
    const toWorld = (vector: Vector3) => vector.applyAxisAngle(up, this.#table.rotation.y);
    toWorld(eye);
    toWorld(towards);
    camera.position.copy(eye).addScaledVector(towards, awayM);
    camera.lookAt(eye);
    camera.near = awayM / 50;
    camera.updateProjectionMatrix();
    camera.updateMatrixWorld();
    this.#light.follow(camera.position, 0);
    this.#light.shadows.configure({
      near: { size: 4096, r: 0.75 * size + besideM, ahead: 0, h: max.y, every: 1, soft: 1.5 },
    });
    this.#light.shadows.update(eye.setY(0), towards.setY(0).normalize(), this.#light.sunDir);
    return Math.max(...reachesM);
  }

  dispose(): void {
    this.#owned.dispose();
  }

  /** The ground: neither as light as a wall nor as dark as a tyre. */
  #ground(): Mesh {
    const canvas = Object.assign(document.createElement("canvas"), { width: 1024, height: 1024 });
    const pen = canvas.getContext("2d")!;
    pen.fillStyle = "#8f8d84";
    pen.fillRect(0, 0, 1024, 1024);
    pen.fillStyle = "#7b7970";
    for (let line = 0; line < 10; line++) {
      const [at, px] = [Math.round(line * 102.4), line === 0 ? 10 : 3];
      pen.fillRect(at, 0, px, 1024);
      pen.fillRect(0, at, 1024, px);
    }
    const map = this.#owned.own(new CanvasTexture(canvas));
    map.colorSpace = SRGBColorSpace;
    map.wrapS = map.wrapT = RepeatWrapping;
    map.repeat.setScalar((2 * groundM) / 10);
    map.anisotropy = 4;
    const shape = this.#owned.own(new CircleGeometry(groundM, 96).rotateX(-Math.PI / 2));
    const ground = new Mesh(shape, this.#owned.own(new MeshStandardMaterial({ map, roughness: 1 })));
    ground.receiveShadow = true;
    return ground;
  }
}

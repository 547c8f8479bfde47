import { FogExp2 } from "three";
import type { MarkKind } from "../../core/rideEvents";
import { Disposer } from "../../core/disposer";
import { inSlices, pageTurn } from "../../core/inSlices";
import type { AppSettings, BikeType } from "../../core/settings";
import { type Steps, whole } from "../../core/steps";
import { momentColours } from "../effects/particles/palettes";
import { SpeedLines } from "../effects/pickups/speedLines";
import { smearTime, trackCameraMove } from "../shaders/motionSmear";
import { lightTunnel } from "../shaders/tunnelLight";
import { bringsOwnSky } from "../nature/weather/conditions";
import { createWeather } from "../nature/weather/createWeather";
import type { WorldWeather } from "../nature/weather/worldWeather";
import type { RenderScaler } from "../quality/renderScaler";
import type { QualityLevel } from "../quality/tiers";
import type { RiderFigure, RiderSnapshot, RoutePath, WeatherFx, WorldFrameState, WorldLayout } from "../records";
import { peopleBudget } from "../riders/crowd/peopleBudget";
import type { RiderLook } from "../riders/looks";
import { fitGroundTo } from "../terrain/surface/photoShader";
import { worldImages } from "../terrain/surface/worldImages";
import { acquireWorldTextures, releaseWorldTextures } from "../terrain/surface/worldTextures";
import type { PictureArea } from "./camera/pictureShift";
import { SightTester } from "./camera/sightTester";
import { ViewCamera } from "./camera/viewCamera";
import { deckAbove } from "./deckAbove";
import { FrameTimeOverlay } from "./frameTimeOverlay";
import { lampGlow } from "./light/lampGlow";
import { TunnelsAhead } from "./light/tunnelsAhead";
import { WorldLight } from "./light/worldLight";
import type { WorldProviders } from "./providers";
import { Arrivals } from "./riders/arrivals";
import { placeBlobShadow } from "./riders/blobShadow";
import { ViewRiders, type ViewRiderKind } from "./riders/viewRiders";
import { ScenePicture } from "./scenePicture";
import { buildScenery } from "./scenery/buildScenery";
import type { Scenery } from "./scenery/scenery";
import { Suppliers } from "./scenery/suppliers";
import { ShaderWarmer } from "./shaderWarmer";
import { SparkBursts } from "./sparkBursts";
import { ViewMoment } from "./viewMoment";
import { ViewQuality } from "./viewQuality";
import { WorldScene } from "./worldScene";

const ringsReachM = 320;

const absent: RiderSnapshot = {
  distM: 0,
  lateralM: 0,
  speedMs: 0,
  cadenceRpm: 0,
  powerW: 0,
  finished: false,
  visible: true,
};

export interface WorldViewOptions {
  level: QualityLevel;
  /** Whether nobody chose the quality for this ride. */
  isAuto: boolean;
  /** What the rider chose for all rides. */
  settings: Readonly<Pick<AppSettings, "graphics" | "worldTime" | "worldWeather" | "devOverlay">>;
  providers: WorldProviders;
  scaler?: RenderScaler;
}

/** The picture of one ride's world. */
export class WorldView {
  readonly scene = new WorldScene();
  readonly camera: ViewCamera;
  readonly #owned = new Disposer();
  readonly #leaving = new AbortController();
  readonly #quality: ViewQuality;
  readonly #picture: ScenePicture;
  readonly #light: WorldLight;
  readonly #overlay: FrameTimeOverlay;
  readonly #tunnels: TunnelsAhead;
  readonly #bursts = new SparkBursts();
  readonly #speedLines = new SpeedLines();
  readonly #sight = new SightTester(this.scene);
  readonly #names;
  readonly #suppliers: Suppliers;
  readonly #settings: WorldViewOptions["settings"];
  readonly #moment = new ViewMoment();
  #weather: WorldWeather | undefined;
  #scenery: Scenery | undefined;
  #riders: ViewRiders | undefined;
  #warmer: ShaderWarmer | undefined;
  readonly #arrivals = new Arrivals();
  /** Whether the shaders of the whole scene were prepared once. What comes then must not make a frame wait. */
  #isCompiled = false;

  constructor(
    host: HTMLElement,
    private readonly world: WorldLayout,
    { level, isAuto, settings, providers, scaler }: WorldViewOptions,
  ) {
    const { theme } = world;
    this.#suppliers = new Suppliers(providers, this.#leaving.signal);
    this.#settings = settings;
    this.#tunnels = new TunnelsAhead(world.route);
    this.#quality = new ViewQuality(level, isAuto, settings.graphics, scaler);
    this.#overlay = this.#owned.own(new FrameTimeOverlay(host, settings.devOverlay));

    this.camera = new ViewCamera(world, {
      ground: (x, z) => (this.#scenery ? this.#scenery.parts.terrain.heightAt(x, z) : -Infinity),
      ceiling: (x, z, y) => deckAbove(world, x, z, y),
      blocked: (from, to) => this.#sight.hit(from, to),
    });
    const picture = (this.#picture = this.#owned.own(new ScenePicture(host, this.scene, this.camera, this.#quality)));
    this.#light = picture.light = this.#owned.own(
      new WorldLight(picture.renderer, this.scene, theme, (mesh) => picture.compile(mesh)),
    );
    fitGroundTo(picture.renderer.capabilities.getMaxAnisotropy());
    this.#names = this.#owned.own(
      this.#suppliers.get((from) => from.createNameTags(this.#quality.isMobile ? 8 : 10, host)),
    );
    this.#owned.own(this.#bursts);
    this.#owned.own(this.#speedLines);
  }

  get renderer() {
    return this.#picture.renderer;
  }
  get profile() {
    return this.#quality.profile;
  }
  /** Whether all around the rider stands and is seen, as of the last frame. */
  get isComplete(): boolean {
    return (this.#scenery?.isComplete ?? false) && (this.#warmer?.isDone ?? true);
  }
  /** Sections of the land that the last frame drew. */
  get sectionsInView(): number {
    return this.#scenery?.parts.sections.shownCount ?? 0;
  }

  /**
   * Builds the world. `progress` gets shares that rise strictly from 0 to 1. Ends at once when the view is disposed
   * meanwhile.
   */
  async build(progress: (share: number) => void): Promise<void> {
    try {
      await this.#build(progress);
    } catch (error) {
      if (!this.#leaving.signal.aborted) throw error;
    }
  }

  /** Prepares everything in the scene for the first frame. */
  async warmUp(): Promise<void> {
    if (this.#leaving.signal.aborted) return;
    // The page gets its turn first, since the caller has just worked for a while.
    await pageTurn();
    await inSlices(this.#arrivals.letIn());
    if (this.#leaving.signal.aborted) return;
    const { scene } = this.#names;
    await Promise.all([this.#picture.compileAll(), this.#picture.compile(scene, null, scene)]);
    await this.#picture.drawAhead();
    await this.#picture.drawParts();
  }

  /**
   * Goes on preparing shaders and textures, for what comes into the scene later. Resolves when all that is there can
   * cast its shadow.
   */
  async startWarmer(): Promise<void> {
    if (this.#leaving.signal.aborted) return;
    const warmer = (this.#warmer = this.#owned.own(
      new ShaderWarmer(this.renderer, this.scene, this.camera, () => this.#picture.hasEffects),
    ));
    warmer.texturenImLeerlauf().catch((error: unknown) => {
      console.warn("Textures", error);
    });
    await warmer.bereit;
  }

  addRider(id: string, kind: ViewRiderKind, look: RiderLook, label?: string, key?: string, bikeType?: BikeType): void {
    this.#arrivals.add(id, () => this.#join(id, kind, look, label, key, bikeType));
  }

  removeRider(id: string): void {
    this.#arrivals.remove(id);
    this.#riders?.remove(id);
    this.#names.remove(id);
  }

  setNameMarks(marks: ReadonlyMap<string, readonly MarkKind[]>): void {
    this.#names.setMarks(marks);
  }

  setFocusRoute(route: RoutePath | null): void {
    this.#scenery?.parts.sections.focus(route);
  }

  hideSignposts(): void {
    const group = this.#scenery?.parts.signposts.group;
    if (group) group.visible = false;
  }

  /** Sparks over the main road. */
  burstAt(distM: number, lateralM: number, colour: number): void {
    const { route } = this.world;
    const { x, z, dirX, dirZ, alt } = route.pointAt(route.wrap(distM));
    this.#bursts.spawn(
      x - dirZ * lateralM,
      alt + 1.25,
      z + dirX * lateralM,
      colour,
      colour === momentColours.boost ? 70 : 36,
    );
  }

  /** Keeps the rider in the part of the picture that no panel covers. */
  showIn(area: PictureArea): void {
    this.camera.shift.area = area;
  }

  camKick(strength: number): void {
    this.camera.kick(strength);
  }

  weatherFx(): WeatherFx | null {
    if (!this.#weather) return null;
    const { wet, precip, time, weather } = this.#weather.lighting;
    return { wet, precip, time, kind: weather };
  }

  follow(state: WorldFrameState): void {
    const { camera, renderer } = this;
    camera.follow(state, state.riders.get(state.selfId) ?? absent);
    peopleBudget.see(camera);
    trackCameraMove(camera.position, state.dt > 0 ? smearTime(renderer.capabilities.getMaxAnisotropy()) / state.dt : 0);
  }

  frame(state: WorldFrameState): void {
    const scenery = this.#scenery;
    if (this.#leaving.signal.aborted || !scenery) return;
    if (this.#arrivals.areWaiting) whole(this.#arrivals.letIn());
    const { camera, scene, renderer, world, profile } = this;
    const { dt, time } = state;

    const self = state.riders.get(state.selfId) ?? absent;
    this.follow(state);
    scenery.parts.road.setMotion(self.speedMs * smearTime(renderer.capabilities.getMaxAnisotropy()));
    this.#riders?.update(
      state.riders,
      state.selfId,
      world.route,
      state.motion,
      camera,
      camera.hideSelf,
      dt,
      state.orbit,
    );
    this.#riders?.rankBikes(profile.hdRiders - 1, renderer.shadowMap.enabled && profile.shadowFarSize > 0);
    this.#riders?.light(state.selfId, scene.environment, this.#light.daylight);

    const moment = this.#moment;
    const { at } = moment;
    moment.update(state, self, world.route, camera);
    scenery.stream(profile);
    scenery.animate(lampGlow(this.#light.daylight, world.theme.id), this.#drawnM());
    scenery.parts.rings.update(state.pickups, state.pickupCursor, state.ringsM, time, ringsReachM);
    this.#bursts.update(dt);
    this.#speedLines.update(dt, state.boostActive, self.speedMs, at);
    this.#weather?.update(dt, camera, self.speedMs, at.alt);
    this.#light.follow(camera.position, time);
    moment.aimShadows(this.#light, self);
    lightTunnel(this.#tunnels.nearest(at.x, at.z));

    // Resized before the drawing: a new size empties the canvas.
    const change = this.#quality.watch(time, !this.#picture.isChanging);
    if (change === "size") this.#picture.resize();
    else if (change === "tier")
      void this.#picture.changeQuality().then((isChanged) => {
        if (isChanged) this.#followQuality(scenery);
      });

    this.#overlay.begin(renderer, this.#quality.frameS);
    this.#picture.render(dt);
    if (this.#overlay.shown) {
      const {
        tier,
        scaler: { scale },
      } = this.#quality;
      this.#overlay.end(renderer, {
        tier,
        scale,
        pixelRatio: renderer.getPixelRatio(),
        sections: scenery.parts.sections.count,
        bikes: this.#riders?.bikeLine,
      });
    }
    this.#names.render(renderer, camera, state.names, dt, camera.shift.rider);
  }

  dispose(): void {
    if (this.#leaving.signal.aborted) return;
    this.#leaving.abort();
    this.#arrivals.turnAway();
    this.#owned.dispose();
  }

  *#join(...rider: Parameters<ViewRiders["join"]>): Steps {
    if (this.#leaving.signal.aborted || !this.#riders) return;
    const { root } = yield* this.#riders.join(...rider);
    const [id, kind, , label] = rider;
    if (label !== undefined) this.#names.add(id, label, root, kind === "remote");
  }

  async #build(progress: (share: number) => void): Promise<void> {
    const {
      scene,
      world,
      world: { theme, route, def, field, waterLevel, coast },
      camera,
    } = this;
    const { signal } = this.#leaving;
    let reported = 0;
    const report = (share: number) => {
      if (share <= reported || signal.aborted) return;
      reported = share;
      progress(share);
    };
    const stage = async (share: number) => {
      report(share);
      await pageTurn();
      signal.throwIfAborted();
    };
    this.#quality.choose(this.#picture.size);
    const { isMobile } = this.#quality;
    camera.placeAt(0);
    await inSlices(worldImages.steps(), signal);
    const textures = acquireWorldTextures();
    this.#owned.defer(releaseWorldTextures);

    // Called several times in a frame. Working out land that is drawn anyway, or where the shore runs, would leave much
    // garbage.
    const seaY = waterLevel ?? coast?.level ?? -Infinity;
    const surfaceAt = (x: number, z: number) =>
      Math.max(
        this.#scenery?.parts.terrain.drawnHeightAt(x, z) ?? field.heightAt(x, z),
        seaY,
        field.lakeAt(x, z) ?? -Infinity,
      );
    const weather = async () => {
      const { worldTime: time, worldWeather: chosen } = this.#settings;
      await this.#light.setup(this.profile.skyHires, bringsOwnSky(time, chosen));
      signal.throwIfAborted();
      const made = (this.#weather = this.#owned.own(
        createWeather(scene, {
          theme,
          baseY: route.minAlt,
          waterLevel,
          surfaceAt,
          quality: () => this.profile.legacy,
          seed: def.seed,
          city: def.city !== undefined,
          time,
          weather: chosen,
        }),
      ));
      this.#light.bindWeather(made);
      this.#picture.weather = made.lighting;
      return made;
    };
    const { scenery, figures } = await buildScenery({
      world,
      scene,
      textures,
      suppliers: this.#suppliers,
      light: this.#light,
      sight: this.#sight,
      owned: this.#owned,
      signal,
      profile: () => this.profile,
      isMobile,
      camera,
      moment: this.#moment,
      weather,
      stage,
      report,
      compileFirst: (group) => (this.#isCompiled && def.city ? this.#picture.compile(group) : null),
    });
    this.#scenery = scenery;
    scene.add(this.#bursts.points, this.#speedLines.lines);
    this.#riders = this.#owned.own(
      new ViewRiders(
        scene,
        figures,
        textures.blob,
        (figure, isInTunnel) => this.#placeBlob(figure, isInTunnel),
        world.index,
      ),
    );
    this.#picture.applyQuality();
    this.#followQuality(scenery);
    const { dirX, dirZ } = route.pointAt(0);
    scenery.refreshPlants(camera.position, dirX, dirZ);
    await stage(0.85);
    await this.#picture.compileAll();
    signal.throwIfAborted();
    this.#isCompiled = true;
    await this.#picture.drawAhead((share) => report(0.85 + 0.15 * share));
    signal.throwIfAborted();
    await stage(1);
  }

  #followQuality(scenery: Scenery): void {
    this.#riders?.placeBlobs();
    scenery.setQuality(this.profile);
  }

  #placeBlob(figure: RiderFigure, isInTunnel: boolean): void {
    const sunShadow = isInTunnel ? 0 : this.#light.sun.shadow.intensity;
    placeBlobShadow(figure, this.renderer.shadowMap.enabled, sunShadow, this.#light.sunDir, this.#light.daylight);
  }

  /**
   * Distance up to which more than road and ground is drawn: at least to where fog hides half of everything. Cities
   * have no limit.
   */
  #drawnM(): number {
    if (this.world.def.city) return Infinity;
    const { fog } = this.scene;
    const fogM = fog instanceof FogExp2 && fog.density > 0 ? Math.sqrt(Math.LN2) / fog.density : Infinity;
    return Math.max(1.3 * this.profile.viewDistance, fogM);
  }
}

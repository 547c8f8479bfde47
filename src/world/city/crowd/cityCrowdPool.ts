import { Group, type Object3D, type PerspectiveCamera, type Vector3 } from "three";
import { currentQuality } from "../../quality/preset";
import type { Tier } from "../../quality/tiers";
import { createCrowd } from "../../riders/crowd/createCrowd";
import type { StandingShade } from "../../riders/crowd/footShades";
import { MovingState } from "../../riders/crowd/movingState";
import type { CrowdMember, PedestrianCrowd } from "../../riders/crowd/records";
import { personLook } from "../../scenery/people/personColors";
import type { StandingPlace } from "../placements";
import { assignCrowdSlots, type SlotLook, slotLooks } from "./crowdSlots";
import type { CityCrowd, CrowdFigure, CrowdSource } from "./records";

export interface CrowdTier {
  /** How many people are animated at once. */
  plaetze: number;
  nahM: number;
  anteil: number;
  /** Whether people in the distance walk in every frame, not only twice a second. */
  fernFluessig: boolean;
}

const crowdTiers: Readonly<Record<Tier, CrowdTier>> = {
  low: { plaetze: 15, nahM: 45, anteil: 0.6, fernFluessig: false },
  medium: { plaetze: 40, nahM: 60, anteil: 1, fernFluessig: true },
  high: { plaetze: 64, nahM: 75, anteil: 1, fernFluessig: true },
  ultra: { plaetze: 90, nahM: 90, anteil: 1, fernFluessig: true },
};
const farEveryS = 0.5;
const parkedY = -2000;
/** Distance from the camera, in metres, within which things have a soft shade around their foot. */
const shadeM = 45;

interface ShadedThings {
  shades: readonly StandingShade[];
  isShown: () => boolean;
}

/**
 * Animates a few people, those nearest the camera. They keep a small lead over others, so as not to change too often.
 */
export class CityCrowdPool implements CityCrowd {
  readonly #place = Object.assign(new Group(), { name: "city-passanten" });
  readonly #sources = new Set<CrowdSource>();
  readonly #figures: CrowdFigure[] = [];
  readonly #shaded = new Set<ShadedThings>();
  /** Shades of things and people near the camera. */
  readonly #shades: StandingShade[] = [];
  #tier: Tier = currentQuality().tier;
  #crowd: PedestrianCrowd | undefined;
  #owners: (CrowdFigure | undefined)[] = [];
  #looks: readonly SlotLook[] = [];
  #states: readonly MovingState[] = [];
  #lastS = -1;
  #farS = -1;
  #shadesS = -1;

  constructor(private readonly shirts: readonly number[]) {}

  get aktuelleStufe(): CrowdTier {
    return crowdTiers[this.#tier];
  }
  /** How many people are animated. */
  get belegt(): number {
    return this.#owners.filter(Boolean).length;
  }

  /** Resolves when people can be seen. Before a ride, that keeps its first frames from waiting for them. */
  async prepare(parent: Object3D): Promise<void> {
    await this.#ensure(parent).ready;
  }

  add(source: CrowdSource): void {
    this.#sources.add(source);
  }

  remove(source: CrowdSource): void {
    this.#sources.delete(source);
    this.#free(source);
  }

  shade(places: readonly StandingPlace[], radiusM: number, isShown: () => boolean): () => void {
    const things = { shades: places.map(({ x, y, z, s }) => ({ x, y, z, radiusM: radiusM * s })), isShown };
    this.#shaded.add(things);
    return () => {
      this.#shaded.delete(things);
    };
  }

  update(timeS: number, parent: Object3D, { position }: PerspectiveCamera): void {
    if (timeS === this.#lastS) return;
    const stepS = this.#lastS < 0 ? 0 : Math.min(0.1, Math.max(0, timeS - this.#lastS));
    this.#lastS = timeS;
    if (this.#sources.size === 0) {
      this.#place.removeFromParent();
      return;
    }
    const crowd = this.#ensure(parent);
    // If it were emptied first, the list would have to grow again in each frame.
    let count = 0;
    for (const source of this.#sources) {
      if (source.aktiv()) {
        source.bewegen(timeS);
        for (const figure of source.figuren) this.#figures[count++] = figure;
      } else {
        this.#free(source);
      }
    }
    this.#figures.length = count;
    assignCrowdSlots(this.#figures, this.#looks, this.#owners, position.x, position.z, this.aktuelleStufe.nahM);
    let isShown = false;
    for (let slot = 0; slot < this.#states.length; slot++) {
      const state = this.#states[slot];
      const owner = this.#owners[slot];
      if (owner) {
        state.follow(owner);
        isShown = true;
      } else {
        state.x = position.x;
        state.y = parkedY;
        state.z = position.z;
        state.speed = 0;
      }
    }
    const isFarDue = this.aktuelleStufe.fernFluessig || this.#farS < 0 || timeS - this.#farS > farEveryS;
    if (this.#shadesS < 0 || Math.abs(timeS - this.#shadesS) > farEveryS) {
      this.#shadesS = timeS;
      this.#findShades(position);
    }
    crowd.object.visible = isShown || this.#shades.length > 0;
    crowd.update(stepS, this.#states);
    for (let slot = 0; slot < this.#owners.length; slot++) {
      const owner = this.#owners[slot];
      if (owner) owner.isAnimated = crowd.isDrawn(slot);
    }
    if (isFarDue) this.#farS = timeS;
    for (const source of this.#sources) if (source.aktiv()) source.zeigen(isFarDue);
  }

  dispose(): void {
    this.#drop();
    this.#place.removeFromParent();
    this.#sources.clear();
    this.#shaded.clear();
  }

  #findShades({ x, z }: Readonly<Vector3>): void {
    let count = 0;
    for (const { shades, isShown } of this.#shaded) {
      if (!isShown()) continue;
      for (const shade of shades)
        if ((shade.x - x) * (shade.x - x) + (shade.z - z) * (shade.z - z) < shadeM * shadeM)
          this.#shades[count++] = shade;
    }
    this.#shades.length = count;
  }

  /** Gives back the places of a source's people, so that others can be animated. */
  #free({ figuren }: CrowdSource): void {
    for (const figure of figuren) {
      if (figure.slot >= 0) this.#owners[figure.slot] = undefined;
      figure.slot = -1;
      figure.isAnimated = false;
    }
  }

  /** Returns the crowd, and creates it first if there is none or the graphics tier has changed. */
  #ensure(parent: Object3D): PedestrianCrowd {
    const { tier } = currentQuality();
    if (tier !== this.#tier) {
      this.#drop();
      this.#tier = tier;
    }
    if (this.#place.parent !== parent) parent.add(this.#place);
    return (this.#crowd ??= this.#create());
  }

  #create(): PedestrianCrowd {
    const { plaetze } = this.aktuelleStufe;
    this.#looks = slotLooks(plaetze, this.shirts);
    this.#owners = Array.from({ length: plaetze }, () => undefined);
    this.#states = Array.from({ length: plaetze }, () => Object.assign(new MovingState(), { y: parkedY }));
    const members = this.#looks.map(({ c, coat, wave }, n): CrowdMember => {
      const { bottom, skin, hair } = personLook(n + 401);
      return {
        x: 0,
        y: parkedY,
        z: 0,
        dirRad: 0,
        speed: 0,
        phase: 0.37 * n,
        scene: "city",
        top: c,
        bottom,
        skin,
        hair,
        coat,
        clip: wave ? "Wave" : "Idle",
      };
    });
    return createCrowd(this.#place, members, "medium", { pool: "own", standing: this.#shades });
  }

  #drop(): void {
    for (const owner of this.#owners) if (owner) Object.assign(owner, { slot: -1, isAnimated: false });
    this.#owners = [];
    this.#states = [];
    this.#crowd?.dispose();
    this.#crowd = undefined;
  }
}

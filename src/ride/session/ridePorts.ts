import type { PerspectiveCamera, Scene } from "three";
import type { RideMoment } from "../../core/feedback/rideMoment";
import type { Steps } from "../../core/steps";
import type { SegmentSession } from "../../training/progress/segmentSession";
import type {
  CourseMark,
  FxFrameState,
  RideSoundInput,
  RoutePath,
  WeatherFx,
  WorldFrameState,
  WorldLayout,
} from "../../world/records";
import type { QualityLevel } from "../../world/quality/tiers";
import { detectCourseMarks } from "../../world/routes/courseMarks";
import type { BikeType } from "../../core/settings";
import type { MarkKind } from "../../core/rideEvents";
import type { RiderLook } from "../../world/riders/looks";
import type { JoinRoom } from "../online/joinRoom";
import type { PictureArea } from "../../world/view/camera/pictureShift";

export type ViewRiderKind = "self" | "ghost" | "bot" | "oncoming" | "remote";

/** The picture of a ride's world. The ride tells it what is where; it answers with pictures only. */
export interface RideWorldView {
  /** Scene and camera, for others who put things into the world. Both are null where nothing is drawn. */
  readonly scene: Scene | null;
  readonly camera: PerspectiveCamera | null;
  /** Builds the world. `progress` gets shares from 0 to 1, strictly rising. */
  build: (progress: (share: number) => void) => Promise<void>;
  /** Prepares everything that the first frame needs. */
  warmUp: () => Promise<void>;
  /** Goes on preparing beside the ride; resolves when the start can go ahead. */
  startWarmer: () => Promise<void>;
  addRider: (
    id: string,
    kind: ViewRiderKind,
    look: RiderLook,
    label?: string,
    key?: string,
    bikeType?: BikeType,
  ) => void;
  removeRider: (id: string) => void;
  setNameMarks: (marks: ReadonlyMap<string, readonly MarkKind[]>) => void;
  /** The side road that the rider is on or heading for. */
  setFocusRoute: (route: RoutePath | null) => void;
  /** Events know no side roads, and show no signs to them. */
  hideSignposts: () => void;
  /** Sets the part of the picture that the panels leave free, in which the rider is seen. */
  showIn: (area: PictureArea) => void;
  burstAt: (distM: number, lateralM: number, colour: number) => void;
  camKick: (strength: number) => void;
  weatherFx: () => WeatherFx | null;
  /** Moves the camera and draws nothing: on slow machines, several steps lie between two pictures. */
  follow: (state: WorldFrameState) => void;
  frame: (state: WorldFrameState) => void;
  dispose: () => void;
}

export interface EffectsParts extends Pick<RideWorldView, "scene" | "camera"> {
  layout: WorldLayout;
  quality: QualityLevel;
  volume: number;
  /** The system was asked for less motion. */
  movesLess: boolean;
  /** False in groups that pull the rider along. */
  isFair?: boolean;
  /** Lets the controllers vibrate. */
  vibrate: (ms: number) => void;
  onMoment: (moment: RideMoment) => void;
  onKick: (strength: number) => void;
}

/** Celebrates what happens. */
export interface RideEffects {
  readonly marks: readonly CourseMark[];
  frame: (state: FxFrameState) => void;
  /** Returns whether the effects show the moment themselves, so that no message is needed. */
  overtake: (name: string) => boolean;
  overtaken: () => void;
  dispose: () => void;
}

export interface RideSound {
  frame: (input: RideSoundInput) => void;
  dispose: () => void;
}

/** Times everybody over the course's marks, and awards the ride in the end. */
export type SegmentRace = Pick<
  SegmentSession,
  "update" | "rename" | "enrich" | "live" | "jerseys" | "ridden" | "finish"
>;
export type { LiveSegment } from "../../training/progress/segmentSession";

export interface RidePorts {
  createView: (host: HTMLElement, layout: WorldLayout, quality: QualityLevel, isAutomatic: boolean) => RideWorldView;
  createEffects: (parts: EffectsParts) => RideEffects;
  createSound: (layout: WorldLayout) => Steps<RideSound>;
  /** `isFair` is false in groups that pull the rider along: such times are nobody's best. */
  createSegments: (courseId: string, marks: readonly CourseMark[], route: RoutePath, isFair: boolean) => SegmentRace;
  /** Null without a service through which riders meet. */
  joinRoom: JoinRoom;
  /** The rider's own look, with what they have earned. */
  ownLook: () => RiderLook;
}

const noJerseys: ReadonlyMap<string, readonly MarkKind[]> = new Map();
const nothingRidden = { courseId: "", marks: 0, segs: [], jerseys: [] };

/** A quiet ride: nothing celebrates, sounds or awards. The course keeps its marks, for those who time them. */
export const quietPorts: Pick<RidePorts, "createEffects" | "createSound" | "createSegments" | "joinRoom"> = {
  createEffects: ({ layout }) => ({
    marks: detectCourseMarks(layout.route),
    frame() {},
    overtake: () => false,
    overtaken() {},
    dispose() {},
  }),
  *createSound() {
    yield;
    return { frame() {}, dispose() {} };
  },
  joinRoom: () => null,
  createSegments: () => ({
    update() {},
    rename() {},
    enrich: (moment) => moment,
    live: () => null,
    jerseys: noJerseys,
    ridden: () => nothingRidden,
    finish: () => null,
  }),
};

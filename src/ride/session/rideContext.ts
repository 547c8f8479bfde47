import type { TrainerHub } from "../../core/trainerHub";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import type { RideRecorder } from "../../training/record/rideRecorder";
import type { CameraMode, RidePhase, RouteEntry } from "../../world/records";
import type { Countdown } from "./countdown";
import type { RideHistory } from "./bestRides";
import type { ErgToggle } from "./ergToggle";
import type { EventClock } from "./eventClock";
import type { FinishRecord } from "./finishRecord";
import type { GroupResultRow } from "../../core/groupResults";
import type { RideMoment } from "../../core/feedback/rideMoment";
import type { SocialNote } from "../online/greetingRules";
import type { RidePage } from "./ridePage";
import type { RidePorts } from "./ridePorts";
import type { ToastKind } from "./rideToast";
import type { TargetSender } from "./trainerTarget";

export interface RideOptions {
  def: RouteEntry;
  laps: number;
  /** Computer riders, 0 to 8. */
  bots: number;
  ghost: boolean;
  /** Whether there are rings to ride through. */
  collect: boolean;
  quality: "auto" | 0 | 1 | 2;
  event?: EventRideInfo;
}

export interface RideParts {
  ports: RidePorts;
  hub: TrainerHub;
  recorder: RideRecorder;
  page: RidePage;
  history: RideHistory;
}

/** What the parts of a ride may use of its session. */
export interface RideContext {
  readonly host: HTMLElement;
  readonly opts: RideOptions;
  readonly parts: RideParts;
  readonly phase: RidePhase;
  readonly disposed: boolean;
  /** Whether something covers the whole world, so that it needn't be drawn. */
  readonly isCovered: boolean;
  readonly clock: EventClock;
  readonly countdown: Countdown;
  readonly sender: TargetSender;
  readonly erg: ErgToggle;
  readonly ergWatts: number | null;
  readonly camMode: CameraMode;
  readonly finish: FinishRecord | null;
  /** Seconds since the first frame, in every phase. */
  readonly wallS: number;
  /** Seconds since the start, pauses left out. */
  readonly rideS: number;
  readonly toast: (text: string, kind?: ToastKind) => void;
  readonly vibrate: (ms: number) => void;
  readonly onMoment: (moment: RideMoment) => void;
  readonly tellNote: (note: SocialNote) => void;
  /** Called when the common ride doesn't exist any more. */
  readonly cancelEvent: () => void;
  readonly onRanking: (results: readonly GroupResultRow[]) => void;
  own: <T extends { dispose(): void }>(thing: T) => T;
}

import { fastestMs, type GroupRow } from "../../online/groups/protocol/messages";
import type { StageParts } from "../session/stageParts";

/** As often as friends are heard of. */
const everyS = 0.25;

/** The rider on a road with friends from elsewhere: what they hear of the rider, the room that bikes at one spot leave each other, and the pull of a group that keeps together. */
export class AmongFriends {
  /** How much faster than the legs the group takes the rider along. */
  pull = 1;
  #sincePullS = Infinity;
  #sinceRoomS = Infinity;

  constructor(private readonly stage: StageParts) {}

  /** In every step in the saddle. */
  keepTogether(stepS: number): void {
    this.#sincePullS += stepS;
    if (this.#sincePullS < everyS) return;
    this.#sincePullS = 0;
    const {
      course,
      online,
      session: {
        opts: { event },
      },
    } = this.stage;
    this.pull = event?.together && !course.isOffMain ? online.togetherFactor(course.lapM) : 1;
  }

  /** In every step, also of a pause. */
  makeRoom(stepS: number): void {
    const { course, online, own } = this.stage;
    this.#sinceRoomS += stepS;
    if (this.#sinceRoomS < everyS || course.isOffMain) return;
    this.#sinceRoomS = 0;
    online.makeRoom({ distM: this.#lapM, lateralM: own.lateralM, speedMs: own.snapshot.speedMs });
  }

  /** Once a frame: more would only be older. */
  tell(passedS: number): void {
    this.stage.online.tell(passedS, this.#ownRow);
  }

  /** As others get to know the rider, who stands still for them before the start and in a pause. */
  readonly #ownRow = (): GroupRow => {
    const {
      own: { snapshot },
      session: { phase },
      world: { guide },
    } = this.stage;
    const moves = phase === "ride" || phase === "finish";
    // Down a pass, a group that pulls the rider along takes them beyond it.
    const speedMs = Math.min(fastestMs, snapshot.speedMs * (phase === "ride" ? this.pull : 1));
    return {
      d: this.#lapM,
      l: snapshot.lateralM,
      v: moves ? speedMs : 0,
      c: moves ? snapshot.cadenceRpm : 0,
      p: moves ? snapshot.powerW : 0,
      j: guide?.code ?? -1,
    };
  };

  /** Also where the bike rolls on beyond the line. */
  get #lapM(): number {
    const {
      own: {
        snapshot: { distM },
      },
      course: { isOffMain, lapNo, lapRoute },
      world: {
        layout: { route },
      },
    } = this.stage;
    return lapRoute.wrap(isOffMain ? distM : distM - lapNo * route.length);
  }
}

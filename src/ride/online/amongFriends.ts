import { fastestMs, type GroupRow } from "../../online/groups/protocol/messages";
import type { StageParts } from "../session/stageParts";

/** Seconds between two looks at the friends, who send their positions at the same rate. */
const everyS = 0.25;

/**
 * The rider on a road with friends from elsewhere: what they hear of the rider, the room that bikes at one spot leave
 * each other, and the pull of a group that keeps together.
 */
export class AmongFriends {
  /**
   * Factor on the rider's speed in a group that keeps together: above 1 it takes the rider along, below 1 it holds
   * back.
   */
  pull = 1;
  #sincePullS = Infinity;
  #sinceRoomS = Infinity;

  constructor(private readonly stage: StageParts) {}

  /** Updates `pull`. Called in every step in the saddle. */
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

  /** Draws friends apart who are at the same spot as each other or the rider. Called in every step, also of a pause. */
  makeRoom(stepS: number): void {
    const { course, online, own } = this.stage;
    this.#sinceRoomS += stepS;
    if (this.#sinceRoomS < everyS || course.isOffMain) return;
    this.#sinceRoomS = 0;
    online.makeRoom({ distM: this.#lapM, lateralM: own.lateralM, speedMs: own.snapshot.speedMs });
  }

  /** Tells friends where the rider is. Once a frame is enough: between two frames there is nothing newer to tell. */
  tell(passedS: number): void {
    this.stage.online.tell(passedS, this.#ownRow);
  }

  /** What friends are told of the rider, who stands still for them before the start and in a pause. */
  readonly #ownRow = (): GroupRow => {
    const {
      own: { snapshot },
      session: { phase },
      world: { guide },
    } = this.stage;
    const moves = phase === "ride" || phase === "finish";
    // Limited to the speed that others accept, which a group that pulls the rider along would exceed down a pass.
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

  /** Distance in the current lap, also where the bike rolls on beyond the finish line. */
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

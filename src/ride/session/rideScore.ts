import { formatElapsed, formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import type { Pickup } from "../../world/records";
import { BoostCharges, PickupTrack, placePickups, RingScorer } from "../course/pickups";
import type { ToastKind } from "./rideToast";

const ringPoints = 10;
const boostPoints = 25;

/** Counts rings and points of one ride. */
export class RideScore {
  readonly boost = new BoostCharges();
  readonly track: PickupTrack;
  points = 0;
  rings = 0;
  readonly #scorer = new RingScorer();

  constructor(
    readonly collects: boolean,
    totalM: number,
    lapM: number,
  ) {
    this.track = new PickupTrack(collects ? placePickups(totalM, lapM) : []);
  }

  get ringsTotal(): number {
    return this.track.pickups.filter(({ kind }) => kind === "ring").length;
  }

  collect(
    pickup: Pickup,
    distM: number,
    rideS: number,
    frameS: number,
    toast: (text: string, kind: ToastKind) => void,
  ): void {
    pickup.takenAt = frameS;
    if (pickup.kind === "boost") {
      this.points += boostPoints;
      toast(this.boost.add() ? translate("Windschatten geladen") : `+${formatNumber(boostPoints)}`, "boost");
      return;
    }
    this.points += ringPoints;
    this.rings++;
    const hits = this.#scorer.hit(pickup, distM, rideS);
    toast(
      translateFormat("Checkpoint {n} · {t}", { n: this.#scorer.count, t: formatElapsed(this.#scorer.lastSplitS) }),
      "ring",
    );
    for (const hit of hits) {
      if (hit.kind === "fastest") this.points += hit.bonus;
      toast(
        hit.kind === "fastest"
          ? translateFormat("Schnellster Abschnitt! +{n}", { n: formatNumber(hit.bonus) })
          : translateFormat("{n} Checkpoints!", { n: hit.n }),
        "award",
      );
    }
  }
}

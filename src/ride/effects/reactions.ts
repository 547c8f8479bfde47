import type { RideMoment } from "../../core/feedback/rideMoment";
import type { RideEvent } from "../../core/rideEvents";
import { formatElapsed, formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { markKindName, signedSeconds } from "../../training/progress/courseMarks";
import { momentColours } from "../../world/effects/particles/palettes";
import type { LapResult } from "../course/lapTimer";
import { cheerStrength, type BikeSound } from "./bikeSound";
import { sparksUpM } from "./eggSpots";
import type { Happening, HappeningOf } from "./happenings";
import { shortNames } from "./passedRiders";
import type { SceneFx } from "./sceneFx";

export interface MomentText extends Pick<RideMoment, "kind" | "title" | "tier"> {
  sub?: string;
  /** The rider knows this kind of moment from earlier in the ride: it is shown, but controllers don't vibrate. */
  isKnown?: boolean;
}

export interface Reaction<H> {
  event?: (happened: H) => RideEvent;
  moment?: (happened: H) => MomentText | null;
  /** The world celebrates even without a moment on the screen, or when the last moment of its kind was too recent. */
  isAlwaysFestive?: true;
  /** `strength` is how strongly the world celebrates, 0 for riders who want none of it. */
  sound?: (bike: BikeSound, happened: H, strength: number) => void;
  /** Celebration in the world, left out for riders who want none. */
  scene?: (scene: SceneFx, happened: H, strength: number) => void;
  /** Sparks that everybody sees, also riders who want no celebrations. */
  sparks?: (scene: SceneFx, happened: H) => void;
}

const { gold, teal, violet, white, draft, boost, pickup, sky } = momentColours;

/** Joins the parts that aren't empty with dots. The non-breaking space keeps a dot from beginning a new line. */
const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join("\u00a0· ");

/** Whether the rider has now found every surprise of the course, which must have more than two. */
const isComplete = ({ n, of }: HappeningOf<"egg">) => n === of && of > 2;

/** What each thing that happens in a ride sets off: a ride event, a moment on the screen, sound and effects. */
export const reactions: { readonly [Type in Happening["type"]]: Reaction<HappeningOf<Type>> } = {
  count: {
    event: ({ n }) => ({ kind: "countdown", n }),
    sound: (bike) => bike.beep(false),
  },
  go: {
    event: () => ({ kind: "go" }),
    sound: (bike) => bike.beep(true),
  },
  shift: {
    sound: (bike, { up }) => bike.shift(up),
  },
  ring: {
    event: () => ({ kind: "pickup", big: false }),
    sound: (bike) => bike.chime(false),
  },
  charge: {
    event: () => ({ kind: "pickup", big: true }),
    sound: (bike) => bike.chime(true),
  },
  boost: {
    event: () => ({ kind: "boost" }),
    isAlwaysFestive: true,
    sound: (bike) => bike.whoosh(),
    scene: (scene, _, strength) => scene.trail(boost, 4, strength),
  },
  startAhead: {
    sparks: (scene, { mark }) => scene.archSparks(mark.startM, momentColours[mark.kind], 22),
  },
  endAhead: {
    isAlwaysFestive: true,
    sparks: (scene, { mark }) => scene.archSparks(mark.endM, momentColours[mark.kind], 45),
    scene: (scene, { mark }, strength) => scene.archConfetti(mark.endM, strength),
  },
  lineAhead: {
    isAlwaysFestive: true,
    scene: (scene, _, strength) => scene.lineConfetti(strength),
  },
  markStart: {
    event: ({ mark }) => ({ kind: "markStart", mark: mark.kind }),
    sound: (bike, { mark }) => (mark.kind === "kom" ? bike.bell(false) : bike.beep(true)),
  },
  markEnd: {
    event: ({ mark, timeS, gainS }) => ({ kind: "markEnd", mark: mark.kind, timeS, best: gainS === null || gainS < 0 }),
    moment: ({ mark, timeS, gainS }) => ({
      kind: mark.kind,
      title: markKindName(mark.kind),
      sub: joined(formatElapsed(timeS), gainS === null ? "" : signedSeconds(gainS)),
      tier: 2,
    }),
    isAlwaysFestive: true,
    sound: (bike, { mark }) => bike.cheer(cheerStrength(mark.kind)),
    scene(scene, { mark, gainS }, strength) {
      const isFaster = gainS !== null && gainS < 0;
      scene.pulseAt(mark.endM, isFaster ? gold : momentColours[mark.kind], strength);
      if (isFaster) scene.trail(gold, 3, strength);
    },
  },
  egg: {
    event: () => ({ kind: "egg" }),
    moment(found) {
      const { n, of, isSoonAfter } = found;
      const tier = isComplete(found) ? 2 : isSoonAfter ? 0 : undefined;
      return {
        kind: "egg",
        title: translate("Überraschung entdeckt!"),
        sub: translateFormat("{n} von {m}", { n, m: of }),
        ...(tier !== undefined && { tier }),
      };
    },
    isAlwaysFestive: true,
    sound(bike, found) {
      bike.sparkle();
      if (isComplete(found)) bike.chime(true);
    },
    scene(scene, found, strength) {
      const { egg } = found;
      const { x, z } = egg.now?.() ?? egg;
      for (const colour of [violet, white, violet]) scene.sparksAt(x, egg.y + sparksUpM, z, colour, 30 * strength, 3.5);
      if (!isComplete(found)) return scene.pulse(violet, 0.6 * strength);
      scene.pulse(gold, strength);
      scene.trail(gold, 3, strength);
    },
  },
  lastLap: {
    event: () => ({ kind: "lastLap" }),
    moment: () => ({ kind: "lastLap", title: translate("Letzte Runde") }),
    sound: (bike) => bike.bell(true),
  },
  lead: {
    event: () => ({ kind: "aheadOfBest" }),
    moment: ({ byS }) => ({
      kind: "ahead",
      title: translate("Vor der Bestzeit!"),
      sub: translateFormat("{s} s schneller", { s: formatNumber(byS, 1) }),
    }),
    sound: (bike) => bike.chime(true),
    scene(scene, _, strength) {
      scene.pulse(teal, 0.6 * strength);
      scene.trail(teal, 4, strength);
      scene.ghostSparks(teal, 40 * strength, 3);
      scene.ghostSparks(white, 16 * strength, 2.2);
    },
  },
  lap: {
    event: ({ lap: { n, timeS, record } }) => ({ kind: "lap", n, timeS, record }),
    moment: ({ lap }) => lapMoment(lap),
    sound: (bike, { lap }, strength) => {
      if (lap.record === "all" && strength > 0) bike.chime(true);
    },
    scene(scene, { lap: { record } }, strength) {
      if (record === "ride") scene.pulse(teal, 0.6 * strength);
      if (record !== "all") return;
      scene.pulse(gold, strength);
      scene.trail(gold, 3, strength);
    },
  },
  draft: {
    event: () => ({ kind: "draftFound" }),
    moment: ({ isFirst }) => ({
      kind: "draft",
      title: translate("Im Windschatten"),
      ...(isFirst ? { sub: translate("Spart Kraft") } : { isKnown: true }),
    }),
    scene(scene, _, strength) {
      scene.sparks(draft, 14 * strength, 2, 1.2);
      scene.trail(draft, 3, 0.7 * strength);
    },
  },
  fork: {
    moment: ({ road: { label, length } }) => ({
      kind: "fork",
      title: translate("Abzweig gewählt"),
      sub: joined(label, translateFormat("Runde: {km} km", { km: formatNumber(length / 1000, 1) })),
    }),
    scene(scene, { road, distM }, strength) {
      scene.lightUp(road, distM, sky);
      scene.sparks(sky, 18 * strength, 2.5);
    },
  },
  passed: {
    moment: ({ names }) => ({ kind: "overtake", title: translate("Überholt!"), sub: shortNames(names) }),
    scene(scene, { names }, strength) {
      scene.sparks(pickup, 10 * Math.min(2, names.length) * strength, 2);
      scene.trail(pickup, 1.6, 0.7 * strength);
    },
  },
  end: {
    event: ({ best, early }) => ({ kind: "finish", best, early }),
  },
  points: {
    event: ({ n }) => ({ kind: "points", n }),
  },
  finish: {
    moment: ({ best, timeS }) =>
      best ? { kind: "best", title: translate("Neue Bestzeit!"), sub: formatElapsed(timeS) } : null,
    isAlwaysFestive: true,
    sound(bike, { best }) {
      bike.cheer(cheerStrength(best ? "best" : "finish"));
      bike.fanfare(best);
    },
    scene: (scene, { best, levelUp }, strength) => scene.finale(best, levelUp, strength),
  },
};

function lapMoment({ n, timeS, record, prevBestS }: LapResult): MomentText {
  const clock = formatElapsed(timeS);
  if (record === "all")
    return {
      kind: "lapRecord",
      title: translate("Rundenrekord!"),
      sub: joined(clock, prevBestS === null ? "" : signedSeconds(timeS - prevBestS)),
    };
  if (record === "ride") return { kind: "lapRecord", title: translate("Schnellste Runde"), sub: clock, tier: 1 };
  return { kind: "lap", title: translateFormat("Runde {n}", { n }), sub: clock };
}

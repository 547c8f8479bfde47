import { BikeSoundSynth } from "../../audio/bike/bikeSoundSynth";
import { RideSoundDirector } from "../../audio/ride/rideSoundDirector";
import { groupServiceUrl } from "../../core/groupService";
import { loadSettings } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";
import { GroupRideSocket } from "../../online/groups/live/groupRideSocket";
import { progressStore } from "../../training/progress/progressStore";
import { riderLook } from "../../training/progress/cosmetics";
import { SegmentSession } from "../../training/progress/segmentSession";
import { fullWorld } from "../../world/fullWorld";
import { currentQuality } from "../../world/quality/preset";
import { lookWithPattern } from "../../world/riders/looks";
import { WorldView } from "../../world/view/worldView";
import { EffectsDirector } from "../effects/effectsDirector";
import type { SessionParts } from "./useRideSession";

/** Parts that a real ride works with. Tests pass their own. */
export const worldParts: SessionParts = {
  ports: {
    createView: (host, layout, level, isAuto) =>
      new WorldView(host, layout, { level, isAuto, settings: loadSettings(), providers: fullWorld }),
    createEffects: (parts) => new EffectsDirector(parts, () => new BikeSoundSynth()),
    createSound: (layout) => RideSoundDirector.steps(layout, { hub: trainerHub, tier: currentQuality().tier }),
    createSegments: (courseId, marks, { length, loop }, isFair) =>
      new SegmentSession(courseId, marks, length, loop, progressStore, isFair),
    joinRoom(room, name, handlers, bikeType) {
      const address = groupServiceUrl();
      return address ? new GroupRideSocket(address, room, name, handlers, bikeType) : null;
    },
    ownLook() {
      const { colors, pattern } = riderLook(progressStore.data.cosmetics.chosen, progressStore.level.level);
      return lookWithPattern(colors, pattern);
    },
  },
};

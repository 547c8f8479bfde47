import { AmbiencePlayer } from "../../src/audio/ambience/ambiencePlayer";
import { BikeSoundSynth } from "../../src/audio/bike/bikeSoundSynth";
import { CompanionSounds } from "../../src/audio/ride/companionSounds";
import { CuePlayer } from "../../src/audio/ride/cues/cuePlayer";
import type { SoundKit, SoundPart } from "../../src/audio/ride/soundKit";
import { CitySoundscape } from "../../src/audio/city/citySoundscape";
import { Emitter } from "../../src/core/emitter";
import { RideEventBus } from "../../src/core/rideEvents";
import { groundOf } from "../../src/ride/effects/bikeGround";
import type { Happening } from "../../src/ride/effects/happenings";
import { type Reaction, reactions } from "../../src/ride/effects/reactions";
import type { UnlockEvent } from "../../src/training/progress/progressStore";
import type { WorldLayout } from "../../src/world/records";
import type { Moment } from "./moments";

interface Source extends SoundPart {
  /** Resolves when the source is ready: only then does a recording begin. */
  built?: Promise<unknown>;
  tell?: (moment: Moment) => void;
}

const reactionTo = (happened: Happening) => reactions[happened.type] as Reaction<Happening>;

/** Everything that sounds in a ride, by name: a recording plays them together and each alone. */
export const sources: Readonly<Record<string, (kit: SoundKit, layout: WorldLayout) => Source>> = {
  bike({ mix, random }, layout) {
    const synth = new BikeSoundSynth(mix, random);
    const ground = groundOf(layout);
    return {
      built: synth.built,
      frame({ dt, speedMs, cadenceRpm, powerW, mainM, fxVolume, wet, brake, phase }) {
        synth.update(dt, {
          ...ground.at(mainM, false),
          speedMs,
          cadenceRpm,
          powerW,
          draft: 0,
          volume: fxVolume,
          rolling: phase === "ride" || phase === "finish",
          wet,
          brake,
        });
      },
      tell({ happened, burstInS }) {
        if (happened) reactionTo(happened).sound?.(synth, happened, 1);
        if (burstInS !== undefined) synth.firework(burstInS);
      },
      dispose: () => synth.dispose(),
    };
  },
  ambience: (kit, layout) => new AmbiencePlayer(layout, kit),
  riders: (kit) => new CompanionSounds(kit),
  city: (kit, layout) => new CitySoundscape(layout, kit),
  cues(kit) {
    const [events, unlocked] = [new RideEventBus(), new Emitter<UnlockEvent>()];
    const player = new CuePlayer(kit, { events, unlocked });
    return {
      frame: (state) => player.frame(state),
      tell({ happened, event = happened && reactionTo(happened).event?.(happened), unlocks }) {
        if (event) events.emit(event);
        if (unlocks) unlocked.emit({ type: unlocks } as UnlockEvent);
      },
      dispose: () => player.dispose(),
    };
  },
  /** Streamed in a ride, which a recording can't do. */
  music({ mix, bank }) {
    const play = (buffer: AudioBuffer | null) => {
      const piece = new AudioBufferSourceNode(mix.ctx, { buffer, loop: true });
      piece.connect(mix.input("music"));
      piece.start(0, 8);
    };
    return { built: bank.load("so_music_ride_01").then(play), frame() {}, dispose() {} };
  },
};

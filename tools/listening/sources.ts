import { AmbiencePlayer } from "../../src/audio/ambience/ambiencePlayer";
import { BikeSoundSynth } from "../../src/audio/bike/bikeSoundSynth";
import { CompanionSounds } from "../../src/audio/ride/companionSounds";
import type { SoundKit, SoundPart } from "../../src/audio/ride/soundKit";
import { CitySoundscape } from "../../src/audio/city/citySoundscape";
import { groundOf } from "../../src/ride/effects/bikeGround";
import type { WorldLayout } from "../../src/world/records";

interface Source extends SoundPart {
  /** A recording begins when everything is there. */
  built?: Promise<unknown>;
}

/** Everything that sounds in a ride, by name: a recording plays them together and each alone. */
export const sources: Readonly<Record<string, (kit: SoundKit, layout: WorldLayout) => Source>> = {
  bike({ mix, random }, layout) {
    const synth = new BikeSoundSynth(mix, random);
    const ground = groundOf(layout);
    return {
      built: synth.built,
      frame({ dt, speedMs, cadenceRpm, powerW, mainM, fxVolume, wet, brake, phase }) {
        synth.update(dt, { ...ground.at(mainM, false), speedMs, cadenceRpm, powerW, draft: 0, volume: fxVolume, rolling: phase === "ride", wet, brake });
      },
      dispose: () => synth.dispose(),
    };
  },
  ambience: (kit, layout) => new AmbiencePlayer(layout, kit),
  riders: (kit) => new CompanionSounds(kit),
  city: (kit, layout) => new CitySoundscape(layout, kit),
};

import { getSoundMixer } from "../../mixer/soundMixer";
import { openSoundKit } from "../soundKit";
import { CuePlayer } from "./cuePlayer";

/** Plays cues for the events of a ride that makes no other sound. Returns a function that ends this. */
export function playCuesAlone(volume: number, mix = getSoundMixer()): () => void {
  if (!mix) return () => {};
  mix.acquire();
  mix.setVolumes({ fx: volume, ambient: 0, music: 0 });
  mix.setPaused(false);
  mix.tick();
  const cues = new CuePlayer(openSoundKit(mix));
  cues.frame({ phase: "ride" });
  return () => {
    cues.dispose();
    mix.release();
  };
}

import { MusicPlayer, type MusicPlayerDeps } from "./musicPlayer";

/** The music file, imported by pattern so that the build works without it. */
const files = import.meta.glob<string>("/assets/music/tarnwell-horizon-loop.ogg", {
  query: "?url",
  import: "default",
  eager: true,
});

function createContext(): AudioContext | null {
  // At the file's own rate, nothing is resampled at the seam of the loop.
  for (const options of [{ sampleRate: 44_100 }, {}]) {
    try {
      return new AudioContext({ latencyHint: "playback", ...options });
    } catch (error) {
      console.warn(
        options.sampleRate ? "Musik: kein AudioContext mit 44,1 kHz, Standardrate" : "Musik: kein AudioContext",
        error,
      );
    }
  }
  return null;
}

async function load(): Promise<ArrayBuffer> {
  const [address] = Object.values(files);
  if (!address) throw new Error("keine Datei");
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  return reply.arrayBuffer();
}

const musicPlayerDeps: MusicPlayerDeps = {
  createContext,
  load,
  setTimer: (run, ms) => window.setTimeout(run, ms),
  clearTimer: (timer) => window.clearTimeout(timer),
  warn: (message, error) => console.warn(message, error),
};

let player: MusicPlayer | undefined;

/** Player of the music outside of rides and games. Made on first use; undefined outside of a page. */
export function menuMusic(): MusicPlayer | undefined {
  if (typeof window === "undefined") return undefined;
  return (player ??= create());
}

/** Makes the player, which follows the page for as long as the program runs. */
function create(): MusicPlayer {
  const made = new MusicPlayer(musicPlayerDeps);
  const followPage = () => made.setHidden(document.hidden);
  followPage();
  document.addEventListener("visibilitychange", followPage);
  // A touch counts as a press only once the finger is lifted.
  for (const type of ["pointerdown", "pointerup", "keydown"])
    addEventListener(type, () => made.release(), { capture: true });
  return made;
}

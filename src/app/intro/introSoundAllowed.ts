import { registerPlugin } from "@capacitor/core";
import { isNative } from "../../core/platform";

interface TarnwellIntro {
  soundAllowed: () => Promise<{ allowed: boolean }>;
}

/** Whether the intro may make a sound. A phone may be set to silent, which only the Android app can tell. */
export async function introSoundAllowed(): Promise<boolean> {
  if (!isNative()) return true;
  try {
    const { allowed } = await registerPlugin<TarnwellIntro>("TarnwellIntro").soundAllowed();
    return allowed === true;
  } catch (error) {
    console.warn("TarnwellIntro.soundAllowed", error);
    return false;
  }
}

import { useSyncExternalStore } from "react";
import { trainerHub } from "../../core/trainerHub";
import { useMediaQuery } from "../../ui/useMediaQuery";
import black from "./art/kompatibel-schwarz.svg";
import white from "./art/kompatibel-weiss.svg";

const listen = (notify: () => void) => trainerHub.onChange.on(notify);
const chosenTheme = () => trainerHub.settings.theme;

/** Strava's logo, in white or black letters as the theme needs it. */
export function StravaBadge() {
  const theme = useSyncExternalStore(listen, chosenTheme, chosenTheme);
  const isNight = useMediaQuery("(prefers-color-scheme: dark)");
  const isDark = theme === "dark" || (theme === "system" && isNight);
  return (
    <img
      className="strava-badge"
      src={isDark ? white : black}
      width={437}
      height={37}
      alt="Compatible with Strava"
      draggable={false}
    />
  );
}

import { illustrationUrl } from "./illustrations";

/** The landscape behind a screen, in the dark theme only. */
export function AppBackdrop() {
  const url = illustrationUrl("hintergrund/app");
  return url && <div className="illu-backdrop" aria-hidden="true" style={{ backgroundImage: `url("${url}")` }} />;
}

import { Capacitor } from "@capacitor/core";

/** Inside the Android app; false in the browser and in the desktop program. */
export function isNative(): boolean {
  return Capacitor.isNativePlatform();
}

/**
 * Address of a file that ships with the program, such as "assets/world/…": always from the build's own root, because
 * the address bar may show another folder, such as that of an invitation.
 */
export function programUrl(path: string): string {
  return import.meta.env.BASE_URL + path;
}

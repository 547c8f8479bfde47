import { Capacitor } from "@capacitor/core";

/** Inside the Android app; false in the browser and in the desktop program. */
export function isNative(): boolean {
  return Capacitor.isNativePlatform();
}

/** Address of a file that ships with the program, given from the build's own root ("assets/world/…"). The address bar may show another folder, such as that of an invitation. */
export function programUrl(path: string): string {
  return new URL(import.meta.env.BASE_URL + path, globalThis.location?.origin).href;
}

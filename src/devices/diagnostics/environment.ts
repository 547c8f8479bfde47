export type Browser = "app" | "brave" | "edge" | "opera" | "samsung" | "firefox" | "chrome" | "safari" | "other";
export type System = "ios" | "android" | "windows" | "mac" | "linux" | "other";

export interface Environment {
  browser: Browser;
  os: System;
  /** `ok`, or the reason why Bluetooth can't be used. */
  bluetooth: "ok" | "ios" | "firefox" | "safari" | "flag" | "none" | "insecure";
}

export const browserNames: Readonly<Record<Browser, string>> = {
  chrome: "Chrome",
  edge: "Edge",
  opera: "Opera",
  samsung: "Samsung Internet",
  brave: "Brave",
  firefox: "Firefox",
  safari: "Safari",
  app: "App",
  other: "Browser",
};
export const osNames: Readonly<Record<System, string>> = {
  windows: "Windows",
  android: "Android",
  ios: "iOS",
  mac: "macOS",
  linux: "Linux",
  other: "",
};

/** Patterns in the user agent. The first match counts, since most browsers also name those that they descend from. */
const browserTokens: readonly [RegExp, Browser][] = [
  [/Edg\//, "edge"],
  [/OPR\//, "opera"],
  [/SamsungBrowser/, "samsung"],
  [/Firefox\/|FxiOS/, "firefox"],
  [/Chrome\/|CriOS/, "chrome"],
  [/Safari\//, "safari"],
];
const systemTokens: readonly [RegExp, System][] = [
  [/iPad|iPhone|iPod/, "ios"],
  [/Android/, "android"],
  [/Windows/, "windows"],
  [/Macintosh|Mac OS X/, "mac"],
  [/Linux|CrOS/, "linux"],
];

export interface PageFacts {
  userAgent: string;
  touchPoints: number;
  hasBluetooth: boolean;
  isSecure: boolean;
  isAndroidApp: boolean;
  isBrave: boolean;
}

export function detectEnvironment({
  userAgent,
  touchPoints,
  hasBluetooth,
  isSecure,
  isAndroidApp,
  isBrave,
}: PageFacts): Environment {
  const first = <T>(tokens: readonly [RegExp, T][]) => tokens.find(([token]) => token.test(userAgent))?.[1];
  // An iPad calls itself a Macintosh, but no Mac has a touch screen.
  const os = userAgent.includes("Macintosh") && touchPoints > 1 ? "ios" : (first(systemTokens) ?? "other");
  const browser =
    isAndroidApp || userAgent.includes("Electron/") ? "app" : isBrave ? "brave" : (first(browserTokens) ?? "other");
  return { browser, os, bluetooth: bluetoothOf(browser, os) };

  function bluetoothOf(page: Browser, system: System): Environment["bluetooth"] {
    if (isAndroidApp) return "ok";
    if (system === "ios") return hasBluetooth ? "ok" : "ios";
    if (!isSecure) return "insecure";
    if (hasBluetooth) return "ok";
    if (page === "firefox" || page === "safari") return page;
    return page === "brave" || system === "linux" ? "flag" : "none";
  }
}

export function currentEnvironment(isAndroidApp: boolean): Environment {
  const navigator: Navigator | undefined = globalThis.navigator;
  return detectEnvironment({
    userAgent: navigator?.userAgent ?? "",
    touchPoints: navigator?.maxTouchPoints ?? 0,
    hasBluetooth: Boolean(navigator?.bluetooth),
    isSecure: globalThis.isSecureContext ?? true,
    isAndroidApp,
    isBrave: Boolean(navigator && "brave" in navigator),
  });
}

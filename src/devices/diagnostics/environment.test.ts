import { expect, it } from "vitest";
import { detectEnvironment, type PageFacts } from "./environment";

const chrome = "Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/156.0.0.0 Safari/537.36";
const windows = chrome.replace("X11; Linux x86_64", "Windows NT 10.0; Win64; x64");
const firefox = "Mozilla/5.0 (Windows NT 10.0; rv:140.0) Gecko/20100101 Firefox/140.0";
const safari =
  "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/19.0 Safari/605.1.15";
const android = chrome.replace("X11; Linux x86_64", "Linux; Android 16");

it.each<{ page: string; facts: Partial<PageFacts>; found: string }>([
  { page: "Chrome on Linux without the flag", facts: { userAgent: chrome }, found: "chrome linux flag" },
  { page: "Chrome on Windows", facts: { userAgent: windows, hasBluetooth: true }, found: "chrome windows ok" },
  { page: "Brave on Windows", facts: { userAgent: windows, isBrave: true }, found: "brave windows flag" },
  { page: "Edge", facts: { userAgent: `${windows} Edg/156.0`, hasBluetooth: true }, found: "edge windows ok" },
  { page: "Opera without Bluetooth", facts: { userAgent: `${windows} OPR/120.0` }, found: "opera windows none" },
  { page: "Firefox", facts: { userAgent: firefox }, found: "firefox windows firefox" },
  {
    page: "Firefox on an insecure address",
    facts: { userAgent: firefox, isSecure: false },
    found: "firefox windows insecure",
  },
  { page: "Safari on a Mac", facts: { userAgent: safari }, found: "safari mac safari" },
  {
    page: "an iPad that calls itself a Mac, on an insecure address",
    facts: { userAgent: safari, touchPoints: 5, isSecure: false },
    found: "safari ios ios",
  },
  {
    page: "an iPad with a Bluetooth browser",
    facts: { userAgent: safari, touchPoints: 5, hasBluetooth: true },
    found: "safari ios ok",
  },
  {
    page: "the Android app",
    facts: { userAgent: android, isAndroidApp: true, isSecure: false },
    found: "app android ok",
  },
  {
    page: "the desktop program",
    facts: { userAgent: windows.replace("Safari", "Electron/40.0.0 Safari"), hasBluetooth: true },
    found: "app windows ok",
  },
])("$page: $found", ({ facts, found }) => {
  const { browser, os, bluetooth } = detectEnvironment({
    userAgent: "",
    touchPoints: 0,
    hasBluetooth: false,
    isSecure: true,
    isAndroidApp: false,
    isBrave: false,
    ...facts,
  });
  expect(`${browser} ${os} ${bluetooth}`).toBe(found);
});

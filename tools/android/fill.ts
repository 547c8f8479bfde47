// Puts the built program into the Android project, with what its bridge reads at the start: npm run android
import { appendFileSync, readFileSync, writeFileSync } from "node:fs";
import { cp, rm } from "node:fs/promises";
import { accountBaseUrl } from "../../src/account/client/serviceAddress";
import { withAppPolicy } from "../../src/core/appPolicy";
import { bridgePackages } from "./bridgePackages";

const main = "android/app/src/main";
const assets = `${main}/assets`;
const page = `${assets}/public`;

/** Licences of parts of the app that no build of the page lists. */
const licences = {
  "@capacitor/android (MIT)": "node_modules/@capacitor/android/LICENSE",
  "AndroidX, Apache Cordova, Kotlin (Apache-2.0)": "android/licences/Apache-2.0.txt",
};

const siteHost = new URL(accountBaseUrl("android", import.meta.env.VITE_ACCOUNT_SERVICE)).hostname;

const config = {
  appId: "app.tarnwell",
  appName: "Tarnwell",
  // Background of the first picture.
  backgroundColor: "#01141d",
  // The bridge would log all that the page asks for, passwords too.
  loggingBehavior: "none",
  // The first version that knows URL.canParse.
  android: { minWebViewVersion: 120 },
  server: { errorPath: "old-webview.html" },
  plugins: {
    // Gradle reads it for the links that open the app.
    TarnwellLink: { siteHost },
    // The page itself asks to cover the whole screen, but only once it has loaded: until then, light strips would stand
    // above and below the first picture.
    SystemBars: { initialViewportFitValueHint: "cover" },
  },
};

// Not with rmSync and cpSync: on Windows, below a folder like "Jörg", some versions of Node end there without a word,
// or leave the old files.
await rm(assets, { recursive: true, force: true });
await cp("dist/host", page, { recursive: true });
writeFileSync(`${page}/index.html`, withAppPolicy(readFileSync(`${page}/index.html`, "utf8")));
await cp("android/pages", page, { recursive: true });
for (const [name, file] of Object.entries(licences))
  appendFileSync(`${page}/licences.txt`, `\n## ${name}\n\n${readFileSync(file, "utf8").trim()}\n`);
writeJson("capacitor.config.json", config);
writeJson(
  "capacitor.plugins.json",
  bridgePackages().flatMap(({ name, classes }) => classes.map((classpath) => ({ pkg: name, classpath }))),
);
// Android scales these pictures for other screens.
await copyPicture("android-icon", "drawable-xxxhdpi/icon");
await copyPicture("android-start", "drawable-xxhdpi/start");
console.log(
  `The program is in android/ now, and takes invitations from ${siteHost}. Open that folder in Android Studio and press "Run".`,
);

function writeJson(name: string, value: unknown): void {
  writeFileSync(`${assets}/${name}`, `${JSON.stringify(value, null, 2)}\n`);
}

function copyPicture(icon: string, drawable: string): Promise<void> {
  return cp(`assets/icons/${icon}.webp`, `${main}/res/${drawable}.webp`);
}

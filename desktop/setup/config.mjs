// How electron-builder makes the setup program.
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { windowsIcon } from "./icon.mjs";

const root = join(import.meta.dirname, "../..");
const { version, devDependencies } = JSON.parse(readFileSync(join(root, "package.json"), "utf8"));
const output = join(root, "dist/setup");

export default async () => {
  mkdirSync(output, { recursive: true });
  const icon = join(output, "icon.ico");
  writeFileSync(icon, await windowsIcon(join(root, "assets/icons/icon-512.png")));
  return {
    appId: "app.tarnwell",
    electronVersion: devDependencies.electron,
    electronLanguages: ["de", "en-US"],
    npmRebuild: false,
    publish: null,
    directories: { output },
    extraMetadata: { version, main: "desktop/main.cjs" },
    files: ["package.json", ...["desktop", "host"].map((to) => ({ from: join(root, "dist", to), to }))],
    electronFuses: {
      runAsNode: false,
      enableNodeOptionsEnvironmentVariable: false,
      enableNodeCliInspectArguments: false,
      grantFileProtocolExtraPrivileges: false,
      enableCookieEncryption: true,
      enableEmbeddedAsarIntegrityValidation: true,
      onlyLoadAppFromAsar: true,
    },
    win: { icon, target: { target: "nsis", arch: "x64" } },
    nsis: { include: join(import.meta.dirname, "links.nsh"), artifactName: "Tarnwell-Setup-${version}.${ext}" },
  };
};

import { spawnSync } from "node:child_process";
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, dirname, join, resolve } from "node:path";
import { phoneClasses } from "./phoneClasses";

const bridge = "node_modules/@capacitor/android/capacitor/src/main/java";
const ours = "android/app/src/main/java";
/** Options for a Java program that only lives for a second, and needn't get faster meanwhile. */
const quickly = ["-J-XX:TieredStopAtLevel=1", "-J-XX:+UseSerialGC", "-J-Xshare:auto"];

export const hasJavaCompiler = (): boolean => spawnSync("javac", ["-version"]).status === 0;

/**
 * Returns the compiler's errors in the app's Java. Compiles it with the bridge's own sources, but without Android: its
 * classes are empty here, unless our Java uses them. So errors in the bridge mean nothing, and those in our files are
 * faults. `more` are further files of ours.
 */
export function javaFaults(more: Readonly<Record<string, string>> = {}): string[] {
  const folder = mkdtempSync(join(tmpdir(), "tarnwell-java-"));
  try {
    const sources = {
      ...Object.fromEntries(javaFiles(ours).map((file) => [file, readFileSync(join(ours, file), "utf8")])),
      ...more,
    };
    const files = Object.entries(sources).map(([name, text]) => put(folder, name, text));
    const phone = join(folder, "phone");
    for (const [name, declaration] of Object.entries({ ...emptyClasses(), ...phoneClasses })) {
      put(
        phone,
        `${name.replaceAll(".", "/")}.java`,
        `package ${name.replace(/\.\w+$/, "")};\npublic ${declaration}\n`,
      );
    }
    const paths = ["-sourcepath", [phone, resolve(bridge)].join(delimiter), "-d", folder];
    const options = [...quickly, "-proc:none", "-implicit:none", "-nowarn", "-Xmaxerrs", "100000", ...paths];
    const { error, stderr } = spawnSync("javac", [...options, ...files], { encoding: "utf8", maxBuffer: 1e8 });
    if (error) throw error;
    return stderr
      .split("\n")
      .filter((line) => files.some((file) => line.startsWith(file)))
      .map((line) => line.slice(folder.length + 1));
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/** Empty classes for all that the bridge or our Java imports and doesn't bring. */
function emptyClasses(): Record<string, string> {
  const imports = [bridge, ours].flatMap((folder) =>
    javaFiles(folder).flatMap((file) => [
      ...readFileSync(join(folder, file), "utf8").matchAll(
        /^import (?!java\.|com\.getcapacitor\.|static )([\w.]+)\.(\w+);/gm,
      ),
    ]),
  );
  return Object.fromEntries(
    imports.map(([, home, name]) => [
      `${home}.${name}`,
      `${home.endsWith(".annotation") ? "@interface" : "class"} ${name} {}`,
    ]),
  );
}

const javaFiles = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: "utf8" }).filter((file) => file.endsWith(".java"));

function put(folder: string, name: string, text: string): string {
  const file = join(folder, name);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
  return file;
}

import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";

export interface BridgePackage {
  name: string;
  classes: string[];
}

/** The program's packages that have native code for Android, with the classes by which the app's bridge finds them. */
export function bridgePackages(): BridgePackage[] {
  const { dependencies } = readJson("package.json") as { dependencies: Record<string, string> };
  return Object.keys(dependencies).flatMap((name) => {
    const folder = join("node_modules", name);
    const { capacitor } = readJson(join(folder, "package.json")) as { capacitor?: { android?: { src: string } } };
    return capacitor?.android ? [{ name, classes: pluginClasses(join(folder, capacitor.android.src)) }] : [];
  });
}

function pluginClasses(folder: string): string[] {
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" }).filter((file) =>
    /src.main.*\.(java|kt)$/.test(file),
  );
  return files.flatMap((file) => {
    const text = readFileSync(join(folder, file), "utf8");
    const [, home] = /^package ([\w.]+)/m.exec(text) ?? [];
    const [, name] = /^@CapacitorPlugin\b[^]*?\bclass (\w+)/m.exec(text) ?? [];
    return home && name ? [`${home}.${name}`] : [];
  });
}

const readJson = (file: string): unknown => JSON.parse(readFileSync(file, "utf8"));

import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { readSources } from "../imports.mjs";
import { bridgePackages } from "./bridgePackages";
import { hasJavaCompiler, javaFaults } from "./javaFaults";

const java = (name: string) => readFileSync(`android/app/src/main/java/app/tarnwell/${name}.java`, "utf8");

it("the app's Java fits the bridge", ({ skip }) => {
  if (!hasJavaCompiler()) {
    console.warn("The Android app's Java isn't checked: that needs a JDK.");
    skip();
  }
  // Without a fault to find, silence would prove nothing.
  const planted =
    "package app.tarnwell;\nclass Planted extends TarnwellIntro { Object fault = getContext().getNothing(); }";
  expect(javaFaults({ "Planted.java": planted })).toEqual(["Planted.java:2: error: cannot find symbol"]);
});

it("whatever the page asks the phone for has its class, its methods and its events there", () => {
  const wanted = Object.values(readSources()).flatMap((text) =>
    [...text.matchAll(/registerPlugin<(\w+)>\("(\w+)"\)/g)].map(([, type, name]) => {
      const [, members = ""] = new RegExp(`interface ${type} \\{([^]*?)\\}(\\n|$)`).exec(text) ?? [];
      const methods = [...members.matchAll(/(?:^|\n|; ) *(\w+)(?:: )?\(/g)].map(([, method]) => method);
      const events = [...members.matchAll(/addListener\(event: "(\w+)"/g)].map(([, event]) => event);
      return { name, methods: methods.filter((method) => method !== "addListener"), events };
    }),
  );
  const plugins = [...java("MainActivity").matchAll(/ registerPlugin\((\w+)\.class\)/g)].map(([, name]) => {
    const text = java(name);
    const methods = [...text.matchAll(/@PluginMethod\s+public void (\w+)\(PluginCall /g)].map(([, method]) => method);
    const events = [...text.matchAll(/notifyListeners\("(\w+)"/g)].map(([, event]) => event);
    return { name: /@CapacitorPlugin\(name = "(\w+)"\)/.exec(text)?.[1], methods, events };
  });
  expect(wanted.find(({ name }) => name === "TarnwellFiles")?.methods).toEqual(["save", "share"]);
  expect(plugins.toSorted(byName)).toEqual(wanted.toSorted(byName));
});

const byName = (a: { name?: string }, b: { name?: string }) => (a.name ?? "").localeCompare(b.name ?? "");

it("the project builds every package that has a half for Android", () => {
  const [settings, build] = ["settings.gradle", "app/build.gradle"].map((file) =>
    readFileSync(`android/${file}`, "utf8"),
  );
  const packages = bridgePackages();
  expect(packages.map(({ classes }) => classes.length)).toEqual([1, 1]);
  for (const { name } of packages) {
    const project = name.slice(1).replace("/", "-");
    expect(settings).toContain(`'${project}': '${name}/android'`);
    expect(build).toContain(`project(':${project}')`);
  }
});

it("the project has the Gradle plugin and the SDK that the bridge is made for", () => {
  const versions = (...files: string[]) => {
    const text = files.map((file) => readFileSync(file, "utf8")).join("");
    return [/build:gradle:(\d+)/, /compileSdk = (?:.* : )?(\d+)/].map((version) => version.exec(text)?.[1]);
  };
  expect(versions("android/build.gradle", "android/app/build.gradle")).toEqual(
    versions("node_modules/@capacitor/android/capacitor/build.gradle"),
  );
});

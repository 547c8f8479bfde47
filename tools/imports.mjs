// Keeps imports going one way, so that each area can be read, tested and changed without those above it.
import { readdirSync, readFileSync } from "node:fs";
import { posix } from "node:path";
import { parseSync } from "vite";

/**
 * Each row may import from the rows above it and from itself; neighbours in one row don't know each other.
 * A file belongs to the longest path that fits it, and `NAME.ts` to `NAME`.
 */
const rows = [
  ["core"],
  ["i18n"],
  ["ui"],
  ["devices", "account"],
  ["world/records", "world/quality"],
  ["world/space"],
  ["world/shaders"],
  ["world/files"],
  ["world/mesh"],
  ["world/routes"],
  ["world/terrain"],
  ["world/landscape", "world/scenery/catalog"],
  ["world/city/sites"],
  ["world/scenery/landmarks/siting"],
  ["world/scenery/villages"],
  ["world/nature", "world/road"],
  ["world/riders"],
  ["world/scenery"],
  ["world/city"],
  ["world/tags", "world/effects"],
  ["world/view"],
  ["world/fullWorld"],
  ["world/workshop"],
  ["training"],
  ["audio"],
  ["online"],
  ["ride", "games"],
  ["screens"], // the folder screens/ of every area
  ["app"],
];

/** What else a folder may import outside of itself. Tests and tools may import everything. */
const outside = {
  server: ["src/core", "src/account/client", "src/online/groups/protocol"],
  web: ["src/core", "src/account/client"],
  desktop: ["src/core"],
};

/** Packages that would tie a folder to something it must run without. */
const withoutPackages = [
  { folder: "src/core/", packages: /^(react|react-dom|three)(\/|$)/ },
  { folder: "src/world/", packages: /^(react|react-dom)(\/|$)/ },
  { folder: "src/", packages: /^(node:|(electron|ws|libsql|vite|vitest)(\/|$))/ },
];

const isTest = (/** @type {string} */ file) => /\.(test|bench|pictures|models)\.tsx?$/.test(file);

/**
 * @typedef {{ to: string, line: number, lazy: boolean }} Import
 * @param {Record<string, string>} sources texts by path, such as "src/core/disposer.ts"
 * @returns {string[]} one readable line for each fault
 */
export function importFaults(sources) {
  const imports = new Map(Object.entries(sources).map(([file, text]) => [file, importsOf(file, text, sources)]));
  const wrong = [...imports].flatMap(([file, list]) =>
    list.flatMap(({ to, line }) => {
      const why = objection(file, to);
      return why ? [`${file}:${line} imports ${to}: ${why}`] : [];
    }),
  );
  return [
    ...sameNames(Object.keys(sources)),
    ...wrong,
    ...cycles(imports).map(
      (cycle) =>
        `These import each other in a circle; let what they share stand in a file of its own:\n    ${cycle.join("\n    ")}`,
    ),
  ];
}

/** Windows and macOS don't tell capitals from small letters, and an import names no ending. @param {string[]} files */
function sameNames(files) {
  /** @type {Map<string, string>} */
  const known = new Map();
  return files.flatMap((file) => {
    const name = file.replace(/\.\w+$/, "").toLowerCase();
    const other = known.get(name);
    known.set(name, file);
    return other
      ? [`${other} and ${file} are one name for imports on Windows and macOS: give one of them another.`]
      : [];
  });
}

/** @param {string} file @param {string} to */
function objection(file, to) {
  const test = isTest(file);
  if (!/^(src|server|desktop|web|tools|tests)\//.test(to)) {
    const rule = test
      ? undefined
      : withoutPackages.find(({ folder, packages }) => file.startsWith(folder) && packages.test(to));
    return rule && `${rule.folder} does without this package.`;
  }
  const [top, toTop] = [file.split("/")[0], to.split("/")[0]];
  if (top === "tests" || top === "tools" || (test && toTop === "tests")) return undefined;
  if (!test && (isTest(to) || toTop === "tests")) return "only tests import tests.";
  if (top !== "src") {
    const allowed = outside[/** @type {keyof typeof outside} */ (top)] ?? [];
    return top === toTop || allowed.some((folder) => to.startsWith(`${folder}/`))
      ? undefined
      : `${top}/ may import only ${allowed.join(" and ")}.`;
  }
  if (toTop !== "src") return "the program doesn't know what stands beside src/.";
  const [area, toArea] = [areaOf(file), areaOf(to)];
  // Pictures of an area may show its screens, and what is tried out in one folder of the world may need the whole of
  // it.
  if (test && (toArea.name === `${area.name}/screens` || [file, to].every((path) => path.startsWith("src/world/"))))
    return undefined;
  if (toArea.row < area.row || (toArea.row === area.row && toArea.name === area.name)) return undefined;
  return `${area.name} may not know ${toArea.name}. What both need sinks into the lower of the two.`;
}

/** @param {string} file */
function areaOf(file) {
  const path = file.replace(/^src\//, "").replace(/\.tsx?$/, "");
  const isScreen = path.split("/").slice(1).includes("screens");
  const known = isScreen
    ? "screens"
    : rows
        .flat()
        .filter((area) => `${path}/`.startsWith(`${area}/`))
        .toSorted((a, b) => b.length - a.length)[0];
  const row = rows.findIndex((names) => names.includes(known));
  if (row < 0) throw new Error(`${file}: this folder has no place yet in the order of imports, tools/imports.mjs.`);
  return { name: isScreen ? `${path.split("/")[0]}/screens` : known, row };
}

/** @param {string} file @param {string} text @param {Record<string, string>} sources @returns {Import[]} */
function importsOf(file, text, sources) {
  const { module } = parseSync(file, text);
  const found = [
    ...module.staticImports.map(({ moduleRequest }) => ({
      name: moduleRequest.value,
      at: moduleRequest.start,
      lazy: false,
    })),
    ...module.staticExports.flatMap(({ entries }) =>
      entries.flatMap(({ moduleRequest }) =>
        moduleRequest ? [{ name: moduleRequest.value, at: moduleRequest.start, lazy: false }] : [],
      ),
    ),
    ...module.dynamicImports.map(({ moduleRequest: { start, end } }) => ({
      name: text.slice(start + 1, end - 1),
      at: start,
      lazy: true,
    })),
  ];
  return found.map(({ name, at, lazy }) => ({
    to: resolved(file, name, sources),
    line: text.slice(0, at).split("\n").length,
    lazy,
  }));
}

/** @param {string} file @param {string} name @param {Record<string, string>} sources */
function resolved(file, name, sources) {
  if (!name.startsWith(".")) return name;
  const path = posix.join(posix.dirname(file), name);
  return (
    ["", ".ts", ".tsx", ".mjs", "/index.ts"].map((ending) => path + ending).find((candidate) => candidate in sources) ??
    path
  );
}

/**
 * One circle for each place where a walk along the imports comes back to a file that it is still in.
 * @param {Map<string, Import[]>} imports
 */
function cycles(imports) {
  /** @type {string[][]} */
  const found = [];
  /** @type {Set<string>} */
  const done = new Set();
  /** @type {string[]} */
  const path = [];
  /** @param {string} file */
  const walk = (file) => {
    const since = path.indexOf(file);
    if (since >= 0) found.push([...path.slice(since), file]);
    if (since >= 0 || done.has(file)) return;
    path.push(file);
    for (const { to, lazy } of imports.get(file) ?? []) if (!lazy) walk(to);
    path.pop();
    done.add(file);
  };
  for (const file of imports.keys()) walk(file);
  return found;
}

/** All our sources, by path with forward slashes. */
export function readSources() {
  const files = ["src", "server", "desktop", "web", "tools"].flatMap((folder) => {
    try {
      return readdirSync(folder, { recursive: true, encoding: "utf8" }).map(
        (file) => `${folder}/${file.replaceAll("\\", "/")}`,
      );
    } catch {
      return [];
    }
  });
  return Object.fromEntries(
    files
      .filter((file) => /\.(tsx?|mjs)$/.test(file) && !file.includes("/node_modules/"))
      .map((file) => [file, readFileSync(file, "utf8")]),
  );
}

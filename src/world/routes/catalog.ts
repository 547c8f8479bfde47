import { translate } from "../../i18n/translate";
import type { RouteEntry, RouteSpec } from "../records";
import { buchenhoehen } from "./recipes/buchenhoehen";
import { domrunde } from "./recipes/domrunde";
import { falkenjoch } from "./recipes/falkenjoch";
import { klippenkueste } from "./recipes/klippenkueste";
import { raureif } from "./recipes/raureif";
import { rebenhang } from "./recipes/rebenhang";
import { rotfels } from "./recipes/rotfels";
import { spiegelsee } from "./recipes/spiegelsee";
import { weitblick } from "./recipes/weitblick";
import { RouteBuilder } from "./routeBuilder";
import { RoutePath } from "./routePath";
import { cityLook } from "./themes";

type Choice = Omit<RouteEntry, keyof RouteSpec | "loop" | "boats">;

interface Recipe extends Choice { recipe: (route: RouteBuilder) => RouteSpec }

/** The first one is the usual choice. Who changes a recipe raises its `course`, so that nobody's best time stands for another road. */
const choices: readonly Recipe[] = [
  {
    id: "spiegelsee", theme: "lake", seed: 1201, course: 2, laps: [1, 2], windmills: 4, recipe: spiegelsee,
    name: () => translate("Spiegelseerunde"),
    blurb: () => translate("Flach um eine Kette von Seen, mit Fischerdörfern, Stegen und Booten."),
  },
  {
    id: "raureif", theme: "winter", seed: 7707, course: 3, laps: [1, 2], windmills: 0, recipe: raureif,
    name: () => translate("Raureifrunde"),
    blurb: () => translate("Durch verschneite Wälder und in Kehren über einen Pass, vorbei an Hütten und zugefrorenen Seen."),
  },
  {
    id: "rebenhang", theme: "vineyard", seed: 5505, course: 2, laps: [1, 2], windmills: 0, recipe: rebenhang,
    name: () => translate("Rebenhangrunde"),
    blurb: () => translate("Hänge voller Reben, Kehren durch den Weinberg und eine Burg auf dem Hügel."),
    surfaces: [{ from: 0.159, to: 0.1646, kind: "cobble" }, { from: 0.3046, to: 0.3107, kind: "cobble" }],
  },
  {
    id: "buchenhoehen", theme: "hills", seed: 2207, course: 3, laps: [1, 2], windmills: 5, recipe: buchenhoehen,
    name: () => translate("Buchenhöhen"),
    blurb: () => translate("Wellig durch Buchenwälder, Heide und Weiden, über drei Flüsse."),
    surfaces: [{ from: 0.1672, to: 0.2194, kind: "gravel" }],
  },
  {
    id: "falkenjoch-runde", theme: "alpine", seed: 3301, course: 3, laps: [1], windmills: 0, recipe: falkenjoch,
    name: () => translate("Falkenjoch"),
    blurb: () => translate("Durchs Tal zum Pass mit vielen Kehren und Tunnel, zurück über einen zweiten Sattel."),
  },
  {
    id: "klippenkueste", theme: "coast", seed: 6606, course: 2, laps: [1], windmills: 3, recipe: klippenkueste,
    name: () => translate("Klippenküste"),
    blurb: () => translate("Am Meer entlang über Klippen und Buchten, zurück durchs Hinterland."),
  },
  {
    id: "rotfels", theme: "canyon", seed: 8808, course: 2, laps: [1], windmills: 0, recipe: rotfels,
    name: () => translate("Rotfelsrunde"),
    blurb: () => translate("In Kehren durch rote Felswände, über die Hochebene und durch die Schlucht."),
  },
  {
    id: "weitblick", theme: "farmland", seed: 4409, course: 3, laps: [1], windmills: 10, recipe: weitblick,
    name: () => translate("Weitblickrunde"),
    blurb: () => translate("Hundert Kilometer durch Felder, Wälder, Hügel und Dörfer."),
  },
  {
    id: "domrunde", theme: "lake", look: cityLook, seed: 5005, course: 2, laps: [1, 2], windmills: 0, recipe: domrunde,
    name: () => translate("Domrunde"),
    blurb: () => translate("Durch Köln: Altstadt, Dom und Hohenzollernbrücke, Rheinpark, Kranhäuser und die Rampe hinauf zur Severinsbrücke."),
  },
];

/** All nine recipes in one go would hold up the page. Each is followed when somebody wants to know more of its route than the name. */
function routeEntry({ recipe, ...choice }: Recipe): RouteEntry {
  let known: RouteSpec | undefined;
  const spec = () => known ??= recipe(new RouteBuilder(choice.seed));
  return {
    ...choice, loop: true, boats: 0,
    get path() { return spec().path; },
    get elevation() { return spec().elevation; },
    get zones() { return spec().zones; },
    get villages() { return spec().villages; },
    get lakes() { return spec().lakes; },
    get rivers() { return spec().rivers; },
    get ponds() { return spec().ponds; },
    get windparks() { return spec().windparks; },
    get landmarks() { return spec().landmarks; },
    get city() { return spec().city; },
    get coast() { return spec().coast; },
    get lake() { return spec().lake; },
    get islands() { return spec().islands; },
    get river() { return spec().river; },
  } satisfies RouteEntry & Record<keyof RouteSpec, unknown>;
}

export const routeCatalog: readonly RouteEntry[] = choices.map(routeEntry);

export function routeEntryById(id: string): RouteEntry | undefined {
  return routeCatalog.find((entry) => entry.id === id);
}

const paths = new Map<string, RoutePath>();

/** The same path for everybody who asks for this route. */
export function routePathFor(entry: RouteEntry): RoutePath {
  const path = paths.get(entry.id) ?? new RoutePath(entry);
  paths.set(entry.id, path);
  return path;
}

/** Under which bests and rides of a route are stored. */
export function courseKey({ id, course = 1 }: Pick<RouteEntry, "id" | "course">): string {
  return course > 1 ? `${id}-s${course}` : id;
}

export function lapCourseKey(entry: Pick<RouteEntry, "id" | "course" | "loop">, laps: number): string {
  return entry.loop && laps > 1 ? `${courseKey(entry)}-x${laps}` : courseKey(entry);
}

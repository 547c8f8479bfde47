import { translate } from "../../i18n/translate";
import type { RouteEntry, RouteSpec } from "../records";

export interface GeoPoint {
  lat: number;
  lon: number;
}

/** All about a route but its road and what lies beside it. */
export interface RouteRow extends Omit<RouteEntry, keyof RouteSpec | "loop" | "boats"> {
  /** CSS position of the part of its picture that stays in sight when the picture is cropped. */
  imagePosition: string;
  /**
   * Where its world lies on the globe, in degrees: in the open sea, so that nobody's map mistakes it for a real road.
   */
  geoAnchor: GeoPoint;
}

/**
 * The first route is the usual choice. Whoever changes a recipe has to raise its `course`, so that nobody's best time
 * stands for another road.
 */
const rows = [
  {
    id: "spiegelsee",
    theme: "lake",
    seed: 1201,
    course: 2,
    laps: [1, 2],
    windmills: 4,
    imagePosition: "36% 60%",
    geoAnchor: { lat: -28, lon: -27 },
    name: () => translate("Spiegelseerunde"),
    blurb: () => translate("Flach um eine Kette von Seen, mit Fischerdörfern, Stegen und Booten."),
  },
  {
    id: "raureif",
    theme: "winter",
    seed: 7707,
    course: 3,
    laps: [1, 2],
    windmills: 0,
    imagePosition: "80% 60%",
    geoAnchor: { lat: -28, lon: -25 },
    name: () => translate("Raureifrunde"),
    blurb: () =>
      translate("Durch verschneite Wälder und in Kehren über einen Pass, vorbei an Hütten und zugefrorenen Seen."),
  },
  {
    id: "rebenhang",
    theme: "vineyard",
    seed: 5505,
    course: 2,
    laps: [1, 2],
    windmills: 0,
    imagePosition: "65% 60%",
    geoAnchor: { lat: -28, lon: -23 },
    name: () => translate("Rebenhangrunde"),
    blurb: () => translate("Hänge voller Reben, Kehren durch den Weinberg und eine Burg auf dem Hügel."),
    surfaces: [
      { from: 0.159, to: 0.1646, kind: "cobble" },
      { from: 0.3046, to: 0.3107, kind: "cobble" },
    ],
  },
  {
    id: "buchenhoehen",
    theme: "hills",
    seed: 2207,
    course: 3,
    laps: [1, 2],
    windmills: 5,
    imagePosition: "60% 50%",
    geoAnchor: { lat: -30, lon: -27 },
    name: () => translate("Buchenhöhen"),
    blurb: () => translate("Wellig durch Buchenwälder, Heide und Weiden, über drei Flüsse."),
    surfaces: [{ from: 0.1672, to: 0.2194, kind: "gravel" }],
  },
  {
    id: "falkenjoch-runde",
    theme: "alpine",
    seed: 3301,
    course: 3,
    laps: [1],
    windmills: 0,
    imagePosition: "50% 65%",
    geoAnchor: { lat: -30, lon: -25 },
    name: () => translate("Falkenjoch"),
    blurb: () => translate("Durchs Tal zum Pass mit vielen Kehren und Tunnel, zurück über einen zweiten Sattel."),
  },
  {
    id: "klippenkueste",
    theme: "coast",
    seed: 6606,
    course: 2,
    laps: [1],
    windmills: 3,
    imagePosition: "25% 60%",
    geoAnchor: { lat: -30, lon: -23 },
    name: () => translate("Klippenküste"),
    blurb: () => translate("Am Meer entlang über Klippen und Buchten, zurück durchs Hinterland."),
  },
  {
    id: "rotfels",
    theme: "canyon",
    seed: 8808,
    course: 2,
    laps: [1],
    windmills: 0,
    imagePosition: "75% 60%",
    geoAnchor: { lat: -32, lon: -27 },
    name: () => translate("Rotfelsrunde"),
    blurb: () => translate("In Kehren durch rote Felswände, über die Hochebene und durch die Schlucht."),
  },
  {
    id: "weitblick",
    theme: "farmland",
    seed: 4409,
    course: 3,
    laps: [1],
    windmills: 10,
    imagePosition: "62% 60%",
    geoAnchor: { lat: -32, lon: -25 },
    name: () => translate("Weitblickrunde"),
    blurb: () => translate("Hundert Kilometer durch Felder, Wälder, Hügel und Dörfer."),
  },
  {
    id: "domrunde",
    theme: "lake",
    seed: 5005,
    course: 2,
    laps: [1, 2],
    windmills: 0,
    imagePosition: "40% 60%",
    geoAnchor: { lat: -32, lon: -23 },
    name: () => translate("Domrunde"),
    blurb: () =>
      translate(
        "Durch Köln: Altstadt, Dom und Hohenzollernbrücke, Rheinpark, Kranhäuser und die Rampe hinauf zur Severinsbrücke.",
      ),
  },
] as const satisfies readonly RouteRow[];

export type RouteId = (typeof rows)[number]["id"];

/** The program starts with this list. The catalog, which has the roads too, is loaded when somebody looks at routes. */
export const routeList: readonly (RouteRow & { id: RouteId })[] = rows;

export const routeImagePosition = (routeId: string): string =>
  routeList.find(({ id }) => id === routeId)?.imagePosition ?? "50% 60%";

import type { TextKey } from "../../i18n/translate";

export const settingsSections = [
  { id: "konto", title: "Konto" },
  { id: "anzeige", title: "Anzeige" },
  { id: "fahrer", title: "Fahrer" },
  { id: "fahren", title: "Fahren" },
  { id: "klang", title: "Klang" },
  { id: "online", title: "Online" },
  { id: "info", title: "Info" },
] as const satisfies readonly { id: string; title: TextKey }[];

export type SettingsSectionId = (typeof settingsSections)[number]["id"];

/** The block of a section, to scroll to. */
export const sectionElement = (id: SettingsSectionId): HTMLElement | null => document.getElementById(`s-${id}`);

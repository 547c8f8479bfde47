import { lampModelTable } from "../../nature/lamps/lampModelTable";
import { lookupCatalogEntry } from "../catalog/sceneryCatalog";

export function isLamp(name: string): boolean {
  return Object.hasOwn(lampModelTable, name) || lookupCatalogEntry(name)?.category === "lamp";
}

import type { CitySiteKind } from "../../records";

/** The sites that are bridges over the river. */
export const riverBridgeKinds: readonly CitySiteKind[] = ["hohenzollern", "severin", "deutzerBruecke"];

import type { StoneCell } from "../stoneCells";
import { belfry, blindArcade, lancet2, lancet4, portal, roseWindow } from "./gothic";
import type { Texel } from "./masonry";
import { dwarfGallery, romanBand, romanTower, romanWindow } from "./romanesque";
import { boards, paving, plinth, render, rock, rubble, slates, wall } from "./surfaces";

export interface CellPainter {
  /** Height by width of what it paints: `v` runs up to it, `u` to 1. */
  extent: number;
  paint: (u: number, v: number) => Texel;
}

export const cellPainters: Readonly<Record<StoneCell, CellPainter>> = {
  STONE: { extent: 1, paint: wall },
  LANCET2: { extent: 2.1, paint: lancet2 },
  LANCET4: { extent: 2.9, paint: lancet4 },
  BLIND: { extent: 2, paint: blindArcade },
  ROOF: { extent: 1, paint: boards },
  PAVE: { extent: 1, paint: paving },
  PORTAL: { extent: 1.3, paint: portal },
  BELFRY: { extent: 3, paint: belfry },
  ROMWIN: { extent: 1.6, paint: romanWindow },
  ROMBAND: { extent: 1.2, paint: romanBand },
  ZWERG: { extent: 0.45, paint: dwarfGallery },
  ROMTOWER: { extent: 1.4, paint: romanTower },
  PLAIN: { extent: 1, paint: render },
  ROSE: { extent: 1, paint: roseWindow },
  PLINTH: { extent: 1, paint: plinth },
  SLATE: { extent: 1, paint: slates },
  ROCK: { extent: 1, paint: rock },
  RUBBLE: { extent: 1, paint: rubble },
};

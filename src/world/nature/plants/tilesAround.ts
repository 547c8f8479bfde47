import { cellKey, tileM, toSquare } from "../../space/cells";

interface Tile {
  ix: number;
  iz: number;
}

/** Metres that the camera moves before the list of wanted tiles is made anew. */
const listStepM = 24;
/** Metres beyond the reach for new tiles at which planted ones are given up. */
const keepM = 300;
const unfit = 1e9;

/** Which tiles around the camera are planted, and which come next. */
export class TilesAround {
  readonly #planted = new Map<number, Tile>();
  /** Tiles that aren't planted yet; the nearest comes last. */
  #wanted: Tile[] = [];
  #x = unfit;
  #z = unfit;

  /** How many are planted. */
  get count(): number {
    return this.#planted.size;
  }
  get isComplete(): boolean {
    return this.#wanted.length === 0;
  }

  /** Lists all tiles within `reachM` that aren't planted yet, and gives up those far behind. */
  moveTo(x: number, z: number, reachM: number, giveUp: (key: number) => void): void {
    if (Math.hypot(x - this.#x, z - this.#z) <= listStepM) return;
    this.#x = x;
    this.#z = z;
    for (const [key, tile] of this.#planted) {
      if (distanceOf(tile, x, z) <= reachM + keepM) continue;
      giveUp(key);
      this.#planted.delete(key);
    }
    const wanted: (Tile & { distanceM: number })[] = [];
    for (let ix = Math.floor((x - reachM) / tileM); ix * tileM <= x + reachM; ix++) {
      for (let iz = Math.floor((z - reachM) / tileM); iz * tileM <= z + reachM; iz++) {
        const distanceM = distanceOf({ ix, iz }, x, z);
        if (distanceM <= reachM && !this.#planted.has(cellKey(ix, iz))) wanted.push({ ix, iz, distanceM });
      }
    }
    this.#wanted = wanted.sort((a, b) => b.distanceM - a.distanceM);
  }

  /** For when the reach has changed: the next `moveTo` lists the tiles anew, however short the move is. */
  listAnew(): void {
    this.#x = this.#z = unfit;
  }

  /** Takes the nearest tile that isn't planted yet from the list. */
  next(): Tile | undefined {
    let tile = this.#wanted.pop();
    while (tile && this.#planted.has(cellKey(tile.ix, tile.iz))) tile = this.#wanted.pop();
    return tile;
  }

  add(tile: Tile): void {
    this.#planted.set(cellKey(tile.ix, tile.iz), tile);
  }

  clear(): void {
    this.#planted.clear();
  }
}

const distanceOf = ({ ix, iz }: Tile, x: number, z: number) => toSquare(ix * tileM, iz * tileM, tileM, x, z);

import { type Area, liftAbove, longestStep, stepAside } from "./tagPlaces";

/** Opacity up to which a name counts as not seen. */
export const leastOpacity = 0.01;
/**
 * Metres by which somebody has to be nearer to come first, so that two who ride side by side don't keep swapping their
 * names.
 */
export const besideM = 0.5;
/** Extra pixels that a name may stand away from its rider if it is seen already. */
const patience = 8;
const clearOfOthers = 4;
/**
 * How far beyond the middle of whoever hides them a friend has to be before the name changes sides, as a share of that
 * rider's width.
 */
const keptSide = 0.25;
/** Height in pixels above which a head counts as a face, which no name covers. */
const leastHead = 9;
/** Most pixels that a friend's name moves aside to get beside somebody else's head. */
const mostBesideHead = 2 * longestStep;

/** A name, which is also the area that it takes up. */
export interface RoomSeeker extends Area {
  /** Whether it belongs to a real person, not to a computer rider. */
  readonly isPerson: boolean;
  readonly opacity: number;
  /** On the screen: where the rider's head is, and how far the name is seen beside it. */
  readonly x: number;
  readonly y: number;
  readonly aside: number;
  /** Height of the rider's chest on the screen. */
  readonly chestY: number;
  /** The rider's head on the screen. Names of those who ride further away keep clear of it. */
  readonly head: Readonly<Area>;
  readonly awayM: number;
  readonly isInPicture: boolean;
  /**
   * How far beside the rider's head the name belongs: 0 is above it, other values are for a friend whom somebody else
   * hides.
   */
  besideX: number;
}

/**
 * Whether one's own figure hides a rider. Whoever rides close ahead of it shows a bit of helmet at most, and their name
 * would seem to be one's own.
 */
const isHiddenBy = ({ left, right, top, bottom }: Readonly<Area>, { x, chestY }: RoomSeeker): boolean =>
  x > left && x < right && chestY > top && chestY < bottom;

/**
 * Returns how far a friend's name steps aside to stand beside whoever hides them, so that nobody loses sight of it. It
 * stays on its side while the friend is near the middle.
 */
function beside({ left, right }: Readonly<Area>, tag: RoomSeeker): number {
  const { x, aside, opacity } = tag;
  const halfWide = (tag.right - tag.left) / 2;
  const kept = opacity > leastOpacity ? Math.sign(aside) * keptSide * (right - left) : 0;
  return x + kept < (left + right) / 2 ? left - clearOfOthers - halfWide - x : right + clearOfOthers + halfWide - x;
}

/** The room that a picture has for names. It is given away one name after the other. */
export class TagRoom {
  /**
   * Kept from frame to frame: what lies over the picture, then the names, then the heads that the next name keeps clear
   * of.
   */
  readonly #taken: Area[] = [];
  #firstName = 0;
  #firstHead = 0;
  #end = 0;
  #self: Readonly<Area> = { left: 0, top: 0, right: 0, bottom: 0 };
  #width = 0;
  #height = 0;

  /** Begins anew, with nothing but the display and one's own figure in a picture of this size. */
  clear(boxes: readonly Area[], self: Area, width: number, height: number): void {
    const taken = this.#taken;
    let end = 0;
    for (; end < boxes.length; end++) taken[end] = boxes[end];
    if (self.right > self.left) taken[end++] = self;
    this.#firstName = this.#firstHead = end;
    this.#self = self;
    this.#width = width;
    this.#height = height;
  }

  /**
   * Moves a name to where it can stand. False when there is no such place near its rider. `tags` are all names, in the
   * order in which they get their room.
   */
  place(tag: RoomSeeker, tags: readonly RoomSeeker[]): boolean {
    this.#takeHeads(tag, tags);
    const hasRoom = isHiddenBy(this.#self, tag)
      ? tag.isPerson && this.#settle(tag, beside(this.#self, tag))
      : this.#settle(tag, 0) || (tag.isPerson && this.#settleBesideHead(tag));
    if (hasRoom) this.#taken[this.#firstHead++] = tag;
    return hasRoom;
  }

  /** Forgets all names, which would keep riders in memory who have left. */
  forget(): void {
    this.#taken.length = 0;
  }

  /**
   * Adds the heads that a name keeps clear of. Friends get their room first, but their names don't cover companions who
   * ride before them.
   */
  #takeHeads(tag: RoomSeeker, tags: readonly RoomSeeker[]): void {
    let end = this.#firstHead;
    let isBefore = true;
    for (let i = 0; i < tags.length; i++) {
      const { head, awayM, isInPicture } = tags[i];
      if (tags[i] === tag) isBefore = false;
      else if (isInPicture && head.bottom - head.top > leastHead && (isBefore || awayM + besideM < tag.awayM))
        this.#taken[end++] = head;
    }
    this.#end = end;
  }

  /** Finds the nearest room above a rider, or above a place `besideX` beside them. */
  #settle(tag: RoomSeeker, besideX: number): boolean {
    const { x, y, opacity } = tag;
    const halfWide = (tag.right - tag.left) / 2;
    const high = tag.bottom - tag.top;
    // A name that is seen stays where it is until another place is clearly better.
    const isKept = opacity > leastOpacity && (tag.besideX !== 0) === (besideX !== 0);
    tag.left = x + besideX - halfWide;
    tag.right = x + besideX + halfWide;
    tag.top = y - high;
    tag.bottom = y;
    liftAbove(tag, this.#taken, this.#firstName, this.#end);
    if (!stepAside(tag, this.#taken, this.#end, this.#width, this.#height)) return false;
    const aside = (tag.left + tag.right) / 2 - x - besideX;
    const lift = y - tag.bottom;
    const most = isKept ? longestStep + patience : longestStep;
    if (aside * aside + lift * lift > most * most) return false;
    tag.besideX = besideX;
    return true;
  }

  /**
   * A friend's name that would have to climb too high over somebody's head stands beside it: beside the largest, if
   * there are several.
   */
  #settleBesideHead(tag: RoomSeeker): boolean {
    const halfWide = (tag.right - tag.left) / 2;
    const high = tag.bottom - tag.top;
    let largest: Area | null = null;
    for (let i = this.#firstHead; i < this.#end; i++) {
      const head = this.#taken[i];
      const isInPlace =
        head.left < tag.x + halfWide && head.right > tag.x - halfWide && head.top < tag.y && head.bottom > tag.y - high;
      if (isInPlace && (!largest || head.right - head.left > largest.right - largest.left)) largest = head;
    }
    if (!largest) return false;
    const besideX = beside(largest, tag);
    return Math.abs(besideX) <= mostBesideHead && this.#settle(tag, besideX);
  }
}

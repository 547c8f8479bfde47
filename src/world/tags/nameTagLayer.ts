import {
  type Camera,
  type Object3D,
  OrthographicCamera,
  Scene,
  Sprite,
  SpriteMaterial,
  Vector3,
  type WebGLRenderer,
} from "three";
import { Disposer } from "../../core/disposer";
import type { MarkKind } from "../../core/rideEvents";
import { fade, type NameMode, tagOpacity } from "./tagOpacity";
import { type Area, KeptArea } from "./tagPlaces";
import { besideM, leastOpacity, type RoomSeeker, TagRoom } from "./tagRoom";
import { type TagTexture, TagTextures } from "./tagTextures";

/** Height of a name in pixels, in a window of 1280 × 720. */
const tagHeight = 18;
/** Height of a name above the road, just above the head of somebody who sits on a bicycle. */
const aboveM = 1.8;
/** Height of a rider's chest above the road. Distances to the camera are measured from there. */
const chestM = 1;
/** Size of a rider's head, as shares of the way from the chest up to the name. */
const head = { high: 0.42, halfWide: 0.2 };
/** Factor on the distance of riders whose names are shown. They stay until somebody else is that much nearer. */
const keptShare = 0.85;
/** Taken off the distance of real people, so that their names come before those of computer riders. */
const friendsFirstM = 1000;
const easePerS = 10;
const firstOrder = 1000;

interface NameTag extends RoomSeeker {
  readonly id: string;
  readonly text: string;
  readonly root: Object3D;
  readonly sprite: Sprite;
  texture: TagTexture;
  marks: readonly MarkKind[];
  opacity: number;
  /** Opacity that it would have if there were room for everybody. */
  fullOpacity: number;
  x: number;
  y: number;
  chestY: number;
  readonly head: Area;
  /** How far the name is seen above and beside the rider's head. */
  lift: number;
  aside: number;
  awayM: number;
  isInPicture: boolean;
  /** Whether it is one of the nearest. */
  shown: boolean;
}

const noMarks: readonly MarkKind[] = [];
const place = new Vector3();

function haveSameMarks(a: readonly MarkKind[], b: readonly MarkKind[]): boolean {
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false;
  return a.length === b.length;
}

/**
 * Names with the lowest rank come first. Those of real people are before all computer riders: they are what riders look
 * for.
 */
const rank = ({ awayM, shown, isPerson }: NameTag): number =>
  (shown ? keptShare * awayM : awayM) - (isPerson ? friendsFirstM : 0);

function measure(tag: NameTag, camera: Camera, mode: NameMode): void {
  const {
    root: { visible, position },
  } = tag;
  place.copy(position).y += chestM;
  tag.awayM = visible ? place.distanceTo(camera.position) : Infinity;
  tag.fullOpacity = tagOpacity(tag.awayM, mode);
  if (!visible) tag.opacity = 0;
}

/**
 * Sorts names: those of real people first, then those of computer riders, each from near to far. The order hardly
 * changes from one frame to the next, so that little has to be moved.
 */
function sortTags(tags: NameTag[]): void {
  for (let i = 1; i < tags.length; i++) {
    const tag = tags[i];
    let at = i;
    for (; at > 0 && rank(tags[at - 1]) - rank(tag) > besideM; at--) tags[at] = tags[at - 1];
    tags[at] = tag;
  }
}

/** The names over other riders, in a scene of its own that is drawn over the finished picture. */
export class NameTagLayer {
  readonly scene = new Scene();
  /** Size of the view, in the same pixels as all that lies over it. */
  viewW = 1280;
  viewH = 720;
  /** Areas that names keep clear of. */
  boxes: readonly Area[] = [];
  /** The area of one's own figure. Names keep clear of it: that of whoever rides ahead would seem to be one's own. */
  readonly self: Area = new KeptArea();
  /** How many names are seen since the last update. */
  visible = 0;
  readonly #owned = new Disposer();
  readonly #textures = this.#owned.own(new TagTextures(tagHeight));
  readonly #material = this.#owned.own(
    new SpriteMaterial({ depthTest: false, depthWrite: false, fog: false, toneMapped: false, opacity: 0 }),
  );
  readonly #screen = new OrthographicCamera(0, 1280, 720, 0, -1, 1);
  readonly #tags: NameTag[] = [];
  #marks: ReadonlyMap<string, readonly MarkKind[]> = new Map();
  /** Pixels of the drawn picture for each pixel of the view. */
  #scale = 1;
  /** Names that need room in this frame. The list is kept from frame to frame, and only filled as far as needed. */
  readonly #placing: NameTag[] = [];
  readonly #room = new TagRoom();

  constructor(private readonly max: number) {
    // With a spare sprite, the shader is prepared before there is a name, and stays when the last one leaves.
    this.#material.map = this.#textures.take("", noMarks, false).map;
    const spare = new Sprite(this.#material);
    spare.visible = false;
    this.scene.add(spare);
  }

  /** `width` and `height` are those of the drawn picture, `scale` tells how many of its pixels make one of the view. */
  resize(width: number, height: number, scale: number): void {
    const screen = this.#screen;
    if (screen.right === width && screen.top === height && this.#scale === scale) return;
    screen.right = width;
    screen.top = height;
    screen.updateProjectionMatrix();
    this.#scale = scale;
    this.viewW = width / scale;
    this.viewH = height / scale;
    this.#textures.fitTo(Math.round(tagHeight * scale));
  }

  set(id: string, text: string, root: Object3D, isPerson = false): void {
    this.remove(id);
    const name = text.trim();
    if (name === "") return;
    const marks = [...(this.#marks.get(id) ?? noMarks)];
    const texture = this.#textures.take(name, marks, isPerson);
    const material = this.#material.clone();
    material.map = texture.map;
    const sprite = new Sprite(material);
    sprite.center.set(0, 0);
    sprite.visible = false;
    this.scene.add(sprite);
    this.#tags.push({
      id,
      text: name,
      isPerson,
      root,
      sprite,
      texture,
      marks,
      opacity: 0,
      fullOpacity: 0,
      x: 0,
      y: 0,
      chestY: 0,
      head: new KeptArea(),
      lift: 0,
      aside: 0,
      besideX: 0,
      awayM: Infinity,
      isInPicture: false,
      shown: false,
      left: 0,
      top: 0,
      right: 0,
      bottom: 0,
    });
  }

  remove(id: string): void {
    const at = this.#tags.findIndex((tag) => tag.id === id);
    if (at < 0) return;
    const [{ sprite, texture }] = this.#tags.splice(at, 1);
    this.scene.remove(sprite);
    sprite.material.dispose();
    this.#textures.release(texture);
    // These lists would keep the removed rider in memory.
    this.#placing.length = 0;
    this.#room.forget();
  }

  setMarks(marks: ReadonlyMap<string, readonly MarkKind[]>): void {
    this.#marks = marks;
    for (const tag of this.#tags) {
      const own = marks.get(tag.id) ?? noMarks;
      if (haveSameMarks(own, tag.marks)) continue;
      const before = tag.texture;
      tag.marks = [...own];
      tag.texture = this.#textures.take(tag.text, own, tag.isPerson);
      tag.sprite.material.map = tag.texture.map;
      this.#textures.release(before);
    }
  }

  update(camera: Camera, mode: NameMode, stepS: number): void {
    const tags = this.#tags;
    for (let i = 0; i < tags.length; i++) {
      measure(tags[i], camera, mode);
      this.#project(tags[i], camera);
    }
    sortTags(tags);
    let left = this.max;
    let count = 0;
    this.visible = 0;
    for (let i = 0; i < tags.length; i++) {
      const tag = tags[i];
      tag.shown = left > 0 && tag.isInPicture && tag.fullOpacity > 0;
      if (tag.shown) left--;
      if (tag.isInPicture && (tag.shown || tag.opacity > leastOpacity)) this.#placing[count++] = tag;
      else {
        // Whoever comes back into the picture has their name at once.
        tag.opacity = fade(tag.opacity, tag.isInPicture ? 0 : tag.fullOpacity, stepS);
        tag.sprite.visible = false;
      }
    }
    this.#arrange(count, stepS);
  }

  /** Draws over what is on the screen. */
  render(renderer: WebGLRenderer): void {
    if (this.visible === 0) return;
    const { autoClear, info } = renderer;
    const { autoReset } = info;
    const target = renderer.getRenderTarget();
    renderer.setRenderTarget(null);
    renderer.autoClear = info.autoReset = false;
    try {
      renderer.render(this.scene, this.#screen);
    } finally {
      renderer.autoClear = autoClear;
      info.autoReset = autoReset;
      renderer.setRenderTarget(target);
    }
  }

  dispose(): void {
    for (const { sprite } of this.#tags) sprite.material.dispose();
    this.#tags.length = 0;
    this.#owned.dispose();
  }

  /** Finds where the name would stand if it had the whole picture to itself. */
  #project(tag: NameTag, camera: Camera): void {
    const {
      root: { visible, position },
      texture,
    } = tag;
    place.copy(position).y += chestM;
    tag.chestY = (0.5 - place.project(camera).y / 2) * this.viewH;
    place.copy(position).y += aboveM;
    const isAhead = place.applyMatrix4(camera.matrixWorldInverse).z < 0;
    place.applyMatrix4(camera.projectionMatrix);
    tag.x = (0.5 + place.x / 2) * this.viewW;
    tag.y = (0.5 - place.y / 2) * this.viewH;
    const halfWide = (texture.wide * tagHeight) / 2;
    tag.left = tag.x - halfWide;
    tag.right = tag.x + halfWide;
    tag.top = tag.y - tagHeight;
    tag.bottom = tag.y;
    const bodyHigh = tag.chestY - tag.y;
    tag.head.left = tag.x - head.halfWide * bodyHigh;
    tag.head.right = tag.x + head.halfWide * bodyHigh;
    tag.head.top = tag.y;
    tag.head.bottom = tag.y + head.high * bodyHigh;
    tag.isInPicture =
      visible && isAhead && tag.right > 0 && tag.left < this.viewW && tag.bottom > 0 && tag.top < this.viewH;
  }

  /** Finds room for the first `count` names, one after the other. */
  #arrange(count: number, stepS: number): void {
    this.#room.clear(this.boxes, this.self, this.viewW, this.viewH);
    for (let i = 0; i < count; i++) {
      const tag = this.#placing[i];
      const hasRoom = this.#room.place(tag, this.#tags);
      if (hasRoom) {
        // A name that nobody sees yet jumps to its place, all others glide there.
        const share = tag.opacity > leastOpacity ? Math.min(1, easePerS * stepS) : 1;
        tag.lift += (tag.y - tag.bottom - tag.lift) * share;
        tag.aside += ((tag.left + tag.right) / 2 - tag.x - tag.aside) * share;
      }
      tag.opacity = fade(tag.opacity, hasRoom && tag.shown ? tag.fullOpacity : 0, stepS);
      this.#show(tag, firstOrder + count - i);
    }
  }

  /** Shows a name on whole pixels: between two of them, letters would change their shape with each move. */
  #show(
    {
      sprite,
      opacity,
      texture: {
        map: { image },
      },
      x,
      y,
      lift,
      aside,
    }: NameTag,
    order: number,
  ): void {
    sprite.visible = opacity > leastOpacity;
    if (!sprite.visible) return;
    this.visible++;
    sprite.material.opacity = opacity;
    sprite.renderOrder = order;
    sprite.scale.set(image.width, image.height, 1);
    sprite.position.set(
      Math.round((x + aside) * this.#scale - image.width / 2),
      this.#screen.top - Math.round((y - lift) * this.#scale),
      0,
    );
  }
}

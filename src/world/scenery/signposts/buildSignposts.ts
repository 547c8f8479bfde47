import {
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  Shape,
  ShapeGeometry,
  Vector2,
} from "three";
import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import type { BuildSite, SectionPiece } from "../../landscape/buildSite";
import type { QualityLevel } from "../../quality/tiers";
import type { Side, WorldLayout } from "../../records";
import { signpostTexture } from "./paintSignpost";
import { postM, signpostSites, standSignpost } from "./signpostSites";
import { signpostStyle, type SignpostStyleName, signpostStyles } from "./signpostStyles";

const half = { x: 1.25, y: 0.4 };
const tipM = 0.45;
const thickM = 0.045;
const boardY = 2.3;
const postTopM = 2.82;

/** A signpost before each way that leaves the main road. The plainest machines see boards without text. */
export function* buildSignposts(
  world: WorldLayout,
  quality: QualityLevel,
  { groundAt }: Pick<BuildSite, "groundAt">,
): Steps<SectionPiece> {
  const group = Object.assign(new Group(), { name: "wegweiser" });
  const owned = new Disposer();
  const styleName = signpostStyle(world.theme.id, world.def.city !== undefined);
  const style = signpostStyles[styleName];
  const paint = {
    board: new MeshStandardMaterial(style.board),
    edge: new MeshStandardMaterial(style.edge),
    post: new MeshStandardMaterial(style.post),
  };
  for (const material of Object.values(paint)) owned.own(material);
  const shapes = new Map<Side, ReturnType<typeof boardShapes>>();

  for (const site of signpostSites(world)) {
    const { junction, side } = site;
    let shape = shapes.get(side);
    if (!shape) {
      shapes.set(side, (shape = boardShapes(side)));
      owned.own(shape.board);
      owned.own(shape.face);
    }
    const texture = quality > 0 ? signpostTexture(style, site) : undefined;
    const face = texture
      ? owned.own(new MeshStandardMaterial({ map: owned.own(texture), roughness: style.board.roughness, metalness: 0 }))
      : paint.board;
    const { x, y, z, yaw, sinkM } = standSignpost(world, site, groundAt);
    const post = owned.own(postShape(styleName, side, sinkM));
    const signpost = new Group();
    signpost.userData.junction = junction;
    signpost.position.set(x, y, z);
    signpost.rotation.y = yaw;
    signpost.add(solid(post, paint.post), solid(shape.board, paint.edge), solid(shape.face, face));
    signpost.updateMatrix();
    signpost.matrixAutoUpdate = false;
    group.add(signpost);
    yield;
  }
  return { group, dispose: () => owned.dispose() };
}

function solid(shape: BufferGeometry, material: Material): Mesh {
  return Object.assign(new Mesh(shape, material), { castShadow: true, receiveShadow: true, matrixAutoUpdate: false });
}

/** An arrow that points away from the road, and the painted sheet on its front. */
function boardShapes(side: Side): { board: BufferGeometry; face: BufferGeometry } {
  const outline = [
    [-half.x, -half.y],
    [half.x - tipM, -half.y],
    [half.x, 0],
    [half.x - tipM, half.y],
    [-half.x, half.y],
  ].map(([x, y]) => new Vector2(side * x, y));
  const arrow = new Shape(side > 0 ? outline : outline.reverse());
  const board = new ExtrudeGeometry(arrow, { depth: thickM, bevelEnabled: false }).translate(0, boardY, -thickM / 2);
  const face = new ShapeGeometry(arrow);
  const { position, uv } = face.attributes;
  for (let i = 0; i < position.count; i++)
    uv.setXY(i, (position.getX(i) + half.x) / (2 * half.x), (position.getY(i) + half.y) / (2 * half.y));
  return { board, face: face.translate(0, boardY, thickM / 2 + 0.003) };
}

function postShape(style: SignpostStyleName, side: Side, sinkM: number): BufferGeometry {
  const length = postTopM + sinkM;
  const shape = style === "wood" ? new BoxGeometry(0.14, length, 0.14) : new CylinderGeometry(0.055, 0.055, length, 8);
  return shape.translate(-side * postM, postTopM - length / 2, style === "wood" ? -0.0925 : -0.0725);
}

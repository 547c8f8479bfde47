import {
  type Accessor,
  Document,
  Logger,
  type Material,
  type Node,
  NodeIO,
  type Primitive,
  type Texture,
  TextureInfo,
} from "@gltf-transform/core";
import { EXTMeshoptCompression, KHRMeshQuantization } from "@gltf-transform/extensions";
import { quantize, reorder, weld } from "@gltf-transform/functions";
import { MeshoptDecoder, MeshoptEncoder } from "meshoptimizer";
import { Matrix4, Quaternion, Vector3 } from "three";
import { linearColour } from "../../../src/core/colour";
import { png } from "./images";
import type { Model, ModelMesh, ModelNode, Part } from "./model";
import { meanColour, paletteCoordinates, palettePixels } from "./palette";
import { type Bone, type Clip, restMatrix } from "./skeleton";

await Promise.all([MeshoptEncoder.ready, MeshoptDecoder.ready]);

/** Reads and writes our models. */
export const glbFiles = new NodeIO()
  .registerExtensions([EXTMeshoptCompression, KHRMeshQuantization])
  .registerDependencies({ "meshopt.encoder": MeshoptEncoder, "meshopt.decoder": MeshoptDecoder })
  .setLogger(new Logger(Logger.Verbosity.ERROR));

/** The file of a model, compressed. Ramps share one small picture, since most readers ignore vertex colours. */
export async function glb(model: Model): Promise<Uint8Array> {
  const file = new GlbWriter();
  await file.write(model);
  const { document } = file;
  // Names of the attributes that are packed into smaller numbers. Packed positions need a scale that readers of skinned
  // figures drop; attributes of our own are read as they are.
  const packed = model.skeleton || model.plainPositions ? /^(?!POSITION|_)/ : /^(?!_)/;
  await document.transform(
    weld(),
    reorder({ encoder: MeshoptEncoder }),
    quantize({
      pattern: packed,
      quantizePosition: 14,
      quantizeNormal: 8,
      quantizeTexcoord: 12,
      quantizeWeight: 8,
      quantizeColor: 12,
    }),
  );
  document
    .createExtension(EXTMeshoptCompression)
    .setRequired(true)
    .setEncoderOptions({ method: EXTMeshoptCompression.EncoderMethod.QUANTIZE });
  return glbFiles.writeBinary(document);
}

class GlbWriter {
  readonly document = new Document().setLogger(new Logger(Logger.Verbosity.ERROR));
  readonly #buffer = this.document.createBuffer();
  readonly #scene = this.document.createScene();
  readonly #materials = new Map<string, Material>();
  readonly #groups = new Map<string, Node>();

  async write({ meshes, nodes = [], skeleton, clips = [], extras }: Model): Promise<void> {
    if (extras) this.#scene.setExtras(extras);
    for (const node of nodes) this.#group(node);
    const parts = meshes.flatMap((mesh) => mesh.parts);
    // One row of the palette for each material, whichever meshes share it.
    const ramps = new Map(
      parts.flatMap(({ material, paint }) => ("ramp" in paint ? [[material, paint.ramp] as const] : [])),
    );
    const palette = ramps.size > 0 ? this.#picture(await png(palettePixels([...ramps.values()]))) : undefined;
    const bones = skeleton && this.#skeleton(skeleton);
    for (const mesh of meshes) {
      const node = this.#mesh(mesh, [...ramps.keys()], palette);
      if (bones) node.setSkin(bones.skin);
    }
    for (const clip of clips) this.#clip(clip, bones?.nodes ?? new Map<string, Node>());
  }

  #mesh({ name, parts, below }: ModelMesh, rows: readonly string[], palette?: Texture): Node {
    const mesh = this.document.createMesh(name);
    for (const part of parts.filter(({ mesh: { indices } }) => indices.length > 0))
      mesh.addPrimitive(this.#primitive(part, rows, palette));
    const shapes = Object.keys(parts[0].morphs ?? {});
    // Readers find the shapes by these names.
    if (shapes.length > 0) mesh.setExtras({ targetNames: shapes }).setWeights(shapes.map(() => 0));
    const node = this.document.createNode(name).setMesh(mesh);
    this.#hang(node, below);
    return node;
  }

  #hang(node: Node, below?: string): void {
    if (below) (this.#groups.get(below) ?? this.#group({ name: below })).addChild(node);
    else this.#scene.addChild(node);
  }

  #group({ name, below, at = [0, 0, 0], extras = {} }: ModelNode): Node {
    const group = this.document
      .createNode(name)
      .setTranslation([...at])
      .setExtras(extras);
    this.#groups.set(name, group);
    this.#hang(group, below);
    return group;
  }

  #primitive(part: Part, rows: readonly string[], palette?: Texture): Primitive {
    const {
      mesh: { positions, normals, indices, shades },
      paint,
      skin,
      attributes = {},
      morphs = {},
    } = part;
    const primitive = this.document
      .createPrimitive()
      .setMaterial(this.#material(part, palette))
      .setIndices(this.#numbers("SCALAR", Uint32Array.from(indices)))
      .setAttribute("POSITION", this.#numbers("VEC3", Float32Array.from(positions)))
      .setAttribute("NORMAL", this.#numbers("VEC3", Float32Array.from(normals)));
    const coordinates =
      "ramp" in paint
        ? paletteCoordinates(shades, rows.indexOf(part.material), rows.length)
        : "picture" in paint
          ? paint.coordinates
          : undefined;
    if (coordinates) primitive.setAttribute("TEXCOORD_0", this.#numbers("VEC2", Float32Array.from(coordinates)));
    if ("colours" in paint) primitive.setAttribute("COLOR_0", this.#numbers("VEC3", Float32Array.from(paint.colours)));
    if (skin) {
      primitive
        .setAttribute("JOINTS_0", this.#numbers("VEC4", Uint8Array.from(skin.joints)))
        .setAttribute("WEIGHTS_0", this.#numbers("VEC4", Float32Array.from(skin.weights)));
    }
    for (const [name, values] of Object.entries(attributes))
      primitive.setAttribute(name, this.#numbers("VEC3", Float32Array.from(values)));
    for (const [name, moves] of Object.entries(morphs)) {
      primitive.addTarget(
        this.document
          .createPrimitiveTarget(name)
          .setAttribute("POSITION", this.#numbers("VEC3", Float32Array.from(moves))),
      );
    }
    return primitive;
  }

  #material({ material: name, paint, mesh: { shades } }: Part, palette?: Texture): Material {
    const known = this.#materials.get(name);
    if (known) return known;
    const material = this.document.createMaterial(name).setRoughnessFactor(0.9).setMetallicFactor(0);
    this.#materials.set(name, material);
    if ("colours" in paint) return material;
    if ("colour" in paint) return material.setBaseColorFactor([...linearColour(paint.colour), 1]);
    material.setBaseColorTexture("ramp" in paint ? palette! : this.#picture(paint.picture));
    if (!("ramp" in paint)) return material;
    material
      .setExtras({ mean: meanColour(shades, paint.ramp) })
      .getBaseColorTextureInfo()!
      .setWrapS(TextureInfo.WrapMode.CLAMP_TO_EDGE)
      .setWrapT(TextureInfo.WrapMode.CLAMP_TO_EDGE)
      // No mipmaps: smaller copies of the picture would mix the rows.
      .setMinFilter(TextureInfo.MinFilter.LINEAR);
    return material;
  }

  #picture(bytes: Uint8Array): Texture {
    return this.document
      .createTexture()
      .setMimeType(bytes[0] === 0xff ? "image/jpeg" : "image/png")
      .setImage(bytes as Uint8Array<ArrayBuffer>);
  }

  #skeleton(bones: readonly Bone[]) {
    const skin = this.document.createSkin("skeleton");
    const nodes = new Map<string, Node>();
    const rests = new Map(bones.map((bone) => [bone.name, restMatrix(bone)]));
    const toBones = bones.flatMap(({ name, parent }) => {
      const rest = rests.get(name)!;
      const [place, turn, scale] = [new Vector3(), new Quaternion(), new Vector3()];
      (parent ? rests.get(parent)!.clone().invert().multiply(rest) : rest).decompose(place, turn, scale);
      const node = this.document
        .createNode(name)
        .setTranslation(place.toArray())
        .setRotation(turn.toArray() as [number, number, number, number]);
      nodes.set(name, node);
      (parent ? nodes.get(parent)! : this.#scene).addChild(node);
      skin.addJoint(node);
      return new Matrix4().copy(rest).invert().toArray();
    });
    skin
      .setInverseBindMatrices(this.#numbers("MAT4", Float32Array.from(toBones)))
      .setSkeleton(nodes.get(bones[0].name)!);
    return { skin, nodes };
  }

  #clip({ name, timesS, bones }: Clip, nodes: ReadonlyMap<string, Node>): void {
    const animation = this.document.createAnimation(name);
    const times = this.#numbers("SCALAR", Float32Array.from(timesS));
    for (const [bone, moves] of Object.entries(bones)) {
      const node = nodes.get(bone);
      if (!node) throw new Error(`The clip ${name} moves ${bone}, which the skeleton doesn't have.`);
      for (const path of ["rotation", "translation"] as const) {
        const values = moves[path];
        if (!values) continue;
        const sampler = this.document
          .createAnimationSampler()
          .setInput(times)
          .setOutput(this.#numbers(path === "rotation" ? "VEC4" : "VEC3", Float32Array.from(values)));
        animation
          .addSampler(sampler)
          .addChannel(
            this.document.createAnimationChannel().setTargetNode(node).setTargetPath(path).setSampler(sampler),
          );
      }
    }
  }

  #numbers(
    type: "SCALAR" | "VEC2" | "VEC3" | "VEC4" | "MAT4",
    values: Float32Array<ArrayBuffer> | Uint32Array<ArrayBuffer> | Uint8Array<ArrayBuffer>,
  ): Accessor {
    return this.document.createAccessor().setType(type).setArray(values).setBuffer(this.#buffer);
  }
}

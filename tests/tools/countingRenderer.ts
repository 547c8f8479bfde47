import {
  Group,
  Material,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Sprite,
  SpriteMaterial,
  WebGLRenderer,
} from "three";
import { Disposer } from "../../src/core/disposer";
import { activeSamplers, type Sampler } from "./glslSamplers";

/** The real three.js renderer on a context that draws nothing: its `info` counts what a graphics card would get. */
export function countingRenderer(): WebGLRenderer {
  const context = nullContext();
  const canvas = {
    width: 1280,
    height: 720,
    style: {},
    addEventListener() {},
    removeEventListener() {},
    getContext: () => context,
  };
  return startCounting(new WebGLRenderer({ canvas: canvas as unknown as HTMLCanvasElement, context }));
}

/** From now on, canvases of the page get a graphics card that draws nothing. Returns a function that ends this. */
export function replaceGraphics(): () => void {
  const { prototype } = HTMLCanvasElement;
  // oxlint-disable-next-line typescript/unbound-method -- called on its own canvas again
  const { getContext } = prototype;
  prototype.getContext = function (this: HTMLCanvasElement, kind: string, ...rest: unknown[]) {
    return (kind.startsWith("webgl") ? nullContext() : getContext.call(this, kind as "2d", ...(rest as []))) as never;
  };
  return () => {
    prototype.getContext = getContext;
  };
}

/**
 * Lets `info` add up until `info.reset()`, without what three.js loads once and never frees: a lookup texture and the
 * shape of sprites.
 */
export function startCounting(renderer: WebGLRenderer): WebGLRenderer {
  const owned = new Disposer();
  const mesh = new Mesh(owned.own(new PlaneGeometry()), owned.own(new MeshStandardMaterial()));
  const sprite = new Sprite(owned.own(new SpriteMaterial()));
  renderer.render(new Group().add(mesh, sprite), new PerspectiveCamera());
  owned.dispose();
  Object.assign(renderer.info.memory, { geometries: 0, textures: 0 });
  renderer.info.autoReset = false;
  renderer.info.reset();
  return renderer;
}

/**
 * What scenes hold on the graphics card. All 0 once they freed everything: the renderer's own shadow programs, which
 * stay, are left out.
 */
export function held(renderer: WebGLRenderer): { geometries: number; textures: number; programs: number } {
  const plainKey = new Material().customProgramCacheKey();
  const isOwn = ({ type, cacheKey }: { type: string; cacheKey: string }) =>
    /^Mesh(Depth|Distance)Material$/.test(type) && cacheKey.endsWith(plainKey);
  const programs = renderer.info.programs as unknown as { type: string; cacheKey: string }[];
  return { ...renderer.info.memory, programs: programs.filter((program) => !isOwn(program)).length };
}

interface Program {
  shaders: { text: string }[];
  samplers?: Sampler[];
}

/**
 * A WebGL2 context that draws nothing. It reads shaders only as far as to know their textures, which three.js then
 * loads and counts.
 */
export function nullContext(): WebGL2RenderingContext {
  const numbers = new Map<string, number>();
  const numberOf = (name: string) => numbers.get(name) ?? numbers.set(name, 0x10000 + numbers.size).get(name);
  const parameters = new Map<unknown, unknown>([
    [numberOf("VERSION"), "WebGL 2.0"],
    [numberOf("SHADING_LANGUAGE_VERSION"), "3.00"],
    [numberOf("SCISSOR_BOX"), new Int32Array(4)],
    [numberOf("VIEWPORT"), new Int32Array(4)],
    [numberOf("MAX_TEXTURE_IMAGE_UNITS"), 16],
  ]);
  const samplersOf = (program: Program) =>
    (program.samplers ??= activeSamplers(program.shaders.map(({ text }) => text)));
  const answers = {
    getContextAttributes: () => ({ alpha: true, depth: true }),
    // Only some phones have this one, and three.js then draws in another way.
    getExtension: (name: string) => (name === "WEBGL_multisampled_render_to_texture" ? null : context),
    getShaderPrecisionFormat: () => ({ precision: 23 }),
    getParameter: (what: number) => parameters.get(what) ?? 4096,
    createShader: () => ({ text: "" }),
    shaderSource: (shader: { text: string }, text: string) => {
      shader.text = text;
    },
    createProgram: (): Program => ({ shaders: [] }),
    attachShader: (program: Program, shader: { text: string }) => {
      program.shaders.push(shader);
    },
    getProgramParameter: (program: Program, what: number) =>
      what === numberOf("ACTIVE_UNIFORMS")
        ? samplersOf(program).length
        : what === numberOf("ACTIVE_ATTRIBUTES")
          ? 0
          : true,
    getActiveUniform: (program: Program, i: number) => samplersOf(program)[i],
    getProgramInfoLog: () => "",
    getShaderInfoLog: () => "",
    checkFramebufferStatus: () => numberOf("FRAMEBUFFER_COMPLETE"),
  };
  const create = () => ({});
  const doNothing = () => {};
  // Everything else is answered by its name, once: afterwards it stands on the context itself, which is as fast as a
  // real one.
  const context = Object.create(
    new Proxy(answers, {
      get(known, name, asked: object) {
        if (typeof name !== "string") return undefined;
        const value = /^[A-Z0-9_]+$/.test(name)
          ? numberOf(name)
          : (Reflect.get(known, name) ?? (name.startsWith("create") ? create : doNothing));
        Object.defineProperty(asked, name, { value });
        return value;
      },
    }),
  ) as WebGL2RenderingContext;
  return context;
}

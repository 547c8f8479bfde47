import { isSoftwareRenderer } from "./gpuName";

export interface GraphicsProbe {
  renderer: string;
  benchMs: number | undefined;
}

const size = 512;

const vertexStage = "attribute vec2 p; void main() { gl_Position = vec4(p, 0.0, 1.0); }";
const fragmentStage = `
precision highp float;
uniform float t;
void main() {
  vec2 q = gl_FragCoord.xy * 0.004;
  float sum = 0.0;
  for (int i = 0; i < 40; i++) {
    q = 0.5 * vec2(q.x * q.x - q.y * q.y, 2.0 * q.x * q.y) + vec2(sin(q.y + t), cos(q.x - t));
    sum += fract(dot(q, vec2(12.9898, 78.233)));
  }
  gl_FragColor = vec4(fract(sum), fract(sum * 7.0), 0.0, 1.0);
}`;

export function rendererName(context: WebGLRenderingContext | WebGL2RenderingContext): string {
  const details = context.getExtension("WEBGL_debug_renderer_info");
  const name: unknown = context.getParameter(details ? details.UNMASKED_RENDERER_WEBGL : context.RENDERER);
  return typeof name === "string" ? name : "";
}

/** Asks for the graphics chip's name and, if wanted, its speed. The WebGL context for that is given up afterwards. */
export function probeGraphics(withBenchmark: boolean): GraphicsProbe {
  const probe: GraphicsProbe = { renderer: "", benchMs: undefined };
  if (typeof document === "undefined") return probe;
  let context: WebGLRenderingContext | null = null;
  try {
    const canvas = Object.assign(document.createElement("canvas"), { width: size, height: size });
    context = canvas.getContext("webgl", { antialias: false, depth: false, powerPreference: "high-performance" });
    if (!context) return probe;
    probe.renderer = rendererName(context);
    if (withBenchmark && !isSoftwareRenderer(probe.renderer)) probe.benchMs = benchmarkGraphics(context);
  } catch {
    // A chip that can't be asked is an unknown one.
  } finally {
    context?.getExtension("WEBGL_lose_context")?.loseContext();
  }
  return probe;
}

/** The median time of one draw that fills the canvas. */
function benchmarkGraphics(gl: WebGLRenderingContext): number | undefined {
  const program = gl.createProgram();
  for (const [type, source] of [
    [gl.VERTEX_SHADER, vertexStage],
    [gl.FRAGMENT_SHADER, fragmentStage],
  ] as const) {
    const shader = gl.createShader(type);
    if (!shader) return undefined;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  }
  gl.bindAttribLocation(program, 0, "p");
  gl.linkProgram(program);
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) return undefined;
  gl.useProgram(program);
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
  gl.bufferData(gl.ARRAY_BUFFER, new Float32Array([-1, -1, 3, -1, -1, 3]), gl.STATIC_DRAW);
  gl.enableVertexAttribArray(0);
  gl.vertexAttribPointer(0, 2, gl.FLOAT, false, 0, 0);
  const time = gl.getUniformLocation(program, "t");
  const pixel = new Uint8Array(4);

  const drawMs = (i: number): number => {
    const startMs = performance.now();
    gl.uniform1f(time, i);
    gl.drawArrays(gl.TRIANGLES, 0, 3);
    // Drawing returns at once: only reading a pixel back waits until the chip is done.
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return performance.now() - startMs;
  };
  // The first draws still compile and wake the chip.
  for (let i = 0; i < 3; i++) drawMs(i);
  const times = Array.from({ length: 9 }, (_, i) => drawMs(i)).toSorted((a, b) => a - b);
  return times[4];
}

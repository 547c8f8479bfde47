import type { WebGLRenderer } from "three";
import { isSampler } from "./glslSamplers";

/**
 * Texture units that each shader program uses, the most first. Many graphics cards offer only 16, which no program may
 * exceed.
 */
export function textureUnits(renderer: WebGLRenderer): { name: string; units: number }[] {
  const gl = renderer.getContext() as WebGL2RenderingContext;
  const programs = renderer.info.programs as unknown as { name: string; type: string; program: WebGLProgram }[];
  return programs
    .map(({ name, type, program }) => {
      const uniforms = Array.from({ length: gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) }, (_, i) =>
        gl.getActiveUniform(program, i)!,
      );
      return {
        name: name || type,
        units: uniforms.reduce((sum, { type, size }) => sum + (isSampler(type) ? size : 0), 0),
      };
    })
    .toSorted((a, b) => b.units - a.units);
}

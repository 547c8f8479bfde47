import type { Vector3 } from "three";
import { Sky } from "three/addons/objects/Sky.js";
import type { ThemeId } from "../../records";
import { materialPatch } from "../../shaders/shaderPatch";

export interface ThemeSky {
  turbidity: number;
  rayleigh: number;
  mie: number;
  mieG: number;
  clouds: number;
}

export const themeSkies: Readonly<Record<ThemeId, ThemeSky>> = {
  lake: { turbidity: 3.2, rayleigh: 1.25, mie: 0.004, mieG: 0.8, clouds: 0.42 },
  hills: { turbidity: 5.5, rayleigh: 1.7, mie: 0.006, mieG: 0.82, clouds: 0.36 },
  alpine: { turbidity: 1.8, rayleigh: 0.9, mie: 0.003, mieG: 0.78, clouds: 0.3 },
  coast: { turbidity: 2.6, rayleigh: 1.4, mie: 0.004, mieG: 0.8, clouds: 0.3 },
  vineyard: { turbidity: 7, rayleigh: 2.2, mie: 0.008, mieG: 0.86, clouds: 0.3 },
  canyon: { turbidity: 4, rayleigh: 0.8, mie: 0.006, mieG: 0.8, clouds: 0.05 },
  winter: { turbidity: 9, rayleigh: 0.6, mie: 0.01, mieG: 0.7, clouds: 0.7 },
  farmland: { turbidity: 3, rayleigh: 1.3, mie: 0.004, mieG: 0.8, clouds: 0.42 },
};

const patchLight = materialPatch("sky light", {
  key: "-sky-scale",
  edit({ fragment, uniforms }) {
    uniforms.uSkyScale ??= { value: 1 };
    fragment.declare("uniform float uSkyScale;");
    fragment.before(
      "#include <tonemapping_fragment>",
      "gl_FragColor.rgb = uSkyScale * mix( vec3( dot( gl_FragColor.rgb, vec3( 0.2126, 0.7152, 0.0722 ) ) ), gl_FragColor.rgb, 0.8 );",
    );
    // In three's own shader, clouds lose as much blue to the air as a setting sun does, and are pink and grey at noon.
    fragment.replace(
      "vSunE * Fex * 0.22 * 0.04",
      "vSunE * mix( vec3( dot( Fex, vec3( 0.3333 ) ) ), Fex, 0.25 ) * 0.08",
    );
    fragment.replace("mix( texColor, cloudColor, Fex )", "mix( texColor, cloudColor, dot( Fex, vec3( 0.3333 ) ) )");
  },
  samples: (apply) => [apply(new Sky().material)],
});

/**
 * A computed sky for when a theme's photo can't be had. Its input `uSkyScale` is a factor on all its light, `time`
 * moves its clouds.
 */
export function createSky({ turbidity, rayleigh, mie, mieG, clouds }: ThemeSky, sunDir: Vector3): Sky {
  const sky = new Sky();
  sky.scale.setScalar(7000);
  const { uniforms } = patchLight(sky.material);
  uniforms.uSkyScale = { value: 1 };
  const inputs = {
    turbidity,
    rayleigh,
    mieCoefficient: mie,
    mieDirectionalG: mieG,
    cloudCoverage: clouds,
    cloudDensity: 0.45,
  };
  for (const [name, value] of Object.entries(inputs)) uniforms[name].value = value;
  (uniforms.sunPosition.value as Vector3).copy(sunDir);
  return sky;
}

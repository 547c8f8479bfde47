import { type IUniform, type MeshStandardMaterial, Vector3, type Vector3Like, Vector4 } from "three";
import { linearColour } from "../../core/colour";
import { materialPatch } from "./shaderPatch";

/**
 * Where lamps hang in a tunnel, in metres: from the portal to the first one, from one to the next, the last part
 * without any, and their height above the road.
 */
export const tunnelLamps = { firstM: 6, everyM: 10, lastM: 3, heightM: 6.85 };

/** The middle of a tunnel's road from portal to portal. Tunnels are straight. */
export interface TunnelLine {
  start: Vector3Like;
  end: Vector3Like;
}

/** All materials know the same tunnel: the one around the rider, or next to them. */
export const tunnel = {
  uTunnelStart: { value: new Vector3() },
  /** Direction and length. Where that is 0, there is no tunnel. */
  uTunnelWay: { value: new Vector4(0, 0, 0, 0) },
} satisfies Record<string, IUniform>;
const way = new Vector3();

export function lightTunnel(line: TunnelLine | undefined): void {
  const lengthM = line ? way.subVectors(line.end, line.start).length() : 0;
  if (line) tunnel.uTunnelStart.value.copy(line.start);
  way.divideScalar(lengthM || 1);
  tunnel.uTunnelWay.value.set(way.x, way.y, way.z, lengthM);
}

const number = (value: number) => value.toFixed(4);
const lampColour = linearColour(0xffebd2).map(number).join();

const addTunnelLight = materialPatch("tunnel light", {
  key: "-tunnel",
  edit({ fragment, uniforms }) {
    Object.assign(uniforms, tunnel);
    fragment.declare(/* glsl */ `
uniform vec3 uTunnelStart;
uniform vec4 uTunnelWay;
// The way from the middle line of the tunnel's road to a place, and how many metres along the tunnel it lies.
vec4 besideTunnelWay( vec3 fromEye ) {
  vec3 way = ( vec4( fromEye, 0.0 ) * viewMatrix ).xyz + ( cameraPosition - uTunnelStart );
  float alongM = dot( way, uTunnelWay.xyz );
  return vec4( way - alongM * uTunnelWay.xyz, alongM );
}
// Metres from the nearer portal, below 0 outside.
float insideTunnelM( vec4 beside ) {
  return dot( beside.xyz, beside.xyz ) < 64.0 ? min( beside.w, uTunnelWay.w - beside.w ) : -1000.0;
}`);
    fragment.after(
      "#include <lights_fragment_maps>",
      /* glsl */ `{
  vec4 besideWay = besideTunnelWay( - vViewPosition );
  float insideM = insideTunnelM( besideWay );
  float pixelM = fwidth( besideWay.w );
  // Some light falls out of the tunnel onto the road before it.
  if ( insideM > -8.0 ) {
    vec3 beside = besideWay.xyz;
    float alongM = besideWay.w;
    // Far away, where lamps lie closer together than pixels, their rings of light would form patterns: there, all is as
    // bright as between a lamp and the next one.
    float fromLampM = alongM - ${number(tunnelLamps.firstM)};
    fromLampM -= ${number(tunnelLamps.everyM)} * floor( fromLampM / ${number(tunnelLamps.everyM)} + 0.5 );
    alongM += ( sign( fromLampM ) * 2.6 - fromLampM ) * smoothstep( 1.0, 3.5, pixelM );
    vec3 facing = transformNormalByInverseViewMatrix( normal, viewMatrix );
    const float everyM = ${number(tunnelLamps.everyM)};
    float lampM = ${number(tunnelLamps.firstM)};
    lampM += everyM * floor( ( alongM - lampM ) / everyM );
    float lamps = 0.0;
    // The lamp behind and the one ahead: their light fades before the next ones take over.
    for ( int i = 0; i < 2; i ++ ) {
      vec3 toLamp = ( lampM - alongM ) * uTunnelWay.xyz + vec3( 0.0, ${number(tunnelLamps.heightM)}, 0.0 ) - beside;
      float near = pow2( 1.0 - pow2( ( lampM - alongM ) / everyM ) );
      // Lamps shine downwards, and a little onto the vault around them.
      float beam = ( max( toLamp.y, 0.0 ) + 0.6 ) / pow2( dot( toLamp, toLamp ) + 1.0 );
      if ( lampM > 0.0 && lampM < uTunnelWay.w - ${number(tunnelLamps.lastM)} ) lamps += near * beam * max( dot( facing, toLamp ), 0.0 );
      lampM += everyM;
    }
    lamps *= smoothstep( -8.0, 2.0, insideM );
    float day = pow2( 1.0 - clamp( insideM / 20.0, 0.0, 1.0 ) );
    float sky = mix( 0.15, 1.0, day );
    vec3 lampColour = vec3( ${lampColour} );
    irradiance = irradiance * sky + lampColour * ( 190.0 * lamps + ( 0.8 - 0.3 * facing.y ) * ( 1.0 - day ) );
    iblIrradiance *= sky;
    radiance = radiance * sky + lampColour * 0.12 * ( 1.0 - day );
    // Where no shadow is drawn, the sun would shine through the mountain.
    reflectedLight.directDiffuse *= day;
    reflectedLight.directSpecular *= day;
  }
}`,
    );
  },
});

/** Lights what is in a tunnel, or may come into one, by the tunnel's lamps in place of sun and sky. */
export function applyTunnelLight<M extends MeshStandardMaterial>(material: M): M {
  return addTunnelLight(material);
}

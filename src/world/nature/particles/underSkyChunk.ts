/** `underSky(fromEye)`: 0 within a tunnel, into which nothing falls or blows, 1 outside. Needs the inputs `tunnel`. */
export const underSkyChunk = /* glsl */`
uniform vec3 uTunnelStart;
uniform vec4 uTunnelWay;
float underSky( vec3 fromEye ) {
  vec3 way = fromEye + ( cameraPosition - uTunnelStart );
  float alongM = dot( way, uTunnelWay.xyz );
  way -= alongM * uTunnelWay.xyz;
  bool isNear = uTunnelWay.w > 0.0 && dot( way, way ) < 100.0;
  return isNear ? 1.0 - smoothstep( 0.0, 2.0, min( alongM, uTunnelWay.w - alongM ) ) : 1.0;
}`;

/**
 * GLSL functions about the tunnel near the rider; they need the uniforms `tunnel`. `besideTunnel(fromEye)`: metres from
 * the middle of its road, and from the nearer mouth, below 0 within. `underSky(fromEye)`: 0 within the tunnel, into
 * which nothing falls or blows, 1 outside.
 */
export const underSkyChunk = /* glsl */ `
uniform vec3 uTunnelStart;
uniform vec4 uTunnelWay;
vec2 besideTunnel( vec3 fromEye ) {
  vec3 way = fromEye + ( cameraPosition - uTunnelStart );
  float alongM = dot( way, uTunnelWay.xyz );
  float asideM = uTunnelWay.w > 0.0 ? length( way - alongM * uTunnelWay.xyz ) : 1000.0;
  return vec2( asideM, max( - alongM, alongM - uTunnelWay.w ) );
}
float underSky( vec3 fromEye ) {
  vec2 beside = besideTunnel( fromEye );
  return beside.x < 10.0 ? smoothstep( -2.0, 0.0, beside.y ) : 1.0;
}`;

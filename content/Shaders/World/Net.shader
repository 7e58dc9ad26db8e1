# Wire netting: diamonds close by, a thin veil further off.
shader "Vantor/World/Net"
tag VantorHeadlightFamily Wall
queue 2990
blend alpha
cull off
depthwrite off
color _BaseColor 1 1 1 1
float _Mesh .22             # metres across a diamond

#common
#include "Surface.glsl"

#vertex
void main() { placeSurface(); }

#fragment
void main()
{
    float along = abs(vNormal.x) > abs(vNormal.z) ? vPoint.z : vPoint.x;
    vec2 strands = vec2(along + vPoint.y, along - vPoint.y) / _Mesh, pixel = fwidth(strands) + 1e-4;
    vec2 toStrand = fract(strands) - .5;
    float cover = max(lineCover(toStrand.x, .06, pixel.x), lineCover(toStrand.y, .06, pixel.y));
    vec3 colour = litSurface(_BaseColor.rgb, inTunnel(plainTone(.3), vTunnel), vNormal, .8);
    outColor = vec4(throughAir(colour, vAir), mix(cover, .22, saturate(2.5 * max(pixel.x, pixel.y))));
}

# Streaks of damp and cracks on a wall, and the shade under its ivy. It only darkens what is there.
shader "Vantor/World/Wall Stain"
tag KeepsShape always
queue 2460
blend multiply
depthwrite off
offset -1 -1
color _BaseColor .8 .83 .86

#common
#include "Shaders/Lighting.glsl"

varying vec4 vMark;         // a decal's place in its 2 x 2 atlas; a contact strip's ramp, and 1 on such a strip
varying vec2 vSeedAndAir;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vMark = aUv3;
    vSeedAndAir = vec2((point.x + point.z) * .15, airAt(point).a);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    vec2 tile = fract(vMark.xy * 2.);
    float run = noiseAt(vec2(vSeedAndAir.x, tile.y * .03)).a;
    float stain = min(1. - abs(tile.x * 2. - 1.), 4. * (1. - tile.y)) * tile.y * run * 3.2;
    float dark = cut(mix(stain, vMark.z * run * 1.1, vMark.w), .45);

    // The upper tiles hold a crack instead: it wanders up the face, thins out towards its ends and forks.
    float bend = noiseAt(vec2(vSeedAndAir.x * .1, tile.y * .13)).r * .45 + noiseAt(vec2(tile.y * .6, .3)).a * .07 - .26;
    float fromCrack = tile.x - .5 - bend, fromFork = fromCrack - .5 * (tile.y - .45), thin = .007 * saturate(4. * tile.y * (1. - tile.y));
    float fork = lineCover(fromFork, .7 * thin, fwidth(fromFork) + 1e-5) * step(.45, tile.y);
    float crack = saturate(lineCover(fromCrack, thin, fwidth(fromCrack) + 1e-5) + fork);
    if (vMark.y > .5 && vMark.w < .5) dark = 2. * crack;
    outColor = vec4(mix(vec3(1.), _BaseColor.rgb, dark * (1. - vSeedAndAir.y)), 1.);
}

# A repair: it darkens or bleaches the asphalt under it, whatever light that lies in, and has a seam of tar.
shader "Vantor/World/Road Patch"
queue 2020
blend DstColor SrcColor
depthwrite off
offset -1 -1

#common
#include "Shaders/Lighting.glsl"

varying vec2 vTile, vPlan;
varying vec2 vStrength;     // the patch's tone, and how much of it the air lets through

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vTile = aUv0.xy * 2.;
    vPlan = point.xz;
    vStrength = vec2(aUv1.x, 1. - airAt(point).a);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    // The patch fills its tile from 0.1 to 0.9.
    vec2 fromRim = .4 - abs(fract(vTile) - .5) + (noiseAt(vPlan * .1).ra - .5) * vec2(.008, .014);
    float inside = cut(min(fromRim.x, fromRim.y), 0.), core = cut(min(fromRim.x * 1.6, fromRim.y), .02);
    // Plainly another tone: with the seam alone it would be a box drawn on the road.
    float tone = mix(.84, .875 + .3 * (vStrength.x - 1.), core);
    outColor = vec4(vec3(.5 * mix(1., tone, inside * vStrength.y)), 1.);
}

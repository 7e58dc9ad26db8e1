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
float crackNoiseAt(vec2 metres) { return smoothNoiseAt(metres * .1, 0).r; }

void main()
{
    // The patch fills its tile from 0.1 to 0.9. There are four kinds: a plain one, one with a joint across, one that was cut around
    // something, and cracks sealed with tar.
    vec2 kind = floor(vTile), place = vTile - kind - .5;
    vec4 noise = noiseAt(vPlan * .1);
    if (gl_FragCoord.w > .06) noise = smoothNoiseAt(vPlan * .1, 0);
    vec2 fromRim = .4 - abs(place) + (noise.ra - .5) * vec2(.008, .014);
    fromRim.x = min(fromRim.x, max(.12 - place.x, .06 - place.y) + 1. - kind.y + kind.x);
    float inside = cut(min(fromRim.x, fromRim.y), 0.), depth = min(fromRim.x * 1.6, fromRim.y), core = cut(depth, .02);
    // Plainly another tone: with the seam alone it would be a box drawn on the road.
    float joint = kind.x * (1. - kind.y), later = joint * cut(place.x, .07);
    float tone = mix(.84, .875 + .3 * (vStrength.x - 1.) - .06 * later, core * (1. - joint * cut(.014 - abs(place.x - .07), 0.)));
    // A crack runs where the noise passes its middle. The mean of four readings has none of the small tops that would swell to blots there.
    // Towards the rim a crack thins out; cut off there, several would end on one straight line.
    vec2 aside = vec2(.08, 0.);
    vec4 around =
        vec4(crackNoiseAt(vPlan + aside), crackNoiseAt(vPlan + aside.yx), crackNoiseAt(vPlan - aside), crackNoiseAt(vPlan - aside.yx));
    float level = dot(around, vec4(.25)) - .5, width = min(.016, .19 * length(around.xy - around.zw));
    float cracks = lineCover(level, width * saturate(depth * 7.), fwidth(level) + 1e-5);
    tone = mix(tone, 1. - .36 * cracks, kind.x * kind.y);
    outColor = vec4(vec3(.5 * mix(1., tone, inside * vStrength.y)), 1.);
}

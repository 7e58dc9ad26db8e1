# Everything on a car that is not paint, glass or lamp. The vertex colour's alpha says how much a part mirrors; uv.z picks a grille
# pattern (bars, ribs, honeycomb, grid), and uv.xy counts its cells.
shader "Vantor/Vehicle/Trim"
tag KeepsShape "except _BS_FOUR"
queue 2490
float _GhostFade 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]

#common
#include "Shaders/Vehicle/Vehicle.glsl"
varying vec4 colour;
varying vec3 pattern;

#vertex
void main()
{
    colour = aColor;
    pattern = aUv0.xyz;
    placeAndLight(vec3(0.));
}

#fragment
// 1 on the grille's webs and 0 in its holes; too fine to see, it is the mean of both.
float webs()
{
    vec2 inCell = abs(fract(pattern.xy) - .5);
    vec2 comb = abs(fract(pattern.xy * vec2(.58, 1.)) - .5) * vec2(1.73, 1.);
    vec2 other = vec2(.865, .5) - comb;
    float honeycomb = min(max(comb.y, dot(comb, vec2(.865, .5))), max(other.y, dot(other, vec2(.865, .5))));
    vec2 slats = inCell + .08;
    float fromHole = pattern.z < 1.5 ? slats.y : pattern.z < 2.5 ? slats.x : pattern.z < 3.5 ? honeycomb : max(inCell.x, inCell.y);
    float pixel = max(fwidth(pattern.x), fwidth(pattern.y)) + 1e-4;
    return pattern.z < .5 ? 1. : mix(saturate((fromHole - .38) / pixel + .5), .36, saturate(pixel * 2.5 - .6));
}

void main()
{
    Facing f = facing();

    // A flat bumper would mirror one thing alone. So the horizon lies across it, at the height at which most of them are.
    float height = f.mirrored.y + clamp(1.6 * (f.above - .53), -.16, .16);
    float web = webs(), sky = cut(height, -.07), shine = colour.a;
    vec3 land = mix(vec3(.74, .75, .8), vec3(.2, .22, .3), smoothstep(-.5, -.07, height));
    vec3 chrome = mix(land, mix(vec3(1.05), vec3(.7, .8, .95), f.mirrored.y), sky);
    vec3 surface = colour.rgb * mix(.68, 1.06, smoothstep(-.2, .55, f.key)) * mix(vec3(1.), chrome, shine * shine);

    // Chrome round a window that is seen edge-on is thinner than a pixel, and would break up into white dots.
    surface *= 1. - .7 * shine * (1. - smoothstep(.05, .3, f.toViewer));
    float sheen = min(shine, .3) * sky * .14 + (.05 + min(shine, .3) * .25) * cut(f.key, .8);
    outColor = finished(mix(vec3(.02, .025, .035), surface, web), gleam() * vec3(.8, .9, 1.1), web * sheen);
    dissolve();
}

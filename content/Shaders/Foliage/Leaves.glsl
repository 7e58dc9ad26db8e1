// The light on painted plants. A texel says which way a leaf faces (r), how open it lies to the sky (g) and whether it is bark,
// stone or blossom (b); colours, air and lamps are worked out once a vertex.
#include "Shaders/Lighting.glsl"
#include "Shaders/Cutout.glsl"

flat varying vec3 vLeaf, vMark, vSunny;
flat varying vec3 vKey;         // the key light across the card, from above, and round its rim from behind
varying vec4 vPlace;            // in the atlas; the light that the card's facing and depth add; how near the lamps are
varying vec3 vLamps;
#ifdef LONG_CARD
varying vec4 vAir;
#else
flat varying vec4 vAir;
#endif

#ifdef VERTEX

uniform float _VantorFoliageNightDim;

// Squared, like the tones. What lies on the road gets no more of a street lamp than the road: it would glow there like embers.
vec3 lampsOnLeaves(vec3 point, float lying)
{
    vec3 beams = headlightsAt(point, vec3(0.), 1., vec4(0.));
    vec3 light = beams / (1. + beams.g * _VantorHeadlightShape.y);
#ifdef VANTOR_STREET_LAMPS
    float pool = streetPoolAt(point);
    light += _VantorStreetLight.rgb * mix(1.3 * sqrt(pool), (.1 + pool) * pool * pool, lying);
#endif
    return light;
}

// Right is the way the picture's u runs, front looks at the viewer, shade goes from 0 to 1. Far cards lose contrast: a hillside
// of crisp leaves would glitter, and the eye would leave the road for it.
void lightCard(vec3 leaf, vec3 mark, vec3 right, vec3 front, float shade, float away)
{
    vLeaf = leafColour(leaf) * (1. - _VantorFoliageNightDim) + vec3(.04, 0., .07) * _VantorLookKind.y;
    vMark = eatGreen(mark) * (1. - _VantorFoliageNightDim);
    vec3 glow = mix(mix(vec3(1.2, 1.16, .94), vec3(1.1, 1.5, 1.8), _VantorMood.z), vec3(.74, .78, 1.), _VantorLookKind.y);
    vSunny = _VantorTones[2].rgb * glow;
    float facing = dot(front, _VantorKey.xyz), crisp = 1. - .4 * saturate(away / 350.);
    vKey = vec3(1.7 * dot(right, _VantorKey.xyz), 1.3 + 1.1 * _VantorKey.y, 2.3 * saturate(-facing)) * crisp;
    vPlace = vec4(aUv0.xy, .3 * facing - .62 * shade, 1.);
}

// 0 before a range fades in and after it has faded out.
float presence(vec4 range, float away)
{
    return (range.y > range.x ? saturate((away - range.x) / (range.y - range.x)) : 1.) * saturate((range.w - away) / (range.w - range.z));
}

#else

vec4 leafAt(vec2 place)
{
    vec4 texel = texture(_Atlas, place);
#ifdef MULTISAMPLED
    // Of what lies flat on the ground a pixel sees a long strip. One reading would leave streaks, which flicker as one drives by.
    vec2 size = vec2(textureSize(_Atlas, 0)), right = dFdx(place), up = dFdy(place);
    vec2 along = length(right * size) > length(up * size) ? right : up, spot = .3 * along;
    if (length(spot * size) > length((right + up - along) * size))
        texel = .25 * (textureGrad(_Atlas, place - .375 * along, spot, spot) + textureGrad(_Atlas, place - .125 * along, spot, spot)
            + textureGrad(_Atlas, place + .125 * along, spot, spot) + textureGrad(_Atlas, place + .375 * along, spot, spot));
#endif
    return texel;
}

// The tones part at a fixed steepness, not over a pixel: painted leaves are flat, and far ones then blend instead of crawling.
vec4 litLeaves()
{
    vec4 texel = leafAt(vPlace.xy);
    float cover = coverOf(texel.a, .4);
    if (cover <= 0.) discard;
    vec2 leaf = texel.rg - .5;
    float light = 11. * (dot(vec3(leaf, leaf.x * leaf.x), vKey) + vPlace.z), open = saturate(light + 4.), sunny = saturate(light - 1.9);
    vec3 tone = mix(_VantorTones[0].rgb * (.38 + .7 * texel.g), mix(_VantorTones[1].rgb * .76, vSunny, sunny), open);
    tone += vLamps * (saturate(vPlace.w) * (.3 + .5 * open + .5 * sunny));

    // Shade takes a little of the sky's colour; without it, warm leaves would turn to mud there.
    vec3 colour = mix(vLeaf, vMark, texel.b) * sqrt(tone) + _VantorSky[0].rgb * (.07 - .07 * open);
    return vec4(throughAir(colour, vAir), cover);
}

#endif

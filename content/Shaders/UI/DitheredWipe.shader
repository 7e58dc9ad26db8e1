# The menus' wipe: a leaning front of diamonds that grow until they meet, and shrink again on the far side. The white one is foam, the black one a road by night.
shader "Vantor/UI/Dithered Wipe"
queue 3000
blend alpha
cull off
depthtest always
depthwrite off
float _Progress 0
float _Phase 0
float _Reverse 0
color _Color #000000

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
uniform float _VN_UIUnscaledTime;
const float CELLS_DOWN = 54., FRONT_WIDTH = .55;

// One bubble in each cell, lit from the upper left.
vec3 bubbles(vec3 behind, vec2 place, float pixel)
{
    vec2 cell = floor(place), chance = fract(cell * vec2(.1834, .2752));
    chance += dot(chance, chance.yx + 27.3);
    chance = fract(chance.x * chance.y * vec2(1., 7.3));
    float radius = .2 + .28 * chance.x;
    vec2 from = place - cell - .5 - (chance.yx - .5) * (1. - 2. * radius);
    vec3 film = mix(vec3(.72, .87, .95), vec3(.84, .94, .98), smoothstep(0., pixel, radius * .88 - length(from)));
    film = mix(film, vec3(1.), smoothstep(0., pixel, radius * .2 - length(from - radius * vec2(-.4, .4))));
    return mix(behind, film, smoothstep(0., pixel, radius - length(from)));
}

// A road to the horizon, ridges and the tail lamps of somebody ahead. Places are in heights of the picture from the foot of its middle.
vec3 nightRoad(vec2 place, float pixel)
{
    const float HORIZON = .33;
    float below = HORIZON - place.y, height = clamp(-below * 1.5, 0., 1.);
    vec3 colour = mix(vec3(.09, .26, .34), vec3(.012, .026, .07), floor(sqrt(height) * 11.) / 11.);
    float far = .035 + .018 * sin(place.x * 13. + 1.) + .011 * sin(place.x * 31.), near = .021 + .012 * sin(place.x * 19. + 4.) + .004 * sin(place.x * 67.);
    colour = mix(colour, vec3(.045, .14, .19), smoothstep(0., pixel, far + below));
    colour = mix(colour, vec3(.024, .075, .102), smoothstep(0., pixel, near + below));
    float depth = max(below, .0001), aside = abs(place.x) / depth, soft = pixel / depth;
    vec3 ground = mix(vec3(.016, .045, .06), vec3(.045, .062, .095), smoothstep(0., soft, .74 - aside));
    ground = mix(ground, vec3(.34, .42, .46), smoothstep(0., soft, .022 - abs(aside - .66)));
    float dash = abs(fract(.34 / depth + _VN_UIUnscaledTime * 2.4) - .5), dashSoft = .34 * pixel / (depth * depth);
    float line = smoothstep(0., soft, .018 - aside) * clamp((.25 - dash) / (dashSoft + .001) + .5, 0., 1.) * clamp(1.6 - dashSoft * 3., 0., 1.);
    ground = mix(ground, vec3(.62, .42, .13), line);
    colour = mix(colour, mix(vec3(.04, .12, .16), ground, clamp(depth * 18., 0., 1.)), step(0., below));
    vec2 lamp = vec2(abs(place.x - .004) - .0075, place.y - HORIZON + .011);
    float glow = clamp(1. - length(lamp * vec2(1., 1.5)) * 26., 0., 1.);
    colour += vec3(.5, .05, .03) * glow * glow;
    return mix(colour, vec3(1., .24, .16), smoothstep(0., pixel, .0034 - length(lamp * vec2(.8, 1.3))));
}

void main()
{
    float cell = uScreen.y / CELLS_DOWN;
    vec2 grid = gl_FragCoord.xy / cell, middle = floor(grid) + .5;
    float along = dot(middle * cell / uScreen.xy, vec2(.62, -.38)) + .38;
    along = clamp(mix(along, 1. - along, _Reverse), 0., 1.);
    float passed = clamp((_Progress * (1. + FRONT_WIDTH) - along) / FRONT_WIDTH, 0., 1.);

    // The diamond starts a pixel below nothing and ends a pixel beyond its cell, so that both ends are clean.
    vec2 off = abs(grid - middle);
    float reach = mix(-1., cell + 1., mix(passed, 1. - passed, _Phase));
    vec3 colour = _Color.rgb;
    if (colour.r > .5)
    {
        vec2 place = gl_FragCoord.xy / uScreen.y;
        vec2 rising = vec2(0., _VN_UIUnscaledTime);
        colour = bubbles(vec3(.9, .96, .99), place * 19. + .37 - rising * .9, 19. / uScreen.y);
        colour = bubbles(colour, place * 8. - rising * .6, 8. / uScreen.y);
    }
    else colour += nightRoad((gl_FragCoord.xy - vec2(uScreen.x * .5, 0.)) / uScreen.y, 1.5 / uScreen.y);
    outColor = vec4(colour, clamp(reach - (off.x + off.y) * cell + .5, 0., 1.));
}

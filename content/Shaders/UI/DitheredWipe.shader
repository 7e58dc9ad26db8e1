# The menus' wipe: a leaning front of diamonds that grow until they meet, and shrink again on the far side. The white one is foam.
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
    outColor = vec4(colour, clamp(reach - (off.x + off.y) * cell + .5, 0., 1.));
}

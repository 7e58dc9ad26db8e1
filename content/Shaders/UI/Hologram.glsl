// The look of all holograms. "place" holds the point in the rect, the phase and the palette.
#include "Canvas.glsl"
uniform vec4 _Y2KHologramPhases;
varying vec4 place;
varying vec3 dark;
varying vec3 bright;

#ifdef VERTEX
// Cyan, shadow, green, gold; the fifth palette is the graphic's own colour.
const vec3 darks[4] = vec3[](vec3(.02, .2, .42), vec3(.01, .03, .08), vec3(.02, .28, .16), vec3(.42, .22, .02));
const vec3 brights[4] = vec3[](vec3(.35, .88, 1.), vec3(.16, .3, .5), vec3(.4, 1., .62), vec3(1., .84, .3));

void placeHologram()
{
    placeVertex();
    place = aUv1;
    int palette = int(aUv1.w + .5);
    dark = palette < 4 ? darks[min(palette, 3)] : aColor.rgb * .22;
    bright = palette < 4 ? brights[min(palette, 3)] : aColor.rgb;
}
#endif

#ifdef FRAGMENT
vec4 hologram(float cover, float tone, float edge, float glow)
{
    vec4 phases = _Y2KHologramPhases + place.z;
    float scan = .88 + .12 * sin((gl_FragCoord.y * .24 + phases.x) * 6.28318);
    float sweep = max(1. - fract(place.y * .5 + phases.y) * 7., 0.);
    vec3 shimmer = .09 * sin((vec3(0., .33, .67) + phases.z + place.x * .4 + place.y * .6) * 6.28318);
    vec3 colour = mix(dark, bright, min(tone * 1.35, 1.)) + tone * tone * tone * .55 * bright.g;
    colour = (colour + shimmer * tone + bright * sweep * .35) * scan + (bright * .7 + .15) * edge;
    vec4 around = vec4(bright, .5) * glow * (.62 + .12 * sin(phases.w * 25.1327));
    return mix(around, vec4(colour, 1.), cover * .96) * tint.a;
}
#endif

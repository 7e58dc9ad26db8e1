# The inside of a tunnel, lit by nothing but its lamps: rings of orange in five steps over a band of pale tiles. Two rows of lamps, ribs and
# reflectors beat the time as the car goes by.
shader "Vantor/World/Tunnel Lining"
color _DarkColor .16 .11 .085
color _LitColor .93 .6 .27

#common
#include "Shaders/Lighting.glsl"

uniform vec4 _VantorTunnelLamps;        // metres along the road of one lamp, and between lamps

varying vec3 vPlace;        // metres along the road, round the arch, and above the road
varying vec4 vAir;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vPlace = vec3(aUv0.xy, aUv1.x);
    vAir = airAt(point);
    gl_Position = clipPoint(point);
}

#fragment
// Covers strips across the tunnel, one in the middle of every so many metres.
float strips(float every, float halfWidth, float pixel)
{
    return lineCover((fract(vPlace.x / every) - .5) * every, halfWidth, pixel);
}

void main()
{
    float lamps = (vPlace.x - _VantorTunnelLamps.x) / max(_VantorTunnelLamps.y, 1.);
    float nearLamp = 1. - 2. * abs(fract(lamps + .5) - .5);
    float far = saturate(fwidth(lamps) * 4.);
    float light = (.14 + .74 * mix(nearLamp * nearLamp, .4, far)) * mix(.7, 1., saturate(vPlace.z / 5.));
    vec3 colour = mix(_DarkColor.rgb, _LitColor.rgb, mix(steps(light + .1, 5.), light, far));

    float pixel = fwidth(vPlace.z) + 1e-4, alongPixel = fwidth(vPlace.x) + 1e-4;
    float above = cut(vPlace.z, 3.3), tiles = cut(vPlace.z, 1.1) * (1. - above);
    float seams = max(strips(2., .025, alongPixel), lineCover(vPlace.z - 2.2, .02, pixel));
    colour = mix(colour, colour * 1.24 + vec3(.06, .085, .1), tiles) * (1. - .22 * seams * tiles);
    colour *= 1. + above * (.2 * strips(8., .3, alongPixel) - .3 * strips(8., .36, alongPixel));
    // The vault was cast ring by ring, each in a tone of its own, between boards that left their seams; soot darkens its crown.
    float ring = fract(floor(vPlace.x / 8. + .5) * .618);
    float boards = lineCover((fract(vPlace.y / 1.4) - .5) * 1.4, .02, fwidth(vPlace.y) + 1e-4);
    colour *= 1. + above * (.16 * (ring - .5) - .2 * boards - .14 * cut(vPlace.z + .1 * sin(vPlace.x * .9), 6.1));
    colour *= mix(.7, 1., cut(vPlace.z, 1.1)) + .35 * lineCover(vPlace.z - 1.1, .05, pixel) - .35 * lineCover(vPlace.z - 3.3, .04, pixel);
    colour = mix(colour, vec3(1., .74, .34), strips(8., .11, alongPixel) * lineCover(vPlace.z - .8, .09, pixel));
    // Signs to the ways out, one at each end: the one cold light in all that orange.
    vec2 fromSign = vec2((fract(vPlace.x / 36.) - .5) * 36., vPlace.z - 2.75);
    float halo = saturate(1. - length(fromSign * vec2(.3, .5)));
    colour += vec3(0., .2, .13) * (halo * halo);
    colour = mix(colour, vec3(.1, .8, .5), lineCover(fromSign.x, .85, alongPixel) * lineCover(fromSign.y, .32, pixel));
    float heads = lineCover(fromSign.y, .6 * clamp(.7 - abs(fromSign.x), 0., .4), pixel) * step(.3, abs(fromSign.x));
    colour = mix(colour, vec3(.93, 1., .95), max(heads, lineCover(fromSign.x, .34, alongPixel) * lineCover(fromSign.y, .07, pixel)));
    // Each lamp lies in a glow of its own, which is all that shows of it far away.
    float row = abs(vPlace.z - 4.7), glow = saturate(1. - row * .9), lamp = strips(6., .75, alongPixel) * lineCover(vPlace.z - 4.7, .11, pixel);
    colour += vec3(.5, .27, .08) * (glow * glow * (1. - far * .5));
    colour = mix(colour, vec3(1., .95, .78), lamp);
    outColor = vec4(mix(colour, vAir.rgb, vAir.a * .4), 1.);
}

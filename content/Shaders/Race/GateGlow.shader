# The light of a race gate on the road: flat bands about a bright line, and a wave that runs out from it with each pulse.
shader "Vantor/Hologram Ground Glow"
queue 2995
blend add
cull off
depthwrite off
offset -3 -6
color _Tint .035 .6 1
float _Intensity 2
float _Opacity .16
float _PulseStart -100

#common
#include "Shaders/Lighting.glsl"

varying vec2 vFromMiddle;
varying float vClearAir;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vFromMiddle = aUv0.xy * 2. - 1.;
    // Under the lens it would fill the picture's foot.
    vClearAir = (1. - airAt(point).a) * saturate(distance(point, uCameraPosition) * .35 - 1.2);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    vec2 inward = 1. - abs(vFromMiddle);
    float age = max(uTime.x - _PulseStart, 0.);
    float side = saturate(inward.x * 5.), pool = inward.y * side;
    float wave = saturate(1. - abs(abs(vFromMiddle.y) - age * 2.2) * 5.) * exp(-2. * age);
    float pixel = fwidth(vFromMiddle.y) + 1e-4, line = lineCover(vFromMiddle.y, .045, pixel);

    // Far bands are thinner than a pixel, and would flash as one drives up: there their mean is drawn.
    float bands = mix(mix(pool * pool, steps(pool, 4.), .5), .37 * side, saturate(3. * pixel - .5));
    float shape = bands + (1.6 * line + 2. * wave) * saturate(inward.x * 8.);
    outColor = vec4(_Tint.rgb * _Intensity * _Opacity * shape * vClearAir, 0.);
}

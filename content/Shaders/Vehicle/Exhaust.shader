# Exhaust tips. uv.y is the heat, which runs a burnt tip through straw and violet to blue; the vertex colour darkens.
shader "Vantor/Vehicle/Exhaust"
queue 2490
color _BaseColor #8C94A2
float _Burn 0
float _Polish .5
float _Sheltered 1                          # hangs under a bumper, not in a picture of its own
float _GhostFade 0
vector _ExhaustAnchorWS 0 0 0 0             # the exhaust shakes in the plane of these two axes, most near the anchor
vector _ExhaustShakeRightWS 0 0 0 0
vector _ExhaustShakeUpWS 0 0 0 0
float _ExhaustShakeAmplitude 0
float _ExhaustShakeDistance 1.2
float _ExhaustShakeFalloff 1.45
float _ExhaustShakePhase 0

#common
#include "Shaders/Vehicle/Vehicle.glsl"
uniform sampler2D _VantorVehHeatRamp;
varying vec2 surface;   // shade and heat

#vertex
void main()
{
    surface = vec2(aColor.g, aUv0.y * _Burn);
    vec3 point = placeAndLight(vec3(0.));
    float beyond = max(distance(point, _ExhaustAnchorWS.xyz) - _ExhaustShakeDistance, 0.);
    float shake = _ExhaustShakeAmplitude / pow(1. + beyond, _ExhaustShakeFalloff);
    vec3 aside = _ExhaustShakeRightWS.xyz * sin(_ExhaustShakePhase) + _ExhaustShakeUpWS.xyz * cos(_ExhaustShakePhase * 2.);
    gl_Position = clipPoint(point + aside * shake);
}

#fragment
void main()
{
    Facing f = facing();
    vec4 burnt = texture(_VantorVehHeatRamp, vec2(surface.y, .5));
    vec3 metal = mix(_BaseColor.rgb, burnt.rgb, burnt.a);

    // It mirrors a dark ground, a white line along the horizon, and a sky that deepens up to a lamp. The whole leans to one side,
    // or a pipe that stands upright would mirror the same all round.
    float height = f.mirrored.y - .45 * dot(f.mirrored, uCameraRight) + .05, sky = mix(smoothstep(-.45, .35, height), cut(height, -.05), _Polish);
    vec3 land = mix(vec3(.54, .58, .66), vec3(.22, .23, .3), smoothstep(-.95, -.1, height));
    vec3 heaven = mix(vec3(1.3), vec3(.5, .57, .7), smoothstep(0., .42, height)) + .55 * cut(height, .66);
    vec3 tone = mix(land, heaven, sky) * mix(.8, 1.08, smoothstep(-.2, .6, f.key));
#ifndef _VEHICLE_STAGE
    // On the road it hangs in the shade of the bumper. Bright rims would look like a pair of eyes.
    tone *= 1. - .4 * _Sheltered * (1. - smoothstep(.1, .35, f.above));
#endif
    outColor = finished(metal * tone * surface.x, gleam(), .45 * _Polish * surface.x * cut(f.key, .85));
    dissolve();
}

# Exhaust tips. uv.y is the heat, which runs a burnt tip through straw and violet to blue; the vertex colour darkens.
shader "Vantor/Vehicle/Exhaust"
queue 2490
color _BaseColor #8C94A2
float _Burn 0
float _Polish .5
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
    dissolve();
    Facing f = facing();
    vec3 metal = mix(_BaseColor.rgb, vec3(.95, .72, .36), smoothstep(.3, .55, surface.y));
    metal = mix(metal, vec3(.62, .3, .8), smoothstep(.55, .75, surface.y));
    metal = mix(metal, vec3(.2, .5, 1.), smoothstep(.75, .92, surface.y));

    float sky = mix(smoothstep(-.7, .3, f.mirrored.y), cut(f.mirrored.y, -.2), _Polish);
    vec3 tone = mix(vec3(.42, .44, .52), vec3(1.), sky) * mix(.75, 1.08, smoothstep(-.2, .6, f.key));
#ifndef _VEHICLE_STAGE
    // On the road it hangs in the shade of the bumper. Bright rims would look like a pair of eyes.
    tone *= .6;
#endif
    outColor = finished(metal * tone * surface.x, gleam(), .45 * _Polish * surface.x * cut(f.key, .85));
}

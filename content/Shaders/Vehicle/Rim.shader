# Wheel rims. uv.x is 1 on the lip, which can have a colour and a finish of its own; the vertex colour darkens.
shader "Vantor/Vehicle/Rim"
color _BaseColor #D5D9E0
vector _RimFinishA 0 0 .9 0
vector _RimFinishB 0 0 0 0
color _AccentColor #FFFFFF
float _AccentFollowsBase 1
float _AccentOwnFinish 0
vector _AccentFinishA 0 0 .9 0
vector _AccentFinishB 0 0 0 0
float _GhostFade 0

#common
#include "Shaders/Vehicle/Vehicle.glsl"
#include "Shaders/Vehicle/Paint.glsl"
varying vec4 metal;     // the colour, and whether the lip's own finish holds
varying vec3 place;

#vertex
void main()
{
    float lip = step(.5, aUv0.x);
    metal = vec4(mix(_BaseColor.rgb, _AccentColor.rgb, lip * (1. - _AccentFollowsBase)), lip * _AccentOwnFinish);
    place = aPosition * .23;
    placeAndLight(vec3(0.));
    light *= aColor.rgb;
    haze.a *= aColor.g;
}

#fragment
void main()
{
    dissolve();
    vec4 a = metal.a > .5 ? _AccentFinishA : _RimFinishA, b = metal.a > .5 ? _AccentFinishB : _RimFinishB;
    Facing f = facing();

    // A wheel stands upright and low, where it would mirror nothing but road.
    f.above = 1.;
    outColor = painted(metal.rgb, int(a.x), a, b, f, place, 0.);
    outColor.rgb -= (outColor.rgb - haze.rgb) * .4 * smoothstep(.5, -.1, f.key);
}

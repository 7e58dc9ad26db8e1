# Wheel rims. uv.x is 1 on the lip, which can have a colour and a finish of its own; the vertex colour darkens.
# A spun rim has uv.y, how much its spokes stand out; _SpokeGhosts is their number, their phase, how much of them is left, and the rim's light.
shader "Vantor/Vehicle/Rim"
tag KeepsShape always
queue 2490
color _BaseColor #D5D9E0
vector _RimFinishA 0 0 .9 0
vector _RimFinishB 0 0 0 0
color _AccentColor #FFFFFF
float _AccentFollowsBase 1
float _AccentOwnFinish 0
vector _AccentFinishA 0 0 .9 0
vector _AccentFinishB 0 0 0 0
float _GhostFade 0
vector _SpokeGhosts 0 0 0 1
vector _Fender 0 9 0 0

#common
#include "Shaders/Vehicle/Vehicle.glsl"
#include "Shaders/Vehicle/Paint.glsl"
#include "Shaders/Vehicle/Fender.glsl"
varying vec4 metal;     // the colour, and whether the lip's own finish holds
varying vec3 place;
varying vec3 ghost;     // a place on the wheel that does not turn with it, and the ghosts' strength there

#vertex
void main()
{
    float lip = step(.5, aUv0.x);
    metal = vec4(mix(_BaseColor.rgb, _AccentColor.rgb, lip * (1. - _AccentFollowsBase)), lip * _AccentOwnFinish);
    place = aPosition * .23;
    vec3 point = placeAndLight(vec3(0.)), fromHub = point - uObjectToWorld[3].xyz;
    gl_Position = clipPoint(tucked(point, .006));
    vec3 ahead = normalize(cross(uObjectToWorld[0].xyz, vec3(0., 1., 0.)) + 1e-6);
    ghost = vec3(fromHub.y + 1e-6, dot(fromHub, ahead), aUv0.y * _SpokeGhosts.z);
    vec3 shade = aColor.rgb * mix(_SpokeGhosts.w, 1., lip);
    light *= shade;
    haze.a *= shade.g;
}

#fragment
void main()
{
    vec4 a = metal.a > .5 ? _AccentFinishA : _RimFinishA, b = metal.a > .5 ? _AccentFinishB : _RimFinishB;
    Facing f = facing();

    // A wheel stands upright and low, where it would mirror nothing but road.
    f.above = 1.;

    // Turned metal throws the light back in two wedges that face each other across the hub, and stay where they are as it spins.
    float across = dot(normalize(ghost.xy), vec2(.86, .51));
    float wedge = mix(smoothstep(.35, .95, across * across), cut(across * across, .72), .5);
#ifdef _VEHICLE_STAGE
    const float between = .22;      // a stage's bright lamps call for more shade between them
#else
    const float between = .06;
#endif
    f.key = min(f.key, .5) - between + .5 * wedge;

    // On so small a thing flakes would be noise.
    if (int(a.x) == METALLIC) b.w = 0.;

    // A wheel is brushed on a lathe, in rings: faint ones, or they would stripe its spokes.
    bool brushed = int(a.x) == PATTERN && abs(a.w - 2.) < .5;
    vec3 colour = brushed ? metal.rgb * .82 : metal.rgb;
    if (brushed) b.w = 1.15;
    outColor = painted(colour, int(a.x), a, b, f, brushed ? vec3(0., length(place.yz) * 1.5, 0.) : place, 0.);
    float spokes = 1. + ghost.z * cos(_SpokeGhosts.x * atan(ghost.y, ghost.x) - _SpokeGhosts.y);
    outColor.rgb = haze.rgb + (outColor.rgb - haze.rgb) * spokes * (.6 + .4 * smoothstep(-.1, .5, f.key));
    dissolve();
}

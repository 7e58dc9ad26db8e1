# The light of four tubes under a car: three bands that fall off from them, drawn in steps. Vertex alpha fades it past the road's edge.
shader "Vantor/Effects/Underglow"
queue 2995
blend screen
cull off
depthwrite off
offset -3 -6
vector _GlowColor 0 0 0 0           # linear
float _Intensity 1
vector _ProjectionHalfSize 1.25 2.4 0 0
vector _TubeGeometry .72 1.3 .55 1.55
vector _FalloffRadii .88 .4 .12 0
vector _BandStrengths .16 .36 .85 0

#common
#include "Shaders/Lighting.glsl"
varying vec3 ground;    // metres from the car's middle, and the strength there

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    float dark = max(_VantorMood.z, tunnelAt(point));
    ground = vec3((aUv0.xy * 2. - 1.) * _ProjectionHalfSize.xy, aColor.a * (1. - airAt(point).a) * _Intensity * mix(.55, 1., dark));
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    vec2 place = abs(ground.xy);
    float fromSide = length(vec2(place.x - _TubeGeometry.x, max(place.y - _TubeGeometry.y, 0.)));
    float fromEnd = length(vec2(max(place.x - _TubeGeometry.z, 0.), place.y - _TubeGeometry.w));
    vec3 bands = max(1. - min(fromSide, fromEnd) / _FalloffRadii.xyz, 0.);
    float soft = sqrt(dot(bands * bands, _BandStrengths.xyz)), glow = mix(soft, steps(soft, 8.), .5);
    outColor = vec4(1. - exp(-(sqrt(_GlowColor.rgb) + .25 * bands.y) * (glow * ground.z * 1.3)), 1.);
}

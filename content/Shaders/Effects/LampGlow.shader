# The glow over a car's lamps: flat bands that follow their outline, on a sheet that runs from lamp to lamp.
shader "Vantor/Effects/Lamp Glow"
queue 3000
blend screen
cull off
depthwrite off
texture _DistanceMap white      # 0 on a lamp, 1 where the glow ends
vector _GlowLampPlanes[4]
float _GlowLampPlaneCount 0
float _RuntimeOpacity 0
color _CoreColor 2.2 .14 .05
color _EdgeColor 1.5 .06 .04

#common
#include "Shaders/Lighting.glsl"

varying vec2 vUv;
varying float vStrength;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition), toEye = normalize(uCameraPosition - worldPoint(vec3(0., aPosition.yz)));
    // The sheet is gone before it could be seen from its edge.
    float facing = _GlowLampPlaneCount > 0. ? 0. : 1.;
    for (int i = 0; i < int(_GlowLampPlaneCount); i++) facing = max(facing, dot(normalize(worldDirection(_GlowLampPlanes[i].xyz)), toEye));
    // By day only a glow beyond that of a running light shows.
    vStrength = max(_RuntimeOpacity * _VantorMood.z, (_RuntimeOpacity - 1.) * .7) * smoothstep(.45, .9, facing) * .13;
    vUv = aUv0.xy;
    // Brought forward along the line of sight the sheet stands before the car and still covers its lamps.
    gl_Position = clipPoint(point + normalize(uCameraPosition - point) * .15);
}

#fragment
void main()
{
    float near = 1. - texture(_DistanceMap, vUv).r;
    float band = mix(near, steps(near + .08, 3.), .55);
    outColor = vec4(min(mix(_EdgeColor.rgb, _CoreColor.rgb, band * band) * (band * vStrength), 1.), 0.);
}

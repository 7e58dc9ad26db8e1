# The winner's light, added to the picture. Without a keyword it is a round glow; BEAM is the cone, RING the mark on the road.
shader "Vantor/Race/Spotlight"
keywords BEAM RING
queue 3000
blend add
cull off
depthwrite off
offset -3 -6
color _Tint 1 .84 .42
float _Opacity 1

#common
#include "Shaders/Lighting.glsl"

varying vec2 vUv;
varying float vFacing;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vUv = aUv0.xy;
    vFacing = dot(worldDirection(aNormal), normalize(uCameraPosition - point));
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    vec2 fromMiddle = vUv * 2. - 1.;
    float inward = saturate(1. - length(fromMiddle));
#if defined(BEAM)
    float depth = abs(vFacing);
    float shape = mix(depth * depth, steps(depth, 4.), .4) * (.2 + vUv.y * vUv.y) * smoothstep(0., .16, vUv.y);
#elif defined(RING)
    float dashes = cut(abs(fract(atan(fromMiddle.y, fromMiddle.x) * 12. / 6.28319) - .5), .14);
    float outer = cut(inward, .015) * (1. - cut(inward, .075)) * dashes;
    float shape = outer + cut(inward, .12) * (.16 + .5 * (1. - cut(inward, .14)) + .16 * steps(inward, 3.));
#else
    float shape = .7 * inward * inward;
#endif
    outColor = vec4(_Tint.rgb * shape * _Opacity, 0.);
}

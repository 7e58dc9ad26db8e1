# Light drawn in flat rings and added to the picture: a flare where a vertex carries a size, else a pool that lies where it is put.
# With HALO it is the glow round a reflector, as bright as the headlights on it.
shader "Vantor/World/Light Card"
keywords HALO
queue 2995
blend add
cull off
depthwrite off
color _Tint 1 .6 .18
float _Opacity 1
float _ByVertexAlpha 0      # pools are shaped by their vertices' alpha instead of their uv
float _NightOnly 0
float _TunnelOnly 0         # it fades towards the tunnel's mouth as the tunnel's own light does
float _StreetLightVisibility 1

#common
#include "Shaders/Lighting.glsl"

varying vec2 vFromMiddle;
varying vec4 vLight;        // its strength, its shape by vertex alpha, 1 on a flare, and how much of that is seen

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    float strength = _Opacity * _StreetLightVisibility * (1. - .7 * airAt(point).a) * mix(1., _VantorMood.z, _NightOnly);
    strength *= mix(1., tunnelAt(point), _TunnelOnly);
    float seen = 1.;
    bool flare = aUv1.x > 0.;
    vFromMiddle = flare ? aUv0.xy * 2. : aUv0.xy * 2. - 1.;
    if (flare)
    {
        // It stands a little before its lamp, so that the lamp's own body does not cut it, and fades before it fills the view.
        // Its white middle shrinks into the lamp instead: faded, it would hang there like a disc of glass. It is gone before the lamp's pane
        // is large, on which it would lie like a coin.
        vec3 view = point - uCameraPosition;
        seen = saturate(length(view) / 15. - .4);
        point += (uCameraRight * aUv0.x + uCameraUp * aUv0.y) * aUv1.x - normalize(view) * .5;
    }
#ifdef HALO
    strength *= saturate(6. * headlightsAt(point, vec3(0.), 1., vec4(0.)).g) * _VantorMood.z;
#endif
    vLight = vec4(strength, aColor.a, flare ? 1. : 0., seen);
    gl_Position = clipPoint(point);
}

#fragment
uniform float _VantorVeil;      // 1 while the results darken the picture, under which the white middle would be a grey ball

void main()
{
    float inward = saturate(1. - length(vFromMiddle));
    float shape = mix(inward, vLight.y, _ByVertexAlpha * (1. - vLight.z));
    float glow = mix(shape * shape, steps(shape, 4.), .5);

    // In daylight a lamp only has a small soft glow: wide flat rings would stand before the pale sky like discs.
    glow = mix(glow, .6 * shape * shape * shape, vLight.z * saturate(1.6 - 2.6 * _VantorMood.z));
    vec3 light = _Tint.rgb * (glow * vLight.w) + vec3(1., .95, .8) * (vLight.z * cut(inward, 1.1 - .2 * vLight.w * (1. - _VantorVeil)));
    outColor = vec4(light * vLight.x, 0.);
}

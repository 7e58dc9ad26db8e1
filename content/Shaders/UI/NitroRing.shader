# The band of light round the nitro button: a calm glow while shots are banked, tongues of flame while one burns.
# uv.x runs round the ring, uv.y from its inner edge to its outer.
shader "Vantor/UI/Nitro Ring"
queue 3000
blend alpha
cull off
float _BurnAmount 0.6
float _Intensity 0.6
color _Color #26CCFF

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
void main()
{
    float turn = uv.x * 6.2832, burning = smoothstep(1., 1.3, _Intensity);
    float tongues = .5 + .3 * sin(turn * 13. - uTime.y * 11.) + .2 * sin(turn * 22. + uTime.y * 17.);
    float reach = mix(1., .35 + .65 * tongues, burning);
    float heat = max(1. - uv.y / reach, 0.);
    float glow = heat * heat * _Intensity * .55;
    float flame = smoothstep(0., .15, heat) * (.55 + .45 * _BurnAmount);
    vec3 colour = mix(_Color.rgb, vec3(1.), burning * smoothstep(.55, .7, heat) * .7);
    outColor = vec4(colour, tint.a * mix(glow, flame, burning));
}

# A ring that fills clockwise from the top. uv runs from -1 to 1 over a quad that is _Expand times the ring's size.
shader "Vantor/UI/Soft Radial Fill"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
float _Fill 1
float _Feather 0.07
float _Expand 1.3
color _HaloColor #40D9FF
float _HaloStrength 1.1
float _HaloRadius 0.045
float _HeadBoost 0.5
float _Thickness 0.2

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
void main()
{
    float away = abs(length(uv.xy) * _Expand - 1. + _Thickness * .5) - _Thickness * .5;
    float turn = fract(atan(uv.x, uv.y) / 6.28318), soft = max(_Feather * .25, .001);
    float filled = clamp((_Fill * (1. + soft) - turn) / soft, 0., 1.);
    float head = _HeadBoost * clamp(1. - (_Fill - turn) * 6., 0., 1.) * step(_Fill, .999);
    float ring = clamp(.5 - away / fwidth(away), 0., 1.);
    float halo = clamp(1. - away / (_HaloRadius * 5.), 0., 1.);
    halo *= halo * .5 * _HaloStrength * (1. + head) * clamp(turn * 60. + step(.999, _Fill), 0., 1.);
    outColor = mix(vec4(_HaloColor.rgb, .6) * halo, vec4(tint.rgb + head * .6, 1.), ring) * (filled * tint.a);
}

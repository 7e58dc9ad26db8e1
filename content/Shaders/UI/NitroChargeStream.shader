# Earned nitro on its way to the button. uv is along, across, seed, life; a life below 0 marks the halo round the button.
shader "Vantor/UI/NitroChargeStream"
queue 3000
blend addalpha
cull off
depthtest always
depthwrite off
texture _MainTex white

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
void main()
{
    float sway = sin(uv.x * 7. + uv.z * 40. - uv.w * 9.) * .22 * (1. - uv.x);
    float girth = max(uv.x * (1. - uv.x) * (1. + uv.x) * 2., .001);
    float streak = max(1. - abs(uv.y * 2. - 1. - sway) / girth, 0.) * texture(_MainTex, uv.xy + uv.z).r;
    float halo = max(1. - length(uv.xy * 2. - 1.), 0.);
    // A spark, pointed at both ends: a thin white thread in a soft glow of its colour.
    float thread = streak * streak * streak * uv.x;
    float light = uv.w < 0. ? halo * 1.6 : streak * streak * uv.x * .75 + thread;
    // It takes shape only once it flies: where they start they would cross like scratches.
    float flying = uv.w < 0. ? 1. : smoothstep(.25, .6, uv.w);
    outColor = vec4(mix(tint.rgb, vec3(1.), uv.w < 0. ? 0. : thread), min(light, 1.) * flying * tint.a);
}

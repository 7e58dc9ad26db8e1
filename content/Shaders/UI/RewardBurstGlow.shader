# A picture's own colours, blurred and spread outwards, and long rays that turn round it.
shader "Vantor/UI/Reward Burst Glow Mobile"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
texture _MainTex white
float _Reach 240

#common
#include "GlowRays.glsl"
varying vec4 picture;
varying vec3 average;

#vertex
void main()
{
    tint = aColor;
    uv = aUv0;
    picture = aUv2;
    vec4 sum = vec4(0.);
    for (int i = 0; i < 9; i++)
    {
        vec4 texel = textureLod(_MainTex, mix(aUv2.xy, aUv2.zw, vec2(i % 3 + 1, i / 3 + 1) / 4.), 2.);
        sum += vec4(texel.rgb, 1.) * texel.a;
    }
    average = mix(vec3(1.), (sum.rgb + .01) / (max(sum.r, max(sum.g, sum.b)) + .01), .7);
    gl_Position = clipPoint(worldPoint(vec3(aPosition.xy, 0.)));
    if (!isRay()) return;

    float angle = (aUv0.z - _VN_UIUnscaledTime * .018) * 6.28318, life = rayLife();
    vec2 direction = vec2(cos(angle), sin(angle));
    tint.a *= .4 + .6 * life;
    placeRay(direction * halfSize() * .35, direction, length(direction * halfSize()) * .65 + _Reach * (.6 + .4 * life), 34.);
}

#fragment
void main()
{
    float light;
    if (uv.w < 0.) light = clamp((uv.x - abs(uv.y)) * 14., 0., 1.) * (1. - uv.x) * .8;
    else
    {
        float pool = clamp(1. - length(uv.xy / (uv.zw + _Reach)), 0., 1.);
        vec2 share = uv.xy / uv.zw * (.42 + .015 * sin(_VN_UIUnscaledTime * 3.));
        float inside = clamp((.5 - max(abs(share.x), abs(share.y))) * 8., 0., 1.);
        float bloom = textureLod(_MainTex, mix(picture.xy, picture.zw, clamp(share + .5, 0., 1.)), 3.).a * inside;
        light = pool * pool * 1.1 + bloom * .3;
    }
    outColor = vec4(average * tint.rgb, .4) * (light * tint.a);
}

# A band of light round a rect with cut corners, and rays that wander along it.
shader "Vantor/UI/Attention Glow Mobile"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
float _GlowWidth 19
float _RayLength 34
float _RayLengthVariation 0.45
float _RayWidth 13
float _RayRootInset 2.5
float _Cut 20

#common
#include "GlowRays.glsl"

#vertex
void main()
{
    tint = aColor;
    uv = aUv0;
    gl_Position = clipPoint(worldPoint(vec3(aPosition.xy, 0.)));
    if (!isRay()) return;

    // Even steps along the outline, whatever its proportions.
    vec2 size = halfSize();
    float walked = fract(aUv0.z + _VN_UIUnscaledTime * .02) * 4. * (size.x + size.y), side = 1.;
    if (walked > 2. * (size.x + size.y)) { walked -= 2. * (size.x + size.y); side = -1.; }
    vec2 root = side * (walked < 2. * size.x ? vec2(walked - size.x, size.y) : vec2(size.x, size.y - (walked - 2. * size.x)));
    vec2 outwards = root - clamp(root, -max(size - 70., 0.), max(size - 70., 0.));
    vec2 direction = normalize(outwards);
    float corner = max(_Cut - (size.x + size.y - abs(root.x) - abs(root.y)), 0.) * .7;
    float life = rayLife();
    tint.a *= .35 + .65 * life;
    placeRay(root - direction * (_RayRootInset + corner), direction, _RayLength * (1. + _RayLengthVariation * (2. * life - 1.)) * 1.18,
        _RayWidth * .6);
}

#fragment
void main()
{
    float light;
    if (uv.w < 0.) light = (1. - uv.x) * (1. - uv.y * uv.y) * .6;
    else
    {
        vec2 past = abs(uv.xy) - uv.zw;
        float away = max(max(past.x, past.y), (past.x + past.y + _Cut) * .7071);
        light = clamp(1. - away / (_GlowWidth * 2.2), 0., 1.);
        light *= light * smoothstep(-6., -2., away) * (.66 + .14 * sin(_VN_UIUnscaledTime * 5.));
    }
    outColor = vec4(tint.rgb, .7) * (light * tint.a);
}

# A drift zone on the road: a box of slanting bars with a bright edge, in a ring of glow. It is light, not paint, so it shows at night.
shader "Vantor/Drift Zone Paint"
queue 2980
blend alpha
cull off
depthwrite off
offset -3 -6
float _Bar 1.6          # metres from one bar to the next
float _Edge .36         # metres
float _Rim .18          # metres of it that are white

#common
#include "Shaders/Lighting.glsl"

varying vec4 vColour, vBox, vAir;
varying float vGlow;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    // Right under the chase camera a box would fill the picture, and it is one that the car has passed.
    vColour = vec4(aColor.rgb, aColor.a * saturate(distance(point.xz, uCameraPosition.xz) / 3. - 1.3));
    vBox = aUv1;
    vGlow = aUv0.x;
    vAir = airAt(point);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    if (vGlow > .5)
    {
        outColor = vec4(throughAir(vColour.rgb, vAir), vColour.a);
        return;
    }
    float bars = abs(fract((vBox.x + vBox.y) / _Bar) - .5) * 2., soft = fwidth(vBox.x + vBox.y) / _Bar * 2. + .04;
    vec2 inside = min(vBox.xy, vBox.zw - vBox.xy);
    float depth = min(inside.x, inside.y), blur = fwidth(inside.x) + fwidth(inside.y) + .02;
    float edge = 1. - smoothstep(_Edge, _Edge + blur, depth), rim = 1. - smoothstep(_Rim, _Rim + blur, depth);
    float lit = max(edge, .55 * smoothstep(.5 - soft, .5 + soft, bars));
    // Some eyes see magenta as the grey of the road.
    vec3 colour = mix(mix(vColour.rgb, min(vColour.rgb * 1.9 + .16, vec3(1.)), lit), vec3(1.), .85 * rim);
    outColor = vec4(throughAir(colour, vAir), vColour.a * mix(.75, 1.5, edge * .9 + .3 * lit * (1. - edge)));
}

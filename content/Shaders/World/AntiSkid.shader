# Anti-skid surfacing: it reddens the asphalt under it, whatever light or water lies on that. Lighting it anew would cost half a road more.
shader "Vantor/World/Anti-Skid"
tag KeepsShape always
queue 2025
blend DstColor SrcColor
depthwrite off
offset -1 -2
vector _Tint 1.07 .77 .7 0

#common
#include "Shaders/Lighting.glsl"

varying vec3 vTint;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vTint = .5 * mix(vec3(1.), _Tint.rgb, aUv1.y * (1. - airAt(point).a));
    gl_Position = clipPoint(point);
}

#fragment
void main() { outColor = vec4(vTint, 1.); }

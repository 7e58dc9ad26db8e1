# A wire, widened across the view: never thinner than a pixel and a half, only fainter. Right before a lens it is left out.
shader "Vantor/World/Wire"
queue 2990
blend alpha
cull off
depthwrite off
color _BaseColor #1A222C

#common
#include "Shaders/Lighting.glsl"

varying vec4 vColour;
varying float vAcross;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition), view = point - uCameraPosition;
    float pixel = 2. * max(dot(view, uCameraForward), .1) / (uViewToClip[1][1] * uScreen.y);
    float halfWidth = max(aUv0.y, pixel);
    vAcross = aUv0.x;
    vColour = vec4(throughAir(_BaseColor.rgb * sqrt(_VantorTones[1].rgb), airAt(point)), min(1., 1.6 * aUv0.y / halfWidth) * saturate(.25 * length(view) - 1.));
    gl_Position = clipPoint(point + normalize(cross(worldDirection(aNormal), view)) * halfWidth * aUv0.x);
}

#fragment
void main() { outColor = vec4(vColour.rgb, vColour.a * saturate((1. - abs(vAcross)) / fwidth(vAcross))); }

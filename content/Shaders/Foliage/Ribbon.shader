# The far edge of the roadside forest: an upright band of painted trees. The vertex colour tints it; its alpha darkens the foot.
shader "Vantor/Vegetation Ribbon"
define LONG_CARD
tag KeepsShape always
queue 2455
cull off
coverage on
texture _Atlas Foliage/Atlases/ForestEdge
color _Leaves #42886A
color _Bark #5A4A40

#common
#include "Leaves.glsl"

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    gl_Position = clipPoint(point);
    lightCard(_Leaves.rgb * aColor.rgb, _Bark.rgb, vec3(.5, 0., 0.), vec3(0.), (1. - aColor.a) * 3., 100.);
    vAir = airAt(point);
    vLamps = lampsOnLeaves(point) * .6;
}

#fragment
void main()
{
    // Seen along the band, its trees would shrink to bars.
    vec2 size = vec2(textureSize(_Atlas, 0));
    vec2 along = vec2(dFdx(vPlace.x), dFdy(vPlace.x)) * size.x, up = vec2(dFdx(vPlace.y), dFdy(vPlace.y)) * size.y;
    outColor = litLeaves();
    if (dot(along, along) > 5. * dot(up, up)) discard;
}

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
    // Seen along the band, its trees would shrink to bars, so they grow lower as they grow slimmer. The normal says which way the band faces,
    // and how far it can sink, in 64 m.
    vec3 point = worldPoint(aPosition);
    float facing = abs(dot(normalize(point.xz - uCameraPosition.xz), aNormal.xz));
    point.y -= 64. * aNormal.y * (1. - saturate(1.5 * facing));

    // Drawn a little farther than it stands, so that it does not cut the trees before it.
    gl_Position = clipPoint(point + 4. * normalize(point - uCameraPosition));
    lightCard(_Leaves.rgb * aColor.rgb, _Bark.rgb, vec3(.5, 0., 0.), vec3(0.), (1. - aColor.a) * 3., 100.);
    vAir = airAt(point);
    vLamps = lampsOnLeaves(point, 0.) * .6;
}

#fragment
void main()
{
    outColor = litLeaves();
    // From afar, the foot of the atlas' next row shines through above the trees.
    if (fract(vPlace.y * 2.) > .96) discard;
}

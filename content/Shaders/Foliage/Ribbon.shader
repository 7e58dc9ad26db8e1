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

varying vec3 vView;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vView = point - uCameraPosition;
    gl_Position = clipPoint(point);
    lightCard(_Leaves.rgb * aColor.rgb, _Bark.rgb, vec3(.5, 0., 0.), vec3(0.), (1. - aColor.a) * 3., 100.);
    vAir = airAt(point);
    vLamps = lampsOnLeaves(point, 0.) * .6;
}

#fragment
void main()
{
    // Seen along the band, its trees would shrink to bars. So it sinks towards there, in spires: where it just ended, splinters of trees
    // would hang in the sky.
    vec2 across = cross(dFdx(vView), dFdy(vView)).xz;
    float along = dot(across, vView.xz), facing = along * along / (dot(across, across) * dot(vView.xz, vView.xz));
    float highest = 4. * facing - .8 - .4 * abs(fract(vPlace.x * 17.) - .5);
    outColor = litLeaves();
    // From afar, the foot of the atlas' next row shines through above the trees.
    if (vView.y > highest * length(vView) || fract(vPlace.y * 4.) > .96) discard;
}

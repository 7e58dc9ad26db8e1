# Grass, ferns and flowers on upright quads. The normal's length carries the shade; the colour's alpha is the height over the root,
# in units of 2.5 metres, by which a plant grows out of the ground as it comes into range.
shader "Vantor/Vegetation Cover"
queue 2440
cull off
coverage on
texture _Atlas Foliage/Atlases/Verge
color _Blossom #F0E6C8
vector _FadeRange 0 0 28 42

#common
#include "Leaves.glsl"

#vertex
void main()
{
    vec3 point = worldPoint(aPosition), normal = normalize(aNormal), toEye = uCameraPosition - point;

    // Right before a low lens one would see where the leaves are cut off.
    float far = length(toEye), height = aColor.a * 2.5, grown = saturate(2. * presence(_FadeRange, far)) * saturate(far - .8);
    point += vec3(.05 * sin(uTime.x * 2.3 + point.x * .6 + point.z * .4), grown - 1., 0.) * height;
    gl_Position = clipPoint(point);

    float shade = 2. - 2. * length(aNormal);
#ifdef VANTOR_TREE_SHADE
    shade += aboveAt(point).r * _VantorMood.y * .5;
#endif
    lightCard(aColor.rgb, _Blossom.rgb, vec3(-normal.z, 0., normal.x), normal * sign(dot(normal, toEye)), shade - .1, 0.);
    vAir = airAt(point);
    vLamps = lampsOnLeaves(point, normal.y) * .8;
}

#fragment
void main() { outColor = litLeaves(); }

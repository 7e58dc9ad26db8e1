# A tree that has a mesh. The normal's length carries the shade, uv1 the set's colour and uv2.w the key by which each tree
# gives way to its card at a distance of its own.
shader "Vantor/Vegetation Tree"
queue 2445
cull off
coverage on
texture _BaseMap white
color _BaseColor #FFFFFF
float _Cutoff .5
vector _FadeRange 0 0 35 45

#common
#include "Shaders/World/Surface.glsl"
#include "Shaders/Cutout.glsl"

varying vec3 vColour;
varying vec3 vPlace;        // in the texture, then how far the tree is from giving way

#vertex
void main()
{
    placeSurface();
    vColour = aColor.rgb * aUv1.rgb * _BaseColor.rgb * length(aNormal);

    // A trunk right beside the lens would be one broad plank, and a twig a blot.
    float far = distance(vPoint, uCameraPosition), beside = distance(vPoint.xz, uCameraPosition.xz) - 2.2;
    vPlace = vec3(aUv0.xy, min(mix(_FadeRange.z, _FadeRange.w, aUv2.w * .5 + .5) - far, beside));
}

#fragment
void main()
{
    vec4 texel = texture(_BaseMap, vPlace.xy);
    outColor = vec4(throughAir(litShape(vColour * texel.rgb, normalize(vNormal)), vAir), coverOf(texel.a, _Cutoff));
    if (outColor.a <= 0. || vPlace.z < 0.) discard;
}

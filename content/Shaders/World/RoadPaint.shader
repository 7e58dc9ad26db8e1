# Lines, marks and anti-skid surfacing. Each vertex names one of eight paints; a soft strip is twice as wide as its line.
shader "Vantor/World/Road Paint"
tag VantorHeadlightFamily Road
queue 2030
blend alpha
depthwrite off
offset -1 -2
color _OuterLine #F4F1E6
color _CenterLine #F2B632
color _Coloured #E8892E
color _LaneLine #F4F1E6
color _AntiSkid #9A5A5666
color _OutsideGuide #F4F1E6D0
color _DecelBar #F2B632D8
color _ApproachDot #F4F1E6D0
float _Wear .3
float _Wrap .85

#common
#include "Surface.glsl"

varying vec4 vPaint;
varying vec3 vProfile;      // across and along the strip, -1 where its edge is hard; then how worn it is

#vertex
void main()
{
    placeSurface();
    vPaint = mat4(_OuterLine, _CenterLine, _Coloured, _LaneLine) * aUv2 + mat4(_AntiSkid, _OutsideGuide, _DecelBar, _ApproachDot) * aUv3;
    vPaint.a *= aUv1.y;
    vProfile = vec3(aUv0.xy, aUv1.x * _Wear);
}

#fragment
float cover(float profile)
{
    float soft = lineCover(profile - .5, .25, fwidth(profile) + 1e-5);
    return profile < -.5 ? 1. : soft;
}

void main()
{
    float worn = cut(noiseAt(vPoint.xz * .16).a, 1. - vProfile.z);
    float alpha = vPaint.a * cover(vProfile.x) * cover(vProfile.y) * (1. - .55 * worn);
    outColor = vec4(throughAir(litRoad(vPaint.rgb, .75, _Wrap), vAir), alpha);
}

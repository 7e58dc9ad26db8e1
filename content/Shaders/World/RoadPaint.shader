# Lines, marks and anti-skid surfacing. Each vertex names one of eight paints; a soft strip is twice as wide as its line.
shader "Vantor/World/Road Paint"
tag Broad always
tag KeepsShape always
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
color _OutsideGuide #F4F1E6
color _DecelBar #F2B632D8
color _ApproachDot #F4F1E6D0
float _Wear .3
float _Shine .8         # road paint throws light back: it stays bright when the asphalt has gone dark

#common
#include "Flat.glsl"

uniform float _VantorRush;

varying vec4 vPaint;
varying vec3 vProfile;      // across and along the strip, -1 where its edge is hard; then how worn it is

#vertex
void main()
{
    placeFlat();
    vPaint = mat4(_OuterLine, _CenterLine, _Coloured, _LaneLine) * aUv2 + mat4(_AntiSkid, _OutsideGuide, _DecelBar, _ApproachDot) * aUv3;
    vPaint.a *= aUv1.y;
    vProfile = vec3(aUv0.xy, aUv1.x);
}

#fragment
float cover(float profile)
{
    float soft = lineCover(profile - .5, .25, fwidth(profile) + 1e-5);
    return profile < -.5 ? 1. : soft;
}

void main()
{
    // Close by, speed wipes the flakes into an even tone.
    // However worn, it stays paint with holes in it, which rather grow deeper: half and half would look like a camouflage.
    vec4 flakes = noiseAt(vPoint.xz * .8);
    float holes = min(vProfile.z * _Wear, .26) + .1 * saturate(vProfile.z - 1.);
    float worn = mix(cut(flakes.a * .5 + flakes.r * .5, .9 - holes), .25, _VantorRush * saturate(gl_FragCoord.w * 9. - .6));
    float alpha = vPaint.a * cover(vProfile.x) * cover(vProfile.y) * (1. - clamp(.4 * vProfile.z, .4, .9) * worn);
    // The blue of the night would turn the yellow line olive.
    vec3 shining = mix(_VantorTones[2].rgb, _VantorTones[2].ggg * 1.9, _VantorMood.z * _VantorMood.z);
    vec3 tone = mix(mix(_VantorTones[1].rgb, shining, _Shine), _VantorTones[0].rgb, shadeAt(vPoint) * (1. - .25 * _Shine));
    vec3 colour = litFlat(vPaint.rgb, inTunnel(tone, vTunnel), mix(.42, .85, _Shine));
    // In a strong light the yellow line would lose its red, and turn lemon.
    outColor = vec4(throughAir(colour / max(colour.r, 1.), vAir), alpha);
}

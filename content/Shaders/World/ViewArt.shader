# A strip of far scenery that stands in the land. The upper half of its picture is what is seen by day, the lower half its lights.
# A vertex holds the place in the picture, how much of the strip shows (uv1.y), its lights (uv2.w), and a tint with its haze.
shader "Vantor/World/View Art"
queue 2467
cull off
coverage on
texture _Picture black
color _Window #FFC868

#common
#include "Shaders/Lighting.glsl"
#include "Shaders/Cutout.glsl"

varying vec4 vPlace;        // in the picture; how much shows; its lights
flat varying vec3 vTint;
varying vec4 vAir;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    float dusk = max(_VantorMood.z, .8 * _VantorLookKind.y);
    vTint = aColor.rgb;
    vAir = airAt(point);

    // It is a little clearer than the land round it, or it would be lost there. In rain only its foot is, and its windows are dimmed.
    vAir.a = mix(mix(vAir.a * .7, min(vAir.a, 1. - .3 * aUv0.y), _VantorLookKind.x), 1., aColor.a);
    vPlace = vec4(aUv0.x, clamp(aUv0.y, .01, .99), aUv1.y, aUv2.w * dusk * (1. - .4 * vAir.a * _VantorLookKind.x));
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    vec4 picture = texture(_Picture, vec2(vPlace.x, .5 + .5 * vPlace.y));
    float light = texture(_Picture, vec2(vPlace.x, .5 * vPlace.y)).a, cover = coverOf(picture.a * vPlace.z, .4);
    if (cover <= 0.) discard;
    vec3 seen = throughAir(eatGreen(picture.rgb * vTint) * sqrt(plainTone(0.)), vAir);
    outColor = vec4(mix(seen, _Window.rgb, saturate(light * 4.) * vPlace.w), cover);
}

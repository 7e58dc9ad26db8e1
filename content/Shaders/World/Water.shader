# Rivers and lakes: two depths, the sky in flat bands, drifting glints and a line of foam at the shore.
shader "Vantor/World/Water"
color _ShallowColor #5FB4B4
color _DeepColor #2C7796
color _FoamColor #EEF8F6
float _Flow 0               # metres a second

#common
#include "Surface.glsl"

varying vec3 vWater;        // 0 at the shore to 1 in the deep, metres downstream, metres to the shore

#vertex
void main()
{
    placeSurface();
    vWater = vec3(1. - abs(aUv0.x * 2. - 1.), aUv0.y, aUv1.x);
}

#fragment
void main()
{
    vec2 place = _Flow > 0. ? vec2(vWater.z * 2., vWater.y - uTime.x * _Flow) * .05 : vPoint.xz * vec2(.012, .04) + uTime.x * .004;
    vec4 waves = noiseAt(place);
    vec3 colour = mix(_ShallowColor.rgb, _DeepColor.rgb, cut(vWater.x + (waves.r - .5) * .5, .5));
    // Green water under an orange sky would turn to mud.
    colour = mix(colour, vec3(.9, .45, .8) * (.8 + .3 * cut(waves.g, .5)), .8 * _VantorLookKind.y);
    float foam = max(cut(.15 + waves.a * .9, vWater.z), .6 * cut(waves.a * waves.g, .44));
    colour = mix(colour, _FoamColor.rgb, foam) * sqrt(plainTone(0.));

    float steepness = saturate(normalize(uCameraPosition - vPoint).y + (waves.b - .5) * .12);
    float grazing = steps(saturate(1. - steepness * 2.2), 4.);
    outColor = vec4(throughAir(mix(colour, skyAt(steepness * 1.5), .7 * grazing * (1. - foam)), vAir), 1.);
}

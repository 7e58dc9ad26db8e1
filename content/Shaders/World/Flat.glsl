// The road and what lies on it. Its faces are long, and a headlight taken at their corners would end in a straight line across the road. So each
// pixel works out all headlights, from what changes evenly over a face: in software that costs it hardly more than one headlight does.
#include "Shaders/World/Surface.glsl"

// For each headlight: how far along its beam, scaled as its cone; how far above the plane below which it fades; and its squared distance, less
// that of the eye.
varying vec4 vAlongBeams, vAboveFade, vFartherThanEye;

#ifdef VERTEX

void placeFlat()
{
    placeSurface();
    vec3 fromEye = vPoint - uCameraPosition;
    for (int beam = 0; beam < 4; beam++)
    {
        vec3 lamp = _VantorHeadlightA[beam].xyz - uCameraPosition;
        vAlongBeams[beam] = dot(_VantorHeadlightB[beam].xyz, lamp - fromEye) * _VantorHeadlightB[beam].w;
        vAboveFade[beam] = dot(_VantorHeadlightD[beam], vec4(vPoint, 1.));
        vFartherThanEye[beam] = dot(lamp, lamp - 2. * fromEye);
    }
}

#else

// What beamAt gives for each headlight, summed up. All are as wide and reach as far as the nearest, and hang as high above the road.
vec3 beamsOnFlat(float wrap)
{
    vec3 fromEye = vPoint - uCameraPosition;
    vec4 squared = max(vFartherThanEye + dot(fromEye, fromEye), .1), near = inversesqrt(squared), share = squared * _VantorHeadlightA[0].w;
    vec4 reach = clamp(1. - share * share, 0., 1.) * clamp(vAlongBeams * near + _VantorHeadlightC[0].w, 0., 1.);
    vec4 facing = min(wrap + (1. - wrap) * .65 * near, 1.) * clamp(vAboveFade, 0., 1.);
    mat4 colours = mat4(_VantorHeadlightC[0], _VantorHeadlightC[1], _VantorHeadlightC[2], _VantorHeadlightC[3]);
    return (colours * (reach * reach * facing / (squared * .3 + 50.))).rgb;
}

vec3 litFlat(vec3 colour, vec3 tone, float wrap)
{
    return lit(colour, tone + lampsAt(vPoint, vNormal, beamsOnFlat(wrap)) + pointLightsAt(vPoint, vNormal));
}

// One tone, so that the road stays calm through grades and banking.
vec3 litRoad(vec3 colour, float shade, float wrap) { return litFlat(colour, inTunnel(plainTone(shade), vTunnel), wrap); }

#endif

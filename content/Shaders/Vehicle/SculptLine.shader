# The lines by which a body can be pulled. uv0 is the way across a line and half its width; uv1 is the line's number, the way along it,
# the side of the car on which it lies, and the edge. What a pull would move is drawn thick.
shader "Vantor/Vehicle/SculptLine"
queue 3100
blend alpha
cull off
depthwrite off
color _Color #7DF0FF
color _Picked #FFC94D
float _BSSelectedLine -1
float _BSSelectionCenter 0
float _BSSelectionRadius 0
float _BSFullSelection 0
float _BSViewSide 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]

#common
#include "Shaders/Vehicle/Sculpt.glsl"
varying float edge;
varying vec4 ink;

#vertex
void main()
{
    vec3 shaped = aPosition, n = aNormal;
    sculpt(shaped, n);
    vec3 point = worldPoint(shaped), side = worldDirection(aUv0.xyz), toEye = uCameraPosition - point;
    float far = length(toEye), pixel = 2. * far * uScreen.w / uViewToClip[1][1];
    toEye /= far;
    // Across the line as the eye sees it, or a line over the bonnet would be as thin as the bonnet looks.
    side = normalize(cross(cross(worldDirection(n), side), toEye) + .001 * side);

    bool picked = abs(aUv1.x - _BSSelectedLine) < .5;
    float pull = !picked ? 0. : _BSFullSelection > .5 ? 1.
        : smoothstep(0., 1., clamp(1. - abs(aUv1.y - _BSSelectionCenter) / max(_BSSelectionRadius, .001), 0., 1.));
    bool across = aUv1.z * _BSViewSide < -.02;
    ink = vec4(mix(_Color.rgb, _Picked.rgb, picked ? 1. : 0.), across ? 0. : picked ? mix(.7, 1., pull) : _BSSelectedLine < -.5 ? .85 : .3);
    edge = aUv1.w;
    float width = aUv0.w * mix(1.3, 2.2, pull);
    gl_Position = clipPoint(point + side * max(width, 2.8 * pixel) + toEye * (.012 + .004 * far));
}

#fragment
void main()
{
    // A dark edge tells it from any paint.
    float off = abs(edge);
    outColor = vec4(mix(ink.rgb, vec3(.01, .05, .1), smoothstep(.45, .65, off)), ink.a * mix(1., .6, smoothstep(.45, .65, off)) * (1. - smoothstep(.8, 1., off)));
}

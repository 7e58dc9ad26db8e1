# Painted clouds in three tones, lit from the sun's side. Low ones melt into the sky at the horizon.
shader "Vantor/Sky/Clouds"
tag Broad always
queue 2473
blend alpha
cull off
depthwrite off
texture _Atlas Environment/Skies/Clouds
color _Shade #A9C8EA
color _Base #DCEBF8
color _Lit #FFFFFF
vector _Families 1 1 1 1    # the opacity of each family of clouds
float _Drift .0012          # radians a second

#common
#include "Sky.glsl"

varying vec3 vPlace;        // in the atlas, then the height above the horizon
flat varying vec2 vLook;    // the share of the light from the right, and the opacity

#vertex
void main()
{
    float turn = uTime.x * _Drift, opacity = _Families[int(aNormal.z)];
    vec3 foot = vec3(aPosition.x * cos(turn) + aPosition.z * sin(turn), aPosition.y, aPosition.z * cos(turn) - aPosition.x * sin(turn));
    vec3 toward = normalize(vec3(foot.x, 0., foot.z)), right = levelRight();
    float ahead = saturate(dot(toward, cross(right, vec3(0., 1., 0.))));
    vec3 point = foot + (right * aNormal.x + vec3(0., aNormal.y, 0.)) * ahead * step(.001, opacity);
    float side = clamp(6. * dot(vec2(toward.z, -toward.x), _VantorKey.xz), -1., 1.);
    vPlace = vec3(aUv0.xy, point.y / length(foot));
    vLook = vec2(side * (aColor.r - .5) + .5, opacity);
    gl_Position = skyPoint(point);
}

#fragment
void main()
{
    vec4 texel = texture(_Atlas, vPlace.xy, 1.5);
    float light = mix(texel.r, texel.g, vLook.x);

    // Soft by the light alone, so that a tone fades while its cloud drifts past the sun. Both edges lie close together: no hem of the middle
    // tone then shows where light meets shade.
    vec3 colour = mix(_Shade.rgb, mix(_Base.rgb, _Lit.rgb, saturate((light - .6) * 20. + .5)), saturate((light - .4) * 20. + .5));
    outColor = vec4(mix(_VantorSky[3].rgb, colour, saturate(.3 + vPlace.z * 5.)), cut(texel.a, .5) * vLook.y);
}

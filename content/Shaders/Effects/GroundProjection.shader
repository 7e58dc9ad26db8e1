# A shadow or a glow that lies on the road: a soft picture, cut into flat tones.
shader "Vantor/Effects/Ground Projection"
tag Broad always
keywords GLOW
queue 2985
blend alpha
cull off
depthwrite off
offset -3 -6
texture _BaseMap white
color _Tint 0 0 0           # added to the vertices' colour
float _LookShadow 0         # a shadow, as strong and as soft as the hour has it
float _LitBelow 0           # tubes under the car light up the ground in its body's shadow, which is seen by day only
float _FogMode 0            # 0: takes the colour of the air, 1: dies away in it
float _Wet 0                # the glow is a mirror image, broken up by ripples
vector _Laid 0 0 0 0         # what a metre east and north is across a body's shadow in its picture, and along it
vector _Corner 0 0 0 0       # from the middle of a body's shadow to where its corner is rounded from, in its picture
float _Apart 9              # how far away a second glow lies, by the texture's width: the two run into one

#common
#include "Shaders/Lighting.glsl"

uniform vec4 _VantorCarShadow;      // 1 - strength, softness
uniform vec4 _VantorRoof[3];        // the nearest tunnel or gallery, where no sun throws a shadow

varying vec2 vUv;
varying vec4 vColour;
varying vec2 vThrown;               // how far the sun throws the car's shadow, in its picture

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vec4 air = airAt(point);
    // A glow is lost in daylight, unless water mirrors it.
    float dark = max(max(_VantorMood.z, .75 * _Wet), tunnelAt(point));
    // The sky still reaches into a shadow.
    vec3 colour = aColor.rgb + _Tint.rgb + .12 * _LookShadow * _VantorSky[1].rgb;
    vColour = vec4(mix(throughAir(colour, air), colour, _FogMode), aColor.a * (1. - air.a * _FogMode));
    vColour.a *= mix(dark * (1. + .5 * _Wet), 1. - _VantorCarShadow.x, _LookShadow);
    vColour.a *= aUv0.x < .5 ? 1. - _LitBelow * dark : 1.;
#ifdef GLOW
    // A car that has passed the lens would leave its glow in the picture.
    vColour.a *= saturate(distance(point, uCameraPosition) * .6 - 1.4);
#endif
    vUv = aUv0.xy;
    // The picture's right half is what a wheel covers: that stays where it is.
    vec2 thrown = -normalize(_VantorKey.xz + 1e-4) * (.55 * saturate(1.2 - _VantorKey.y) * (1. - _VantorCarShadow.y) * (1. - within(_VantorRoof, point)));
    vThrown = aUv0.x < .5 ? vec2(dot(thrown, _Laid.xy), dot(thrown, _Laid.zw)) : vec2(0.);
    gl_Position = clipPoint(point);
#ifdef GLOW
    // On a dry day without a tunnel near, none of it is seen. It would cover a fifth of the picture.
    if (_VantorMood.z + _Wet + _VantorTunnel[0].w == 0.) gl_Position = vec4(2., 2., 2., 1.);
#endif
}

#fragment
void main()
{
#ifdef GLOW
    vec3 waves = abs(fract(vUv.y * vec3(5.3, 17., 41.) + vUv.x * vec3(.9, -1.6, 2.3) + uTime.x * vec3(2., 4., 7.)) - .5);
    float ripple = waves.x * waves.y * 5. + waves.z * .5 - .45;
    vec2 place = vUv + vec2(ripple * .07 * _Wet, 0.);
    float soft = textureLod(_BaseMap, place, 0.).a;
    if (_Apart < 1.) soft = min(soft + textureLod(_BaseMap, place - vec2(_Apart, 0.), 0.).a, 1.);
    // Two glows give way to each other within their overlap: a hard cut would leave pixels that both of them light.
    float shape = mix(soft, steps(sqrt(soft), 5.), .6) * (_Apart < 1. ? saturate(.5 + 60. * (.5 + .5 * _Apart - vUv.x)) : 1.);
#else
    float soft = textureLod(_BaseMap, vUv, 0.).a;
    // One shape, drawn from under the car to where the sun throws its shadow: its straight sides join the box's outermost corners.
    vec2 thrown = clamp(vThrown, -.15, .15), place = vUv - vec2(.25, .5);
    vec2 corner = sign(vec2(-thrown.y, thrown.x) * (thrown.x * place.y - thrown.y * place.x)) * _Corner.xy;
    vec2 way = thrown * vec2(2., 1.);
    float nearest = saturate(dot((place - corner) * vec2(2., 1.), way) / max(dot(way, way), 1e-6));
    float swept = max(textureLod(_BaseMap, vUv - thrown, 0.).a, textureLod(_BaseMap, vUv - thrown * nearest, 0.).a);
    float shape = mix(cut(max(soft, swept), .5), soft, .1 + .9 * _VantorCarShadow.y);
#endif
    outColor = vec4(vColour.rgb, vColour.a * shape);
}

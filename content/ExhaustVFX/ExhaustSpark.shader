# What flies off metal and out of a fire, in two flat tones: needles of light, the star of a flash, or splinters.
shader "Vantor/Exhaust Bright Additive Spark"
keywords STAR CHIP
queue 3000
blend premultiplied
cull off
depthwrite off
texture _BaseMap white          # how deep inside the spark a place lies
float _Intensity 1

#common
#include "Shaders/Lighting.glsl"
varying vec2 uv;
varying vec4 tint;

#vertex
void main()
{
    uv = aUv0.xy;
    tint = aColor;
#ifdef CHIP
    tint.rgb *= sqrt(min(_VantorTones[1].rgb + headlightsAt(aPosition, vec3(0.), 1., vec4(0.)), 1.));
#endif
    vec3 point = worldPoint(aPosition);
    // It is gone before it reaches the lens.
    tint.a *= saturate(distance(point, uCameraPosition) * .8 - .6);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
#ifdef CHIP
    vec2 p = abs(uv - .5) + vec2(.25, .1) * (uv.yx - .5);
    float chip = cut(.36 - max(p.x, p.y * 1.5), 0.);
    outColor = vec4(tint.rgb * mix(.6, 1.15, cut(uv.x + uv.y, 1.)), 1.) * (chip * tint.a);
#else
#ifdef STAR
    vec2 p = uv * 2. - 1.;
    float round = length(p), ray = abs(fract(atan(p.y, p.x) * .9549) - .5) * 2.;
    float deep = .95 - round * mix(1., 3.2, ray);
    float shape = cut(deep, 0.), heart = cut(deep, .42);
#else
    float deep = textureLod(_BaseMap, uv, 0.).a;
    float shape = cut(deep, .07), heart = cut(deep, .45);
#endif
    vec3 colour = min(mix(tint.rgb, vec3(1., .98, .86), heart * .85) * (.7 + .2 * _Intensity), 1.);
    // It covers what is behind it as well as lighting it up, or it would be lost on a sunny road.
    outColor = vec4(colour, .8) * (shape * tint.a);
#endif
}

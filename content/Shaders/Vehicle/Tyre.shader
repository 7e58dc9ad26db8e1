# Tyres. uv1 is the place in the atlas, 1 on the tread, and the shade of the bore.
shader "Vantor/Vehicle/Tyre"
tag KeepsShape always
queue 2490
texture _Atlas black
float _Spinning 0
float _GhostFade 0
vector _Fender 0 9 0 0

#common
#include "Shaders/Vehicle/Vehicle.glsl"
#include "Shaders/Vehicle/Fender.glsl"
varying vec3 artwork;

#vertex
void main()
{
    // The start of a strip holds only what runs all the way round.
    artwork = vec3(aUv1.x * (1. - _Spinning), aUv1.yz);
    vec3 point = placeAndLight(vec3(0.));
    light *= aUv1.w;

    gl_Position = clipPoint(tucked(point, 0.));
}

#fragment
void main()
{
    Facing f = facing();

    // Where a strip is less than eight texels high, it would run into the next.
    vec2 size = vec2(textureSize(_Atlas, 0)), across = dFdx(artwork.xy), up = dFdy(artwork.xy), texels = sqrt(across * across + up * up) * size;
    float level = clamp(log2(max(texels.x, texels.y) + 1e-4) - .8, 0., log2(size.y) - 7.);
    vec3 rubber = textureLod(_Atlas, artwork.xy, level).rgb * mix(.7, 1.08, smoothstep(-.2, .55, f.key));

    // The tread is dusted by the road, which also lets it stand out from the shadow behind it.
    rubber *= 1. + .25 * artwork.z;
    outColor = finished(rubber, gleam() * vec3(.8, .9, 1.1), .06 * (1. - .5 * artwork.z) * cut(f.key, .74));
    dissolve();
}

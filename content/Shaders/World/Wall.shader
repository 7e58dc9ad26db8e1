# Masonry and concrete: courses of stones in a few close tones, joints while they can be told apart, moss and a damp foot.
shader "Vantor/World/Wall"
tag Broad always
tag KeepsShape always
tag VantorHeadlightFamily Wall
color _BaseColor #9A968C
color _MossColor #5E7F4B
vector _Stone .78 .52 .5 0      # width, height, how far each course is shifted, how crooked the courses run
float _Tones .13
float _Joints .26
float _Moss .2
float _Streaks .07              # where water runs down from the top
float _Drains 0                 # the radius of the hole in the middle of each stone
float _UvPerMetre .3

#common
#include "Surface.glsl"

varying vec2 vFace;         // metres along and up the face
varying float vHeight;      // 0 at the foot, 1 at the top; halfway where the face does not say

#vertex
void main()
{
    placeSurface();
    vFace = aUv0.xy / _UvPerMetre;
    vHeight = abs(aUv1.y + 1.) < .5 ? aUv1.x : .5;
}

#fragment
void main()
{
    vec4 broad = noiseAt(vFace * vec2(.05, .12)), fine = noiseAt(vFace * .2), runs = noiseAt(vFace * vec2(.06, .004));
    vec2 pixel = fwidth(vFace) + 1e-4, grid = (vFace + (fine.gb - .5) * _Stone.w) / _Stone.xy;
    grid.x += floor(grid.y) * _Stone.z;
    vec2 stone = floor(grid), toJoint = (.5 - abs(grid - stone - .5)) * _Stone.xy;
    float near = saturate(1.5 - max(pixel.x / _Stone.x, pixel.y / _Stone.y) * 3.5);

    float draw = fract(dot(stone, vec2(.618, .414)) + stone.x * stone.y * .273);
    float joint = max(lineCover(toJoint.x, .016, pixel.x), lineCover(toJoint.y, .016, pixel.y));
    vec3 colour = _BaseColor.rgb * (1. + (floor(draw * 4.) / 3. - .5) * _Tones * near) * (1. - _Joints * 1.4 * joint * near);

    // A stone's upper edge catches the sky.
    colour *= 1. + _Joints * .6 * near * lineCover((1. - grid.y + stone.y) * _Stone.y - .04, .022, pixel.y);
    colour *= 1. - .55 * near * saturate((_Drains - length(.5 * _Stone.xy - toJoint)) / max(pixel.x, pixel.y));
    colour *= 1. - _Streaks * cut(runs.a * .6 + runs.r * .4 + vHeight * .22, .66);

    float coping = cut(vHeight, .955), foot = saturate(1. - vHeight * 2.6);
    colour = mix(colour, _BaseColor.rgb * 1.2, coping);
    colour = mix(colour, _MossColor.rgb, .85 * cut(broad.r * .8 + fine.g * .25, .95 - _Moss - .14 * foot));
    colour *= 1. - .15 * cut(.03 + .22 * broad.b, vHeight);
    outColor = vec4(throughAir(litShape(colour, normalize(vNormal)), vAir), 1.);
}

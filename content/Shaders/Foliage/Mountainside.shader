# The land behind the roadside. Its map holds the slope (r, g), rock, forest or meadow (b) and the kind of woods (a); noise breaks the
# light into crowns. Towards the camera's far plane it sinks into the mist, so that the plane never cuts a mountain.
shader "Vantor/World/Mountainside"
tag KeepsShape always      # what sinks only turns further away
queue 2465
texture _Land grey
vector _LandRect 0 0 1 1
vector _Woods[4]
color _Meadow #7FAE58
color _Stone #9A968C

#common
#include "Shaders/Lighting.glsl"

varying vec4 vPlace;        // in the map, and in the noise
varying vec3 vPoint;
varying vec4 vAir;
varying float vOpen;        // 0 under the cards of the groves, 1 where the land stands for the woods itself

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    float away = distance(point.xz, uCameraPosition.xz), beyond = saturate(away / uCameraRange.y * 4. - 3.);
    point.y -= beyond * beyond * uCameraRange.y * .25;
    vPlace = vec4((point.xz - _LandRect.xy) * _LandRect.zw, (point.xz + point.y * vec2(.9, -.6)) * .003);
    vPoint = point;
    vAir = airAt(point);
    vOpen = saturate(away / 400. - .1);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    vec4 land = texture(_Land, vPlace.xy), fine = noiseAt(vPlace.zw * 4.3);
    float coarse = noiseAt(vPlace.zw).a - .5, rough = coarse + (fine.a - .5) * .5, growth = land.b + rough * .36;
    float stand = land.a + rough * .3;
    float meadow = cut(growth, .75), stone = cut(.25, growth), patches = cut(fine.g + coarse * .5, .52);
    vec3 woods = stand < .5 ? (stand < .25 ? _Woods[0].rgb : _Woods[1].rgb) : (stand < .75 ? _Woods[2].rgb : _Woods[3].rgb);

    // Near land that no card covers is full of young trees. Steep faces are looked at from the side, or their trees would become stripes.
    // Rock has clefts in their place, which run from top to bottom.
    vec3 facing = abs(cross(dFdx(vPoint), dFdy(vPoint)));
    vec2 place = facing.y > 1.15 * length(facing.xz) ? vPoint.xz : vec2(facing.x > facing.z ? vPoint.z : vPoint.x, vPoint.y * 1.25);
    vec4 young = noiseAt(stone > .5 ? vec2(place.x * .05 + place.y * .007, place.y * .01) : place * vec2(.093, .07));
    // Along a slope they would be drawn out into scratches, so they fade.
    vec3 sight = vPoint - uCameraPosition;
    young = mix(vec4(.45), young, max(stone, saturate(abs(dot(facing, sight)) * inversesqrt(dot(facing, facing) * dot(sight, sight)) * 3. - .8)));
    float crowns = cut(young.r * .55 + young.g * .45, .47), near = 1. - vOpen, cleft = .8 * near * stone;
    vec3 colour = leafColour(woods * mix(.5, .86, max(vOpen, .9 * crowns)) * (1. - meadow - stone) + _Meadow.rgb * meadow) + _Stone.rgb * stone;
    colour *= mix(vec3(.8, .87, .92), vec3(1.), patches) * (1. - .2 * cleft * cut(young.r, .47));

    float light = dot(land.rg * 2. - 1., normalize(_VantorKey.xz)) * (1. - .5 * stone) + rough * mix(1., .35, meadow);
    light += (mix(fine.r, young.r, cleft) - .5) * stone * 1.6 + (young.g - young.b) * near * (1. - stone) * 1.4;
    vec3 tone = mix(_VantorTones[0].rgb * .8, mix(_VantorTones[1].rgb * .9, _VantorTones[2].rgb, cut(light, .3)), cut(light, -.14));
    outColor = vec4(throughAir(colour * sqrt(tone) + _VantorSky[0].rgb * .04, vAir), 1.);
}

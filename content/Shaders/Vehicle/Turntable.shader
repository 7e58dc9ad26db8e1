# The backdrop of car pictures, drawn on a quad that fills the screen: sky, two ridges, asphalt and the shadow of a car at the origin.
shader "Vantor/Turntable"
cull off
depthwrite off
queue 1000
vector _CarSize .85 2 0 0

#common
#include "Shaders/Lighting.glsl"
varying vec3 ray;

#vertex
void main()
{
    gl_Position = vec4(aPosition.xy, .999, 1.);
    ray = uCameraForward + uCameraRight * aPosition.x / uViewToClip[0][0] + uCameraUp * aPosition.y / uViewToClip[1][1];
}

#fragment
void main()
{
    vec3 view = normalize(ray), ambient = sqrt(_VantorTones[1].rgb);
    float round = atan(view.x, view.z);
    vec3 forest = eatGreen(vec3(.2, .42, .32)) * ambient;
    vec3 sky = skyAt(saturate(view.y * 3.5));
    sky = mix(sky, mix(skyAt(.4), forest, .4), cut(.05 + .018 * sin(round * 7.) + .008 * sin(round * 19.), view.y));
    sky = mix(sky, forest, cut(.016 + .008 * sin(round * 11. + 2.) + .003 * sin(round * 43.), view.y));

    vec2 ground = uCameraPosition.xz + view.xz * (uCameraPosition.y / max(-view.y, .001));
    float fromCar = length(max(abs(ground - vec2(0., _CarSize.z)) - _CarSize.xy + .45, 0.)) - .45;
    float unshaded = .3 * smoothstep(-.3, .02, fromCar) + .7 * cut(fromCar, .04);
    vec3 road = vec3(.43, .44, .47) * ambient * mix(vec3(.3, .33, .4), vec3(1.), unshaded);
    road = mix(road, eatGreen(vec3(.31, .54, .29)) * ambient, cut(length(ground), 22.));
    outColor = vec4(mix(road, sky, cut(view.y, 0.)), 1.);
}

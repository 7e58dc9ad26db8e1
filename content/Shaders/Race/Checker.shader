# The chequered strip under the finish gate. It is light, not paint, so it shows at night too.
shader "Vantor/Hologram Checker Line"
queue 2990
blend alpha
cull off
depthwrite off
offset -3 -6
vector _Size 7.4 1.8 0 0
float _Cell .6
float _Opacity 1

#common
#include "Shaders/Lighting.glsl"

varying vec2 vCells;
varying vec4 vAir;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vCells = aUv0.xy * max(floor(_Size.xy / _Cell + .5), 1.);
    vAir = airAt(point);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    // Each square wave is averaged over the pixel, so that far cells turn grey and do not shimmer.
    vec2 pixel = fwidth(vCells) + 1e-4;
    vec2 wave = 2. * (abs(fract((vCells - pixel * .5) * .5) - .5) - abs(fract((vCells + pixel * .5) * .5) - .5)) / pixel;
    vec3 colour = mix(vec3(.03, .05, .1), vec3(.93, .96, 1.) * (1. - .25 * _VantorMood.z), .5 - .5 * wave.x * wave.y);
    outColor = vec4(throughAir(colour, vAir), .9 * _Opacity);
}

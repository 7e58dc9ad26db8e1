# The inside of a tunnel, lit by nothing but its lamps: rings of orange in five steps, over a darker dado.
shader "Vantor/World/Tunnel Lining"
color _DarkColor .16 .11 .085
color _LitColor .93 .6 .27

#common
#include "Shaders/Lighting.glsl"

uniform vec4 _VantorTunnelLamps;        // metres along the road of one lamp, and between lamps

varying vec3 vPlace;        // metres along the road, round the arch, and above the road
varying vec4 vAir;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vPlace = vec3(aUv0.xy, aUv1.x);
    vAir = airAt(point);
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    float lamps = (vPlace.x - _VantorTunnelLamps.x) / max(_VantorTunnelLamps.y, 1.);
    float nearLamp = 1. - 2. * abs(fract(lamps + .5) - .5);
    float far = saturate(fwidth(lamps) * 4.);
    float light = (.14 + .74 * mix(nearLamp * nearLamp, .4, far)) * mix(.7, 1., saturate(vPlace.z / 5.));
    vec3 colour = mix(_DarkColor.rgb, _LitColor.rgb, mix(steps(light + .12, 5.), light, far));

    float pixel = fwidth(vPlace.z) + 1e-4;
    colour *= mix(.7, 1., cut(vPlace.z, 1.1)) + .35 * lineCover(vPlace.z - 1.1, .05, pixel) - .35 * lineCover(vPlace.z - 3.3, .04, pixel);
    outColor = vec4(mix(colour, vAir.rgb, vAir.a * .4), 1.);
}

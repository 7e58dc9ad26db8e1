# The pale concrete channel beside the road, with its joints and the dirt in its hollow.
shader "Vantor/World/Gutter"
tag KeepsShape always
tag VantorHeadlightFamily Road
# Its rim lies in the asphalt that covers it, and would glitter through as a dotted line.
offset 1 1
color _BaseColor #B4B2A8

#common
#include "Flat.glsl"

varying vec3 vChannel;      // joints counted along it, metres between them, and how deep in the hollow

#vertex
void main()
{
    placeFlat();
    vChannel = aUv2.xyz;
}

#fragment
void main()
{
    float pixel = fwidth(vChannel.x) + 1e-5;
    float joint = lineCover(fract(vChannel.x + .5) - .5, .02 / max(vChannel.y, .1), pixel) * saturate(1. - 2. * pixel);
    // A shallow dish is only darker along its lowest line.
    float damp = .1 * cut(vChannel.z, .17);
    vec3 colour = _BaseColor.rgb * (1. - .3 * joint - damp) * mix(vec3(1.), vec3(.82, .87, .87), cut(vChannel.z, .7));
    outColor = vec4(throughAir(litRoad(colour, shadeAt(vPoint), .5), vAir), 1.);
}

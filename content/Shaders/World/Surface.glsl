// What every lit surface of the world hands from its vertices to its pixels.
#include "Shaders/Lighting.glsl"

varying vec3 vPoint, vNormal;
varying vec4 vAir;
varying float vTunnel;

#ifdef VERTEX

void placeSurface()
{
    vPoint = worldPoint(aPosition);
    vNormal = worldDirection(aNormal);
    vAir = airAt(vPoint);
    vTunnel = tunnelAt(vPoint);
    gl_Position = clipPoint(vPoint);
}

#else

// Anything that stands: three tones by the way it faces.
vec3 litShape(vec3 colour, vec3 normal)
{
    return lit(colour, inTunnel(toneAt(dot(normal, _VantorKey.xyz), shadeAt(vPoint)), vTunnel), vPoint, normal, .3);
}

// The road and what lies on it: one tone, so that it stays calm through grades and banking.
vec3 litRoad(vec3 colour, float shade, float wrap) { return lit(colour, inTunnel(plainTone(shade), vTunnel), vPoint, vNormal, wrap); }

#endif

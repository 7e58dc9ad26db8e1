// What every lit surface of the world hands from its vertices to its pixels.
#include "Shaders/Lighting.glsl"
#include "Shaders/World/PointLights.glsl"

varying vec3 vPoint, vNormal;
varying vec4 vAir;
varying float vTunnel;
varying vec3 vOtherBeams;

#ifdef VERTEX

void placeSurface()
{
    vPoint = worldPoint(aPosition);
    vNormal = worldDirection(aNormal);
    vAir = airAt(vPoint);
    vTunnel = tunnelAt(vPoint);
    vOtherBeams = otherBeamsAt(vPoint, vNormal);
    gl_Position = clipPoint(vPoint);
}

#else

vec3 litSurface(vec3 colour, vec3 tone, vec3 normal, float wrap)
{
    return lit(colour, tone + lampsAt(vPoint, normal, beamAt(0, vPoint, normal, wrap) + vOtherBeams) + pointLightsAt(vPoint, normal));
}

// Anything that stands: three tones by the way it faces.
vec3 litShape(vec3 colour, vec3 normal)
{
    return litSurface(colour, inTunnel(toneAt(dot(normal, _VantorKey.xyz), shadeAt(vPoint)), vTunnel), normal, .3);
}

// What lies flat has long faces, which would draw the edge of a beam straight across the road: here each pixel asks every beam.
vec3 litFlat(vec3 colour, vec3 tone, float wrap)
{
    return lit(colour, tone + lampsAt(vPoint, vNormal, headlightsAt(vPoint, vNormal, wrap, vec4(0.))) + pointLightsAt(vPoint, vNormal));
}

// The road and what lies on it: one tone, so that it stays calm through grades and banking.
vec3 litRoad(vec3 colour, float shade, float wrap) { return litFlat(colour, inTunnel(plainTone(shade), vTunnel), wrap); }

#endif

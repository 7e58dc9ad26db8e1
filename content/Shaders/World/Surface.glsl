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

#endif

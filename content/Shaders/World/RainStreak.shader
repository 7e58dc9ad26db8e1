# Falling rain. Each drop keeps its place in the world and wraps round a box that follows the camera.
shader "Vantor/World/Rain Streak"
queue 3040
blend alpha
cull off
depthwrite off
float _Exposure .035        # seconds of a drop's way that its streak shows
float _Width .007
float _Opacity .55

#common
#include "Shaders/Lighting.glsl"

uniform vec4 _VantorRainBoxCenter;      // w: the share of the drops that is shown
uniform vec4 _VantorRainBoxSize, _VantorRainCameraVelocity;
uniform vec4 _VantorRainWind;           // how far it has blown in x and z, and how fast
uniform vec4 _VantorRainFall, _VantorRainFallSpeed;
uniform vec4 _VantorRoof[3];            // the nearest tunnel or gallery

varying vec4 vColour;

#vertex
void main()
{
    vec3 moved = vec3(_VantorRainWind.x, -dot(aColor, _VantorRainFall), _VantorRainWind.y);
    vec3 size = max(_VantorRainBoxSize.xyz, 1.), centre = _VantorRainBoxCenter.xyz;
    vec3 head = centre + (fract(aPosition + (moved - centre) / size) - .5) * size;
    vec3 velocity = vec3(_VantorRainWind.z, -dot(aColor, _VantorRainFallSpeed), _VantorRainWind.w) - _VantorRainCameraVelocity.xyz;

    float depth = dot(head - uCameraPosition, uCameraForward);
    float halfWidth = max(_Width, 1.1 * depth / (uViewToClip[1][1] * uScreen.y));
    vec3 point = head - velocity * (_Exposure * aUv0.z * aUv0.y) + normalize(cross(velocity, head - uCameraPosition)) * halfWidth * aUv0.x;

    vec3 lamps = _VantorStreetLight.rgb * aboveAt(head).g + min(headlightsAt(head, vec3(0.), 1., vec4(0.)), .8);
    vec3 colour = sqrt(pow(mix(_VantorSky[3].rgb, vec3(1.), .35), vec3(2.)) + lamps);
    float clear = saturate(.63 * depth / max(uViewToClip[1][1], 1.57) - .5);    // before the lens it would be a bar, the sooner if that zooms
    vColour = vec4(colour, _Opacity * (1. - .8 * aUv0.y) * saturate(1.1 - depth / size.x) * clear);
    bool shown = aUv0.w < _VantorRainBoxCenter.w && depth > 1.2 && within(_VantorRoof, head) < .5;
    gl_Position = shown ? clipPoint(point) : vec4(2., 2., 2., 1.);
}

#fragment
void main() { outColor = vColour; }

# A flock far off. Each bird is a quad in the origin that is flown, and beats its wings, in here.
shader "Vantor/Sky/Birds"
queue 2476
blend alpha
cull off
depthwrite off
color _Dark #2A3040     # the feathers' own colour; the air does the rest
float _Before 0         # the metres at which they are drawn where a painted sky stands close; 0 is behind all that is solid
vector _FlockOrigin 0 0 1 0
vector _FlockVelocity 0 0 0 1
vector _FlockShape 0 1 0 0
vector _FlockMotion .6 3 .3 0

#common
#include "Sky.glsl"

varying vec2 vCorner;
flat varying vec4 vWings;   // how high the tips are, how deep the span is bent, the opacity, how slim it is seen

#vertex
float chance(float bird, float salt) { return fract(sin(bird * 12.9898 + salt * 4.137 + _FlockShape.w) * 43758.5453); }

void main()
{
    float bird = aUv1.x, count = _FlockShape.x, formation = _FlockShape.z;
    float time = uTime.x - _FlockOrigin.w, left = _FlockVelocity.w - time, away = length(_FlockOrigin.xyz);
    float span = away * tan(radians(_FlockMotion.x)), apart = span * _FlockShape.y;
    vec3 along = normalize(_FlockVelocity.xyz + vec3(1e-4, 0., 0.)), aside = normalize(vec3(along.z, 0., -along.x));
    float row = floor((bird + 1.) * .5), wing = mod(bird, 2.) * 2. - 1.;
    vec3 drift = vec3(sin(time * .5 + chance(bird, 1.) * 6.), sin(time * .7 + chance(bird, 2.) * 6.) * .6, 0.) * apart * .16;

    vec3 place = _FlockOrigin.xyz + _FlockVelocity.xyz * time;
    if (formation < .5)
        place += (vec3(chance(bird, 3.), chance(bird, 4.) * .45, chance(bird, 5.)) - vec3(.5, .2, .5)) * apart * sqrt(count) * 1.7;
    else if (formation < 1.5) place += (aside * wing * .95 - along) * row * apart;
    else if (formation < 2.5) place -= along * bird * apart;
    else
    {
        float angle = time * length(_FlockVelocity.xz) / max(_FlockMotion.w, 1.) + chance(bird, 3.) * 6.2832;
        place = _FlockOrigin.xyz + vec3(cos(angle), 0., sin(angle)) * _FlockMotion.w * (.7 + .5 * chance(bird, 4.));
        place.y += (bird / count - .4) * apart * 1.5;
        along = vec3(-sin(angle), 0., cos(angle));
    }
    place += drift;

    // A flock comes out of the distance and melts into it again.
    float near = smoothstep(0., 3., time) * smoothstep(0., 3., left) * step(bird, count - .5);
    float gliding = smoothstep(.9 - _FlockMotion.z, 1., .5 + .5 * sin(time * .6 + chance(bird, 6.) * 6.2832));
    float beat = sin((time * _FlockMotion.y + chance(bird, 7.)) * 6.2832);
    vCorner = aUv0.xy;
    vWings = vec4(mix(.2 + .5 * beat, .22, gliding), .3, near, .45 + .55 * abs(dot(along, uCameraForward)));
    vec3 corner = place + (uCameraRight * aUv0.x + uCameraUp * aUv0.y) * span * .5 * near;
    vec4 clip = skyPoint(corner), painted = uViewToClip * vec4(0., 0., max(_Before, 1.), 1.);
    clip.z = _Before > 0. ? clip.w * painted.z / painted.w : clip.z;
    gl_Position = near > 0. ? clip : vec4(0.);
}

#fragment
void main()
{
    // Two wings that rise from the shoulders and droop at the tips, and a body between them.
    float out1 = abs(vCorner.x) / vWings.w, wing = vCorner.y - vWings.x * sin(min(out1, 1.) * 2.1) + vWings.y * out1 * out1;
    float thick = .17 * (1. - out1) + .035;
    float cover = max(saturate(.5 + (thick - abs(wing)) * 5.) * saturate((1. - out1) * 6.), saturate(1.6 - length(vCorner * vec2(9., 5.))));
    vec3 colour = mix(eatGreen(_Dark.rgb), _VantorSky[2].rgb, .28);
    outColor = vec4(colour, cover * vWings.z * .9);
}

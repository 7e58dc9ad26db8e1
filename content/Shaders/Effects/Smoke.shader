# Drawn smoke: puffs with a lit and a shaded side that stream from the tyres, and wear away from their outline as they thin.
shader "Vantor/Effects/Smoke"
queue 3000
blend alpha
cull off
depthwrite off
texture _BaseMap white          # a row of clouds: the way a texel faces, and how deep in its cloud it lies
float _Clouds 4
vector _TailLamp 0 0 0 0        # the place between the tail lamps, and their strength
vector _Stream 0 0 0 0          # the velocity of the car that it comes from
float _Clearance 1              # how soon it gives way to the lens

#common
#include "Shaders/Lighting.glsl"

varying vec2 vUv;
flat varying vec4 vLit, vShaded;    // alphas: the opacity, and the depth at which the outline lies
flat varying vec3 vToLight;         // z: how quickly it thickens inside its outline

#vertex
void main()
{
    // A puff rests on the road instead of standing half in it.
    vec3 centre = aUv1.xyz + vec3(0., aUv1.w * .17, 0.), corner = aPosition - aUv1.xyz, view = centre - uCameraPosition;
    float ahead = dot(view, uCameraForward), age = aUv0.z;

    // It is gone before it reaches the lens, and thin wherever it stands between the driver and the road ahead.
    float worn = max(smoothstep(.15, 1., age), 1. - smoothstep(.9, 3.6, (ahead - aUv1.w * .6) / _Clearance));
    float veil = mix(1., .5, smoothstep(-.34, -.16, view.y / max(ahead, .1)));

    // The quad closes in on what is left of the cloud: empty pixels cost as much as full ones.
    float crop = .97 - .38 * worn * worn;
    corner *= worn < .88 ? crop * (1. - .25 * worn) : 0.;

    // The wind of the drive draws it out into a streak that lies along the road.
    float speed = length(_Stream.xyz), rush = saturate(speed / 22.);
    vec3 sight = normalize(view), along = _Stream.xyz / max(speed, .01);
    centre -= along * (aUv1.w * rush * .7);     // behind its tyre, not over the wing
    along -= sight * dot(along, sight);
    float seen = length(along);
    along /= max(seen, .001);
    vec3 lengthwise = along * dot(corner, along);
    corner = (corner - lengthwise) * (1. - .38 * rush) + lengthwise * (1. + rush * (.35 + 1.3 * seen));

    // The light in the turned picture's own axes.
    vec2 onScreen = normalize(vec2(dot(aPosition - aUv1.xyz, uCameraRight), dot(aPosition - aUv1.xyz, uCameraUp)));
    vec2 onSheet = normalize(aUv0.xy - .5), light = normalize(vec2(dot(_VantorKey.xyz, uCameraRight) * .7, 1.));
    vToLight.xy = onSheet * dot(light, onScreen) + vec2(-onSheet.y, onSheet.x) * dot(light, vec2(-onScreen.y, onScreen.x));

    // Smoke has a drawn outline; mist, which is far thinner, has none.
    vToLight.z = mix(1.6, mix(14., 3., saturate(age * 2.)), smoothstep(.3, .9, aColor.a));

    vec3 lamps = min(headlightsAt(centre, vec3(0.), 1., vec4(0.)), .4);
#ifdef VANTOR_STREET_LAMPS
    lamps += _VantorStreetLight.rgb * streetPoolAt(centre) * .45;
#endif
    float tunnel = tunnelAt(centre), nearTail = saturate(1. - distance(centre, _TailLamp.xyz) / 2.6);
    vec3 red = vec3(1., .035, .03) * (nearTail * nearTail * _TailLamp.w * max(_VantorMood.z, tunnel) * .8);
    vec3 lit = inTunnel(mix(_VantorTones[1].rgb, _VantorTones[2].rgb, .55), tunnel) + .03 + lamps + red * .6;
    vec3 shaded = inTunnel(mix(_VantorTones[0].rgb, _VantorTones[1].rgb, .12), tunnel * .6) * .9 + .02 + lamps * .5 + red;

    vec4 air = airAt(centre);
    float thin = mix(1., mix(.7, .42, saturate(age * 2.)), smoothstep(.3, .9, aColor.a));
    vLit = vec4(throughAir(aColor.rgb * sqrt(min(lit, 1.)), air), aColor.a * thin * veil * saturate(1. - 1.3 * worn * worn));
    vShaded = vec4(throughAir(aColor.rgb * sqrt(min(shaded, 1.)), air), .25 + .6 * worn * worn);
    vUv = vec2((floor(aUv0.w * _Clouds) + .5) / _Clouds, .5) + (aUv0.xy - .5) * crop / vec2(_Clouds, 1.);

    // Its lower half counts as nearer than it is, or the road would cut it off along a straight line.
    vec4 nearer = clipPoint(centre + corner - uCameraForward * clamp(-1.8 * dot(corner, uCameraUp), 0., ahead * .4));
    gl_Position = clipPoint(centre + corner);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}

#fragment
void main()
{
    vec3 cloud = textureLod(_BaseMap, vUv, 0.).rgb;
    vec2 fromLight = cloud.rg * 2. - 1. - vToLight.xy * .45;
    float away = dot(fromLight, fromLight), light = 1. - .55 * saturate((away - .5) * 7.);
    outColor = vec4(mix(vShaded.rgb, vLit.rgb, light), vLit.a * saturate((cloud.b - vShaded.a) * vToLight.z));
}

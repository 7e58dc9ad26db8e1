# Drawn smoke: puffs with a lit and a shaded side that stream from the tyres, and wear away from their outline as they thin.
shader "Vantor/Effects/Smoke"
queue 3000
blend alpha
cull off
depthwrite off
texture _BaseMap white          # films of clouds that roll over, one a row; how bright a texel is in light from three sides, and its opacity
vector _Films 12 2 0 0          # frames, and films
vector _TailLamp 0 0 0 0        # the place between the tail lamps, and their strength
vector _Stream 0 0 0 0          # the velocity of the car that it comes from; w: 1 for mist, which is drawn out into veils
vector _OwnCar 0 0 0 0          # a car that it would drift through: the tail's x and z, and where it points; all 0 for none
vector _NextCar 0 0 0 0         # another one
float _Clearance 1              # how soon it gives way to the lens
float _Torn 0                   # how much of it the wind of a fast drive tears away

#common
#include "Shaders/Lighting.glsl"

varying vec2 vUv;
varying vec2 vFromHeart;            // 1 at the rim
flat varying vec4 vLit, vShaded;    // alphas: the opacity, and how much of the cloud has worn away
flat varying vec4 vLights;          // the shares of the three lights; w: how much it is a veil without an outline

#vertex
float outside(vec2 place, vec4 car, float room)
{
    vec2 fromTail = place - car.xy;
    float behind = -dot(fromTail, car.zw), aside = abs(dot(fromTail, vec2(car.w, -car.z))) - room;
    float clear = max(smoothstep(.3, 1.1, behind), max(smoothstep(.45, .8, aside), smoothstep(3.4, 4.2, -behind)));
    return max(1. - dot(car.zw, car.zw), clear);
}

void main()
{
    // A puff rests on the road instead of standing half in it.
    vec3 centre = aUv1.xyz + vec3(0., aUv1.w * .17, 0.), corner = aPosition - aUv1.xyz, view = centre - uCameraPosition;
    float ahead = dot(view, uCameraForward), age = aUv0.z;

    // It is gone before it reaches the lens, and thin wherever it stands between the driver and the road ahead.
    float worn = max(smoothstep(.15, 1., age), 1. - smoothstep(1.2, 3.9, (ahead - aUv1.w * .6) / _Clearance));
    float veil = mix(1., .5, smoothstep(-.34, -.16, view.y / max(ahead, .1)));

    // Little smoke is a veil without a shape of its own, which the wind draws out until it joins the next.
    float thin = (1. - saturate(aColor.a * 1.7)) * (1. - _Stream.w);

    // The quad closes in on what is left of the cloud: empty pixels cost as much as full ones.
    float crop = .93 - .25 * worn;
    corner *= worn < .9 ? crop : 0.;

    // The wind of the drive leans it back, behind its tyre and not over the wing.
    float speed = length(_Stream.xyz), rush = saturate(speed / 22.);
    vec3 sight = normalize(view), along = _Stream.xyz / max(speed, .01);
    centre -= along * (aUv1.w * rush * .4);

    // Smoke is not seen inside a car that it drifts through, and comes out softly behind its tail. Another car's keeps clear of the sides too.
    float free = min(outside(centre.xz, _OwnCar, 0.), outside(centre.xz, _NextCar, aUv1.w * .4));

    along -= sight * dot(along, sight);
    corner += along * (dot(corner, along) * rush * mix(1.3 + 2.4 * thin, 1.9, _Stream.w));

    // The light in the turned picture's own axes.
    vec2 onScreen = normalize(vec2(dot(aPosition - aUv1.xyz, uCameraRight), dot(aPosition - aUv1.xyz, uCameraUp)));
    vec2 onSheet = normalize(aUv0.xy - .5), light = normalize(vec2(dot(_VantorKey.xyz, uCameraRight) * .7, 1.));
    vec2 toLight = onSheet * dot(light, onScreen) + vec2(-onSheet.y, onSheet.x) * dot(light, vec2(-onScreen.y, onScreen.x));
    toLight = normalize(toLight);
    vLights = vec4((1. + 2. * vec3(toLight.y, dot(toLight, vec2(-.866, -.5)), dot(toLight, vec2(.866, -.5)))) / 3., saturate(2.2 * thin + _Stream.w));

    vec3 lamps = min(headlightsAt(centre, vec3(0.), 1., vec4(0.)), .4);
#ifdef VANTOR_STREET_LAMPS
    lamps += _VantorStreetLight.rgb * streetPoolAt(centre) * .45;
#endif
    float tunnel = tunnelAt(centre), nearTail = saturate(1. - distance(centre, _TailLamp.xyz) / 2.6);
    vec3 red = vec3(1., .11, .09) * (nearTail * nearTail * _TailLamp.w * max(_VantorMood.z, tunnel) * .42);
    vec3 lit = inTunnel(mix(_VantorTones[1].rgb, _VantorTones[2].rgb, .55), tunnel) + .03 + lamps + red * .6;
    vec3 shaded = inTunnel(mix(_VantorTones[0].rgb, _VantorTones[1].rgb, .12), tunnel * .6) * .9 + .02 + lamps * .5 + red;

    vec4 air = airAt(centre);
    vLit = vec4(throughAir(aColor.rgb * sqrt(min(lit, 1.)), air), aColor.a * free * veil * saturate(1. - worn * worn) * (1. - _Torn * saturate(speed * .4)));
    vShaded = vec4(throughAir(aColor.rgb * sqrt(min(shaded, 1.)), air), .6 * worn);
    vFromHeart = (aUv0.xy - .5) * (2. * crop);
    vUv = (vec2(floor(min(age, .999) * _Films.x), floor(aUv0.w * _Films.y)) + .5 + (aUv0.xy - .5) * crop) / _Films.xy;

    // What a fast drive leaves behind is past seeing long before it is gone, but would still cost its pixels.
    if (vLit.a < .03 * rush * (1. - _Stream.w)) corner = vec3(0.);

    // Its lower half counts as nearer than it is, or the road would cut it off along a straight line. So do the sides of older smoke, into
    // which a banked road would cut a slot. Mist does so all over, since it also hangs at the car's sloping back.
    // What a car has left behind does so the more, the flatter one looks along the road, and all over where a climbing road rises above it.
    float left = smoothstep(.5, 2., -dot(centre.xz - _OwnCar.xy, _OwnCar.zw));
    float lower = mix(1.8, clamp(.8 * ahead / max(-view.y, .5), 1.8, 6.), left), least = min(.16 * ahead, 1.3) * left * (1. - _Stream.w);
    float forward = mix(age * abs(dot(corner, uCameraRight)) - lower * dot(corner, uCameraUp), .8 * aUv1.w, _Stream.w);
    vec4 nearer = clipPoint(centre + corner - uCameraForward * clamp(forward, least, ahead * .4));
    gl_Position = clipPoint(centre + corner);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}

#fragment
void main()
{
    vec4 cloud = textureLod(_BaseMap, vUv, 0.);
    // Three tones with short passages between them, as one would paint a cloud. Thin smoke has no outline.
    float bright = 9. * dot(cloud.rgb, vLights.xyz), veiled = vLights.w;
    float light = mix(.55 * saturate(bright - 3.) + .45 * saturate(bright - 5.1), .77, .2 + .63 * veiled);
    float soft = mix(1., saturate(1.4 - .3 * veiled - 1.4 * dot(vFromHeart, vFromHeart)), .6 + .4 * veiled);
    outColor = vec4(mix(vShaded.rgb, vLit.rgb, light), vLit.a * soft * saturate((cloud.a - vShaded.a) * (2.1 - veiled)));
}

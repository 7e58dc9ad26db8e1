// What all car shaders share: the light that reaches a vertex, and how a pixel is turned to the viewer. Include it under #common,
// in a shader with the property _GhostFade.
#include "Shaders/Lighting.glsl"
#include "Shaders/Vehicle/Sculpt.glsl"
#pragma keywords _VEHICLE_STAGE

uniform samplerCube _VantorStageSkyCube;    // the place round a car on show; alpha marks what shines
uniform samplerCube _VantorStageGroundCube;
uniform vec4 _VantorStageSkyYaw;            // the cosine and sine of the turn of both; z shifts the bands of light
uniform float _VantorStageReflectionIntensity, _VantorStageFloor;
uniform vec4 _PlaceDark;                    // how far each of the place's lights is out
uniform vec4 _VantorStageSweep;             // a slanted plane in the middle of a band of light that runs over a car
uniform vec4 _VantorStageSweepLight;

vec3 stageRay(vec3 ray) { return vec3(dot(ray.xz, _VantorStageSkyYaw.xy), ray.y, dot(ray.zx, _VantorStageSkyYaw.xy * vec2(1., -1.))); }

uniform vec4 _VantorVehReflectTint;         // the light from all round; alpha is the strength of reflections
uniform vec4 _VantorAnimeEnvLightingTint;
uniform float _VantorAnimeEnvOverride, _VantorAnimeEnvLightingStrength, _VantorAnimeEnvLightingSaturation;
uniform float _VantorAnimeEnvGrayValue, _VantorAnimeEnvGrayBrightness, _VantorAnimeEnvReflectionSaturation;
uniform vec4 _VantorVehLocalPos, _VantorVehLocalColor, _VantorVehOwnBeams;

varying vec3 normal;
varying vec3 toEye;
varying vec3 light;     // what multiplies a surface's colour, the air's toll taken
varying vec4 haze;      // what the air adds, and how much of a reflection gets through

float greyOf(vec3 colour) { return dot(colour, vec3(.30, .59, .11)); }

#ifdef VERTEX

// The surroundings' light, graded where the lighting settings ask for it.
vec3 ambientOnCars()
{
    vec3 ambient = _VantorVehReflectTint.rgb;
    float grey = greyOf(ambient) * _VantorAnimeEnvGrayValue * _VantorAnimeEnvGrayBrightness;
    vec3 graded = mix(vec3(grey), ambient, _VantorAnimeEnvLightingSaturation) * _VantorAnimeEnvLightingTint.rgb;
    return mix(ambient, graded * _VantorAnimeEnvLightingStrength, _VantorAnimeEnvOverride);
}

// Places the vertex and lights it. Bounce is squared light from the road.
vec3 placeAndLight(vec3 bounce)
{
    vec3 shaped = aPosition, n = aNormal;
    sculpt(shaped, n);
    vec3 point = worldPoint(shaped);
    n = normalize(worldDirection(n));
    float tunnel = tunnelAt(point);

    float lowSun = _VantorLookKind.y * .55 * smoothstep(-.3, .7, dot(n, _VantorKey.xyz));
    vec3 warm = max(_VantorTones[2].rgb - _VantorTones[1].rgb, 0.) * lowSun;

    // The night's green-blue would turn warm paint olive, so cars stand in a light that leans to violet.
    vec3 ambient = ambientOnCars();
    ambient *= mix(vec3(1.), vec3(1.2, .97, 1.12), saturate(8. * (ambient.g - ambient.r)));
    vec3 sum = mix(ambient * ambient + warm, _VantorTunnelLight.rgb + .1, tunnel) + bounce;

    // The cabin keeps the beams of a car behind from the bonnet, where they would leave a stain on every dome.
    float shaded = smoothstep(.4, .9, aPosition.z) * smoothstep(.2, .7, n.y);
    vec3 beams = headlightsAt(point, n, .25 - .25 * shaded, _VantorVehOwnBeams);
    sum += beams / (1. + 1.3 * beams.g);

    vec3 toLamp = _VantorVehLocalPos.xyz - point;
    float reach = saturate(1. - dot(toLamp, toLamp) * _VantorVehLocalPos.w);
    vec3 lamp = _VantorVehLocalColor.rgb * (reach * reach * saturate(.35 + .65 * dot(n, normalize(toLamp + 1e-4))));
#ifdef VANTOR_STREET_LAMPS
    float pool = aboveAt(point).g;
    lamp = max(lamp, _VantorStreetLight.rgb * (pool * pool * (.35 + .5 * saturate(n.y + .3))));
#endif

    // Capped well under daylight, or a car beneath a street lamp would outshine its own tail lamps.
    sum += lamp * (.6 * reach / (1. + 2.6 * lamp.r));

#ifdef _VEHICLE_STAGE
    // On a stage the light comes from above, and each side takes a little of the wall that it faces.
    vec3 wall = textureLod(_VantorStageSkyCube, stageRay(n), 5.).rgb;
    wall = mix(wall, textureLod(_VantorStageGroundCube, stageRay(n), 5.).rgb, saturate(-3. * n.y));
    // It stays within white, or a bright room would change the paint's hue.
    float high = saturate(.42 + .5 * n.y + .7 * (point.y - _VantorStageFloor - .55));
    sum = min(sum * mix(vec3(.54, .56, .7), vec3(.95), high) + .55 * wall * wall, 1.) * (1. - .97 * _PlaceDark.z);
#endif

    vec4 air = airAt(point);
    normal = n;
    toEye = uCameraPosition - point;
    light = sqrt(min(sum, 1.25)) * (1. - air.a);
    haze = vec4(air.rgb * air.a, (1. - air.a) * (1. - .75 * tunnel) * _VantorVehReflectTint.a);
    gl_Position = clipPoint(point);
    return point;
}

#else

struct Facing
{
    vec3 n;
    vec3 mirrored;      // the view, thrown back
    vec3 aside;         // metres from the car's middle, on the level
    float above;        // metres over the road
    float toViewer;     // 1 seen squarely, 0 edge-on
    float key;          // towards the drawing's own light
};

Facing facing()
{
    Facing f;
    f.n = normalize(normal);
    vec3 view = normalize(toEye);
    vec3 fromCar = uCameraPosition - toEye - uObjectToWorld[3].xyz;
    f.aside = fromCar * vec3(1., 0., 1.);
    f.above = dot(fromCar, uObjectToWorld[1].xyz);
    f.toViewer = saturate(dot(f.n, view));

    // As if seen from lower down: from a chase camera the horizon would slide off the tail and leave it one dull tone.
    f.mirrored = reflect(-normalize(view * vec3(1., .4, 1.)), f.n);

    // The light comes over the viewer's left shoulder, not from the sun, so the side that we see is never dead.
    f.key = dot(f.n, normalize(vec3(0., .85, 0.) - .62 * uCameraForward - .5 * uCameraRight));
    return f;
}

// The colour of the bright band above the horizon, which is what edges catch. Nights lift it, or cars would lose their outlines.
vec3 gleam()
{
    vec3 horizon = mix(_VantorSky[3].rgb, vec3(1.), .45 - .3 * _VantorLookKind.y) * (1. + .2 * _VantorLookKind.y);
    vec3 band = mix(horizon, vec3(.42, .62, .86), _VantorMood.z * _VantorMood.z);
    return mix(vec3(greyOf(band)), band, _VantorAnimeEnvReflectionSaturation);
}

// Mixes a surface under the car's light with something that it mirrors.
vec4 finished(vec3 surface, vec3 mirroredColour, float share)
{
    vec3 colour = mix(surface * light, mirroredColour * haze.a, share);
#ifdef _VEHICLE_STAGE
    colour *= 1. - .8 * _PlaceDark.z;
    float off = abs(dot(uCameraPosition - toEye, _VantorStageSweep.xyz) - _VantorStageSweep.w);
    colour += (1. - min(colour, 1.)) * _VantorStageSweepLight.rgb * (cut(.2, off) + .5 * cut(.05, abs(off - .34)));
#endif
    return vec4(colour + haze.rgb, 1.);
}

// What hangs over the road where a polished face mirrors it, found on the map from above: x leaves, y a street lamp in two flat tones.
// It glides over roof, bonnet and glass as the car drives.
vec2 overheadAt(Facing f)
{
    vec2 seen = vec2(0.);
#if !defined(_VEHICLE_STAGE) && (defined(VANTOR_TREE_SHADE) || defined(VANTOR_STREET_LAMPS))
    vec3 ray = reflect(-normalize(toEye), f.n);
    vec3 place = uCameraPosition - toEye + ray * (6.5 / max(ray.y, .1));
#ifdef VANTOR_STREET_LAMPS
    float lamp = aboveAt(place).g;
    seen.y = .4 * cut(lamp, .8) + .6 * cut(lamp, .9);
#endif
    seen.x = shadeAt(place);
    seen *= saturate(ray.y * 8. - .8);
#endif
    return seen;
}

// Lays the lamps of a stage over a glossy surface as hard streaks, and its walls over the rim.
vec3 onStage(vec3 colour, Facing f, float gloss)
{
#ifdef _VEHICLE_STAGE
    // Only lamps overhead count, and on level panels: elsewhere they would curl up in every hollow, and look like chipped paint.
    vec3 ray = reflect(-normalize(toEye), f.n);
    vec4 seen = textureLod(_VantorStageSkyCube, stageRay(ray), 1.6);
    float edge = 1. - f.toViewer, lamp = cut(seen.a * saturate(ray.y * 5. - 1.4), .2) * smoothstep(.93, .98, f.n.y);
    vec3 mirrored = mix(seen.rgb * edge * edge * .55, min(seen.rgb * .6 + .4 * seen.rgb / (seen.a + .01), 1.) * (.3 + .4 * edge), lamp);

    // Walls take on the paint's colour, or a red car would turn chalky where it mirrors a blue room.
    vec3 hue = sqrt(colour / max(max(colour.r, max(colour.g, colour.b)), .05));
    mirrored *= mix(hue, vec3(1.), lamp);
    colour += mirrored * (gloss * _VantorStageReflectionIntensity * (1. - _PlaceDark.z)) * (1. - min(colour, 1.));
#endif
    return colour;
}

// Call it last: what neighbouring pixels tell each other is not to be relied on once one of them is gone.
void dissolve()
{
    float grain = fract(dot(floor(gl_FragCoord.xy), vec2(.7548777, .5698403)));
#ifdef GRAPHICS_CARD
    // A pixel loses one sample after the other, so that the car turns into a veil and not into a sieve.
    int kept = 0;
    for (int i = 0; i < 4; i++) if (.25 * (float(i) + grain) >= _GhostFade) kept |= 1 << i;
    gl_SampleMask[0] = kept;
    if (kept == 0) discard;
#else
    if (grain < _GhostFade) discard;
#endif
}

#endif

// The light and the air that every lit shader shares. Include it under #common.
// Colours stay screen colours. Lights are added as squares, and one root takes the sum back.
#pragma keywords VANTOR_HEADLIGHT_CUSTOM VANTOR_STREET_LAMPS VANTOR_TREE_SHADE

uniform vec4 _VantorKey;                // towards the light that shapes are drawn by
uniform vec4 _VantorTones[3];           // the light of shaded, plain and lit faces, squared
uniform vec4 _VantorMood;               // green eaten, tree shade, darkness
uniform vec4 _VantorSky[4];             // from the top to the horizon
uniform vec4 _VantorLookKind;           // rain, sunset
uniform vec4 _FogColor, _VantorFogLowColor;
uniform vec4 _FogParams;                // density of squared fog, of plain fog; slope and offset of linear fog
uniform vec4 _VantorFogGradient;        // top, 1 / (top - bottom), in the upward part of the view
uniform vec4 _VantorMist;               // depth below the eye, 1 / thickness, strength
uniform vec4 _VantorStreetLight;
uniform float _VantorAnimeLightingSteps, _VantorAnimeLightingStepStrength, _VantorAnimeLightingStepSoftness;
uniform vec4 _VantorAnimeStepParams;    // the stepped range of light: its start, 1 / its span, its span

// The world seen from above. Green: 1 under a street lamp, 0 at the rim of its pool. Red: the trees' shade, or in looks without
// it the height of the lamp.
uniform sampler2D _VantorAboveMap;
uniform vec4 _VantorAboveRect;          // the world x and z of the map's corner, then 1 / its size
uniform vec4 _VantorAboveHeights;       // the height that red 0 stands for, the span of red, and 1 when red is a height

uniform sampler2D _VantorGradientFbm;   // four independent noises; alpha is four times as fine

// The tunnel nearest to the camera: where its middle begins, with the radius; the way to its end, with 1 / its length squared; and
// four times as far as it bows out halfway. Then the light in it, squared.
uniform vec4 _VantorTunnel[3], _VantorTunnelLight;

uniform vec4 _VantorHeadlightA[4];      // place, 1 / range squared
uniform vec4 _VantorHeadlightB[4];      // back along the beam, cone scale
uniform vec4 _VantorHeadlightC[4];      // colour, cone offset
uniform vec4 _VantorHeadlightD[4];      // a plane below which the beam fades
uniform vec4 _VantorHeadlightMeta;      // x: how many beams there are
uniform vec4 _VantorHeadlightShape;     // road floor, 1 / ceiling, ceiling, 1 / floor fade

float saturate(float x) { return clamp(x, 0., 1.); }

// The sky's colour from 0 at the horizon to 1 at the top of the picture.
vec3 skyAt(float height)
{
    float stop = 3. * height;
    vec3 low = mix(_VantorSky[3].rgb, _VantorSky[2].rgb, saturate(stop));
    return mix(mix(low, _VantorSky[1].rgb, saturate(stop - 1.)), _VantorSky[0].rgb, saturate(stop - 2.));
}

// What lies between the eye and a point: the air's colour, and how much it hides. Take it once a vertex.
vec4 airAt(vec3 point)
{
    vec3 view = point - uCameraPosition;
    float far = length(view), thickness = far * _FogParams.x;
    float haze = max(1. - exp(-thickness * thickness - far * _FogParams.y), saturate(far * _FogParams.z + _FogParams.w));
    float mist = saturate((-view.y - _VantorMist.x) * _VantorMist.y) * saturate((far - 25.) / 120.) * _VantorMist.z;
    float low = saturate((_VantorFogGradient.x - view.y / max(far, .001)) * _VantorFogGradient.y);
    return vec4(mix(_FogColor.rgb, _VantorFogLowColor.rgb, low), max(haze, mist));
}

vec3 throughAir(vec3 colour, vec4 air) { return mix(colour, air.rgb, air.a); }

// 1 deep in a tube that is packed like a tunnel, 0 outside.
float within(vec4 tube[3], vec3 point)
{
    vec3 offset = point - tube[0].xyz, run = tube[1].xyz;
    float along = saturate(dot(offset, run) * tube[1].w);
    offset -= along * (run + (1. - along) * tube[2].xyz);
    return saturate(tube[0].w - length(offset));
}

// 1 deep in a tunnel, 0 under the open sky. Take it once a vertex.
float tunnelAt(vec3 point) { return within(_VantorTunnel, point); }

vec3 inTunnel(vec3 tone, float tunnel) { return mix(tone, _VantorTunnelLight.rgb, tunnel); }

vec2 aboveAt(vec3 point) { return textureLod(_VantorAboveMap, (point.xz - _VantorAboveRect.xy) * _VantorAboveRect.zw, 0.).rg; }

// 1 under a street lamp. Slopes that lie far below it or above its head stay dark.
float streetPoolAt(vec3 point)
{
    vec2 above = aboveAt(point);
    float belowLamp = _VantorAboveHeights.x + above.r * _VantorAboveHeights.y - point.y;
    float pool = above.g * saturate(1. - (abs(belowLamp - 5.) - 5.) * .16 * _VantorAboveHeights.z);
    return pool * pool;
}

// Dusk and night eat the green that stands above red and blue, and nothing else: cedars turn violet, yellow lines stay yellow.
vec3 eatGreen(vec3 colour)
{
    colour.g -= _VantorMood.x * max(0., colour.g - max(colour.r, colour.b));
    return colour;
}

// Under a low sun yellow greens turn to copper, and blue ones lean to violet; left as they are they would be khaki.
vec3 leafColour(vec3 leaf)
{
    vec3 tinted = eatGreen(leaf);
    tinted.g = mix(tinted.g, min(tinted.g, max(tinted.r * .82, tinted.b * .76)), _VantorLookKind.y);
    return tinted;
}

// One headlight. Wrap lets its light reach faces that it only grazes.
vec3 beamAt(int beam, vec3 point, vec3 normal, float wrap)
{
    vec4 lamp = _VantorHeadlightA[beam], axis = _VantorHeadlightB[beam], colour = _VantorHeadlightC[beam];
    vec3 toLamp = lamp.xyz - point;
    float squared = dot(toLamp, toLamp), share = squared * lamp.w;
    toLamp *= inversesqrt(squared);
    float reach = saturate(1. - share * share) * saturate(dot(axis.xyz, toLamp) * axis.w + colour.w);
    float facing = saturate(mix(dot(normal, toLamp), 1., wrap)) * saturate(dot(_VantorHeadlightD[beam], vec4(point, 1.)));
    facing *= _VantorHeadlightShape.w > 0. ? saturate((point.y - _VantorHeadlightShape.x) * _VantorHeadlightShape.w) : 1.;
    // It falls off far more gently than real light: no hot spot at the bumper, and the next bend is still lit.
    return colour.rgb * (reach * reach * facing / (squared * .3 + 50.));
}

// The sum of the beams, before it is capped; those marked 1 in skip are left out. Take it once a vertex: all four are always worked out.
vec3 headlightsAt(vec3 point, vec3 normal, float wrap, vec4 skip)
{
    vec3 sum = vec3(0.);
#ifdef VANTOR_HEADLIGHT_CUSTOM
    for (int beam = 0; beam < 4; beam++)
        if (float(beam) < _VantorHeadlightMeta.x) sum += beamAt(beam, point, normal, wrap) * (1. - skip[beam]);
#endif
    return sum;
}

vec3 otherBeamsAt(vec3 point, vec3 normal) { return headlightsAt(point, normal, .45, vec4(1., 0., 0., 0.)); }

#ifdef FRAGMENT

// 0 below a threshold and 1 above it, with an edge one pixel wide.
float cut(float x, float threshold) { float over = x - threshold; return saturate(over / (fwidth(over) * 1.2 + 1e-5) + .5); }

// The same for noise that is seen close by: its steps are then larger than a pixel, and would leave a ragged edge.
float softCut(float x, float threshold) { float over = x - threshold; return saturate(over / (fwidth(over) * 1.2 + .014) + .5); }

// Rounds down to so many flat steps a unit.
float softSteps(float x, float count, float softness)
{
    float scaled = x * count, whole = floor(scaled), edge = fwidth(scaled) + softness;
    return (whole + saturate((scaled - whole - 1.) / edge + 1.)) / count;
}

float steps(float x, float count) { return softSteps(x, count, .01); }

// Lamplight in the look's flat steps, which melt while there is daylight: on a dusky road they would lie about as rings. What lies outside
// their range stays smooth.
float steppedLight(float light)
{
    float inRange = clamp(light - _VantorAnimeStepParams.x, 0., _VantorAnimeStepParams.z);
    float stepped = softSteps(inRange * _VantorAnimeStepParams.y, _VantorAnimeLightingSteps, _VantorAnimeLightingStepSoftness);
    return light + (stepped * _VantorAnimeStepParams.z - inRange) * (_VantorAnimeLightingStepStrength * _VantorMood.z * _VantorMood.z);
}

// How much of a pixel a line through 0 covers. Far lines fade instead of flickering.
float lineCover(float x, float halfWidth, float pixel)
{
    vec2 edges = clamp(vec2(x + halfWidth, x - halfWidth) * (1. / pixel), -.5, .5);
    return edges.x - edges.y;
}

vec4 noiseAt(vec2 place) { return texture(_VantorGradientFbm, place); }

// For long edges that stand close to the eye: software blends texels in steps, which would notch them.
vec4 smoothNoiseAt(vec2 place, int level)
{
    ivec2 size = textureSize(_VantorGradientFbm, level);
    vec2 at = place * vec2(size) - .5, share = fract(at);
    ivec2 low = ivec2(floor(at)) & (size - 1), high = (low + 1) & (size - 1);
    vec4 below = mix(texelFetch(_VantorGradientFbm, low, level), texelFetch(_VantorGradientFbm, ivec2(high.x, low.y), level), share.x);
    vec4 above = mix(texelFetch(_VantorGradientFbm, ivec2(low.x, high.y), level), texelFetch(_VantorGradientFbm, high, level), share.x);
    return mix(below, above, share.y);
}

// The trees' shade: a coarse map, cut along a leafy edge. The height counts too, or it would stand on walls as an upright block.
float shadeAt(vec3 point)
{
#ifdef VANTOR_TREE_SHADE
    float leaves = textureLod(_VantorGradientFbm, point.xz * .13 + point.y * vec2(.17, .11), 1.).r - .5;
    return softCut(aboveAt(point).r + leaves * .6, .5) * _VantorMood.y;
#else
    return 0.;
#endif
}

// The squared light of level ground.
vec3 plainTone(float shade) { return mix(_VantorTones[1].rgb, _VantorTones[0].rgb, shade); }

// The squared light of a face that is turned to the key light by -1 to 1.
vec3 toneAt(float facing, float shade)
{
    vec3 sunny = mix(mix(_VantorTones[0].rgb, _VantorTones[1].rgb, cut(facing, .1)), _VantorTones[2].rgb, cut(facing, .8));
    return mix(sunny, _VantorTones[0].rgb, shade);
}

// The squared light of headlights and street lamps, cut into flat pools.
vec3 lampsAt(vec3 point, vec3 normal, vec3 beams)
{
    vec3 light = vec3(0.);
#ifdef VANTOR_HEADLIGHT_CUSTOM
    float sum = max(beams.g, 1e-5), capped = sum / (1. + sum * _VantorHeadlightShape.y);
    // Right before the lens the steps would lie on the road as rings.
    light = beams * (mix(steppedLight(capped), capped, saturate(gl_FragCoord.w * 9. - .6)) / sum);
#endif
#ifdef VANTOR_STREET_LAMPS
    // Small pools on a dark road: where they ran into each other all the asphalt would turn brown.
    float pool = streetPoolAt(point);
    pool *= mix(.15 + .95 * pool, (.1 + pool) * pool, saturate(normal.y * 3. - 2.));
    light += _VantorStreetLight.rgb
        * (mix(pool, softSteps(pool + .08, 5., .5), _VantorAnimeLightingStepStrength) * (.45 + .55 * saturate(normal.y + .4)));
#endif
    return light;
}

// A surface's colour under the sum of its squared lights.
vec3 lit(vec3 colour, vec3 light) { return eatGreen(colour) * sqrt(light); }

#endif

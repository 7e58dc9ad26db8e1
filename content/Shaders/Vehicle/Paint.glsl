// The eight kinds of paint, for bodies and rims. A finish is two vectors: A is (kind, metallic, smoothness, one more value) and
// B holds the rest, as CarVisualCustomizationApplicator.PackFinish writes them.
#define GLOSS 0
#define METALLIC 1
#define MATTE 2
#define PEARL 3
#define CANDY 4
#define COLOUR_SHIFT 5
#define CHROME 6
#define PATTERN 7

#ifdef FRAGMENT

uniform vec4 _VantorVehReflectUp, _VantorVehReflectDown;
uniform float _VantorVehAnimeFormStrength;      // how much the drawing's own light models a body; .35 gives the shade in full

float speck(vec3 cell) { return fract(sin(dot(floor(cell), vec3(12.9898, 78.233, 37.719))) * 43758.5453); }

// Sparkles that fade before they get smaller than a pixel.
float flakes(vec3 place, Facing f, float tiles, float density)
{
    vec3 cell = place * max(tiles, 1.) * 130.;
    float shown = saturate(1.6 - length(fwidth(cell)));
    return step(1. - .12 * density, fract(speck(cell) + f.toViewer * 3.)) * shown * saturate(f.key);
}

// Woven carbon, forged carbon, brushed metal or grain, from 0 to 1; seen from far, their mean.
float weave(vec3 place, Facing f, float layer, float tiles, float flip)
{
    vec3 cell = place * tiles * 9.;
    float turn = flip * f.mirrored.x;
    float woven = .5 + .5 * sin((floor(cell.x + cell.z) + floor(cell.y + cell.z * .3)) * 1.5708 + turn * 2.);
    float forged = abs(fract(speck(cell + .8 * sin(cell.yzx * 1.7)) + turn * .3) * 2. - 1.);
    float brushed = speck(cell * vec3(7., 7., .05));
    float value = layer < .5 ? woven : layer < 1.5 ? forged : layer < 2.5 ? brushed : .7;
    return mix(.6, value, saturate(1.4 - length(fwidth(cell)) * (layer < 1.5 ? 1. : 5.)));
}

// The paint's own colour at this pixel, before it is cut into tones.
vec3 pigment(vec3 colour, int kind, vec4 a, vec4 b, Facing f, vec3 place)
{
    float edge = 1. - f.toViewer, hot = smoothstep(.45, 1., f.key);
    if (kind == METALLIC) return colour * mix(1.1, .62, edge) + (colour * .25 + .1) * hot + a.w * .45 * flakes(place, f, b.x, b.w);
    if (kind == PEARL)
    {
        // On dark paint the pearl only shimmers: in full it would turn black to grey.
        float share = a.w * (.55 * edge * edge + .25 * hot) * mix(.25, 1., smoothstep(.08, .5, greyOf(colour)));
        return mix(colour, b.rgb, share) + b.w * .3 * flakes(place, f, 4., .6);
    }
    vec3 deep = mix(vec3(1.), colour * .55, saturate(a.w * edge * 1.4));
    if (kind == CANDY) return colour * (deep + .35 * hot + b.x * flakes(place, f, b.y, b.z));
    if (kind == COLOUR_SHIFT) return mix(colour, b.rgb, saturate(a.w) * smoothstep(.12, .7, edge));
    if (kind == PATTERN) return (colour + b.z) * mix(b.w, 1.15, weave(place, f, a.w, b.y, b.x));
    return colour;
}

// Two or three crisp tones of one colour, cut where the panel mirrors the horizon. Line is the light along the shoulder.
vec4 painted(vec3 colour, int kind, vec4 a, vec4 b, Facing f, vec3 place, float line)
{
    colour = pigment(colour, kind, a, b, f, place);
    float gloss = kind == MATTE ? b.w * .5 : kind == CANDY ? 1. + .3 * b.w : kind == PATTERN || kind == METALLIC ? saturate(a.z * 1.2) : 1.;

    // Shadows lean to red in warm colours and to blue in green ones, or both would turn olive.
    vec3 shade = mix(vec3(.62, .67, .79), vec3(.78, .56, .54), saturate(1.3 * (colour.r - colour.b)));
    shade = mix(shade, vec3(.52, .7, .74), saturate(6. * (colour.g - max(colour.r, colour.b))));

    // Height on the car has a say too: by the mirrored view alone the line would kink at every flare.
    float height = f.mirrored.y * .75 + mix(clamp(f.above - .62, -.26, .2), .2, smoothstep(.5, .8, f.n.y)) * 1.1;
    float sky = mix(smoothstep(-.5, .5, height), cut(height, 0.), saturate(gloss));
    float top = mix(smoothstep(.3, .9, f.n.y), cut(f.n.y, .66), saturate(gloss));

    // The ground is darkest just under the horizon, and what faces the road is darker still.
    vec3 ground = shade * mix(1.14, .97, smoothstep(-.55, 0., height)) * mix(.66, 1., smoothstep(-.62, -.3, f.n.y));
    float turnedAway = (1. - smoothstep(-.2, .6, f.key)) * _VantorVehAnimeFormStrength / .35;
    vec3 surface = colour * mix(ground, vec3(1.), sky) * mix(vec3(1.), shade * 1.08, turnedAway);
    surface *= mix(1., mix(.82, .99, smoothstep(.5, .86, f.key)) - .07 * cut(dot(f.n, uCameraRight), .2), top);

    // Two slanted bands of light lie across the tops. They follow the panel only a little, or they would curl up in every hollow.
    float slant = dot(f.aside + f.n * .3, uCameraRight) + .3 * dot(f.aside, uCameraForward);
    float bands = cut(.16, abs(slant + .1)) + cut(.035, abs(slant - .17));
    float low = sky * (1. - top) * .2 * saturate(1. - height * 2.);
    float edge = 1. - f.toViewer;
    float share = gloss * (low + top * (.15 + .2 * edge * edge * edge + .2 * bands)) * (1. - .3 * _VantorMood.z);
    share += gloss * (_VantorMood.z + .5 * _VantorLookKind.y) * .3 * cut(edge, .8) * saturate(f.n.y * 2. + .3);
    share = mix(share, mix(.25, .75, smoothstep(.2, .9, f.key)) * (.4 + .6 * saturate(gloss)), line);

    vec2 overhead = overheadAt(f) * saturate(gloss);
    surface *= 1. - .09 * overhead.x * top;
    share *= 1. - .6 * overhead.x * (1. - line);

    if (kind == CHROME)
    {
        vec3 land = mix(vec3(.5, .48, .5), vec3(.06, .07, .1), smoothstep(-.6, 0., height));
        vec3 world = mix(land, mix(vec3(1.15), vec3(.5, .62, .8), saturate(height * 1.3)), sky);
        world *= mix(_VantorVehReflectDown.rgb, _VantorVehReflectUp.rgb, sky) / max(_VantorVehReflectTint.rgb, .05);
        surface = mix(surface, colour * mix(world, vec3(1.), b.x * .3), saturate(a.w));
    }

    // What paint mirrors takes on its colour; plain white would turn it chalky.
    vec3 lift = mix(vec3(.2, .3, .46), vec3(.3, .32, .24), smoothstep(.2, .6, max(colour.r, max(colour.g, colour.b))));
    vec3 tint = mix(min(sqrt(colour) * .75 + colour * .3 + lift, 1.12), vec3(1.), max(line * .7, .45 * _VantorMood.z * _VantorMood.z));

    // A cool colour under the sunset, or a warm one under the night, would go grey: each mirrors a violet instead.
    float cool = 2. * (colour.b - colour.r) * (1. - line);
    vec3 mirroredSky = mix(gleam(), vec3(1.15, .78, 1.05), _VantorLookKind.y * saturate(cool));
    mirroredSky = mix(mirroredSky, vec3(.8, .52, .66), _VantorMood.z * _VantorMood.z * saturate(-cool));
    vec3 shown = onStage(finished(surface, mirroredSky * tint, share).rgb, f, saturate(gloss));
    return vec4(mix(shown, (colour * .5 + .5) * vec3(1., .86, .58), overhead.y * haze.a * (.3 + .5 * edge)), 1.);
}

#endif

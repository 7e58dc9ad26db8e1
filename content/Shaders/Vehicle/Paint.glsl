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

// Sparkles that fade before they get smaller than a pixel. Close by each splits up, or they would lie on the bonnet like confetti.
float flakes(vec3 place, Facing f, float tiles, float density)
{
    vec3 cell = place * max(tiles, 1.) * 130.;
    float blur = length(fwidth(cell)), shown = saturate(1.6 - blur);
    cell *= exp2(clamp(ceil(-log2(2. * blur)), 0., 4.));
    return step(1. - .12 * density, fract(speck(cell) + f.toViewer * 3.)) * shown * saturate(f.key);
}

// Each line ends somewhere else, or a seam would run down the middle of the doors.
float brushMark(vec2 line) { return speck(vec3(line.x, line.y + speck(vec3(line.x, 0., 0.)), 0.)); }

// Woven carbon, forged carbon, brushed metal or grain, from 0 to 1; seen from far, their mean. All are drawn larger than life.
float weave(vec3 place, Facing f, float layer, float tiles, float flip)
{
    vec3 cell = place * tiles * (layer < .5 ? 3.4 : 6.), outwards = abs(cross(dFdx(place), dFdy(place)));
    float turn = flip * f.mirrored.x, blur = length(fwidth(cell));

    // Across the cloth or the lines, and along them: over the decks lengthwise, and level round the car.
    vec2 thread = outwards.y > max(outwards.x, outwards.z) ? cell.xz : vec2(cell.y, outwards.x > outwards.z ? cell.z : cell.x);
    float over = mod(floor(thread.x) + floor(thread.y), 2.), along = over > .5 ? fract(thread.x) : fract(thread.y);
    float woven = mix(.2 + .14 * turn, .7 - .14 * turn, over) + .3 * (.5 - abs(along - .5));
    float forged = abs(fract(speck(cell + .8 * sin(cell.yzx * 1.7)) + turn * .3) * 2. - 1.);
    float brushed = .6 * brushMark(thread * vec2(5., .04)) + .4 * brushMark(thread * vec2(1.7, .02));
    float value = layer < .5 ? woven : layer < 1.5 ? forged : layer < 2.5 ? brushed : .7;
    return mix(.6, value, saturate(layer < .5 ? 1.9 - 3. * blur : layer < 1.5 ? 1.4 - blur : 1.6 - 2. * blur));
}

// The paint's own colour at this pixel, before it is cut into tones.
vec3 pigment(vec3 colour, int kind, vec4 a, vec4 b, Facing f, vec3 place)
{
    float edge = 1. - f.toViewer, hot = smoothstep(.45, 1., f.key);
    if (kind == METALLIC)
    {
        // It flares up where it faces the light, and sinks where it turns away: softly on satin, in a glint on smooth paint.
        float flop = smoothstep(-.1, .9, f.key), glint = smoothstep(mix(.3, .78, a.z), 1., f.key);
        return colour * mix(.58, 1.1, flop) + (colour * .45 + .13) * a.y * glint + a.w * .5 * flakes(place, f, b.x, b.w);
    }
    if (kind == PEARL)
    {
        // A second colour lies over the first where one looks along the panel.
        vec3 sheen = pow(b.rgb, vec3(6.)) * mix(.5, 1., smoothstep(.02, .4, greyOf(colour)));

        // Violet would turn yellow paint to mustard: there the pearl is a rose. On blue it is pink and on violet blue, or it could not be seen.
        sheen = mix(sheen, vec3(1.1, .74, .42), saturate(2. * (min(colour.r, colour.g) - colour.b)));
        sheen = mix(sheen, vec3(1.15, .5, .95), saturate(1.5 * (min(colour.b, colour.g) - colour.r)));
        sheen = mix(sheen, vec3(.3, .85, 1.2), saturate(1.5 * (min(colour.r, colour.b) - colour.g)));
        float share = a.w * (.7 * smoothstep(.06, .8, edge) + .1 * hot);
        return mix(colour * (1. + .12 * hot), colour * .55 + sheen * .62, share) + b.w * .35 * flakes(place, f, 4., .6);
    }
    vec3 deep = mix(vec3(1.), colour * .5, saturate(a.w * edge * 1.6));
    if (kind == CANDY) return colour * (deep + .5 * hot + b.x * flakes(place, f, b.y, b.z));
    if (kind == COLOUR_SHIFT) return mix(colour, b.rgb, saturate(a.w) * smoothstep(.12, .7, edge));
    if (kind == MATTE) return mix(colour, vec3(greyOf(colour)), .1) * .94 + .025;
    if (kind == PATTERN)
    {
        vec3 patterned = (colour + b.z) * mix(b.w * .8, 1.2, weave(place, f, a.w, b.y, b.x));
        return patterned * (1. + a.y * (1.1 * smoothstep(.55, 1., f.key) - .35));
    }
    return colour;
}

// Two or three crisp tones of one colour, cut where the panel mirrors the horizon. Line is the light along the shoulder.
vec4 painted(vec3 colour, int kind, vec4 a, vec4 b, Facing f, vec3 place, float line)
{
    colour = pigment(colour, kind, a, b, f, place);
    float gloss = kind == MATTE ? b.w * .5 : kind == CANDY ? 1. + .3 * b.w : kind == PATTERN || kind == METALLIC ? saturate(a.z * 1.2) : 1.;

    // Shadows lean to red in warm colours and to blue in green ones, or both would turn olive.
    vec3 shade = mix(vec3(.62, .67, .79), vec3(.78, .56, .54), saturate(1.3 * (colour.r - colour.b)));
    shade = mix(shade, vec3(.52, .7, .74), saturate(6. * (colour.g - max(colour.r, colour.b)) - .4));

    // Red is dark to the eye as it is, so its shade must be deeper to be seen.
    shade *= 1. - .14 * saturate(2. * (colour.r - colour.g) - .6);

    // Height on the car has a say too: by the mirrored view alone the line would kink at every flare.
    // A bonnet that falls away from the eye would mirror the road; it is drawn under the sky all the same, or it would be one dull slab.
    float mirroredUp = mix(f.mirrored.y, max(f.mirrored.y, 0.), smoothstep(.8, .95, f.n.y));
    float height = mirroredUp * .75 + mix(clamp(f.above - .62, -.26, .2), .2, smoothstep(.5, .8, f.n.y)) * 1.1;
    float sky = mix(smoothstep(-.5, .5, height), cut(height, 0.), saturate(gloss));
    float top = mix(smoothstep(.3, .9, f.n.y), cut(f.n.y, .66), saturate(gloss));

    // The ground is darkest just under the horizon, and what faces the road is darker still.
    vec3 ground = shade * mix(1.14, .97, smoothstep(-.55, 0., height)) * mix(.66, 1., smoothstep(-.62, -.3, f.n.y));
    float turnedAway = (1. - smoothstep(-.2, .6, f.key)) * _VantorVehAnimeFormStrength / .35;
    vec3 surface = colour * mix(ground, vec3(1.), sky) * mix(vec3(1.), shade * 1.08, turnedAway);
    // A crease in a deck has one side in the light and one in the shade.
    float leaning = f.key - .73 * f.n.y, lit = cut(leaning, .26) * top, shaded = cut(-leaning, .14) * top;
    surface *= mix(1., mix(.82, .99, smoothstep(.5, .86, f.key)), top) * (1. - .2 * shaded);

    // Two slanted bands of light lie across the tops. They follow the panel only a little, or they would curl up in every hollow.
    float slant = dot(f.aside + f.n * .3, uCameraRight) + .3 * dot(f.aside, uCameraForward);
#ifdef _VEHICLE_STAGE
    slant += _VantorStageSkyYaw.z;
#endif
    float bands = cut(.16, abs(slant + .1)) + cut(.035, abs(slant - .17));

    // Dull paint has one wide soft pool in their place.
    surface += (1. - saturate(gloss)) * .09 * top * (1. - smoothstep(0., .75, abs(slant + .05)));

    // On white paint light can't be seen, so its tops are drawn in a cool shade, and the bands lie on them as darker ones.
    float bright = smoothstep(.5, .8, min(colour.r, min(colour.g, colour.b))) * top;
    surface *= mix(vec3(1.), vec3(.84, .88, .95), bright * (.15 + .6 * (1. - smoothstep(.6, 1., f.key)) + .8 * bands));
    float low = sky * (1. - top) * .2 * saturate(1. - height * 2.);
    float edge = 1. - f.toViewer, squared = edge * edge;

    // From behind the wheel a bonnet is seen at a flat angle: it mirrors the sky between the trees that it passes, and light lies along it.
    float skimmed = squared * squared * squared, ahead = cut(.06, abs(slant - .57)) + cut(.018, abs(slant - .45));
    float share = low + top * (.15 + .2 * edge * squared + skimmed * (.8 + 1.1 * ahead) + .2 * bands) + .25 * lit;
    share *= gloss * (1. - .3 * _VantorMood.z) * (1. - .8 * bright);
    share += gloss * (_VantorMood.z + .5 * _VantorLookKind.y) * .3 * cut(edge, .8) * saturate(f.n.y * 2. + .3);
    share += .4 * gloss * (1. - top) * cut(.045, abs(height - .3));
#ifdef _VEHICLE_STAGE
    // The far side of a ridge is seen edge-on and thinner than a pixel: it would break up into a row of bright dots.
    share *= mix(.3, 1., smoothstep(0., .1, f.toViewer));
#endif
    share = mix(share, mix(.25, .75, smoothstep(.2, .9, f.key)) * (.4 + .6 * saturate(gloss)), line);

    vec2 overhead = overheadAt(f) * saturate(gloss);
    surface *= 1. - (.09 + .3 * skimmed) * overhead.x * top;
    share *= 1. - .6 * overhead.x * (1. - line);

    if (kind == CHROME)
    {
        // A mirror: a white line along the horizon, black land under it, and a sky that deepens twice.
        vec3 land = mix(vec3(.62, .58, .6), vec3(.03, .04, .07), smoothstep(-.75, -.04, height));
        vec3 heaven = mix(mix(vec3(1.3), vec3(.42, .55, .76), smoothstep(.02, .3, height)), vec3(1.05), cut(height, .52) * .6);
        vec3 world = mix(land, heaven, sky);
        world *= mix(_VantorVehReflectDown.rgb, _VantorVehReflectUp.rgb, sky) / max(_VantorVehReflectTint.rgb, .05);
        surface = mix(surface, mix(colour, vec3(1.), .12) * mix(world, vec3(1.), b.x * .3), saturate(a.w));
        share *= 1.6;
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

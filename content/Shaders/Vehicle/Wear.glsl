// Dirt, scratches and rust, in flat patches. The mask says where a car gathers each, and the detail tile tears their edges.
#ifdef _VEHICLE_WEAR_ON

varying vec3 wearPlace;     // in the body's box
varying vec3 wearAmounts;
varying vec3 wearFacing;

#ifdef VERTEX
void placeWear()
{
    vec4 point = vec4(aPosition, 1.);
    wearPlace = vec3(dot(_WearToCar0, point), dot(_WearToCar1, point), dot(_WearToCar2, point));
    vec3 n = normalize(vec3(dot(_WearToCar0.xyz, aNormal), dot(_WearToCar1.xyz, aNormal), dot(_WearToCar2.xyz, aNormal)) * _WearCarSize.xyz);
    vec4 sides = max(vec4(-n.x, n.x, n.z, -n.z), 0.) + .001;
    sides *= sides / dot(sides, sides);
    vec3 upright = vec3(dot(sides, _DirtBySide), dot(sides, _ScratchesBySide), dot(sides, _RustBySide));
    wearAmounts = mix(upright, vec3(_DirtTop, _ScratchesTop, _RustTop), smoothstep(.45, .85, n.y));
    wearFacing = n;
}
#else
vec4 worn(vec4 clean, Facing f)
{
    vec3 metres = wearPlace * _WearCarSize.xyz, turned = abs(wearFacing);
    bool onTop = turned.y > max(turned.x, turned.z);
    vec2 chart = onTop ? metres.zx : vec2(turned.x > turned.z ? metres.z + 3.7 * sign(metres.x) : metres.x, metres.y);
    chart += fract(_WearPatternSeed * vec2(.371, .613)) * 2.;

    // The chart jumps between the sides, so the pixel's size is taken from the body.
    float pixel = length(fwidth(metres)), level = log2(pixel * 110. + 1e-4);
    vec4 detail = textureLod(_WearDetail, chart * vec2(.4, .6), level);
    vec3 gathers = texture(_WearMask, wearPlace.zy).rgb, present = min(wearAmounts * 12., 1.);
    float soft = .004 + pixel * 1.2;

    float rusting = wearAmounts.z * (.3 + .42 * gathers.b) + .1 * gathers.b + detail.b - 1.;
    vec3 rust = mix(vec3(.66, .33, .13), vec3(.3, .14, .09), smoothstep(-soft, soft, rusting - .09 + .2 * (detail.a - .5)));
    float rusted = smoothstep(-soft, soft, rusting) * present.z;

    // A scratch is one contour of a tile that is drawn out along the car, shown only here and there.
    float drawn = textureLod(_WearDetail, vec2(chart.x * .05, chart.y * 1.1 + chart.x * .13), 0.).g;
    float stroke = 1. - smoothstep(0., .012 + pixel * 1.5, abs(fract(drawn * 3.) - .5) / 3.);
    float scratched = stroke * smoothstep(0., .04, wearAmounts.y * (.2 + .35 * gathers.g) + 1. - detail.r - .92) * present.y;
    scratched *= saturate(1.1 - pixel * 25.);

    float soil = wearAmounts.x * (.35 + .95 * gathers.r) + (detail.r - .5) * .75 + (detail.a - .5) * .25;
    float film = wearAmounts.x * (.15 + .5 * wearAmounts.x);     // a neglected car has hardly any colour left

    // Mud is thrown at the sides. On top it would look like a camouflage.
    float mud = .3 * smoothstep(-soft, soft, soil - .42) + .4 * smoothstep(-soft, soft, soil - .74);
    float dirty = film + present.x * mud * (1. - .75 * smoothstep(.5, .85, f.n.y));

    float tone = mix(.7, 1.02, smoothstep(-.2, .6, f.key));
    vec4 colour = mix(clean, finished(vec3(.86, .87, .88) * tone, vec3(0.), 0.), .8 * scratched);
    colour = mix(colour, finished(rust * tone, vec3(0.), 0.), rusted);
    return mix(colour, finished(vec3(.5, .41, .3) * tone, vec3(0.), 0.), min(dirty, .92) * (1. - .6 * rusted));
}
#endif

#else
#define placeWear()
#define worn(clean, f) (clean)
#endif

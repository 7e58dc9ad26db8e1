# Rails, posts, signs and buildings: one colour, times the vertex colour, in three tones.
shader "Vantor/World/Solid"
tag KeepsShape always
tag VantorHeadlightFamily Exact
keywords WEATHERED
color _BaseColor 1 1 1 1
float _UnlitBlend 0
float _UnlitAtNight 0       # the same, but only as far as night has come: reflectors, and lamps that are off by day
float _LitWithLamps 0       # the same, while the street lamps burn
float _Underside .74        # the tone of faces that look down
float _Gleam 0              # bare metal mirrors the low sky, so a rail stays bright in the shade
float _Folds 0              # a guard rail's folded steel, drawn where its back is one flat face
float _Clears 0             # metres from the lens: what is nearer is left out, or a sign beside a hairpin would fill the picture
color _MossColor #5E7F4B
float _Moss .25
float _Bolts 0              # a sheet of concrete is held by bolts with plates, and has upright joints

#common
#include "Surface.glsl"

varying vec3 vColour;
varying float vFold;        // 0 at a rail's lower edge, 1 at its upper one
#ifdef WEATHERED
varying vec2 vCell;
#endif

#vertex
void main()
{
    placeSurface();
    float far = distance(vPoint.xz, uCameraPosition.xz);
    gl_Position = clipPoint(vPoint);

    // Moved behind the near plane it is cut away, wherever its triangles end. A lens on a bonnet, which is the one that sees nearer than
    // 25 cm, leaves nothing out: there people would lose their arms as the car brushes past.
    float clears = uCameraRange.x < .25 ? 0. : _Clears;
    gl_Position.z = mix(gl_Position.z, -2. * abs(gl_Position.w) - 1., saturate(4. * (clears - far)));
    vColour = _BaseColor.rgb * aColor.rgb;
    vFold = (aUv0.y - .56) / .44;
#ifdef WEATHERED
    vCell = aUv0.xy;
#endif
}

#fragment
void main()
{
    vec3 normal = normalize(gl_FrontFacing ? vNormal : -vNormal);
    float fromMiddle = vFold - .5, slope = saturate((abs(fromMiddle) - .07) * 25.) * saturate((.36 - abs(fromMiddle)) * 25.);
    normal.y += _Folds * sign(fromMiddle) * slope * saturate(1. - 20. * abs(normal.y));
    vec3 colour = vColour * mix(_Underside, 1., cut(normal.y, -.25));
#ifdef WEATHERED
    // Round a bend a sheet's stains follow it, or they would be drawn out to stripes.
    vec4 stains = noiseAt(_Bolts > 0. ? vCell * .125 : vec2(vPoint.x + vPoint.z, vPoint.y * .6) * .045);
    // It was built up in layers, each of its own tone and with a ledge that throws a thin shade.
    float layer = vPoint.y * .62 + stains.b * .5 + stains.a * .16, within = fract(layer);
    colour *= (.9 + .2 * fract(floor(layer) * .618)) * (1. - .2 * lineCover(within - .045, .045, fwidth(layer)));
    vec2 pixel = fwidth(vCell) + 1e-4, fromBolt = abs(fract(vCell) - .5), fromShade = abs(fract(vCell + vec2(-.02, .035)) - .5);
    float near = _Bolts * saturate(2. - 12. * max(pixel.x, pixel.y)), wide = max(pixel.x, pixel.y);
    colour *= 1. - .2 * near * lineCover(fract(vCell.x * .5) - .5, .008, pixel.x * .5);
    colour *= 1. - .35 * near * saturate((.075 - max(fromShade.x, fromShade.y)) / wide + .5);
    colour = mix(colour, vColour * 1.16, near * saturate((.07 - max(fromBolt.x, fromBolt.y)) / wide + .5));
    colour = mix(colour * (1. - .1 * cut(stains.g, .55)), _MossColor.rgb, .85 * cut(stains.r * .8 + stains.a * .2, .85 - _Moss));
#endif
    float unlit = max(_UnlitBlend, _UnlitAtNight * _VantorMood.z);
#ifdef VANTOR_STREET_LAMPS
    unlit = max(unlit, _LitWithLamps);
#endif
    colour = litShape(colour, normal);
    colour = mix(colour, max(colour, _VantorSky[3].rgb), _Gleam * (.4 + .6 * cut(normal.y, .15)) * (1. - vTunnel));
    outColor = vec4(throughAir(mix(colour, vColour, unlit), vAir), 1.);
}

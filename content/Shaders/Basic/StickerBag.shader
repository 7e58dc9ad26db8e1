# A sticker on its card in a clear bag, both layers at once. NO_FILM and NO_CARD leave one of them out.
shader "Vantor/StickerBag"
keywords NO_FILM NO_CARD
queue 3000
blend premultiplied
cull off
depthwrite off
texture _MainTex white
color _Paper #F6F1E4
color _Header #E8402F

#common
varying vec4 tint;
varying vec4 place;    // the sticker's corners in its texture
varying vec3 shape;    // the sticker's aspect, the bag's aspect, the kind of plastic
varying vec2 uv;
varying float sheen;

#vertex
void main()
{
    tint = aColor;
    uv = aUv0.xy;
    place = aUv1;
    shape = aUv2.xyz;
    vec3 world = worldPoint(aPosition);

    // On a shelf the glints follow the wrinkles and the eye; the canvas gives no normals.
    sheen = dot(aNormal, aNormal) > .5 ? 3. * aNormal.x + .35 * normalize(uCameraPosition - world).x : 0.;
    gl_Position = clipPoint(world);
}

#fragment
float inside(vec2 p, vec2 reach, float radius)
{
    vec2 q = abs(p) - reach + radius;
    float d = length(max(q, 0.)) + min(max(q.x, q.y), 0.) - radius;
    return clamp(.5 - d / max(fwidth(p.y), 1e-5), 0., 1.);
}

vec4 over(vec4 below, vec3 colour, float alpha) { return vec4(colour, 1.) * alpha + below * (1. - alpha); }

vec4 card(vec2 p, float halfWidth)
{
    vec3 colour = _Paper.rgb * (.9 + .1 * uv.y);
    vec2 room = vec2(2. * halfWidth - .18, .62);
    vec2 size = room.x / room.y > shape.x ? vec2(room.y * shape.x, room.y) : vec2(room.x, room.x / shape.x);

    // A dark field, since many stickers are white.
    vec2 onField = p - vec2(0., -.08);
    colour = mix(colour, vec3(.13, .2, .33), inside(onField, room * .5 + .025, .02));
    vec4 print = texture(_MainTex, mix(place.xy, place.zw, clamp(onField / size + .5, 0., 1.)));
    colour = mix(colour, print.rgb, print.a * inside(onField, size * .5, 0.));

    colour = mix(colour, _Header.rgb, inside(p - vec2(0., .4), vec2(1., .105), 0.));
    float stripes = step(.5, fract((p.x - p.y * .35) * 14.)) * inside(p - vec2(0., .335), vec2(halfWidth - .09, .016), 0.);
    colour = mix(colour, _Paper.rgb, stripes);
    return vec4(colour, 1.) * inside(p, vec2(halfWidth - .035, .465), .02);
}

vec4 film(vec4 below, vec2 p, float halfWidth)
{
    float bag = inside(p, vec2(halfWidth, .5), .025), seam = 1. - inside(p, vec2(halfWidth - .012, .488), .018);
    float along = p.x + p.y * (.55 - .3 * shape.z) + .018 * sin(p.y * 13. + shape.z * 2.) + sheen;
    float glint = inside(vec2(along + .12, p.y), vec2(.045, 1.), 0.) + inside(vec2(along + .02, p.y), vec2(.012, 1.), 0.);
    return over(below, vec3(.86, .95, 1.), bag * (.07 + .45 * seam + .17 * glint));
}

void main()
{
    vec2 p = (uv - .5) * vec2(shape.y, 1.);
    vec4 colour = vec4(0.);
#ifndef NO_CARD
    colour = card(p, shape.y * .5);
#endif
#ifndef NO_FILM
    colour = film(colour, p, shape.y * .5);
#endif
    float hangingSlot = inside(p - vec2(0., .412), vec2(.075, .016), .016);
    outColor = colour * (1. - hangingSlot) * vec4(tint.rgb * tint.a, tint.a);
}

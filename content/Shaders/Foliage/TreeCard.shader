# A tree as one painted card that faces the eye. Every corner stands at the card's centre and its normal holds its offset from there,
# then the shade. The colour is yaw (which may mirror the picture), brightness, coolness and the room before it; uv1 and uv2 colour leaves and bark;
# the bark's alpha is how steeply the card falls in the direction of its yaw, and so narrows.
shader "Vantor/Vegetation Card"
keywords VANTOR_IMPOSTOR_SILHOUETTE
queue 2450
cull off
coverage on
texture _Atlas Foliage/Atlases/Trees
vector _FadeRange 0 0 500 700
float _Sway .012

#common
#include "Leaves.glsl"

#vertex
void main()
{
    const float lampReach = 11.;
    vec3 foot = worldPoint(aPosition) - vec3(0., abs(aNormal.y), 0.), view = foot - uCameraPosition;

    // All face one place far behind the eye. So near ones hardly turn as one drives by, and crowns that touch don't cut across each other.
    vec3 facing = view + uCameraForward * 60., front = -normalize(vec3(facing.x, 0., facing.z));
    vec3 right = vec3(-front.z, 0., front.x) * (fract(aColor.r * 8.) > .5 ? -1. : 1.);
    float up = aNormal.y + abs(aNormal.y), top = step(0., aNormal.y);

    // Far trees sink into the painted woods of the slope behind them; bushes go as soon as they are a few pixels high.
    float grown = presence(_FadeRange, length(view)) * saturate(abs(aNormal.y) / length(view) * 520. - 2.);
    float sway = _Sway * aUv1.a * up * sin(uTime.x * 1.1 + foot.x * .13 + foot.z * .09);
    vec2 downhill = vec2(sin(aColor.r * 6.283), cos(aColor.r * 6.283));
    float lean = aUv2.a * dot(right.xz, downhill), across = aNormal.x * (1. - 1.2 * aUv2.a);
    vec3 corner = foot + (right * across + vec3(sway, up - lean * across, 0.)) * grown;
    gl_Position = clipPoint(corner);

    // A card is upright and as deep as it is far from the eye, whichever way the camera looks: in a bend neighbours and slopes would else
    // cover it all at once. On a bank that faces the eye a bush stands further out, or the ground would swallow it at the picture's sides.
    vec3 ray = corner - uCameraPosition;
    float away = length(view.xz), bank = saturate(3.5 * aUv2.a * dot(downhill, front.xz));
    float crown = mix(min(.04 * away, .3 * abs(aNormal.y)), .07 * away, bank) * saturate(2. - away / 35.);
    float curved = dot(ray, uCameraForward) / length(ray.xz) * (away - crown);

    // Right beside the eye broad crowns span too much of the picture to bend round it, and stay flat.
    float level = length(uCameraForward.xz) * (away - crown) + uCameraForward.y * ray.y;
    float deep = mix(level, curved, saturate(away / 10. - 1.));
#ifdef VANTOR_IMPOSTOR_SILHOUETTE
    // A little nearer than it stands, so that a steep slope does not cut a broad card across; less so close behind the forest's edge.
    deep *= 1. - min(.1, 5. * aColor.a / length(view));
#endif
    vec4 depth = clipPoint(uCameraPosition + uCameraForward * max(deep, .5));
    gl_Position.z = depth.z / depth.w * gl_Position.w;

    float warmth = (1. - aColor.b) * .16, shade = aNormal.z, relief = 0.;
#ifdef VANTOR_IMPOSTOR_SILHOUETTE
    // A grove's yaw looks down its slope. Near ones stand out from those behind them by dark feet, or a sunny hill would be one green.
    shade -= 2. + .26 * dot(downhill, normalize(_VantorKey.xz));
    relief = saturate(1.4 - length(view) / 250.);
#endif
    vec3 tint = mix(.84 - .1 * relief, 1.04, aColor.g) * vec3(1. + warmth, 1., 1. - warmth);
    shade += max(shade, 0.) * (.4 - top) - .08 * top + relief * (.5 - .7 * top);
    lightCard(aUv1.rgb * tint, aUv2.rgb, right, front, shade, length(view));
    vAir = airAt(foot + vec3(0., abs(aNormal.y), 0.));

    // Taken at either side of the card: a beam's edge then passes over a near crown, which would go dark all at once.
    vLamps = lampsOnLeaves(foot + right * across + vec3(0., 1.5, 0.) + front * 2., 0.);
    vPlace.w = 1.2 - up / lampReach;
}

#fragment
void main() { outColor = litLeaves(); }

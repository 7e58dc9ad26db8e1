# Paints the eyecatch: a band shoots in, the name lands on it and glints, and after frame 44 all of it leaves to the right.
# It is as wide as the widest picture of the game, or the band would be cut off before the edge.
shader "Vantor/Films/Eyecatch"
blend off
cull off
depthtest always
depthwrite off
texture _MainTex clear
vector _StillUv
float _Frame 0

#common
varying vec2 at;    // units from the middle, with the lean taken out of x

#vertex
void main()
{
    at = (aUv0.xy - .5) * vec2(1216., 400.);
    at.x -= at.y * .2126;
    gl_Position = vec4(aPosition.xy, 0., 1.);
}

#fragment
float arrived(float from, float frames) { return 1. - pow(1. - clamp((_Frame - from) / frames, 0., 1.), 3.); }

float gone(float from, float frames) { return pow(clamp((_Frame - from) / frames, 0., 1.), 3.); }

float strip(float y, float halfHeight, float halfWidth, float delay)
{
    float head = mix(-660., halfWidth, arrived(delay, 11.)) + 1300. * gone(44. + delay * .4, 11.);
    float tail = mix(-900., -halfWidth, arrived(delay + 2., 13.)) + 1300. * gone(44. + delay * .4, 11.);
    return clamp(min(halfHeight - abs(at.y - y), min(head - at.x, at.x - tail)) + .5, 0., 1.);
}

float letters(vec2 point)
{
    vec2 share = vec2(point.x + point.y * .2126, point.y) / vec2(920., 200.) + .5;
    return share == clamp(share, 0., 1.) ? textureLod(_MainTex, _StillUv.xy + share * _StillUv.zw, 0.).a : 0.;
}

void main()
{
    vec4 colour = vec4(at.y > 0. ? vec3(.07, .21, .31) : vec3(.03, .11, .2), 1.) * strip(0., 118., 480., 0.);
    colour = mix(colour, vec4(.35, .85, 1., 1.), strip(124., 4., 480., 2.) + strip(-124., 4., 480., 3.) + strip(152., 3., 260., 7.));
    colour = mix(colour, vec4(1., .63, .18, 1.), strip(-152., 8., 330., 6.));

    vec2 point = at + vec2(1100. * (1. - arrived(6., 13.) - gone(44., 10.)), 0.);
    float height = point.y / 130. + .5;
    vec3 chrome = height > .47 ? mix(vec3(.5, .84, .93), vec3(1.), (height - .47) * 2.4)
        : height > .41 ? vec3(.12, .34, .48) : mix(vec3(.59, .89, .94), vec3(1.), height * 2.6);
    chrome += step(abs(at.x - mix(-700., 700., clamp((_Frame - 17.) / 13., 0., 1.))), 46.);
    colour = mix(colour, vec4(.02, .05, .1, 1.), letters(point + vec2(-8., 8.)));
    outColor = mix(colour, vec4(min(chrome, 1.), 1.), letters(point));
}

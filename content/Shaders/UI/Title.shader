# Paints the title: two tail lamps streak by and pull the name in behind them, slice by slice. It locks with a flash, a glint
# crosses the chrome, and a star twinkles on the last letter.
shader "Vantor/Films/Title"
blend off
cull off
depthtest always
depthwrite off
texture _MainTex clear
vector _StillUv
float _Frame 0

#common
varying vec2 at;    // units from the middle

#vertex
void main()
{
    at = (aUv0.xy - .5) * vec2(1156., 428.);
    gl_Position = vec4(aPosition.xy, 0., 1.);
}

#fragment
const float Lean = .2126, Locked = 46.;

float during(float from, float frames) { return clamp((_Frame - from) / frames, 0., 1.); }

float arrived(float from, float frames) { return 1. - pow(1. - during(from, frames), 3.); }

vec4 over(vec4 below, vec3 colour, float cover) { return mix(below, vec4(colour, 1.), clamp(cover, 0., 1.)); }

vec4 weights(vec2 point)
{
    vec2 share = point / vec2(1060., 260.) + .5;
    return share == clamp(share, 0., 1.) ? textureLod(_MainTex, _StillUv.xy + share * _StillUv.zw, 0.) : vec4(0.);
}

// The sky above a horizon, and below it the sunset on the road.
vec3 chrome(vec2 point)
{
    float height = point.y / 155. + .46, horizon = .47 + .025 * sin(point.x * .013);
    vec3 sky = mix(vec3(.46, .82, .94), vec3(1.), smoothstep(horizon, .84, height));
    vec3 road = mix(vec3(1., .97, .9), vec3(1., .66, .5), smoothstep(.08, horizon - .06, height));
    vec3 land = mix(road, vec3(.2, .13, .38), smoothstep(horizon - .1, horizon - .085, height));
    return mix(land, sky, smoothstep(horizon - .006, horizon + .006, height));
}

// The trail of a lamp: it shoots in from the left and stays as a stripe between two places.
vec4 trail(vec4 below, vec3 colour, float y, float halfHeight, vec2 rest, float delay)
{
    float x = at.x - (at.y - y) * Lean, head = mix(-640., rest.y, arrived(delay, 26.)), tail = mix(-900., rest.x, arrived(delay + 14., 40.));
    float along = clamp(min(head - x, x - tail) + .5, 0., 1.) * smoothstep(tail, tail + 260., x);
    float heat = 1. - during(Locked, 30.), away = abs(at.y - y);
    below = over(below, colour, along * (.2 + .5 * heat) * (1. - smoothstep(halfHeight, halfHeight + 22., away)));
    return over(below, mix(colour, vec3(1.), heat * smoothstep(head - 160., head, x)), along * clamp(halfHeight - away + .5, 0., 1.));
}

void main()
{
    vec4 colour = trail(vec4(0.), vec3(1., .63, .18), -134., 7., vec2(-520., 440.), 0.);
    colour = trail(colour, vec3(1., .25, .25), -160., 4., vec2(-380., 330.), 4.);

    float slice = floor(at.y / 22.), lag = 8. + 14. * fract(sin(slice * 12.9898) * 437.585);
    float behind = 1. - arrived(lag, Locked - lag), landing = during(Locked, 22.);
    float swell = 1. + .018 * sin(landing * 3.1416) * (1. - landing) * 2.;
    vec2 point = (at + vec2(1200. * behind, 0.)) / swell;
    vec4 name = weights(point);

    float upright = at.x - at.y * Lean * 2., glintAt = mix(-700., 760., during(72., 36.));
    float glint = step(abs(upright - glintAt), 44.) + step(abs(upright - glintAt + 76.), 10.);
    float flash = step(Locked, _Frame) * (1. - arrived(Locked, 24.));
    vec3 paint = vec3(.016, .047, .1) + name.r * chrome(point) + name.b * vec3(.45, .92, .9)
        + name.g * mix(vec3(.5, .72, 1.), vec3(1.), name.g);
    paint += (name.r + name.g) * glint * .8 + flash * .9 + behind * vec3(1.6, .7, .3);
    colour = over(colour, min(paint, 1.), name.a);

    vec2 star = abs(at - vec2(452., 76.));
    float twinkle = sin(during(100., 40.) * 3.1416);
    colour *= smoothstep(-578., -520., at.x);    // a wide window would show the edge of the film
    outColor = over(colour, vec3(1.), step(.01, twinkle) * (8.5 * twinkle - sqrt(star.x) - sqrt(star.y)) * 1.5);
}

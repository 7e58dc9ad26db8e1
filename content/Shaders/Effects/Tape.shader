# Worn video tape behind curved glass: colour that trails its shape, wavering lines, a rolling band of noise.
shader "Hidden/Vantor/Mobile VHS"
cull off
texture _MainTex
float _Curvature .08

#common
varying vec2 uv;

#vertex
void main()
{
    uv = aUv0.xy;
    gl_Position = vec4(aPosition.xy, 0., 1.);
}

#fragment
const float Lines = 270.;

float grain(vec2 place) { return fract(sin(dot(place, vec2(12.9898, 78.233))) * 43758.5453); }
float brightness(vec3 colour) { return dot(colour, vec3(.30, .59, .11)); }

void main()
{
    // Scaled so that the corners stay in the picture.
    vec2 fromMiddle = uv * 2. - 1.;
    float outward = dot(fromMiddle, fromMiddle);
    vec2 place = .5 + .5 * fromMiddle * (1. + _Curvature * outward) / (1. + 2. * max(_Curvature, 0.));

    float line = floor(place.y * Lines), tick = mod(floor(uTime.y * 24.), 97.);
    float band = clamp(1. - abs(fract(place.y + uTime.y * .11) - .5) * 45., 0., 1.);
    place.x += (grain(vec2(line, tick)) - .5) * (.0012 + .012 * band);

    vec3 sharp = textureLod(_MainTex, place, 0.).rgb, trailing = textureLod(_MainTex, place - vec2(.007, 0.), 0.).rgb;
    vec3 colour = trailing + (brightness(sharp) - brightness(trailing)) * 1.15;
    colour = colour * vec3(.97, .93, .96) + vec3(.035, .025, .05);
    colour *= .95 + .05 * sin(place.y * Lines * 6.2832);
    colour += (grain(vec2(floor(place.x * 180.) + tick, line)) - .5) * (.04 + .14 * band);
    outColor = vec4(colour * (1. - .09 * outward * outward), 1.);
}

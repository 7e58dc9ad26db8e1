# The opening in a bumper round an exhaust pipe: a dark hole with a lip of light at its lower edge. uv0 spans its ellipse.
# It cuts through the stickers there, too.
shader "Vantor/Vehicle/Opening"
tag LaidOver Body
queue 2920
blend alpha
depthwrite off
float _GhostFade 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]

#common
#include "Shaders/Vehicle/Vehicle.glsl"
varying vec2 place;

#vertex
void main()
{
    place = aUv0.xy * 2. - 1.;
    vec3 point = placeAndLight(vec3(0.)), view = uCameraPosition - point;
    float far = length(view);
    gl_Position = clipPoint(point + view * min((.0015 + .0012 * far) / far, .5));
}

#fragment
void main()
{
    float out_ = length(place), soft = fwidth(out_) + .001;
    float lip = smoothstep(.84 - soft, .84, out_);
    vec3 colour = mix(vec3(.012, .012, .02), vec3(.16, .17, .2) * light, lip);
    outColor = vec4(colour + haze.rgb, 1. - smoothstep(1. - soft * 1.5, 1., out_));
    if (out_ > 1.) discard;
    dissolve();
}

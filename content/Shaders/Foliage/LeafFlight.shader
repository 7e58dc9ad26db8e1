# Dry leaves. They are launched by the game and flown here: drift, fall and sway from a clock, with a tumble of their own.
shader "Vantor/Foliage/Leaf Flight"
keywords VANTOR_LEAF_FLIGHT
queue 2442
cull off
coverage on
float _LeafClock 0
color _Tint #D9722E     # the tree's own; some leaves are yellower, some darker

#common
#include "Shaders/Lighting.glsl"
#include "Shaders/Cutout.glsl"

varying vec2 vCorner;
flat varying vec4 vColour;

#vertex
void main()
{
    vec3 centre = aUv1.xyz, velocity = aUv2.xyz;
    float age = _LeafClock - aUv1.w, phase = aUv2.w, lifetime = aUv3.x, flying = aUv3.z;
    vec3 shape = aPosition;
    float present = lifetime > 0. ? 1. : 0.;
#ifdef VANTOR_LEAF_FLIGHT
    if (flying > .5)
    {
        centre += velocity * age + vec3(.11666667 * (cos(phase) - cos(3. * age + phase)), -.5 * aUv3.y * age * age, 0.);
        present *= step(0., age) * saturate((lifetime - age) / aUv3.w) * saturate(age * 6.);
        // One that sails past the lens would be as large as a car.
        present *= saturate(distance(centre, uCameraPosition) * .5 - .8);

        // It tumbles about an axis that lies in its own plane.
        float turn = age * (2.6 + fract(phase * 1.7) * 2.4) + phase;
        vec3 axis = vec3(cos(phase), 0., sin(phase));
        shape = shape * cos(turn) + cross(axis, shape) * sin(turn) + axis * dot(axis, shape) * (1. - cos(turn));
    }
#endif
    vec3 point = worldPoint(centre + shape * present);
    float pick = fract(phase * 5.37 + aUv1.x * .31);
    vec3 leaf = _Tint.rgb * (pick < .45 ? vec3(1.06) : pick < .75 ? vec3(1.3, 1.22, .9) : vec3(.78, .7, .74));
    vec3 beams = headlightsAt(point, vec3(0.), 1., vec4(0.)), light = mix(_VantorTones[1].rgb, _VantorTones[2].rgb, fract(phase * 3.1) * .8);
    light += beams / (1. + beams.g * _VantorHeadlightShape.y);
#ifdef VANTOR_STREET_LAMPS
    light += _VantorStreetLight.rgb * streetPoolAt(point);
#endif
    vCorner = vec2(gl_VertexID & 1, (gl_VertexID >> 1) & 1) * 2. - 1.;
    vColour = vec4(throughAir(eatGreen(aColor.rgb * leaf) * sqrt(light), airAt(point)), 1.);
    gl_Position = present > 0. ? clipPoint(point) : vec4(0.);
}

#fragment
void main()
{
    // A pointed oval with a midrib.
    float along = vCorner.y * .95, width = .5 * (1. - along * along) * (1.1 - .3 * along);
    outColor = vec4(vColour.rgb * (abs(vCorner.x) < .06 ? .8 : 1.), coverOf(width, abs(vCorner.x)));
    if (outColor.a <= 0.) discard;
}

# A run's line on the model of its road. uv0: the share of the run, then 1 on a marker. uv1: the way in which a vertex moves out.
shader "Vantor/Run Analysis Line"
queue 3010
cull off
offset -2 -2
float _HalfWidth 0.00945
float _MarkerSize 0.011475
float _FocusStart 0
float _FocusEnd 1

#common
varying vec3 colour;
varying vec2 place;
varying vec3 point;

#vertex
void main()
{
    colour = aColor.rgb;
    place = aUv0.xy;
    point = worldPoint(aPosition + aUv1.xyz * mix(_HalfWidth, _MarkerSize * 1.4, aUv0.y));
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    // A marker's facets are told apart by their slant in the picture.
    vec3 normal = normalize(cross(dFdx(point), dFdy(point)) + 1e-20);
    float facet = dot(normal, uCameraUp * .8 - uCameraRight * .5) * sign(dot(normal, uCameraPosition - point));
    vec3 lit = mix(colour, mix(colour * (.85 + .4 * facet), vec3(1.), max(facet, 0.) * .6), place.y);
    float inFocus = step(_FocusStart - 1e-4, place.x) * step(place.x, _FocusEnd + 1e-4);
    outColor = vec4(mix(mix(vec3(.1, .18, .28), lit, .35), lit, inFocus), 1.);
}

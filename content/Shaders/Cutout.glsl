// The outline of a picture on a card. Samples smooth only the edges of triangles, so with several of them a shader says by its alpha how
// much of a pixel is covered; its manifest needs "coverage on".
#pragma keywords MULTISAMPLED

#ifdef FRAGMENT

// Where it is 0 there is nothing. Ask before the first discard.
float coverOf(float picture, float outline)
{
#ifdef MULTISAMPLED
    return clamp((picture - outline) / max(fwidth(picture - outline), 1e-4) + .5, 0., 1.);
#else
    return picture < outline ? 0. : 1.;
#endif
}

#endif

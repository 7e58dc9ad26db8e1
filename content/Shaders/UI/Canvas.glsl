// What every canvas shader begins with: the vertex colour and the first texture set, handed on as they are.
varying vec4 tint;
varying vec4 uv;

#ifdef VERTEX
void placeVertex()
{
    tint = aColor;
    uv = aUv0;
    gl_Position = clipPoint(worldPoint(aPosition));
}
#endif

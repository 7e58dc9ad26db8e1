/*
 * Describes the draw that fills the screen with a picture, and leaves the drawing to its caller.
 * Showing chooses how the source is sampled by switching keywords on one shared material, or turns
 * to ShowingAsOne when four stills are to be averaged. Both end in Covering, which fills in the
 * values and pairs them with the covering triangle. Material and property block are static and
 * written over by each call, so an item has to be drawn before the next one is asked for.
 */
namespace Vantor.Engine;

/// <summary>The one pass that brings the 3D picture to the screen, smoothing its edges where it has no samples to average.</summary>
internal static class ScreenPass
{
    /// <summary>
    /// These must match the names in the shader text below. Of the keywords SMOOTH_EDGES wins over
    /// STILL, and STILL over CRISP, by the order of the shader's branches; SCALED changes something
    /// only together with SMOOTH_EDGES.
    /// </summary>
    static readonly ShaderId picture = "_MainTex", screenSize = "_ScreenSize", scale = "_Scale", vignette = "_Vignette", smoothEdges = "SMOOTH_EDGES", scaled = "SCALED", crisp = "CRISP";
    static readonly ShaderId still = "STILL", second = "_Second", third = "_Third", fourth = "_Fourth", places12 = "_Places12", places34 = "_Places34";
    /// <summary>
    /// Used again for each draw, so a value stays until it is set anew. The pictures from a still
    /// view remain in it too, but the shader reads them only while STILL is on.
    /// </summary>
    static readonly PropertyBlock block = new();

    /// <summary>Covers whatever it is drawn into, for a shader that takes its positions as they are.</summary>
    public static readonly Mesh Triangle = CoveringTriangle();

    // On flat colours the brightness of four neighbours gives an edge's direction; mixing in the two along it takes the
    // stairs away. Plain fetches cost less than half of filtered reads in software, so only a scaled picture is filtered.
    static readonly Material plain = new(ShaderReader.Parse("Engine/ScreenPass.shader", """
        tag Broad always
        keywords SMOOTH_EDGES SCALED STILL CRISP
        cull off
        texture _MainTex
        texture _Second
        texture _Third
        texture _Fourth
        vector _Places12
        vector _Places34
        vector _ScreenSize
        vector _Scale
        float _Vignette 0
        #common
        varying vec2 uv;
        #ifdef STILL
        varying vec4 at12;
        varying vec4 at34;
        varying vec2 last;
        #endif
        #vertex
        void main()
        {
            uv = aUv0.xy;
        #ifdef STILL
            vec2 size = _ScreenSize.xy * _Scale.xy;
            last = size - .5;
            vec4 at = (uv * size).xyxy;
            at12 = at + _Places12;
            at34 = at + _Places34;
        #endif
            gl_Position = vec4(aPosition.xy, 0., 1.);
        }
        #fragment
        // A neighbour need not be filtered, which costs twice as much.
        vec3 near(ivec2 pixel)
        {
        #ifdef SCALED
            return texelFetch(_MainTex, ivec2((vec2(pixel) + .5) * _Scale.xy), 0).rgb;
        #else
            return texelFetch(_MainTex, pixel, 0).rgb;
        #endif
        }
        float brightness(vec3 colour) { return dot(colour, vec3(.30, .59, .11)); }
        void main()
        {
        #ifdef SMOOTH_EDGES
            // Of a pixel's neighbours two lie in its own block of four, and so are known from the slopes.
            ivec2 last = ivec2(_ScreenSize.xy) - 1, at = min(ivec2(gl_FragCoord.xy), last);
            vec2 odd = vec2(at & 1), outward = (2. * odd - 1.) * vec2(dFdx(odd.x), dFdy(odd.y));
            ivec2 beyond = clamp(at + ivec2(outward), ivec2(0), last);
        #ifdef SCALED
            vec3 colour = textureLod(_MainTex, uv, 0.).rgb;
        #else
            vec3 colour = near(at);
        #endif
            vec3 east = near(ivec2(beyond.x, at.y)), west = colour - outward.x * dFdx(colour);
            vec3 north = near(ivec2(at.x, beyond.y)), south = colour - outward.y * dFdy(colour);
            vec2 slope = abs(vec2(brightness(east - west), brightness(north - south)));
            float sum = slope.x + slope.y, upright = slope.x / (sum + 1e-4);
            // Diagonals have no long stairs, and would only be blurred.
            float share = clamp(sum * 10. - .3, 0., 1.) * (.26 + .8 * abs(upright - .5));
        #ifdef SCALED
            share *= .75;   // the filter has softened them a little
            // And it has softened all else, which is drawn out again.
            vec3 crisp = colour + (colour - .25 * (east + west + north + south)) * .6 * (1. - share * 1.6);
            colour = mix(crisp, mix(east + west, north + south, upright) * .5, share);
        #else
            colour = mix(colour, mix(east + west, north + south, upright) * .5, share);
        #endif
        #elif defined(STILL)
            // In each the pixel that looks nearest to here: even a small picture gives a sharp one.
            vec3 first = texelFetch(_MainTex, ivec2(min(at12.xy, last)), 0).rgb, second = texelFetch(_Second, ivec2(min(at12.zw, last)), 0).rgb;
            vec3 third = texelFetch(_Third, ivec2(min(at34.xy, last)), 0).rgb, fourth = texelFetch(_Fourth, ivec2(min(at34.zw, last)), 0).rgb;
            vec3 colour = .25 * (first + second + third + fourth);
        #elif defined(CRISP)
            // Along a curve through four pixels each way, of which the corners hardly count. A straight line between two would blur.
            vec2 size = _ScreenSize.xy * _Scale.xy, first = floor(uv * size - .5) + .5, f = uv * size - first;
            vec2 before = f * (f * (1. - .5 * f) - .5), beyond = f * f * (.5 * f - .5), between = 1. - before - beyond;
            vec2 left = (first - 1.) / size, right = (first + 2.) / size, middle = (first + f * (.5 + f * (2. - 1.5 * f)) / between) / size;
            vec4 sides = vec4(before * between.yx, beyond * between.yx);
            vec3 colour = textureLod(_MainTex, middle, 0.).rgb * between.x * between.y
                + textureLod(_MainTex, vec2(left.x, middle.y), 0.).rgb * sides.x + textureLod(_MainTex, vec2(middle.x, left.y), 0.).rgb * sides.y
                + textureLod(_MainTex, vec2(right.x, middle.y), 0.).rgb * sides.z + textureLod(_MainTex, vec2(middle.x, right.y), 0.).rgb * sides.w;
            colour = max(colour / (between.x * between.y + dot(sides, vec4(1.))), 0.);
        #else
            vec3 colour = textureLod(_MainTex, uv, 0.).rgb;
        #endif
            vec2 outwards = uv * 2. - 1.;
            outwards *= outwards;
            // Shadows lean to blue, or a bright sky would go grey.
            outColor = vec4(colour * (1. - _Vignette * dot(outwards, outwards * vec2(.75, 1.)) * vec3(1.1, .95, .65)), 1.);
        }
        """));

    /// <summary>
    /// With an effect the keywords are set all the same, but they belong to the built-in material
    /// and do not touch the effect's own.
    /// </summary>
    public static DrawItem Showing(Texture source, Material? effect, Smoothing smoothing)
    {
        // An effect reads one source, so the four pictures are averaged only without one.
        if (effect.OrNull() == null && StillView.IsPartOf(source))
            return ShowingAsOne([StillView.At(0), StillView.At(1), StillView.At(2), StillView.At(3)]);
        // Keywords stay on the material from one call to the next, so each path sets all four,
        // those that are off included.
        plain.SetKeyword(still, false);
        plain.SetKeyword(smoothEdges, smoothing == Smoothing.EdgePass);
        plain.SetKeyword(scaled, source.SizeOf(0) != Screen.Size);
        // At equal sizes each screen pixel falls on the middle of one source pixel, and the curve
        // would cost several reads for the same colour.
        plain.SetKeyword(crisp, smoothing == Smoothing.Multisample && source.SizeOf(0) != Screen.Size);
        return Covering(source, effect);
    }

    /// <summary>Four pictures of one view, each with the place within its pixels from where it was drawn.</summary>
    public static DrawItem ShowingAsOne(ReadOnlySpan<(RenderTexture Picture, Vector2 Place)> four)
    {
        // The shader asks for SMOOTH_EDGES first, so if that were left on from an earlier frame,
        // the other three pictures would not be read.
        plain.SetKeyword(still, true);
        plain.SetKeyword(smoothEdges, false);
        plain.SetKeyword(scaled, false);
        plain.SetKeyword(crisp, false);
        block.Set(second, four[1].Picture);
        block.Set(third, four[2].Picture);
        block.Set(fourth, four[3].Picture);
        // Two places share a vector: the first in xy, the second in zw. They count in pixels of
        // the pictures. On a picture half as wide as the screen, the middle of screen pixel 10
        // lies at 10.5 * .5 = 5.25; a place of .25 makes that 5.5 and reads pixel 5, one of .75
        // makes it 6 and reads pixel 6.
        block.Set(places12, new Vector4(four[0].Place, four[1].Place.X, four[1].Place.Y));
        block.Set(places34, new Vector4(four[2].Place, four[3].Place.X, four[3].Place.Y));
        // Size and scale come from the first picture alone, so all four must be equally large.
        return Covering(four[0].Picture, null);
    }

    static DrawItem Covering(Texture source, Material? effect)
    {
        block.Set(picture, source);
        block.Set(screenSize, (Vector2)Screen.Size);
        // The shader multiplies this by up to 1.75, which it reaches in the corners. A setting of
        // .4 arrives as .2 and takes .2 * 1.75 * .95, about a third, from the green there, and
        // nothing in the middle.
        block.Set(vignette, Graphics.Vignette / 2f);
        // Source pixels for each screen pixel. A picture 960 wide on a screen of 1920 gives .5, so
        // the shader finds screen pixel 101 at 101.5 * .5 = 50.75, which is source pixel 50. The
        // cast comes first to keep the fraction.
        block.Set(scale, (Vector2)source.SizeOf(0) / Screen.Size);
        return new DrawItem(Triangle, effect.OrNull() ?? plain, Matrix4x4.Identity) { Block = block };
    }

    // Positions are in clip space.
    static Mesh CoveringTriangle()
    {
        var builder = new MeshBuilder();
        int Corner(float u, float v) => builder.AddVertex(new Vector3(2 * u - 1, 2 * v - 1, 0), uv: new Vector2(u, v));
        // The corners lie at (-1, -1), (-1, 3) and (3, -1), so the long side just passes through
        // the screen's upper right corner (1, 1), where uv is (1, 1) as well. Over the visible
        // part uv thus runs from 0 to 1, and no inner edge cuts the blocks of four pixels from
        // which the shader takes its slopes.
        builder.AddTriangle(Corner(0, 0), Corner(0, 2), Corner(2, 0));
        return builder.ToMesh("Screen");
    }
}

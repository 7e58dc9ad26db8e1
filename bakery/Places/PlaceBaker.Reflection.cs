/*
 * Bakes a place's reflection as a cube map, with one ray a texel from a point above the origin.
 * BakeReflection puts the glowing and the charted patches in a tree of their own, CubeRay turns a
 * texel into a direction, and ToneOf gives the patch that is hit a single colour. ToneOf needs
 * MeanLight, so Bake must light the patches first.
 */
namespace Vantor.Bakery.Places;

sealed partial class PlaceBaker
{
    const int CubeSize = 96;
    const float CubeReach = 60f;

    static readonly Vector3 CubeCentre = new(0f, 0.9f, 0f);

    // What a car at the origin sees, one tone a patch. Alpha marks what shines.
    Texture BakeReflection()
    {
        List<Patch> seen = patches.FindAll(patch => patch.Kind == BakeKind.Glow || patch.HasChart);
        // One entry a triangle, in the order in which TreeOf gets the corners, so a hit's triangle
        // number finds its patch.
        Patch[] patchOf = [.. seen.SelectMany(patch => Enumerable.Repeat(patch, patch.Corners.Length / 3))];
        TriangleTree tree = TreeOf(seen.SelectMany(PositionsOf));
        var cube = Texture.Cube(CubeSize);
        Span<Color32> texels = cube.Edit<Color32>();
        for (int i = 0; i < texels.Length; i++)
        {
            Vector2 place = (new Vector2(i % CubeSize, i / CubeSize % CubeSize) + new Vector2(0.5f)) * (2f / CubeSize) - Vector2.One;
            bool hits = tree.Raycast(CubeCentre, CubeRay(i / (CubeSize * CubeSize), place.X, place.Y), CubeReach, out TriangleHit hit);
            texels[i] = hits ? ToneOf(patchOf[hit.Triangle]) : words.Place.air.WithAlpha(0f);
        }
        return cube;
    }

    Color ToneOf(Patch patch)
    {
        if (patch.Kind == BakeKind.Glow) return patch.Corners[0].Color.WithAlpha(1f);
        Vector3 light = Vector3.Zero;
        // Colours are squared before they are summed, and the root below undoes it.
        foreach ((int channel, Color color) in words.Place.lights.Index()) light += color.Rgb * color.Rgb * patch.MeanLight[channel];
        return new Color(patch.Corners[^1].Color.Rgb * Vector3.SquareRoot(light), 0f);
    }

    static Vector3 CubeRay(int face, float s, float t) => face switch
    {
        0 => new(1f, -t, -s),
        1 => new(-1f, -t, s),
        2 => new(s, 1f, t),
        3 => new(s, -1f, -t),
        4 => new(s, -t, 1f),
        _ => new(-s, -t, -1f),
    };
}

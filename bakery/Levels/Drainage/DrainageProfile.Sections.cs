/*
 * Lists the points of a channel's cross-section, with x running outward from the rim and y up.
 * BuildSection serves a preset at its own size, BuildApronSection an apron at given sizes; both
 * empty the caller's list first and add one face after another through AddFace. Faces must come in
 * order from the inner to the outer end, since normals and v follow from it.
 */
namespace Vantor.Bakery.Levels;

/// <summary>A point of a channel's outline: v is the length of outline before it, and cavity how deep in the hollow it lies.</summary>
public readonly record struct SectionVertex(Vector2 position, Vector2 normal, float v, float cavity, bool joinsPrevious);

public sealed partial class DrainageProfile
{
    /// <exception cref="InvalidOperationException">The preset has a <see cref="Problem"/>.</exception>
    public void BuildSection(List<SectionVertex> output)
    {
        output.Clear();
        if (Problem() is { } problem) throw new InvalidOperationException($"Drainage profile {Name}: {problem}");
        if (family == DrainageFamily.Covered) AddFace(output, (0f, 0f, 0f), (OuterWidth, 0f, 0f));
        else if (IsShallow) AddShallow(output, Vector2.Zero, OwnDims);
        else AddOpen(output);
    }

    public static void BuildApronSection(List<SectionVertex> output, in ApronDims d)
    {
        output.Clear();
        // This face ends where the next begins, with the same cavity of 0.01, so the shading has
        // no step.
        AddFace(output, (0f, 0f, 0f), (d.entryX, -d.entryY, 0.01f));
        AddShallow(output, new Vector2(d.entryX, -d.entryY), d, startCavity: 0.01f);
    }

    ApronDims OwnDims => new(OuterWidth, 0f, 0f, stripWidth, lowDepth, curbTopHeight, curbWidth, buriedDepth, stainWidth);

    void AddOpen(List<SectionVertex> output)
    {
        float ledge = wallTopThickness, corner = ledge + (topClearWidth - bottomClearWidth) / 2f, width = OuterWidth;
        AddFace(output, (0f, 0f, 0f), (ledge, 0f, 0f));
        AddFace(output, (ledge, 0f, 0.05f), (corner, -clearDepth, 0.6f));
        AddFace(output, (corner, -clearDepth, 0.7f), (width - corner, -clearDepth, 0.7f));
        AddFace(output, (width - corner, -clearDepth, 0.6f), (width - ledge, 0f, 0.05f));
        AddFace(output, (width - ledge, 0f, 0f), (width, 0f, 0f));
    }

    static void AddShallow(List<SectionVertex> output, Vector2 start, in ApronDims d, float startCavity = 0f)
    {
        // The stain point lies on the straight slope, so it bends only the cavity, not the shape.
        // From x 0 with a strip of 0.5 and a stain of 0.1, clean is 0.8 and the point sits at x
        // 0.4.
        float clean = Maths.Clamp01(1f - d.stain / MathF.Max(d.strip - start.X, 1e-4f));
        Vector2 stain = Vector2.Lerp(start, new Vector2(d.strip, -d.low), clean);
        AddFace(output, (start.X, start.Y, startCavity), (stain.X, stain.Y, 0.05f), (d.strip, -d.low, 0.75f));
        AddFace(output, (d.strip, -d.low, 0.7f), (d.strip, d.curbTop, 0.1f));
        AddFace(output, (d.strip, d.curbTop, 0f), (d.width, d.curbTop, 0f));
    }

    static void AddFace(List<SectionVertex> output, params ReadOnlySpan<(float X, float Y, float Cavity)> points)
    {
        // The normal is the left-hand side of the line from first to last point: up for a flat
        // face, towards the road for a rising curb.
        Vector2 normal = new Vector2(points[0].Y - points[^1].Y, points[^1].X - points[0].X).NormalizedOr(Vector2.UnitY);
        for (int i = 0; i < points.Length; i++)
        {
            var position = new Vector2(points[i].X, points[i].Y);
            float v = output.Count == 0 ? 0f : output[^1].v + Vector2.Distance(output[^1].position, position);
            output.Add(new SectionVertex(position, normal, v, points[i].Cavity, joinsPrevious: i > 0));
        }
    }
}

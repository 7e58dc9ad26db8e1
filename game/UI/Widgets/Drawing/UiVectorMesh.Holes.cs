/*
 * Fills a rectangle with a flat colour while leaving chamfered holes see-through.
 * AddRectMinusHoles first splits the rectangle into plain pieces around the holes' full bounds,
 * then paints the small triangles that each hole's cut corners give back. HoleContains tests a
 * point against that same shape. The split works in static lists that every call shares, so calls
 * must not overlap.
 */
namespace Vantor.UI.Widgets;

public static partial class UiVectorMesh
{
    /// <summary>
    /// Cuts up to this size count as square, both when drawing and in HoleContains, so the two
    /// agree.
    /// </summary>
    const float SmallestCut = 0.5f;

    static readonly List<Rect> PieceScratch = [], PieceSwap = [];

    /// <summary>A see-through rectangle with cut corners. Its age in seconds is for graphics that animate its frame.</summary>
    public record struct Hole(Rect Rect, float Cut, float Age = 0f);

    public static void AddRectMinusHoles(UiMesh vh, Rect outer, IReadOnlyList<Hole> holes, Color color)
    {
        SplitAroundHoles(outer, holes, PieceScratch);
        foreach (var piece in PieceScratch)
            AddRect(vh, piece, color);
        for (int i = 0; i < holes?.Count; i++)
            AddCornerWedges(vh, holes[i], color);
    }

    /// <summary>Fills the list with rectangles that cover the outer one but for the holes.</summary>
    public static void SplitAroundHoles(Rect outer, IReadOnlyList<Hole> holes, List<Rect> result)
    {
        // Each hole is taken from what the earlier ones left, so holes may overlap. Null holes
        // leave the outer rectangle whole.
        result.Clear();
        result.Add(outer);
        for (int i = 0; i < holes?.Count; i++)
        {
            PieceSwap.Clear();
            foreach (var piece in result)
                Subtract(piece, holes[i].Rect, PieceSwap);
            result.Clear();
            result.AddRange(PieceSwap);
        }
    }

    /// <summary>Appends the parts of the piece above, below, left and right of the hole.</summary>
    public static void Subtract(Rect piece, Rect hole, List<Rect> result)
    {
        if (!piece.Overlaps(hole))
        {
            result.Add(piece);
            return;
        }
        // The strips above and below take the full width, and the sides only the height between,
        // so no parts overlap. A 10 by 10 piece with a hole from 4 to 6 both ways gives 40 + 40 +
        // 8 + 8 = 96.
        float low = Math.Max(piece.YMin, hole.YMin), high = Math.Min(piece.YMax, hole.YMax);
        AddPart(piece.XMin, hole.YMax, piece.XMax, piece.YMax);
        AddPart(piece.XMin, piece.YMin, piece.XMax, hole.YMin);
        AddPart(piece.XMin, low, hole.XMin, high);
        AddPart(hole.XMax, low, piece.XMax, high);

        void AddPart(float xMin, float yMin, float xMax, float yMax)
        {
            // Where the hole reaches the piece's edge or beyond, the strip has no size and is
            // dropped.
            if (xMax > xMin && yMax > yMin) result.Add(Rect.FromMinMax(xMin, yMin, xMax, yMax));
        }
    }

    public static void AddCornerWedges(UiMesh vh, in Hole hole, Color color)
    {
        float cut = ClampCut(hole);
        if (cut <= SmallestCut) return;
        var r = hole.Rect;
        Span<Vector2> outline = stackalloc Vector2[8];
        ChamferedRect(r, cut, outline);
        AddTriangle(vh, r.Min, outline[7], outline[0], color);
        AddTriangle(vh, new Vector2(r.XMax, r.YMin), outline[1], outline[2], color);
        AddTriangle(vh, r.Max, outline[3], outline[4], color);
        AddTriangle(vh, new Vector2(r.XMin, r.YMax), outline[5], outline[6], color);
    }

    /// <summary>
    /// At most half the shorter side: a 40 by 20 hole with a cut of 15 gets 10.
    /// </summary>
    public static float ClampCut(in Hole hole) => hole.Cut < 0f ? 0f : Math.Min(hole.Cut, Math.Min(hole.Rect.Width, hole.Rect.Height) / 2f);

    public static bool HoleContains(in Hole hole, Vector2 p)
    {
        if (!hole.Rect.Contains(p)) return false;
        float cut = ClampCut(hole);
        // Distances to the nearest upright and level sides. With a cut of 10, a point 3 and 4 deep
        // sums to 7 and lies in the painted corner.
        var depth = Vector2.Min(p - hole.Rect.Min, hole.Rect.Max - p);
        return cut <= SmallestCut || cut <= depth.X + depth.Y;
    }
}

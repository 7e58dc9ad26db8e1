/*
 * Builds the gutter mesh for the part of a frontage between a0 and a1. BuildGutter cuts the gutter
 * into pieces between side road mouths, GutterRun lays rows along a piece, and CornerRow carries
 * its ends round into the side road. A row is known by the index of its first vertex, which
 * GutterRow returns and Link takes.
 */
namespace Vantor.Bakery.Levels;

// The dished gutter along a street, which turns the corners into its side roads.
public sealed partial class FrontageMesher
{
    /// <summary>
    /// OuterLip is an offset in vertices from the first of a row, so it depends on how AddSection
    /// lays a row out.
    /// </summary>
    const int NoMouth = -1, SectionPoints = 3, OuterLip = 3;

    static ReadOnlySpan<float> GutterCavity => [0f, 0.25f, 0f];

    void BuildGutter(float a0, float a1)
    {
        if (f.gutter <= 0f) return;
        Last.firstGutterVertex = builder.VertexCount;
        for (int k = 0; k < FrontageSpans.GutterPieces(f); k++)
        {
            FrontageSpans.GutterPiece(f, k, out float start, out float end);
            // Piece k lies between these two mouths: with firstMouth 4, piece 1 has mouth 4 before
            // it and 5 after.
            int before = f.firstMouth + k - 1, after = before + 1;
            (start, end) = (start + sliceShift, end + sliceShift);
            // Tested before the ends are clamped, which would hide where they really lie. A start
            // exactly at a1 is left to the slice that begins there, and an end exactly at a0 to
            // the one that ends there, so no corner is built twice.
            bool startsAtCorner = k > 0 && FrontageSpans.Mouths[before].ahead > f.start && start >= a0 && start < a1;
            bool endsAtCorner = k < f.mouthCount && FrontageSpans.Mouths[after].behind < f.end && end > a0 && end <= a1;
            (start, end) = (MathF.Max(start, a0), MathF.Min(end, a1));
            // Equal ends still pass, since such a run may have a corner to build.
            if (end >= start) GutterRun(start, end, startsAtCorner ? before : NoMouth, endsAtCorner ? after : NoMouth);
        }
    }

    /// <summary>A run that is too short to be seen keeps only its corners.</summary>
    void GutterRun(float a0, float a1, int startMouth, int endMouth)
    {
        List<float> rows = EdgeRows(a0, a1, float.MaxValue);
        for (int k = 0, previous = 0; k < rows.Count; k++)
        {
            var (mouth, edge) = k == 0 ? (startMouth, 1) : (k == rows.Count - 1 ? endMouth : NoMouth, -1);
            int row = CornerRow(mouth, edge, At(rows[k]));
            if (k > 0 && a1 - a0 >= 0.05f) Link(previous, row);
            previous = row;
            Last.gutterRows++;
        }
    }

    int GutterRow(Vector3 point, Vector3 outward, float along, float widening = 1f)
    {
        float width = f.gutter * widening, lift = style.gutterLift;
        ReadOnlySpan<Vector2> section =
            [new(0f, lift), new(width * Maths.Clamp01(style.gutterLowLine), lift - style.gutterDish), new(width, lift)];
        int first = GutterSweep.AddSection(section, GutterCavity, style.gutterJoint, point, outward, along, builder);
        while (builder.Colors.Count < builder.VertexCount) builder.Colors.Add(Color32.White);
        return first;
    }

    void Link(int prev, int first)
    {
        GutterSweep.Link(prev, first, SectionPoints, builder, Gutter);
        Last.MeasureBack.AddRange(builder.Positions[prev + OuterLip], builder.Positions[first + OuterLip]);
    }

    /// <summary>A mitred row with the gutter's return hanging off it; a plain row where the gutter does not wrap round a mouth.</summary>
    int CornerRow(int mouthIndex, int edge, in Edge e)
    {
        // NoMouth gives a default mouth, whose return length of 0 leads to the plain row.
        FrontageSpans.Mouth mouth = FrontageSpans.Mouths.ElementAtOrDefault(mouthIndex);
        float length = edge > 0 ? mouth.returnAhead : mouth.returnBehind;
        if (mouth.join != FrontageSpans.JoinWrap || length <= 0f) return GutterRow(e.point, e.outward, e.along);

        JunctionSpans.Span road = JunctionSpans.All[mouth.span];
        Vector3 corr = JunctionSpans.Correction(road, Sides.Index(edge), e.point), last = e.point;
        Vector3 start = FrontageSpans.ReturnPoint(road, edge, 0f, corr, out Vector3 outward);
        Last.cornerGap = MathF.Max(Last.cornerGap, Vector3.Distance(start, e.point));
        int corner = GutterRow(e.point, FrontageSpans.Mitre(e.outward, outward, out float widening), e.along, widening);

        List<float> rows = [];
        FrontageSpans.ReturnRows(road, length, rows);
        var (previous, walked) = (corner, 0f);
        // The first row is the corner, already laid above.
        foreach (float t in rows.Skip(1))
        {
            Vector3 point = FrontageSpans.ReturnPoint(road, edge, t, corr, out outward);
            walked += Vector3.Distance(last, point);
            // Counts away from the corner, against the run: from 30, after 2 m, an ahead edge has
            // 28 and a behind edge 32.
            int row = GutterRow(point, outward, e.along - walked * edge);
            Link(previous, row);
            (previous, last) = (row, point);
        }
        // The corner is left out, as GutterRun counts it.
        Last.gutterRows += rows.Count - 1;
        Last.returnRows += rows.Count - 1;
        Last.returnMetres += walked;
        return corner;
    }
}

namespace Vantor.Bakery.Levels;

// Paint is thin geometry just above the asphalt. Soft strips are twice as wide, and dashes twice as long, as what they show,
// so that the material can draw their edges without flicker at any distance.
public sealed partial class RoadSurfaceMesher
{
    public const float Lift = 0.008f;

    /// <summary>The profile value of an edge that the material leaves as it is.</summary>
    public const float HardAxis = -1f;

    /// <summary>The longest step between the rows of a dash.</summary>
    public const float SmallStep = 0.75f;

    /// <summary>Which of the paint material's colours a vertex takes.</summary>
    public enum Slot { OuterLine, CenterLine, Coloured, LaneLine, AntiSkid, OutsideGuide, DecelBar, ApproachDot }

    /// <summary>From where to where across the road a strip reaches at a station.</summary>
    public delegate Vector2 Lateral(in Station s);

    readonly List<float> Cuts = new(64);
    readonly List<Vector2> DashPieces = new(4);

    void PaintVertex(Vector3 p, Vector3 n, Vector2 profile, Slot slot, float wear, float alpha)
    {
        Vector4 firstSlots = default, lastSlots = default;
        if ((int)slot < 4) firstSlots[(int)slot] = 1f;
        else lastSlots[(int)slot - 4] = 1f;
        AddVertex(p + n * Lift, n, profile, new Vector2(wear, alpha), firstSlots, lastSlots);
    }

    /// <summary>Paints along the road from a0 to a1. With a positive half length the strip is (part of) a dash with soft ends.</summary>
    void Strip(List<int> tris, float a0, float a1, Lateral lateral, bool softAcross, float dashCenter, float dashHalf, Slot slot,
        float wear, Func<float, float> alpha = null)
    {
        if (a1 - a0 < 0.001f) return;
        CutRows(a0, a1, dense: dashHalf > 0f);

        int previousRow = 0, previousCount = 0;
        foreach (float along in Cuts)
        {
            Station s = At(along);
            float profileAlong = dashHalf > 0f ? 0.5f + (along - dashCenter) / (4f * dashHalf) : HardAxis;
            int row = builder.VertexCount;
            foreach (var (x, profile) in softAcross ? SoftRow(lateral(s)) : HardRow(s, lateral(s)))
                PaintVertex(Surface(s, x), s.normal, new Vector2(profile, profileAlong), slot, s.wear * wear, alpha?.Invoke(along) ?? 1f);

            int count = builder.VertexCount - row;
            for (int k = 0; count == previousCount && k < count - 1; k++)
                Quad(tris, previousRow + k, previousRow + k + 1, row + k, row + k + 1);
            (previousRow, previousCount) = (row, count);
        }
    }

    static (float x, float profile)[] SoftRow(Vector2 band)
    {
        float middle = (band.X + band.Y) / 2f, width = band.Y - band.X;
        return [(middle - width, 0f), (middle + width, 1f)];
    }

    /// <summary>A wide strip folds where the asphalt does.</summary>
    (float x, float profile)[] HardRow(in Station s, Vector2 band) =>
        [.. ColumnsOf(s).Where(x => x > band.X + 0.01f && x < band.Y - 0.01f).Prepend(band.X).Append(band.Y).Select(x => (x, HardAxis))];

    void CutRows(float a0, float a1, bool dense)
    {
        Cuts.Clear();
        Cuts.Add(a0);
        foreach (float along in Folds.Where(along => along > a0 + 0.0001f && along < a1 - 0.0001f).Append(a1))
        {
            if (dense) Dense(Cuts[^1], along);
            Cuts.Add(along);
        }
    }

    void Dense(float from, float to)
    {
        int between = Maths.FloorToInt((to - from) / SmallStep);
        for (int i = 1; i <= between; i++) Cuts.Add(from + i * (to - from) / (between + 1));
    }

    /// <summary>Dashes keep one rhythm for the whole level; each is painted whole by the sector that holds its middle.</summary>
    void Dashes(float lo, float hi, float length, float gap, Lateral lateral, Slot slot, float wear, Func<float, float> alpha = null)
    {
        float half = length / 2f, period = MathF.Max(gap, 0f) + length;
        if (period <= 0f) return;
        for (int k = Maths.FloorToInt((lo - length) / period); k <= Maths.CeilToInt((hi + length) / period); k++)
        {
            float middle = k * period;
            if (middle < sectorStart || middle >= sectorEnd || MathF.Min(hi, middle + half) <= MathF.Max(lo, middle - half)) continue;
            var dash = new Vector2(MathF.Max(lo, middle - length), MathF.Min(hi, middle + length));
            if (dash.Y - dash.X < 0.01f) continue;

            DashPieces.Clear();
            DashPieces.Add(dash);
            CutCrossings(DashPieces);
            foreach (Vector2 piece in DashPieces)
                Strip(Paint, piece.X, piece.Y, lateral, softAcross: true, middle, half, slot, wear, alpha);
        }
    }
}

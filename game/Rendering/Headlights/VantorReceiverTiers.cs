namespace Vantor.Rendering;

/// <summary>Whether a surface takes the headlights at every pixel or only at its vertices.</summary>
public enum ReceiverClass : byte { Untiered, CriticalExact, ApproxVertex }

/// <summary>Says how a material takes the headlights and which beams reach an object, and counts such draws for developers.</summary>
public static class VantorReceiverTiers
{
    public const string FamilyTag = "VantorHeadlightFamily", RoadFloorTag = "VantorHeadlightRoadFloor";
    public const string NoneKeyword = "VANTOR_HEADLIGHT_CUSTOM_NONE", MaskProperty = "_VantorBeamMask";
    public const int MaxMask = 16;

    /// <summary>For each class the draws that a beam reaches, then those that none does.</summary>
    static readonly int[] drawCounts = new int[6], drawCountsPrevious = new int[6];
    static readonly int[] maskHistogram = new int[MaxMask], maskHistogramPrevious = new int[MaxMask];
    static int countFrame = -1;

    public static ReceiverClass ClassOf(Material material) => material?.Tag(FamilyTag) switch
    {
        "Road" or "Wall" or "Exact" => ReceiverClass.CriticalExact,
        "Vertex" => ReceiverClass.ApproxVertex,
        _ => ReceiverClass.Untiered,
    };

    public static bool UsesRoadFloor(Material material) => material?.Tag(RoadFloorTag) == "On";

    /// <summary>A bit for each published beam that can reach the box.</summary>
    public static uint BeamMask(in Bounds bounds)
    {
        uint mask = 0;
        for (int i = 0; i < VantorHeadlightManager.BeamCount; i++)
        {
            if (Reaches(VantorHeadlightManager.BeamAt(i), bounds)) mask |= 1u << i;
        }
        return mask;
    }

    public static void ResetCounts()
    {
        Array.Clear(drawCounts);
        Array.Clear(maskHistogram);
    }

    public static void CountDraw(ReceiverClass receiver, uint mask)
    {
        if (countFrame != Time.FrameCount)
        {
            drawCounts.CopyTo(drawCountsPrevious, 0);
            maskHistogram.CopyTo(maskHistogramPrevious, 0);
            ResetCounts();
            countFrame = Time.FrameCount;
        }
        drawCounts[(int)receiver * 2 + (mask == 0 ? 1 : 0)]++;
        if (receiver == ReceiverClass.CriticalExact) maskHistogram[mask % MaxMask]++;
    }

    public static string Describe(bool currentFrame)
    {
        var (draws, masks) = currentFrame ? (drawCounts, maskHistogram) : (drawCountsPrevious, maskHistogramPrevious);
        var lit = Enumerable.Range(1, MaxMask - 1).Where(mask => masks[mask] > 0).Select(mask => $" {MaskWord(mask)}={masks[mask]}");
        return $"receiver draws {(currentFrame ? "this" : "last")} frame (lit / none):"
            + $"\n  CRITICAL_EXACT (per-pixel, every masked beam identical): {draws[2]} / {draws[3]}"
            + $"\n  APPROX_VERTEX: {draws[4]} / {draws[5]}"
            + $"\n  exact beam masks (mask=draws):{string.Concat(lit.DefaultIfEmpty(" (none lit)"))}";
    }

    public static string MaskWord(int mask) => string.Concat("ABCD".Where((_, bit) => (mask >> bit & 1) != 0).DefaultIfEmpty('-'));

    static bool Reaches(in VantorHeadlightManager.Beam beam, in Bounds bounds)
    {
        if (bounds.SqrDistance(beam.position) >= beam.range * beam.range) return false;
        if (beam.cosOuter <= 0.0001f) return true;

        // A cone touches a sphere when, with its tip drawn back far enough, it holds the sphere's middle.
        Vector3 fromTip = bounds.Center - beam.position + beam.axis * (bounds.Extents.Length() / Math.Max(beam.sinOuter, 0.0001f));
        float along = Vector3.Dot(beam.axis, fromTip);
        return along > 0 && along >= beam.cosOuter * fromTip.Length();
    }
}

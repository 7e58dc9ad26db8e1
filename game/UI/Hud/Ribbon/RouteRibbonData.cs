/*
 * Stores a ribbon's line as points that each carry the progress at which they lie, and samples it
 * by that progress. EvaluatePosition and EvaluateTangent both ask FindSegment for the pair of
 * points around a progress, then blend or subtract the two. The search halves the range, so Points
 * must be in rising order of SourceProgress01.
 */
namespace Vantor.UI.Hud;

public readonly record struct RibbonPoint(Vector2 Position, float SourceProgress01);

public enum RibbonCornerType { Straight, Light, Medium, Sharp, Hairpin }

/// <param name="Direction">-1 bends left, 1 right.</param>
public readonly record struct RibbonSection(
    RibbonCornerType Type, int Direction, float SourceStartProgress, float SourceEndProgress, float Severity, float WorldLength);

/// <summary>The line of a ribbon, from its bottom (fraction 0) to its top (1), measured from the middle of its rect.</summary>
public sealed class RouteRibbonData
{
    public RibbonPoint[] Points = [];
    public RibbonSection[] Sections = [];
    public (float Start, float End)[] Tunnels = [], Zones = [];

    /// <summary>For each zone: -1 ungraded, 0 missed, 1 close, 2 good, 3 great.</summary>
    public int[] ZoneGrades = [];
    public float TotalLength;

    public Vector2 EvaluatePosition(float progress01)
    {
        if (Points.Length < 2) return Points.Length == 0 ? Vector2.Zero : Points[0].Position;
        int index = FindSegment(progress01, out float t);
        return Vector2.Lerp(Points[index].Position, Points[index + 1].Position, t);
    }

    public Vector2 EvaluateTangent(float progress01)
    {
        if (Points.Length < 2) return Vector2.Up;
        int index = FindSegment(progress01, out _);
        Vector2 step = Points[index + 1].Position - Points[index].Position;
        // Points less than 0.01 apart (squared, 1e-4) give no dependable direction, so Up stands
        // in.
        return step.LengthSquared() > 1e-4f ? step.Normalized() : Vector2.Up;
    }

    public int FindSegment(float progress01, out float t)
    {
        t = 0f;
        if (Points.Length < 2) return 0;
        (int low, int high) = (0, Points.Length - 2);
        while (low < high)
        {
            int middle = (low + high) / 2;
            // With points at 0, 0.4 and 1, progress 0.4 picks segment 0 with t = 1: a shared point
            // belongs to the segment before it.
            if (progress01 <= Points[middle + 1].SourceProgress01) high = middle;
            else low = middle + 1;
        }
        t = Maths.InverseLerp(Points[low].SourceProgress01, Points[low + 1].SourceProgress01, progress01);
        return low;
    }
}

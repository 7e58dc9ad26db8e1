using Vantor.Track;

namespace Vantor.Cutscenes;

/// <summary>Knows where the road's unseen boundary wall only closes the mouth of a car park or a side entrance.</summary>
public static class LotMouths
{
    const float HintWindow = 25f;

    static readonly List<Vector3> spans = new(8);    // from, to, side
    static RaceTrack? spansRoad;
    static float lastDistance = -1f;

    public static bool IsMouthCrossing(RaceTrack? road, Collider collider, Vector3 point, float reach) =>
        road.IsAlive() && road.IsBoundaryWall(collider) && Contains(road, point, reach);

    public static bool Contains(RaceTrack road, Vector3 point, float reach)
    {
        if (!road.IsAlive()) return false;
        if (road != spansRoad)
        {
            Forget();
            spansRoad = road;
            road.AppendDrivenEntranceMouths(spans);
        }
        if (spans.Count == 0 || !TryLocate(road, point, out Vector3 nearest, out Vector3 tangent, out float distance)) return false;
        lastDistance = distance;
        float side = Maths.Sign(Vector3.Dot(point - nearest, Vector3.Cross(Vector3.Up, tangent)));
        foreach (Vector3 span in spans)
            if (span.Z == side && distance >= span.X - reach && distance <= span.Y + reach) return true;
        return false;
    }

    public static void Forget()
    {
        (spansRoad, lastDistance) = (null, -1f);
        spans.Clear();
    }

    static bool TryLocate(RaceTrack road, Vector3 point, out Vector3 nearest, out Vector3 tangent, out float distance)
    {
        if (lastDistance >= 0f
            && road.GetNearestSplinePointNear(point, lastDistance, out nearest, out tangent, out _, out distance, HintWindow)
            && Math.Abs(distance - lastDistance) <= HintWindow - 1f) return true;
        return road.GetNearestSplinePointHorizontal(point, out nearest, out tangent, out distance);
    }
}

using Vantor.Track;

namespace Vantor.Environment;

/// <summary>Owns the mesh of a draped pool, which lives as long as the pool's node.</summary>
public sealed class DrapedPoolMeshCleanup : Component
{
    public Mesh mesh;

    protected override void OnDestroy() => mesh?.Destroy();
}

/// <summary>Lays the flat light pools of lamps that stand as templates over the road's surface, and cuts them to its edges.</summary>
public static class StreetLightPoolDraper
{
    public const string PoolName = "LightPool";
    public const int Cols = 7, MinRows = 4, MaxRows = 24;
    public const float EdgeInset = 0.35f, RowSpacing = 0.7f, SurfaceLift = 0.025f;

    const float LeastHalfSize = 0.01f, LeastWidth = 0.1f;

    /// <summary>A pool whose width runs less across the road than this is not cut.</summary>
    const float LeastAcross = 0.3f;

    /// <summary>Where a row starts and ends across the pool, in metres from its middle and in its texture.</summary>
    readonly record struct Row(float Low, float High, bool LowCut, bool HighCut);

    public static void DrapeAllUnder(RaceTrack road)
    {
        // On a road that stays for another race they are draped already.
        int draped = road?.Node.FindAllInChildren<MeshRenderer>()
            .Count(pool => pool.Node.Name == PoolName && pool.Node.Get<DrapedPoolMeshCleanup>() == null && Drape(road, pool)) ?? 0;
        if (draped > 0) Log.Info($"StreetLightPoolDraper: draped {draped} light pools over the road surface.");
    }

    /// <summary>The pool is a unit quad: its x spans the width and its y the length. False when it is left as it is.</summary>
    public static bool Drape(RaceTrack road, MeshRenderer pool)
    {
        var node = pool.Node;
        Vector3 right = node.Rotation.Right.Flat, ahead = node.Rotation.Up.Flat, half = Vector3.Abs(node.Scale) / 2f;
        if (Math.Min(right.LengthSquared(), ahead.LengthSquared()) < 1e-4f || Math.Min(half.X, half.Y) < LeastHalfSize) return false;
        if (!road.GetNearestSplinePoint(node.Position, out _, out _, out float start)) return false;
        if (!road.GetPointAtDistance(start, out var origin, out var tangent, out _)) return false;

        (right, ahead) = (right.Normalized(), ahead.Normalized());
        float DistanceOf(Vector3 point) => start + Vector3.Dot(point - origin, tangent);
        int rows = Math.Clamp(Maths.RoundToInt(2f * half.Y / RowSpacing) + 1, MinRows, MaxRows);
        var builder = new MeshBuilder();
        for (int k = 0; k < rows; k++)
        {
            float v = k / (rows - 1f);
            var centre = node.Position + ahead * half.Y * (2f * v - 1f);
            var row = CutToRoad(road, DistanceOf(centre), centre, right, half.X);
            for (int column = 0; column < Cols; column++)
            {
                float across = Maths.Lerp(row.Low, row.High, column / (Cols - 1f));
                float u = column == 0 && row.LowCut ? 0f
                    : column == Cols - 1 && row.HighCut ? 1f
                    : Maths.InverseLerp(-half.X, half.X, across);
                var point = centre + right * across;
                if (road.GetRenderSurfaceHeightUnder(DistanceOf(point), point, out float height)) point.Y = height + SurfaceLift;
                int here = builder.AddVertex(node.PointToLocal(point), uv: new Vector2(u, v));
                if (k + 1 < rows && column + 1 < Cols)
                    builder.Indices().AddRange(here, here + Cols, here + 1, here + 1, here + Cols, here + Cols + 1);
            }
        }
        pool.Mesh = node.Add<DrapedPoolMeshCleanup>().mesh = builder.ToMesh("LightPool_Draped");
        return true;
    }

    static Row CutToRoad(RaceTrack road, float distance, Vector3 centre, Vector3 poolRight, float halfWidth)
    {
        var whole = new Row(-halfWidth, halfWidth, false, false);
        if (!road.GetPointAtDistance(distance, out var middle, out _, out var roadRight)) return whole;
        float across = Vector2.Dot(poolRight.XZ, roadRight.XZ), offset = Vector2.Dot((centre - middle).XZ, roadRight.XZ);
        if (Math.Abs(across) <= LeastAcross) return whole;

        road.GetHalfWidthsAtDistance(distance, out float left, out float right);
        float toRight = (right - EdgeInset - offset) / across, toLeft = (EdgeInset - left - offset) / across;
        float low = Math.Max(Math.Min(toLeft, toRight), -halfWidth), high = Math.Min(Math.Max(toLeft, toRight), halfWidth);
        return high - low < LeastWidth
            ? new Row(low, low + LeastWidth, true, true)
            : new Row(low, high, low > -halfWidth, high < halfWidth);
    }
}

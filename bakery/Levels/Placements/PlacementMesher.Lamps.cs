/*
 * Adds a lamp's flare and pool to the sector's mesh, after Append has added its model, glow cards
 * and footing. A flare is a single quad at the light's position, while a pool is a grid laid over
 * the road station by station. RoadUnderPool supplies the rows both for drawing and for the input
 * hash, so the two sample the same stretch of road.
 */
using Site = Vantor.Bakery.Levels.PlacementSites.Site;

namespace Vantor.Bakery.Levels;

// The flare around a lamp and its pool of light on the road.
public sealed partial class PlacementMesher
{
    const float PoolRowStep = 2f, PoolLift = 0.05f, PoolEdgeInset = 0.35f;
    const int PoolColumns = 7;

    static readonly Vector2[] FlareCorners = [new(-0.5f, -0.5f), new(0.5f, -0.5f), new(0.5f, 0.5f), new(-0.5f, 0.5f)];

    public static bool RoadReady => StationRun.Ready(PlacementSites.Road, PlacementSites.RoadContext);

    public static Material PoolMaterial(PlacementKind kind, PlacementStyle style) => kind.lamp.pool ?? style.lampPool;

    public static Material FlareMaterial(PlacementKind kind, PlacementStyle style) => kind.lamp.flare ?? style.lampFlare;

    /// <summary>
    /// A length of 10 m gives 6 rows, 2 m apart. There are at least 2, because RoadUnderPool
    /// divides by rows - 1.
    /// </summary>
    public static int PoolRows(float length) => Math.Max(2, Maths.CeilToInt(length / PoolRowStep) + 1);

    /// <summary>
    /// A site with side 0 gets no pool, as the side decides which way from the road's centre the
    /// pool is moved.
    /// </summary>
    static bool HasPool(in Site site, PlacementKind kind) => site.side != 0 && kind.lamp.Pool && RoadReady;

    static EdgeMesher.Station RowAt(float along) => EdgeMesher.Station.On(PlacementSites.Road, PlacementSites.RoadContext, along);

    /// <summary>The road under each row of a pool, and the row's share of the pool's length.</summary>
    static IEnumerable<(EdgeMesher.Station road, float v)> RoadUnderPool(float along, float length)
    {
        int rows = PoolRows(length);
        // The share v runs from 0 to 1 and the lamp stands at 0.5, so a 10 m pool reaches 5 m each
        // way.
        return Enumerable.Range(0, rows).Select(row => row / (rows - 1f)).Select(v => (RowAt(along + length * (v - 0.5f)), v));
    }

    void AppendLamp(in Site site, PlacementKind kind)
    {
        int flare = style.PaletteIndex(FlareMaterial(kind, style)), pool = style.PaletteIndex(PoolMaterial(kind, style));
        // The flare sits at the light's position, so it needs the light switched on; a negative
        // palette index means there is no submesh to draw into.
        if (kind.lamp.Flare && kind.light.on && flare >= 0)
        {
            // Flares and pools go to the near submesh, whatever the kind's distance class.
            AppendFlare(site.Point(kind.light.position), kind.lamp.flareSize, Submesh(wireSubs, flare, mid: false));
        }
        if (HasPool(site, kind) && pool >= 0) AppendPool(site, kind.lamp, Submesh(wireSubs, pool, mid: false));
    }

    /// <summary>Four vertices in one point; the shader spreads them to face the camera.</summary>
    void AppendFlare(Vector3 position, float size, int submesh)
    {
        int first = builder.VertexCount;
        foreach (var corner in FlareCorners)
        {
            // The corner travels in the first UV set and the size in the second, as the shared
            // position tells the shader neither.
            builder.SetUv(1, builder.AddVertex(position, Vector3.Down, corner, Color32.White), new Vector2(size, 0));
        }
        builder.AddQuad(first, first + 1, first + 2, first + 3, submesh);
    }

    /// <summary>A sheet that follows the road's bends and banking; cut off at the road's edges, it keeps its texture mapping.</summary>
    void AppendPool(in Site site, in PlacementLamp lamp, int submesh)
    {
        // The pool's centre, measured across from the road's centre and negative to the left. It
        // is taken once at the lamp, so the pool keeps its line where the road widens or narrows.
        float width = lamp.poolSize.X, aim = lamp.poolAim * RowAt(site.along).Width(site.side) * site.side;
        foreach (var (road, v) in RoadUnderPool(site.along, lamp.poolSize.Y))
        {
            // With aim -2, width 6 and road.left 4, the pool would start at -5 but is cut at
            // -3.65; its u there is 0.225 instead of 0, so the texture is cropped, not squeezed.
            float left = MathF.Max(aim - width / 2, PoolEdgeInset - road.left);
            float right = MathF.Min(aim + width / 2, road.right_ - PoolEdgeInset);
            for (int column = 0; column < PoolColumns; column++)
            {
                float x = Maths.Lerp(left, right, column / (PoolColumns - 1f));
                var position = road.center + road.across * x + road.normal * PoolLift;
                int last = builder.AddVertex(position, road.normal, new((x - aim) / width + 0.5f, v), Color32.White);
                // The first row and column have no neighbours to join; the vertex one row back is
                // PoolColumns earlier.
                if (v > 0 && column > 0) builder.AddQuad(last - PoolColumns - 1, last - 1, last, last - PoolColumns, submesh);
            }
        }
    }
}

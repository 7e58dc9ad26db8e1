/*
 * Builds, sizes and places the gate's four pieces: the banner's core, its halo, the glow on the
 * ground and the chequered strip. SetRoadWidth, which FitFromAnchors also ends in, leads to
 * RebuildGeometry. That makes the pieces on its first call and later only swaps their meshes, then
 * drapes the two ground pieces over the last road given and calls ApplyLook, which hands the new
 * sizes to the shaders. The gate owns these meshes: Shape destroys the one it replaces and
 * OnDestroy the last.
 */
using Vantor.Car.Effects;
using static Vantor.Track.HologramGateMeshFactory;
using Shared = Vantor.Track.HologramGateSharedResources;

namespace Vantor.Track;

/// <summary>Caps the banner's segments at 8, at 12, or not at all.</summary>
public enum HologramGatePerformancePreset { J5, Balanced, High }

public sealed partial class HologramRaceGate
{
    const int GroundGridCols = 7, GroundGlowRows = 9, CheckerRowsGrid = 3;
    const float LabelCellAspect = 2f, LabelEndClearance = 0.6f, HaloBehind = 0.018f, HaloSag = 1.02f;

    [Authored] float roadWidth = 8f, heightAboveRoad = 4.2f, bannerHeight = 1.45f, centerSag = 0.18f, sideOverhang = 0.25f;
    [Authored] float labelScale = 1.9f;
    [Authored] int widthSegments = 12, checkerRows = 3;
    [Authored] float groundGlowLength = 4f, groundGlowWidthScale = 0.88f, groundGlowLift = 0.018f;
    [Authored] float checkerCell = 0.6f, checkerInset = 0.3f, checkerLift = 0.012f;
    [Authored] HologramGatePerformancePreset performancePreset;
    [Authored(Optional = true)] public Node leftRoadEdge, rightRoadEdge;

    RaceTrack drapeRoad;

    public float RoadWidth => roadWidth;
    public float HeightAboveRoad => heightAboveRoad;
    public float BannerHeight => bannerHeight;
    public float BannerWidth => roadWidth + 2f * sideOverhang;

    /// <summary>The halo's, which enclose the panel.</summary>
    public Bounds BannerBounds => halo.OrNull()?.WorldBounds ?? new Bounds(Node.Position, Vector3.Zero);

    Vector2 CoreSize => new(BannerWidth, bannerHeight);
    Vector2 HaloSize => CoreSize * new Vector2(1.032f, 1.18f);
    /// <summary>
    /// With the default values this is 8 - 2 * 0.3 = 7.4 wide and 3 * 0.6 = 1.8 long. The width
    /// stops at 1 when the insets would use up a narrow road.
    /// </summary>
    Vector2 CheckerSize => new(MathF.Max(1f, roadWidth - 2f * checkerInset), checkerCell * checkerRows);

    Vector2 LabelSize
    {
        get
        {
            // The largest scale that leaves the clearance free at both ends. By default (8.5 -
            // 1.2) / (2 * 1.45) is about 2.52, so labelScale's 1.9 holds; on a road 5 wide it is
            // about 1.48 and wins. The floor of 0.5 goes before the clearance.
            float fit = (BannerWidth - 2f * LabelEndClearance) / (LabelCellAspect * bannerHeight);
            return new Vector2(LabelCellAspect, 1f) * bannerHeight * MathF.Max(0.5f, MathF.Min(labelScale, fit));
        }
    }

    int Segments => performancePreset switch
    {
        HologramGatePerformancePreset.J5 => Math.Min(widthSegments, 8),
        HologramGatePerformancePreset.Balanced => Math.Min(widthSegments, 12),
        _ => widthSegments,
    };

    public void SetRoadWidth(float width)
    {
        roadWidth = MathF.Max(1f, width);
        RebuildGeometry();
    }

    public void DrapeOnRoad(RaceTrack road)
    {
        // Kept before the early returns, so that a later RebuildGeometry can drape over this road
        // even if nothing can be draped yet.
        drapeRoad = road;
        (float hint, bool hasHint, float frameOffset) = (0f, false, 0f);
        if (!road.IsAlive() || !groundGlow.IsAlive()) return;
        if (!GroundFx.TryGetFrame(road, Node.Position, ref hint, ref hasHint, ref frameOffset, out var frame)) return;
        foreach ((MeshRenderer piece, float lift) in new[] { (groundGlow, groundGlowLift), (checker, checkerLift) })
        {
            var draped = new MeshBuilder();
            foreach (Vector3 vertex in piece.Mesh!.ReadPositions())
            {
                Vector3 point = piece.Node.PointToWorld(vertex.Flat);
                // The point already holds the piece's own lift, so lift cancels out and the vertex
                // ends that far above the road: with the gate at 10, a lift of 0.018 and the road
                // at 10.1, the rise is 10.1 + 0.018 - 10.018 = 0.1. Starting from the flattened
                // vertex keeps repeated draping from adding up.
                float rise = GroundFx.SampleHeight(road, frame, point) + lift - point.Y;
                // The rise is upright in the world but is applied along the piece's own up axis,
                // so a tilt needs more of it: with Up.Y at 0.5 it doubles. The floor of 0.2 limits
                // the stretch to five times.
                draped.Positions.Add(vertex.WithY(rise / MathF.Max(0.2f, piece.Node.Up.Y)));
            }
            draped.Uvs().AddRange(piece.Mesh.Read(VertexChannel.Uv0));
            draped.Indices().AddRange(piece.Mesh.ReadIndices(0));
            draped.WriteTo(piece.Mesh);
        }
    }

    /// <summary>Turns the banner alone, until the geometry is next built.</summary>
    public void FaceBanner(Quaternion worldRotation)
    {
        if (core.IsAlive()) core.Node.Rotation = halo.Node.Rotation = worldRotation;
    }

    public void FitFromAnchors()
    {
        if (!leftRoadEdge.IsAlive() || !rightRoadEdge.IsAlive()) return;
        Vector3 span = rightRoadEdge.Position - leftRoadEdge.Position;
        if (span.Length() < 0.1f) return;
        // The cross product is level and square to the span. Of its two directions the one nearer
        // the gate's present facing is taken, so swapped anchors don't turn the gate round.
        Vector3 forward = Vector3.Cross(span, Vector3.Up).NormalizedOr(Node.Forward);
        // The pose comes before the width, because SetRoadWidth drapes the ground pieces at the
        // place where the node then stands.
        Node.SetPose(leftRoadEdge.Position + span / 2f, Turn.Look(Vector3.Dot(forward, Node.Forward) < 0f ? -forward : forward));
        SetRoadWidth(span.Length());
    }

    protected override void OnDestroy()
    {
        // The pieces are null if the geometry was never built. Their materials come from the
        // shared resources and are left alone.
        foreach (MeshRenderer piece in (MeshRenderer[])[core, halo, groundGlow, checker]) piece?.Mesh?.Destroy();
    }

    void RebuildGeometry()
    {
        core ??= Piece("VN_Hologram_Core", Shared.GateMaterial, sortingOrder: 1);
        halo ??= Piece("VN_Hologram_Halo", Shared.HaloMaterial, sortingOrder: 0);
        groundGlow ??= Piece("VN_Hologram_GroundGlow", Shared.GroundMaterial, sortingOrder: -1);
        checker ??= Piece("VN_Hologram_Checker", Shared.CheckerMaterial, sortingOrder: -2);

        Shape(core, BuildBanner(CoreSize.X, CoreSize.Y, centerSag, Segments), heightAboveRoad);
        Shape(halo, BuildBanner(HaloSize.X, HaloSize.Y, centerSag * HaloSag, Segments), heightAboveRoad, HaloBehind);
        float glowWidth = BannerWidth * groundGlowWidthScale;
        Shape(groundGlow, BuildGroundGrid(glowWidth, groundGlowLength, GroundGridCols, GroundGlowRows, GroundGlowName), groundGlowLift);
        const string CheckerName = "VN_HologramGate_Checker_Generated";
        Shape(checker, BuildGroundGrid(CheckerSize.X, CheckerSize.Y, GroundGridCols, CheckerRowsGrid, CheckerName), checkerLift);
        // Must follow the Shape calls, whose new grids have not yet been fitted to the road, and
        // come before ApplyLook, which only sets switches and shader values.
        DrapeOnRoad(drapeRoad);
        ApplyLook();
    }

    MeshRenderer Piece(string name, Material? material, int sortingOrder) =>
        new Node(name, Node) { Layer = Node.Layer }.Add(new MeshRenderer { Material = material, SortingOrder = sortingOrder });

    static void Shape(MeshRenderer piece, Mesh mesh, float height, float behind = 0f)
    {
        piece.Mesh?.Destroy();
        piece.Mesh = mesh;
        // Setting the rotation back to identity is what ends a turn made by FaceBanner.
        piece.Node.SetLocalPose(new Vector3(0f, height, behind), Quaternion.Identity);
    }
}

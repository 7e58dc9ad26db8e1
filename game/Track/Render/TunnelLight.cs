namespace Vantor.Track;

/// <summary>
/// Tells the shaders where the tunnel nearest to the camera runs, so that the road, the kerbs and the cars in it lie in its light
/// instead of the sky's; and which roof, a tunnel's or a gallery's, keeps the rain off there.
/// </summary>
public sealed class TunnelLight : Component
{
    const float AxisHeight = 2f;

    /// <summary>The lit tube is this much wider than the road, to take in the kerbs and the lining.</summary>
    const float TubeMargin = 3.5f;

    /// <summary>Farther off, a portal is too small for the light in it to show.</summary>
    const float Reach = 300f;

    static readonly ShaderId AxisId = "_VantorTunnel", LightId = "_VantorTunnelLight", LampsId = "_VantorTunnelLamps";
    static readonly ShaderId RoofId = "_VantorRoof";

    /// <summary>A tube along a parabola, which every tunnel keeps to within a hand's breadth.</summary>
    /// <param name="Run">From the start of its middle to the end.</param>
    /// <param name="Bow">Four times as far as it bows out halfway.</param>
    /// <param name="Lamps">The raw distance of its first lamp, and the metres between lamps.</param>
    sealed record Tunnel(Vector3 Start, Vector3 Run, Vector3 Bow, float Radius, Vector2 Lamps)
    {
        public Vector4[] Packed { get; } = [new(Start, Radius), new(Run, 1f / Run.LengthSquared()), new(Bow, 0f)];

        /// <summary>The shaders measure alike.</summary>
        public float DistanceTo(Vector3 point)
        {
            Vector3 offset = point - Start;
            float along = Maths.Clamp01(Vector3.Dot(offset, Run) / Run.LengthSquared());
            return (offset - along * (Run + (1f - along) * Bow)).Length();
        }
    }

    [Authored] Color light = new(0.92f, 0.66f, 0.42f);

    LevelTrack road;
    Tunnel[] tunnels = [], roofs = [];
    Tunnel? published, publishedRoof;
    int revision = -1;

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnCreate() => road = Node.FindInParents<LevelTrack>()!;

    protected override void OnDisable()
    {
        Publish(null);
        PublishRoof(null);
    }

    protected override void OnLateFrame()
    {
        if (road == null || Camera.Main is not { } camera) return;
        if (revision != road.GeometryRevision) MeasureAll();
        Publish(Nearest(tunnels, camera.Node.Position));
        PublishRoof(Nearest(roofs, camera.Node.Position));
    }

    void MeasureAll()
    {
        List<float> covered = [];
        road.AppendCoveredSpans(covered, []);
        (revision, tunnels) = (road.GeometryRevision, [.. road.BuiltTunnelSpans.Select(Measure)]);
        roofs = [.. covered.Chunk(2).Select(span => Measure(new(span[0], span[1])))];
    }

    static Tunnel? Nearest(Tunnel[] tunnels, Vector3 eye)
    {
        Tunnel? nearest = null;
        float shortest = Reach;
        foreach (var tunnel in tunnels)
        {
            float distance = tunnel.DistanceTo(eye);
            if (distance < shortest) (nearest, shortest) = (tunnel, distance);
        }
        return nearest;
    }

    void Publish(Tunnel? tunnel)
    {
        if (tunnel == published) return;
        published = tunnel;
        Shader.Globals.Set(LightId, light.Rgb * light.Rgb);
        Shader.Globals.Set(AxisId, tunnel?.Packed ?? new Vector4[3]);
        if (tunnel != null) Shader.Globals.Set(LampsId, tunnel.Lamps);
    }

    void PublishRoof(Tunnel? roof)
    {
        if (roof == publishedRoof) return;
        publishedRoof = roof;
        Shader.Globals.Set(RoofId, roof?.Packed ?? new Vector4[3]);
    }

    Tunnel Measure(Vector2 span)
    {
        var path = road.Path;
        float middle = (span.X + span.Y) / 2f;
        float radius = Math.Max(path.HalfWidth(middle, -1f), path.HalfWidth(middle, 1f)) + TubeMargin;

        // The tube's round ends just touch the portals from inside.
        float halfLength = Math.Max(0.5f, (span.Y - span.X) / 2f + path.tunnelPortalDepth - radius);
        Vector3 start = AxisAt(middle - halfLength), end = AxisAt(middle + halfLength);
        return new Tunnel(start, end - start, 4f * (AxisAt(middle) - (start + end) / 2f), radius, LampRow(span));

        Vector3 AxisAt(float distance) => path.Point(distance) + Vector3.Up * AxisHeight;
    }

    Vector2 LampRow(Vector2 span)
    {
        float[] lamps = [.. (road.Renderer?.game?.lightPoints ?? []).Where(lamp => lamp.always).Select(lamp => RawDistanceOf(lamp.position))
            .Where(distance => distance >= span.X && distance <= span.Y).Order()];
        return lamps.Length < 2 ? new((span.X + span.Y) / 2f, span.Y - span.X) : new(lamps[0], (lamps[^1] - lamps[0]) / (lamps.Length - 1));
    }

    float RawDistanceOf(Vector3 point)
    {
        road.GetNearestSplinePoint(point, out _, out _, out float distance);
        return road.RawDistance(distance);
    }
}

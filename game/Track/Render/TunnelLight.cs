namespace Vantor.Track;

/// <summary>
/// Tells the shaders where the tunnel nearest to the camera runs, so that the road, the kerbs and the cars in it lie in its light
/// instead of the sky's.
/// </summary>
public sealed class TunnelLight : Component
{
    const int MostPoints = 16;
    const float PointSpacing = 20f;
    const float AxisHeight = 2f;

    /// <summary>The lit tube is this much wider than the road, to take in the kerbs and the lining.</summary>
    const float TubeMargin = 3.5f;

    /// <summary>Farther off, a portal is too small for the light in it to show.</summary>
    const float Reach = 300f;

    static readonly ShaderId AxisId = "_VantorTunnel", LightId = "_VantorTunnelLight", LampsId = "_VantorTunnelLamps";

    /// <param name="Axis">Points along its middle, each with the tube's radius.</param>
    /// <param name="Lamps">The raw distance of its first lamp, and the metres between lamps.</param>
    sealed record Tunnel(Vector4[] Axis, Vector2 Lamps);

    [Authored] Color light = new(0.92f, 0.66f, 0.42f);

    LevelTrack road;
    Tunnel[] tunnels = [];
    Tunnel published;
    int revision = -1;

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnCreate() => road = Node.FindInParents<LevelTrack>();

    protected override void OnDisable() => Publish(null);

    protected override void OnLateFrame()
    {
        if (road == null || Camera.Main is not { } camera) return;
        if (revision != road.GeometryRevision) (revision, tunnels) = (road.GeometryRevision, [.. road.BuiltTunnelSpans.Select(Measure)]);
        Publish(NearestTo(camera.Node.Position));
    }

    Tunnel NearestTo(Vector3 eye)
    {
        Tunnel nearest = null;
        float shortest = Reach;
        foreach (var tunnel in tunnels)
        {
            foreach (var point in tunnel.Axis)
            {
                float distance = Vector3.Distance(point.AsVector3(), eye);
                if (distance < shortest) (nearest, shortest) = (tunnel, distance);
            }
        }
        return nearest;
    }

    void Publish(Tunnel tunnel)
    {
        if (tunnel == published) return;
        published = tunnel;
        Shader.Globals.Set(LightId, new Vector4(light.Rgb * light.Rgb, tunnel?.Axis.Length ?? 0));
        if (tunnel == null) return;
        Shader.Globals.Set(AxisId, tunnel.Axis);
        Shader.Globals.Set(LampsId, tunnel.Lamps);
    }

    Tunnel Measure(Vector2 span)
    {
        var path = road.Path;
        float middle = (span.X + span.Y) / 2f;
        float radius = Math.Max(path.HalfWidth(middle, -1f), path.HalfWidth(middle, 1f)) + TubeMargin;

        // The tube's round ends just touch the portals from inside.
        float halfLength = Math.Max(0.5f, (span.Y - span.X) / 2f + path.tunnelPortalDepth - radius);
        int points = Math.Clamp(Maths.CeilToInt(2f * halfLength / PointSpacing) + 1, 2, MostPoints);
        var axis = Enumerable.Range(0, points).Select(point => middle + halfLength * (2f * point / (points - 1) - 1f))
            .Select(distance => new Vector4(path.Point(distance) + Vector3.Up * AxisHeight, radius));
        return new Tunnel([.. axis], LampRow(span));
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

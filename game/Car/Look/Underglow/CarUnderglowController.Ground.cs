/*
 * Sizes the glow from the car's body and lays its grid of 5 by 7 vertices on whatever is below.
 * MeasureChassis works out the tubes, radii and wheel sizes, and must have run before
 * FitProjection, which places the vertices afresh on each call. Heights come from the road if the
 * car belongs to it, else from probes, else from a plane through the wheels' contact height. The
 * result also sets lastFramed, which the frame hook reads to decide whether the glow may be
 * skipped off screen.
 */
using Vantor.Car.Effects;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

// Measures the car, and fits the glow's grid to the road, or to whatever a car on show stands on.
public sealed partial class CarUnderglowController
{
    const int WheelCount = CarController_V2.WheelCount;

    /// <summary>The least upward share of a normal that still counts as ground.</summary>
    const float Steepest = 0.2f;

    readonly float[] wheelArtRadius = new float[WheelCount];

    GroundFx.RoadLink roadLink;
    Vector3 bodyCenterLocal, falloffRadii;
    Vector2 projectionHalfSize;

    /// <summary>The side tubes' offset and half length, and the end tubes' half width and offset.</summary>
    Vector4 tubeGeometry;
    bool lastFramed;

    float HeightScale => Math.Max(Math.Abs(Node.Scale.Y), 0.0001f);

    /// <summary>For a car that is moved and pictured within one frame.</summary>
    public void FitProjection()
    {
        if (!active) return;
        Vector3 forward = GroundFx.FlatForward(Node), right = Vector3.Cross(Vector3.Up, forward);
        // A car on its side or roof gets a level plane instead, which also keeps the division by
        // up.Y below from blowing up.
        Vector3 contact = Node.PointToWorld(bodyCenterLocal).WithY(WheelContactHeight()), up = Node.Up.Y > Steepest ? Node.Up : Vector3.Up;
        Vector2 half = projectionHalfSize * Math.Max(Vector2.Sum(Vector2.Abs(Node.Scale.XZ)) / 2, 0.0001f);

        bool driven = replayControlled || car == null || car.Enabled;
        // A car whose drive is off may stand on something above or beside the road, so it takes
        // the road's height only if it really stands on it.
        lastFramed = roadLink.TryGetFrame(Node.Position, out var frame) && (driven || GroundFx.StandsOnRoad(roadLink.Road, frame, contact));
        // Measured from the probe's start, the range reaches at least 2.5 scaled units below the
        // wheels' contact.
        float probeY = Node.Position.Y + HeightScale / 2, range = Math.Max(2.5f * HeightScale + probeY - contact.Y, 3 * HeightScale);
        // If this one probe under the car misses, the 35 probes for the vertices are spared and
        // the plane is used.
        bool probed = !lastFramed && GroundFx.TryProbeSurfaceY(Node, Node.Position, probeY, range, out _);

        var vertices = glowMesh.EditVertices<GroundVertex>(0, VertexCount);
        var bounds = new Bounds(bodyCenterLocal, Vector3.Zero);
        for (int i = 0; i < VertexCount; i++)
        {
            Vector3 point = contact + right * (half.X * GroundPatches.Across(i % GridColumns, GridColumns))
                + forward * (half.Y * GroundPatches.Across(i / GridColumns, GridRows));
            float height, pastEdge = 0;
            if (lastFramed) height = GroundFx.SampleHeight(roadLink.Road, frame, point, out pastEdge);
            else if (!probed || !GroundFx.TryProbeSurfaceY(Node, point, probeY, range, out height))
                height = contact.Y - Vector2.Dot(up.XZ, (point - contact).XZ) / up.Y;

            vertices[i].Position = Node.PointToLocal(point.WithY(height + GroundFx.GlowLift));
            vertices[i].Color = Color.White.WithAlpha(GroundFx.EdgeFade(pastEdge));
            bounds.Encapsulate(vertices[i].Position);
        }
        glowMesh.Bounds = bounds;
    }

    void MeasureChassis()
    {
        appliedSettingsVersion = settings.Version;
        if (!GroundFx.TryGetColliderFootprint(Node, out bodyCenterLocal, out float halfWidth, out float halfLength))
        {
            // The glow must not measure itself.
            glowRenderer.Mesh = null;
            Bounds body = GroundFx.MeasureLocalBody(Node);
            bodyCenterLocal = body.Center.Flat;
            halfWidth = body.Extents.X;
            halfLength = body.Extents.Z;
            glowRenderer.Mesh = glowMesh;
        }
        tubeGeometry = new Vector4(
            Maths.Clamp(halfWidth * settings.sideOffsetScale, 0.4f, 1.2f), Maths.Clamp(halfLength * settings.sideLengthScale, 0.6f, 2.4f),
            Maths.Clamp(halfWidth * settings.endWidthScale, 0.35f, 1.1f), Maths.Clamp(halfLength * settings.endOffsetScale, 0.8f, 2.5f));

        float outer = Math.Max(settings.outerRadius + settings.presetSpreadInfluence * customization.Preset.Spread, 0.1f);
        falloffRadii = new Vector3(outer, Math.Max(settings.middleRadiusScale * outer, 0.02f), Math.Max(settings.coreRadius, 0.01f));
        // The grid must reach past the farthest tube by the whole falloff. With default settings,
        // no spread and a body of half size 0.9 by 2.2, that is 0.738 + 0.94 = 1.678 across and
        // 1.76 + 0.94 = 2.7 along.
        projectionHalfSize = new Vector2(Math.Max(tubeGeometry.X, tubeGeometry.Z), Math.Max(tubeGeometry.Y, tubeGeometry.W))
            + new Vector2(outer + Math.Max(settings.edgePadding, 0.01f));

        for (int i = 0; i < WheelCount; i++)
        {
            if (car?.WheelAt(i) is not { } wheel) continue;
            float measured = GroundFx.MeasureWheelArtRadius(wheel.Anchor, Vector3.Up, HeightScale);
            wheelArtRadius[i] = measured > 0.01f ? measured : wheel.Radius;
        }
    }

    float WheelContactHeight()
    {
        float lowest = float.PositiveInfinity;
        for (int i = 0; i < WheelCount; i++)
        {
            if (car?.WheelAt(i) is { } wheel) lowest = Math.Min(lowest, wheel.Anchor.Position.Y - wheelArtRadius[i] * HeightScale);
        }
        // Without a car or wheels the minimum stays infinite, and the node's own height stands in.
        return float.IsFinite(lowest) ? lowest : Node.Position.Y;
    }
}

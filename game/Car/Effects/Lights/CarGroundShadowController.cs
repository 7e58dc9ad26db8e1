/*
 * Drapes a patch mesh over the ground under a car, made of a body grid followed by one quad per
 * wheel. The Patches property builds it on first use, and Initialize measures the car at that
 * moment. Redraw calls FindGround first, because LayBody, LayWheel and SurfaceHeight read the
 * frame, probe state, contact and normal it leaves behind. Heights come from the road, then from
 * probes, then from a plane, and the mode setters decide which of these are tried.
 */
using Vantor.Vehicle;

namespace Vantor.Car.Effects;

/// <summary>Seats a car on its shadow: one blob under the body and one under each wheel, laid on the road or on a stage's floor.</summary>
public sealed class CarGroundShadowController : Component
{
    const int BodyCols = 5, BodyRows = 6, BodyVertices = BodyCols * BodyRows;
    const float LeastHalfWidth = 0.4f, LeastHalfLength = 0.8f, LeastOpacity = 0.01f;

    /// <summary>The least upward share of a normal that still counts as ground.</summary>
    const float Steepest = 0.2f;

    static readonly ShaderId LaidId = "_Laid", LitBelowId = "_LitBelow";

    GroundFx.RoadLink roadLink;
    GroundFx.RoadFrame frame;
    GroundPatches patches;
    bool flatGround, wheelAttached;
    Node[] wheelAnchors = [];
    float[] wheelRadii = [];
    float wheelRadius = 0.3f, opacityScale = 1f;
    Vector3 bodyCenterLocal;
    float bodyHalfWidth, bodyHalfLength;
    /// <summary>
    /// Starts at a value a real version is unlikely to have, so the first Redraw applies the shadow
    /// texture.
    /// </summary>
    int appliedSettingsVersion = int.MinValue;

    // The ground where the road does not answer: a plane, refined by probes if the first one hit.
    Vector3 contact, normal;
    bool probeGround;
    float probeOriginY, probeRange;

    public Node Host => Patches.Host;

    protected override int Order => HookOrder.AfterCameras;

    GroundPatches Patches => patches ??= Initialize();
    /// <summary>
    /// The absolute value and the floor keep this positive for a mirrored or flattened node.
    /// </summary>
    float HeightScale => MathF.Max(MathF.Abs(Node.Scale.Y), 0.0001f);
    /// <summary>
    /// The mean of the two horizontal scales: 2 across and 1 along give 1.5.
    /// </summary>
    float PlanarScale => MathF.Max(Vector2.Sum(Vector2.Abs(Node.Scale.XZ)) / 2f, 0.0001f);

    public void SetOpacityScale(float scale) => opacityScale = Maths.Clamp01(scale);

    /// <summary>In the dark, tubes under the car take away the shadow of its body.</summary>
    public void LightFromBelow(float strength) => Patches.Renderer.Block.Set(LitBelowId, strength);

    /// <summary>Lies on whatever is below the car, without asking the road.</summary>
    public void SetFlatGroundMode() => (flatGround, wheelAttached) = (true, false);

    /// <summary>Lies in the plane of the wheels, however the car is tilted.</summary>
    public void SetWheelAttachedMode()
    {
        (flatGround, wheelAttached) = (true, true);
        // Has to follow the mode switch, because radii are measured along the car's up when
        // attached and along the world's up otherwise.
        RefreshWheelMetrics();
    }

    public void SetRuntimeGroundMode()
    {
        (flatGround, wheelAttached) = (false, false);
        roadLink.Reset();
    }

    public void RefreshWheelMetrics()
    {
        Vector3 up = wheelAttached ? Node.Up : Vector3.Up;
        wheelRadii = Array.ConvertAll(wheelAnchors, anchor => GroundFx.MeasureWheelArtRadius(anchor.OrNull(), up, HeightScale));
        // DefaultIfEmpty lets a car without wheels yield 0 instead of throwing. Unless some radius
        // exceeds 0.01, the earlier fallback stays.
        if (wheelRadii.DefaultIfEmpty().Max() is > 0.01f and var largest) wheelRadius = largest;
    }

    public void UpdateNow()
    {
        RefreshWheelMetrics();
        Redraw();
    }

    public void Redraw()
    {
        if (opacityScale < LeastOpacity)
        {
            Patches.Hide();
            return;
        }

        // Host goes through the lazy property, so from here on the patches field is set and can be
        // used directly.
        Host.Layer = Node.Layer;
        var settings = CarShadowSettings.Instance;
        if (settings.Version != appliedSettingsVersion) GroundFx.ApplyShadowTexture(patches.Renderer.Material!);
        appliedSettingsVersion = settings.Version;

        FindGround();
        var vertices = patches.Edit();
        LayBody(vertices, settings);
        // The body's 30 vertices come first, so wheel 2 owns vertices 38 to 41. This must match
        // the grid order in Initialize.
        for (int wheel = 0; wheel < wheelAnchors.Length; wheel++) LayWheel(wheel, vertices.Slice(BodyVertices + 4 * wheel, 4), settings);
        patches.Show();
    }

    protected override void OnLateFrame()
    {
        float reach = (bodyHalfLength + 1f) * Vector3.Abs(Node.Scale.Flat).Largest;
        // Culling waits until a Redraw has found the road. While hidden, the frame is not renewed,
        // but it stays valid and the test still uses the car's current position.
        if (frame.valid && GroundFx.IsOffScreen(Node.Position, reach)) Patches.Hide();
        else Redraw();
    }

    /// <summary>
    /// Uses the field and not the property, so switching the component on or off does not build the
    /// mesh.
    /// </summary>
    protected override void OnEnable() => patches?.Host.OrNull()?.Active = true;

    protected override void OnDisable() => patches?.Host.OrNull()?.Active = false;

    protected override void OnDestroy() => patches?.Destroy();

    GroundPatches Initialize()
    {
        WheelController[] wheels = Node.Get<CarController_V2>() is { } car ? [.. CarWheels.Of(car).Where(wheel => wheel.IsAlive())] : [];
        if (wheels.Length == 0) wheels = [.. Node.FindAllInChildren<WheelController>().Take(CarWheels.Count)];
        // A first fallback radius, taken from the last wheel; RefreshWheelMetrics replaces it if
        // the wheel art can be measured.
        if (wheels.Length > 0) wheelRadius = MathF.Max(wheels[^1].Radius, 0.05f);
        wheelAnchors = Array.ConvertAll(wheels, wheel => wheel.Anchor);
        // Sizes wheelRadii to match wheelAnchors, which RadiusOf relies on when it indexes by
        // wheel.
        RefreshWheelMetrics();

        if (!GroundFx.TryGetColliderFootprint(Node, out bodyCenterLocal, out bodyHalfWidth, out bodyHalfLength))
        {
            Bounds body = GroundFx.MeasureLocalBody(Node);
            (bodyCenterLocal, bodyHalfWidth, bodyHalfLength) = (body.Center.Flat, body.Extents.X, body.Extents.Z);
        }
        var wheelGrids = wheels.Select(_ => new GroundPatches.Grid(2, 2, GroundFx.WheelBlobUV));
        return new("CarGroundShadow", GroundFx.CreateShadowMaterial(), [new(BodyCols, BodyRows, GroundFx.BodyBlobUV), .. wheelGrids]);
    }

    void FindGround()
    {
        (frame, probeGround) = (default, false);
        (contact, normal) = (Node.Position, wheelAttached || Node.Up.Y > Steepest ? Node.Up : Vector3.Up);
        // A road frame ends the search, since SurfaceHeight then samples the road and needs no
        // plane or probe.
        if (!flatGround && roadLink.TryGetFrame(Node.Position, out frame)) return;

        float lowest = float.PositiveInfinity;
        for (int wheel = 0; wheel < wheelAnchors.Length; wheel++)
        {
            if (!wheelAnchors[wheel].IsAlive()) continue;
            Vector3 bottom = wheelAnchors[wheel].Position - normal * RadiusOf(wheel);
            // Compares along the normal and not by height, so on a tilted car the plane passes
            // through the wheel bottom that lies furthest out below it. Without living wheels the
            // contact stays at the car's position.
            if (Vector3.Dot(normal, bottom) < lowest) (lowest, contact) = (Vector3.Dot(normal, bottom), bottom);
        }
        if (wheelAttached) return;

        probeOriginY = Node.Position.Y + HeightScale / 2f;
        // Reaches 2.5 scaled units below the contact. At scale 1 with the car at height 0.5 and
        // the contact at 0, the probe starts at 1 and runs 3.5 down to -2.5.
        probeRange = MathF.Max(2.5f * HeightScale + probeOriginY - contact.Y, 3f * HeightScale);
        probeGround = GroundFx.TryProbeGround(Node, Node.Position.WithY(probeOriginY), probeRange, out Vector3 hit, out Vector3 facing);
        // A miss keeps the plane through the lowest wheel.
        if (probeGround) (contact, normal) = (hit, facing);
    }

    void LayBody(Span<GroundVertex> vertices, CarShadowSettings settings)
    {
        Vector3 up = frame.valid || probeGround ? Vector3.Up : normal;
        Vector3 forward = GroundFx.Along(Node.Forward.ProjectOnPlane(up), GroundFx.FlatForward(Node));
        Vector3 right = Vector3.Cross(up, forward).Normalized();
        Vector3 center = Node.Position + Node.VectorToWorld(bodyCenterLocal).ProjectOnPlane(up);
        // From here forward and right are half extents, not unit vectors. The minimum applies
        // before the node's scale, so a small car's shadow still shrinks with it.
        forward *= PlanarScale * MathF.Max(bodyHalfLength * settings.bodyLengthScale, LeastHalfLength);
        right *= PlanarScale * MathF.Max(bodyHalfWidth * settings.bodyWidthScale, LeastHalfWidth);

        // Dividing by the squared length makes a dot product with a ground offset give texture
        // units: on level ground, an offset of one whole half width yields half the blob's width.
        Vector2 across = right.XZ * (GroundFx.BodyBlobUV.Width / 2f / right.LengthSquared());
        Vector2 along = forward.XZ * (GroundFx.BodyBlobUV.Height / 2f / forward.LengthSquared());
        patches.Renderer.Block.Set(LaidId, new Vector4(across, along.X, along.Y));

        Color32 color = Color.Black.WithAlpha(opacityScale * settings.bodyOpacity);
        for (int i = 0; i < BodyVertices; i++)
        {
            Vector3 point = center + right * GroundPatches.Across(i % BodyCols, BodyCols)
                + forward * GroundPatches.Across(i / BodyCols, BodyRows);
            vertices[i].Color = color;
            // An attached shadow is moved along the normal onto the wheel plane; otherwise only
            // the height changes and the outline seen from above is kept.
            vertices[i].Position = wheelAttached
                ? point + (contact - point).Project(normal) + normal * GroundFx.BodyShadowLift
                : point.WithY(SurfaceHeight(point) + GroundFx.BodyShadowLift);
        }
    }

    void LayWheel(int wheel, Span<GroundVertex> corners, CarShadowSettings settings)
    {
        Node? anchor = wheelAnchors[wheel].OrNull();
        // With neither road nor probe the quad stays at its own wheel's bottom. A lost anchor
        // falls back to the car's position and takes its height from SurfaceHeight.
        bool hangsOnWheel = anchor != null && !frame.valid && !probeGround;
        Vector3 up = hangsOnWheel && wheelAttached ? normal : Vector3.Up;
        Vector3 forward = hangsOnWheel && wheelAttached ? Node.Forward : GroundFx.FlatForward(Node), right = Vector3.Cross(up, forward);
        Vector3 bottom = (anchor ?? Node).Position - up * RadiusOf(wheel);
        // Uses the shared radius, so the blobs are equal in size even where RadiusOf gives the
        // wheels different heights.
        var half = PlanarScale * wheelRadius * new Vector2(settings.wheelWidthScale, settings.wheelLengthScale);
        for (int i = 0; i < corners.Length; i++)
        {
            Vector3 point = bottom + right * (half.X * GroundPatches.Across(i % 2, 2))
                + forward * (half.Y * GroundPatches.Across(i / 2, 2));
            corners[i].Position = (hangsOnWheel ? point : point.WithY(SurfaceHeight(point))) + up * GroundFx.WheelShadowLift;
            corners[i].Color = Color.Black.WithAlpha(opacityScale * settings.wheelOpacity);
        }
    }

    float RadiusOf(int wheel) => HeightScale * (wheelRadii[wheel] > 0.01f ? wheelRadii[wheel] : wheelRadius);

    float SurfaceHeight(Vector3 point)
    {
        if (frame.valid) return GroundFx.SampleHeight(roadLink.Road, frame, point);
        if (probeGround && GroundFx.TryProbeSurfaceY(Node, point, probeOriginY, probeRange, out float y)) return y;
        // Solves the plane for height: a normal of (0.6, 0.8, 0) drops 0.75 for each metre along
        // x. The floor on normal.Y limits the slope and avoids dividing by zero. A single point
        // whose probe misses also ends up here.
        return contact.Y - Vector2.Dot(normal.XZ, (point - contact).XZ) / MathF.Max(normal.Y, Steepest);
    }
}

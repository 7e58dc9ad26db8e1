using Vantor.Environment;

namespace Vantor.Car.Effects;

/// <summary>Two red pools behind the tail lamps. They grow under braking, and on a wet road run out into long streaks.</summary>
public sealed class RearLightGroundGlowController : Component
{
    const int Cols = 5, Rows = 5, LampCount = 2;
    const float FallbackGlowOpacity = 0.6f, LeastOpacity = 0.01f, LeastHalfWidth = 0.3f;
    const float ProbeLift = 0.5f, ProbeRange = 4f;

    /// <summary>Metres: half the size of a lamp's mirror image in the wet, and how far behind the bumper its middle lies.</summary>
    const float StreakHalfWidth = 0.36f, StreakHalfLength = 2f, StreakBackOffset = 1.35f;

    /// <summary>The picture's edge, which is left out, and how far a pool reaches past the middle between both, as shares of it.</summary>
    const float Inset = 0.02f, Overlap = 0.01f;

    static readonly ShaderId WetId = "_Wet", ApartId = "_Apart";
    static readonly RearLightGlowSettings Fallback = new() { PoolBrakeBoost = 1f, PoolBrakeSizeBoost = 1f };

    readonly float[] lampLocalX = new float[LampCount];
    GroundFx.RoadLink roadLink;
    GroundFx.RoadFrame frame;
    GroundPatches patches;
    RearLightGlowController? rearGlow;
    RearLightGlowSettings settings;
    Vector3 bumperLocal;
    float rawHalfWidth, opacityScale = 1f;

    protected override int Order => HookOrder.AfterCameras;

    public void SetOpacityScale(float scale) => opacityScale = Maths.Clamp01(scale);

    protected override void OnFirstFrame()
    {
        (rearGlow, settings) = (Node.FindInChildren<RearLightGlowController>(), RearLightGlowSettings.Load() ?? Fallback);
        if (!GroundFx.TryGetColliderFootprint(Node, out Vector3 center, out rawHalfWidth, out float halfLength))
        {
            Bounds body = GroundFx.MeasureLocalBody(Node);
            (center, rawHalfWidth, halfLength) = (body.Center.Flat, body.Extents.X, 0.92f * body.Extents.Z);
        }
        bumperLocal = center + Vector3.Back * halfLength;
        (lampLocalX[0], lampLocalX[1]) = (FindLamp(side: -1), FindLamp(side: 1));

        // The pictures face each other, so that each pool finds the other one in the same direction.
        const float Span = 1f - 2f * Inset;
        GroundPatches.Grid left = new(Cols, Rows, new Rect(Inset, Inset, Span, Span)), right = new(Cols, Rows, new Rect(1f - Inset, Inset, -Span, Span));
        patches = new GroundPatches("RearLightGroundGlow", GroundFx.CreateGlowMaterial(), left, right);
    }

    protected override void OnLateFrame()
    {
        if (patches == null) return;
        float braking = rearGlow.OrNull()?.BrakeBlend ?? 0f, swell = Maths.Lerp(1f, settings.PoolBrakeSizeBoost, braking);
        float strength = settings.PoolStrength * Maths.Lerp(1f, settings.PoolBrakeBoost, braking);
        float opacity = strength * (rearGlow.OrNull()?.RunningOpacity ?? FallbackGlowOpacity) * opacityScale;
        var half = new Vector2(MathF.Max(LeastHalfWidth, settings.PoolWidthScale * swell * rawHalfWidth), settings.PoolHalfLength * swell);
        if (opacity < LeastOpacity || (frame.valid && GroundFx.IsOffScreen(Node.Position, settings.PoolBackOffset + half.Y + 3f)))
        {
            patches.Hide();
            return;
        }
        LayPools(half, settings.PoolTint.WithAlpha(opacity));
    }

    protected override void OnEnable() => patches?.Host.OrNull()?.Active = true;

    protected override void OnDisable() => patches?.Host.OrNull()?.Active = false;

    protected override void OnDestroy() => patches?.Destroy();

    float FindLamp(int side) => Node.Tree()
        .Where(node => node != Node && node.Parent!.Name.Equals("RearLightAnchors", StringComparison.OrdinalIgnoreCase))
        .Select(marker => Node.PointToLocal(marker.Position).X)
        .Where(x => Math.Sign(x - bumperLocal.X) == side)
        .DefaultIfEmpty(bumperLocal.X + side * MathF.Max(0.35f, 0.65f * rawHalfWidth))
        .Average();

    void LayPools(Vector2 half, Color color)
    {
        Vector3 heading = GroundFx.FlatForward(Node);
        roadLink.TryGetFrame(Node.PointToWorld(bumperLocal).WithY(Node.Position.Y) - heading * settings.PoolBackOffset, out frame);
        float wet = frame.valid && WorldRainController.IsRaining ? WorldRainController.RoadWetAt(frame.distance) : 0f;
        float? probed = frame.valid ? null : Probe(Node.Position);
        half = Vector2.Lerp(half, new Vector2(StreakHalfWidth, StreakHalfLength), wet);

        // Where two pools run into one, each draws its own half with the light of both: the rest of it would be empty pixels.
        float apart = 0.48f * (lampLocalX[1] - lampLocalX[0]) / half.X;
        float own = MathF.Min(1f, (0.5f + 0.5f * apart - Inset) / (1f - 2f * Inset) + Overlap);

        var vertices = patches.Edit();
        for (int lamp = 0; lamp < LampCount; lamp++)
        {
            Vector3 foot = Node.PointToWorld(bumperLocal.WithX(lampLocalX[lamp]));
            Vector3 forward = wet > 0f ? StreakDirection(foot, heading, wet) : heading, right = Vector3.Cross(Vector3.Up, forward);
            Vector3 center = foot - forward * Maths.Lerp(settings.PoolBackOffset, StreakBackOffset, wet);
            for (int i = 0; i < Cols * Rows; i++)
            {
                // From the outer edge inwards.
                float inwards = own * (lamp == 0 ? i % Cols : Cols - 1 - i % Cols) / (Cols - 1);
                Vector3 point = center + forward * (half.Y * GroundPatches.Across(i / Cols, Rows))
                    + right * (half.X * (lamp == 0 ? 2f * inwards - 1f : 1f - 2f * inwards));
                float pastEdge = 0f, height = frame.valid
                    ? GroundFx.SampleHeight(roadLink.Road, frame, point, out pastEdge)
                    : probed == null ? Node.Position.Y : Probe(point) ?? probed.Value;
                ref GroundVertex vertex = ref vertices[lamp * Cols * Rows + i];
                (vertex.Position, vertex.Color) = (point.WithY(height + GroundFx.GlowLift), color.Faded(GroundFx.EdgeFade(pastEdge)));
                vertex.Uv = vertex.Uv with { X = Maths.Lerp(Inset, 1f - Inset, inwards) };
            }
        }
        patches.Renderer.Block.Set(WetId, wet);
        patches.Renderer.Block.Set(ApartId, apart);
        patches.Show();
    }

    /// <summary>A mirror image reaches towards whoever sees the lamp, however far the car is turned in a slide.</summary>
    static Vector3 StreakDirection(Vector3 foot, Vector3 heading, float wet)
    {
        if (Camera.Main is not { } camera) return heading;
        Vector3 sight = Vector3.Lerp(GroundFx.FlatForward(camera.Node), (foot - camera.Node.Position).Flat.Normalized(), 0.6f);
        return Vector3.Lerp(heading, sight, wet * Maths.Clamp01(2f * Vector3.Dot(heading, sight))).NormalizedOr(heading);
    }

    float? Probe(Vector3 point) => GroundFx.TryProbeSurfaceY(Node, point, Node.Position.Y + ProbeLift, ProbeRange, out float y) ? y : null;
}

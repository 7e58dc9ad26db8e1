using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Story.Dialogue;

namespace Vantor.Race;

/// <summary>The light over the first car behind the results. It comes on with a flicker, in real time.</summary>
public sealed class FinishSpotlight : Component
{
    public const string TemplatePath = "Effects/FinishSpotlight";

    /// <summary>What is left of the lamp's own glow while the light is off.</summary>
    const float LampRest = 0.25f;

    const float ClearSeconds = 0.3f;

    static readonly ShaderId TintId = "_Tint", OpacityId = "_Opacity";

    [Authored(Optional = true)] MeshRenderer beam, halo, ring, lamp;
    [Authored(Optional = true)] FakeLightPoint fakeLight;
    [Authored] float height = 6.8f, topRadius = 0.35f, bottomRadius = 2.7f;
    [Authored] int segments = 32;
    [Authored] float beamOpacity = 0.3f, ringOpacity = 0.85f, ringSpinDegrees = 20f, fakeLightStrength = 0.35f, fakeLightRange = 7f;
    [Authored] float[] flickerSteps = [0f, 1f, 0f, 0.6f, 0f, 1f];
    [Authored] float stepSeconds = 0.07f;

    Camera viewCamera;
    Mesh cone, card;
    Color color = Color.White;
    Quaternion groundTilt = Quaternion.Identity;

    /// <summary>Infinitely far ahead: not switched on yet. Infinitely long ago: fully on.</summary>
    float switchedOnAt = float.PositiveInfinity;

    /// <summary>What shows of the light in the air: none while people talk, since the camera then sees that it hangs on nothing.</summary>
    float air = 1f;

    /// <summary>How bright it was last painted, 0 to 1.</summary>
    public float Level { get; private set; } = -1f;

    protected override int Order => HookOrder.AfterCameras;

    public void Show(Vector3 groundPoint, Vector3 groundUp, Color lightColor, bool instant)
    {
        Node.SetPose(groundPoint, Quaternion.Identity);
        groundTilt = groundUp.LengthSquared() > 0.01f ? Turn.FromTo(Vector3.Up, groundUp) : Quaternion.Identity;
        (color, Level, Node.Active) = (lightColor, -1f, true);
        switchedOnAt = instant ? float.NegativeInfinity : float.PositiveInfinity;
        Apply(instant ? 1f : 0f);
        fakeLight?.Configure(color, fakeLightRange, fakeLightStrength);
        SwitchFakeLight(on: true);
    }

    public void SwitchOn()
    {
        if (float.IsPositiveInfinity(switchedOnAt)) switchedOnAt = Time.UnscaledNow;
    }

    public void Complete() => switchedOnAt = float.NegativeInfinity;

    public void Hide()
    {
        if (!Node.Active) return;
        Node.Active = false;
        SwitchFakeLight(on: false);
    }

    protected override void OnCreate()
    {
        beam?.Mesh = cone = BuildCone();
        card = Shapes.Quad(Vector2.One);
        foreach (MeshRenderer piece in (MeshRenderer[])[halo, ring, lamp]) piece?.Mesh ??= card;
    }

    protected override void OnDestroy()
    {
        cone?.Destroy();
        card?.Destroy();
    }

    protected override void OnLateFrame()
    {
        float step = (Time.UnscaledNow - switchedOnAt) / stepSeconds;
        float wanted = DialoguePlayer.IsPlaying ? 0f : 1f;
        if (air != wanted) (air, Level) = (Maths.MoveTowards(air, wanted, Time.UnscaledFrame / ClearSeconds), -1f);
        Apply(step < 0f ? 0f : step < flickerSteps.Length ? flickerSteps[(int)step] : 1f);
        ring?.Node.LocalRotation = groundTilt * Turn.Euler(90f, Time.UnscaledNow * ringSpinDegrees, 0f);
        if (EnvironmentCameraResolver.CachedMain(ref viewCamera) is not { } camera) return;
        halo?.Node.Rotation = Turn.Look(halo.Node.Position - camera.Node.Position);
    }

    void SwitchFakeLight(bool on)
    {
        fakeLight?.Node.Active = on;
        FakeLightManager.Active?.RebuildCache();
    }

    void Apply(float level)
    {
        if (Maths.Approximately(level, Level)) return;
        Level = level;
        // By day only the ring shows: in the air the light would be a smear on the sky, or on the bushes behind the car.
        float seen = TrackConditionApplier.Current.LightsOn ? air : 0f;
        Paint(beam, beamOpacity * level * seen);
        Paint(halo, level * seen);
        Paint(ring, ringOpacity * level);
        Paint(lamp, Maths.Lerp(LampRest, 1f, level) * seen);
    }

    void Paint(Renderer piece, float opacity)
    {
        piece?.Block.Set(TintId, (Vector4)color);
        piece?.Block.Set(OpacityId, opacity);
    }

    Mesh BuildCone()
    {
        var builder = new MeshBuilder();
        for (int i = 0; i <= segments; i++)
        {
            float around = (float)i / segments;
            Vector3 outward = Vector2.FromAngle(360f * around).AtHeight(0f);
            Vector3 normal = outward.WithY((bottomRadius - topRadius) / height).Normalized();
            int bottom = builder.AddVertex(outward * bottomRadius, normal, new Vector2(around, 0f));
            int top = builder.AddVertex((outward * topRadius).WithY(height), normal, new Vector2(around, 1f));
            if (i > 0) builder.AddQuad(bottom - 2, top - 2, top, bottom);
        }
        return builder.ToMesh("FinishSpotlightBeam");
    }
}

using Vantor.Car.Effects;

namespace Vantor.Rendering;

/// <summary>A headlight that the world's shaders know of. It borrows the values of a spot light, which it switches off.</summary>
public sealed class VantorHeadlightEmitter : Component
{
    const float NarrowestCone = 2.6f;

    [Authored(Optional = true)] public Light? referenceLight;
    [Authored] bool logicalEnabled = true, suppressed;

    (float Range, float Outer, float Inner) constantsFor = (-1f, -1f, -1f);
    Vector4 attenuation = new(1f, 0f, 0f, 1f);
    Node frame;

    /// <summary>The id of the car that it belongs to.</summary>
    public int OwnerId { get; private set; }

    public bool IsIlluminating => IsRunning && !suppressed && logicalEnabled && Intensity > 0f;
    public Vector3 Position => Node.Position;
    public Vector3 Forward => Node.Forward;
    public Vector3 CarUp => (frame.OrNull() ?? Node).Up;
    public Color LinearColor => referenceLight.OrNull()?.color.ToLinear() ?? Color.Black;
    public float Intensity => referenceLight.OrNull()?.intensity ?? 0f;
    public float Range => referenceLight.OrNull()?.range ?? 0f;
    public float InnerAngle => referenceLight.OrNull()?.innerSpotAngle ?? 0f;
    public float OuterAngle => referenceLight.OrNull()?.spotAngle ?? 0f;

    /// <summary>x: one over the squared range. z and w: the scale and offset that turn a cosine into the cone's strength.</summary>
    public Vector4 AttenuationConstants
    {
        get
        {
            if (constantsFor == (Range, OuterAngle, InnerAngle)) return attenuation;
            constantsFor = (Range, OuterAngle, InnerAngle);
            return attenuation = AttenuationOf(Range, OuterAngle, InnerAngle);
        }
    }

    /// <summary>How much it mattered to the camera at the last selection.</summary>
    internal float Score { get; set; }

    internal static Vector4 AttenuationOf(float range, float outerAngle, float innerAngle)
    {
        float outer = Vector2.FromAngle(MathF.Max(outerAngle, NarrowestCone) / 2f).X;
        float scale = 1f / MathF.Max(0.001f, Vector2.FromAngle(innerAngle / 2f).X - outer);
        return new Vector4(1f / MathF.Max(0.0001f, range * range), 0f, scale, -outer * scale);
    }

    internal string DescribeSwitches() => $"logical={logicalEnabled} suppressed={suppressed} light={referenceLight.OrNull()?.Enabled}";

    public void SetLogicalEnabled(bool on)
    {
        if (on == logicalEnabled) return;
        logicalEnabled = on;
        ApplyBackend();
        VantorHeadlightManager.NotifyChanged();
    }

    /// <summary>Keeps it from lighting the world at all, as for a ghost or a car on show.</summary>
    public void SetSuppressed(bool value)
    {
        if (value == suppressed) return;
        suppressed = value;
        if (suppressed) VantorHeadlightManager.Unregister(this);
        else if (IsRunning) VantorHeadlightManager.Register(this);
    }

    public void NotifyTeleported() => VantorHeadlightManager.NotifyChanged();

    public void SnapLit() => VantorHeadlightManager.SnapLit();

    internal void ApplyBackend()
    {
        if (!suppressed) referenceLight.OrNull()?.Enabled = false;
    }

    protected override void OnCreate() => referenceLight ??= Node.Get<Light>();

    protected override void OnEnable()
    {
        Node owner = Node.FindInParents<CarOnlyHeadlightIsolation>()?.Node ?? Node;
        (OwnerId, frame) = (owner.Id, Node.FindInParents<Body>()?.Node ?? owner);
        if (!suppressed) VantorHeadlightManager.Register(this);
    }

    protected override void OnDisable() => VantorHeadlightManager.Unregister(this);
}

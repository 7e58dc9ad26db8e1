/*
 * Holds the gauge cluster's place near the right edge of the screen and passes settings and
 * telemetry on to it. The forwarding methods go through Loaded, which creates the cluster from its
 * template if there is none yet; OnCreate already triggers this through ApplyPreferences. OnFrame
 * fits the area again when the screen or its safe area changes, and fades the whole group in or
 * out.
 */
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>The place in a screen where the gauge cluster sits. It loads the cluster when it is first needed.</summary>
public sealed class GaugeClusterHost : Component
{
    const string TemplatePath = "UI/GaugeClusters/GaugeCluster";

    // Shares of the screen.
    const float Margin = 0.012f, Width = 0.255f, Height = 0.22f, LeastHeight = 0.1f;
    const float Rightmost = 0.975f, Leftmost = 0.55f, Lowest = 0.018f;

    const float FadeSeconds = 0.2f;

    [Authored] bool anchorToSafeArea = true;

    GaugeCluster current;
    OpacityGroup group;
    bool suppressed;
    Rect lastSafeArea;
    Int2 lastScreenSize;

    public GaugeCluster? Current => current.OrNull();

    GaugeCluster? Loaded => Current ?? Load();

    public void ApplyPreferences() => Loaded?.ApplyPreferences();

    public void UpdateTelemetry(CarController_V2 car, float deltaTime) => Loaded?.UpdateTelemetry(car, deltaTime);

    public void UpdateReplayTelemetry(float speedMetersPerSecond, float rpm, float redlineRpm, int gear, float driftAngle,
        float slipYawVelocity, float boostPercent, float deltaTime) =>
        Loaded?.UpdateReplayTelemetry(speedMetersPerSecond, rpm, redlineRpm, gear, driftAngle, slipYawVelocity, boostPercent, deltaTime);

    public void SetPreview(GaugeClusterTheme theme) => Loaded?.SetPreview(theme);

    /// <summary>
    /// Creates the group on first use. Until then it is null and the fade in OnFrame does nothing.
    /// </summary>
    public void SetSuppressed(bool hidden) => (suppressed, group) = (hidden, group ?? Node.GetOrAdd<OpacityGroup>());

    public void SetAnchorToSafeArea(bool value) => anchorToSafeArea = value;

    protected override void OnCreate()
    {
        ApplySafeArea();
        ApplyPreferences();
    }

    protected override void OnFrame()
    {
        if (Screen.Size != lastScreenSize || Screen.SafeArea != lastSafeArea) ApplySafeArea();
        // Unscaled time keeps the fade independent of game speed. A frame of 0.05 seconds moves
        // the alpha by 0.25.
        group?.Alpha += (suppressed ? -1f : 1f) * Time.UnscaledFrame / FadeSeconds;
    }

    GaugeCluster? Load()
    {
        if (Assets.Load<Template>(TemplatePath) is not { } template)
        {
            Log.Error($"[GaugeClusterHost] The template \"{TemplatePath}\" is missing.");
            return null;
        }
        Node instance = template.Instantiate(Node);
        instance.Rect().Cover(Vector2.Zero, Vector2.One);
        if (instance.TryGet(out current!)) return current;
        Log.Error($"[GaugeClusterHost] The template \"{TemplatePath}\" has no {nameof(GaugeCluster)} component.");
        // Removes the unusable instance, since a later call through Loaded would create another
        // beside it.
        instance.Destroy();
        return null;
    }

    void ApplySafeArea()
    {
        // Returns without recording the screen, so OnFrame keeps asking for as long as the
        // recorded values differ.
        if (!anchorToSafeArea || Screen.Width < 1 || Screen.Height < 1) return;
        (lastSafeArea, lastScreenSize) = (Screen.SafeArea, Screen.Size);
        // On a screen that is safe to its edge, 1 - 0.012 is capped to 0.975, which puts the left
        // side at 0.72.
        float right = MathF.Min(lastSafeArea.XMax / Screen.Width - Margin, Rightmost);
        float bottom = MathF.Max(lastSafeArea.YMin / Screen.Height + Margin, Lowest);
        // The height shrinks to fit a low safe area, but not below LeastHeight.
        float top = MathF.Max(MathF.Min(lastSafeArea.YMax / Screen.Height - Margin, bottom + Height), bottom + LeastHeight);
        Node.Rect().Cover(new Vector2(MathF.Max(right - Width, Leftmost), bottom), new Vector2(right, top));
    }
}

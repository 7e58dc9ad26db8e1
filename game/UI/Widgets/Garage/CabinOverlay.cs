/*
 * Borrows three widgets from a copy of the racing HUD and drives them without a race. The first
 * EnterShowroom builds them, and each entry refreshes their look. TickShowroom then feeds the
 * gauges a made-up engine speed and animates the mirror. A widget the HUD lacks stays null and is
 * skipped.
 */
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.UI.Widgets;

/// <summary>
/// Shows mirror, steering wheel and gauges in the garage exactly as a race does: it takes them out of a copy of the racing HUD, and
/// revs the engine now and then.
/// </summary>
public sealed class CabinOverlay : Component
{
    const float RevPeriod = 6f, RevSeconds = 1.4f, RevShare = 0.78f, WobbleRpm = 60f;

    bool built;

    public static string HudTemplatePath => ScreenPrefabs.ResourceFolder + "RacingHudScreen";

    public RearviewMirrorGraphic? Mirror { get; private set; }
    public UISteeringJoystick? Steering { get; private set; }
    public GaugeClusterHost? Gauges { get; private set; }

    public void EnterShowroom()
    {
        if (!built) Build();
        Steering?.ApplySelectedVisual();
        Gauges?.ApplyPreferences();
        Mirror?.ResetState();
    }

    public void TickShowroom(float deltaTime, float idleRpm, float redlineRpm)
    {
        // Half a sine wave during the first 1.4 of every 6 seconds, and zero for the rest.
        float now = Time.UnscaledNow, phase = now % RevPeriod, pulse = phase < RevSeconds ? MathF.Sin(phase / RevSeconds * Maths.Pi) : 0f;
        float wobble = (MathF.Sin(9f * now) + 0.5f * MathF.Sin(23f * now)) * WobbleRpm;
        // Squaring the pulse softens its start and end. At 0.7 seconds it is 1, so a redline of
        // 8000 gives 6240, give or take a wobble below 90.
        float rpm = Maths.Lerp(idleRpm, RevShare * redlineRpm, pulse * pulse) + wobble;
        Gauges?.UpdateReplayTelemetry(0f, rpm, redlineRpm, 0, 0f, 0f, 0f, deltaTime);
        Mirror?.Animate(deltaTime);
    }

    static T? Find<T>(Node hud) where T : Component
    {
        var widget = hud.FindInChildren<T>();
        if (widget == null) Log.Warning($"Race HUD has no {typeof(T).Name}; cabin preview is missing it.");
        return widget;
    }

    /// <summary>The largest branch of the HUD that holds this widget and none of the others.</summary>
    static Node GroupOf(Component widget, List<Component> all, Node hud)
    {
        var group = widget.Node;
        // Climbs until the next parent is the HUD itself or also holds another widget, so each
        // widget brings its own surroundings along.
        while (group.Parent is { } parent && parent != hud && !all.Exists(other => other != widget && other.Node.IsWithin(parent)))
            group = parent;
        return group;
    }

    void Build()
    {
        // Set before loading, so a missing template is reported once and not tried again on each
        // entry.
        built = true;
        if (Assets.Load<Template>(HudTemplatePath) is not { } template)
        {
            Log.Error($"[CabinOverlay] The cabin preview needs the race HUD at \"{HudTemplatePath}\".");
            return;
        }

        var holder = new Node("CabinSource", Node) { Active = false };
        var hud = template.Instantiate(holder);
        (Mirror, Steering, Gauges) = (Find<RearviewMirrorGraphic>(hud), Find<UISteeringJoystick>(hud), Find<GaugeClusterHost>(hud));
        List<Component> widgets = [.. new Component?[] { Mirror, Steering, Gauges }.OfType<Component>()];
        // ConvertAll finds every group before the first one moves, as moving changes the parents
        // that GroupOf climbs.
        foreach (var group in widgets.ConvertAll(widget => GroupOf(widget, widgets, hud)))
            group.SetParent(Node);
        if (Steering != null) ParkSteering();
        // Only after the groups have moved out, or they would go with the holder.
        holder.Destroy();
    }

    /// <summary>
    /// Leaves the steering as a picture: its joystick parts are hidden, the component is off and
    /// its graphics take no touches.
    /// </summary>
    void ParkSteering()
    {
        Steering!.ApplySelectedVisual();
        Steering.SetJoystickVisualsHidden(true);
        Steering.Enabled = false;
        Steering.Node.FindAllInChildren<Graphic>().ForEach(graphic => graphic.Touchable = false);
    }
}

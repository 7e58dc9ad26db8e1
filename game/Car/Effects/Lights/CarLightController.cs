/*
 * Stores signal levels and pushes them to the lamps found below the car's node. SetSignal and its
 * shortcuts change a level and call ApplyAll, which tells listeners, resolves the headlight tint
 * and redraws islands, glow views and weave shells. Refresh must have collected the parts and
 * views first, which Rebuild sees to on creation, on enabling and after Configure.
 * RefreshLightWeave is the shorter path for animation frames and leaves levels and tint alone.
 */
namespace Vantor.Car.Effects;

/// <summary>
/// Holds the level of each light signal of a car and redraws its lamps when one changes. Blinking and fading belong to the callers.
/// </summary>
public sealed partial class CarLightController : Component
{
    /// <summary>The headlights reach the world through the beam globals, so a lamp's own light only carries values.</summary>
    public const bool PerLampBeamsEnabled = false;

    const int SignalCount = 9;

    [Authored] CarLightProfile profile;

    readonly float[] signalLevels = new float[SignalCount];
    readonly Dictionary<string, CarLightPart> parts = [];
    readonly List<CarLightGlowView> glowViews = [];
    float headlightScale = 1;
    /// <summary>
    /// Cached by ApplyAll for SignalColor, whereas the HeadlightTint property resolves the value
    /// anew.
    /// </summary>
    Color headlightTint = Color.White;
    ILightWeave lightWeave;

    /// <summary>Raised before the lamps are redrawn.</summary>
    public event Action SignalsChanged;

    public CarLightProfile Profile => profile;
    public Color HeadlightTint => ResolveHeadlightTint(profile);

    /// <summary>For a template: nothing is drawn or attached before the car comes to life.</summary>
    public static CarLightController For(CarLightProfile profile) => new() { profile = profile };

    /// <summary>
    /// A null profile counts as a neutral bulb, and missing settings give white.
    /// </summary>
    public static Color ResolveHeadlightTint(CarLightProfile? profile) =>
        HeadLightGlowSettings.Load()?.TintFor(profile?.headlightBulb ?? HeadlightBulb.Neutral) ?? Color.White;

    public void Configure(CarLightProfile newProfile)
    {
        profile = newProfile;
        Rebuild();
    }

    /// <summary>Looks for the car's lamps again.</summary>
    public void Rebuild()
    {
        Refresh();
        EnsureFlares();
    }

    public void EnsureFlares() => VehicleLightFlareEmitter.EnsureFor(this);

    /// <summary>
    /// The unsigned cast turns a negative signal into a huge number, so one comparison rejects both
    /// ends. Unknown signals read as 0.
    /// </summary>
    public float GetSignal(CarLightSignal signal) => (uint)signal < SignalCount ? signalLevels[(int)signal] : 0;

    public float SignalLevel(CarLightSignal signal) => GetSignal(signal);

    public void SetSignal(CarLightSignal signal, float level)
    {
        level = Math.Max(level, 0);
        // Callers may repeat a level each frame, as a near-equal one does not redraw. The
        // comparison is with the stored level, so tiny steps of a fade add up until one passes.
        // Levels have no upper limit.
        if ((uint)signal >= SignalCount || Maths.Approximately(level, signalLevels[(int)signal])) return;
        signalLevels[(int)signal] = level;
        ApplyAll();
    }

    public void SetSignal(CarLightSignal signal, bool on) => SetSignal(signal, on ? 1f : 0f);

    public void SetBrake(bool on) => SetSignal(CarLightSignal.Brake, on);

    public void SetBlinkers(float level) => SetSignal(CarLightSignal.Turn, level);

    public void SetReverse(bool on) => SetSignal(CarLightSignal.Reverse, on);

    public void SetHeadlights(bool on)
    {
        // The scale serves as the level, so headlights switched on at scale 0.6 are stored as 0.6
        // and not 1.
        SetSignal(CarLightSignal.LowBeam, on ? headlightScale : 0);
        SetSignal(CarLightSignal.DaytimeRunning, on ? headlightScale : 0);
    }

    public void SetHeadlightIntensityScale(float scale)
    {
        float before = headlightScale;
        headlightScale = Math.Max(scale, 0);
        foreach (var signal in (ReadOnlySpan<CarLightSignal>)[CarLightSignal.LowBeam, CarLightSignal.DaytimeRunning])
        {
            // Only lamps already lit take the new scale, so changing it does not switch the
            // headlights on. Writing the array directly leaves a single redraw for both signals.
            if (GetSignal(signal) > 0) signalLevels[(int)signal] = headlightScale;
        }
        if (!Maths.Approximately(headlightScale, before)) ApplyAll();
    }

    /// <summary>
    /// Only the two beams take the bulb's tint. Daytime running lights follow the headlight scale
    /// but keep their authored colour.
    /// </summary>
    public Color SignalColor(CarLightSignal signal, Color authored) =>
        signal is CarLightSignal.LowBeam or CarLightSignal.HighBeam ? headlightTint : authored;

    public void AttachLightWeave(ILightWeave controller) => lightWeave = controller;

    /// <summary>Sends a light animation's next frame without working out the zones again.</summary>
    public void RefreshLightWeave(ILightWeave controller)
    {
        if (profile?.islands == null || !controller.IsAlive()) return;
        foreach (var island in profile.islands)
        {
            if (PartOf(island) is { } part && controller.IsBound(island))
                controller.AppendLensProperties(island, part.AssemblyRenderer.SlotBlock(LensSlot));
        }
        // Flares are sent again because OverrideFlare lets the weave change their colour and
        // strength with the animation.
        ApplyGlowViews();
        controller.ApplyGlowShells();
    }

    protected override void OnCreate() => Rebuild();

    protected override void OnEnable() => Rebuild();

    void Refresh()
    {
        if (profile == null) return;
        parts.Clear();
        foreach (var part in Node.FindAllInChildren<CarLightPart>())
        {
            // Parts without an id cannot be matched to an island and are skipped. If two share an
            // id, the one found later wins.
            if (!string.IsNullOrEmpty(part.IslandId)) parts[part.IslandId] = part;
        }
        glowViews.Clear();
        Node.CollectInChildren(glowViews);
        // Position lights are lit by each refresh without a caller asking; SetSignal can still
        // change them until the next one.
        signalLevels[(int)CarLightSignal.Position] = 1;
        ApplyAll();
    }

    internal void ApplyAll()
    {
        // Comes before the profile check, so listeners hear of a change even when there is nothing
        // to draw.
        SignalsChanged.Raise();
        if (profile?.islands == null) return;
        // Has to precede the loop, as the islands and glow views read the cached tint through
        // SignalColor.
        headlightTint = ResolveHeadlightTint(profile);
        foreach (var island in profile.islands)
        {
            if (PartOf(island) is { } part) ApplyIsland(island, part);
        }
        ApplyGlowViews();
        lightWeave.OrNull()?.ApplyGlowShells();
    }

    /// <summary>
    /// Null means no lamp can be drawn: the island has no id, no part carries it, or its renderer
    /// is gone. Callers skip such islands.
    /// </summary>
    CarLightPart? PartOf(CarLightIsland island) =>
        island?.id != null && parts.TryGetValue(island.id, out var part) && part.AssemblyRenderer.IsAlive() ? part : null;

    void ApplyGlowViews()
    {
        foreach (var view in glowViews)
        {
            var island = profile.FindIsland(view.IslandId);
            // A view refers to its shape by index, which may no longer fit the profile; the
            // unsigned comparison also rejects negative ones.
            if (island?.glowShapes == null || (uint)view.ShapeIndex >= island.glowShapes.Count) continue;
            if (island.glowShapes[view.ShapeIndex] is not { } shape) continue;

            var color = SignalColor(shape.signal, shape.color);
            float scale = 1;
            lightWeave.OrNull()?.OverrideFlare(island, view, ref color, ref scale);
            // A shape without a flare is sent strength 0 and not skipped, so a flare shown earlier
            // goes out. Emission 8 at level 0.5, with no standby and both factors at 1, gives 4.
            view.SetFlare(color, shape.createFlare ? EmissionOf(shape) * shape.flareIntensity * scale : 0, shape.flareSize);
            if (view.Beam.IsAlive()) ApplyBeam(view.Beam, shape);
        }
    }

    void ApplyBeam(Light beam, CarLightGlowShape shape)
    {
        beam.Enabled = PerLampBeamsEnabled;
        beam.color = SignalColor(shape.signal, shape.color);
        // Uses the bare signal level, so standby light makes a lens glow but adds nothing to its
        // beam.
        beam.intensity = GetSignal(shape.signal) * shape.beamIntensity;
        beam.range = shape.beamRange;
        beam.spotAngle = shape.beamAngle;
    }

    /// <summary>
    /// Standby is added to the signal's share, not replaced by it: standby 0.5 and emission 8 give
    /// 0.5 when off and 8.5 at level 1.
    /// </summary>
    float EmissionOf(CarLightGlowShape shape) => shape.standbyEmission + GetSignal(shape.signal) * shape.emission;
}

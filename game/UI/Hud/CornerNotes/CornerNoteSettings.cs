/*
 * Keeps the tuning figures of the corner notes together with the player's preferences for them.
 * The properties read the preference store each time and clamp what they find, so no copy can go
 * stale. Each setter writes, saves and then raises Changed, which lets a bound view apply the new
 * value at once.
 */
namespace Vantor.UI.Hud;

/// <summary>
/// The numeric values are what is stored, so reordering the names would change the meaning of saved
/// choices. A new value also needs a higher clamp limit in the getter.
/// </summary>
public enum CornerNoteVisibility { Off, Minimal, Standard }

public enum CornerNoteTiming { Early, Normal, Late }

/// <summary>How the player likes the corner notes, and the figures that they are timed by.</summary>
public static class CornerNoteSettings
{
    /// <summary>
    /// One step is 0.05 s, the same as TickNoticeMarginSeconds: a corner is noticed up to a step
    /// late, and the margin makes up for it.
    /// </summary>
    public const float LogicHz = 20f, LogicStep = 1f / LogicHz;
    public const float EarlyLeadSeconds = 4.5f, NormalLeadSeconds = 3.5f, LateLeadSeconds = 2.8f, SpecialShapeExtraLeadSeconds = 0.7f;
    public const float MinimumShowDistanceM = 25f, PositiveAccelerationCapMps2 = 4f, AccelerationPredictionMaxSeconds = 1.5f;
    public const float TickNoticeMarginSeconds = 0.05f, BrakeReadTimeSeconds = 1.25f, BrakeMarginM = 8f;
    public const float SpeedRiseTimeSeconds = 0.15f, SpeedFallTimeSeconds = 0.45f, NearBandSeconds = 1.25f;
    /// <summary>
    /// Entry counts as reached 1.5 m early, while a pass is kept until 3 m after its exit.
    /// </summary>
    public const float EntryToleranceM = 1.5f, ExitToleranceM = 3f, MinimumPrimaryDwellSeconds = 0.6f;
    public const float LinkedIntoGapM = 12f, LinkedAndGapM = 35f, SecondaryHorizonSeconds = 7f;
    public const int MaxExpandedOccurrences = 8;
    public const float DistanceBucketHysteresisM = 1.5f, DistanceHiddenBelowM = 12f;
    public const float EntryFadeSeconds = 0.32f, ExitFadeSeconds = 0.22f;
    public const float WrongWayBackwardMeters = 5f, WrongWayBackwardSeconds = 0.5f;
    public const float ScaleMin = 0.85f, ScaleMax = 1.3f;

    /// <summary>
    /// Saved choices are found by these keys; changing one makes its setting fall back to the
    /// default.
    /// </summary>
    const string VisibilityKey = "hud_corner_notes_visibility_v1", TimingKey = "hud_corner_notes_timing_v1";
    const string ScaleKey = "hud_corner_notes_scale_v1", ContrastKey = "hud_corner_notes_contrast_v1";
    const string ReducedMotionKey = "hud_corner_notes_reduced_motion_v1";

    /// <summary>
    /// A reset of the game loop drops every subscriber, so a listener has to subscribe again
    /// afterwards.
    /// </summary>
    static CornerNoteSettings() => GameLoop.Resetting += static () => Changed = null;

    public static event Action? Changed;

    public static CornerNoteVisibility Visibility
    {
        // A stored number outside the enum is pulled to its nearest end: 7 reads as Standard.
        get => (CornerNoteVisibility)Math.Clamp(Preferences.GetInt(VisibilityKey, (int)CornerNoteVisibility.Standard), 0, 2);
        set => Store(VisibilityKey, (int)value);
    }

    public static CornerNoteTiming Timing
    {
        get => (CornerNoteTiming)Math.Clamp(Preferences.GetInt(TimingKey, (int)CornerNoteTiming.Normal), 0, 2);
        set => Store(TimingKey, (int)value);
    }

    public static float Scale
    {
        // Clamped on reading too, so a stored 1.5 still comes out as 1.3.
        get => Maths.Clamp(Preferences.GetFloat(ScaleKey, 1f), ScaleMin, ScaleMax);
        set
        {
            Preferences.SetFloat(ScaleKey, Maths.Clamp(value, ScaleMin, ScaleMax));
            Commit();
        }
    }

    public static bool HighContrast { get => Preferences.GetInt(ContrastKey) != 0; set => Store(ContrastKey, value ? 1 : 0); }
    public static bool ReducedMotion { get => Preferences.GetInt(ReducedMotionKey) != 0; set => Store(ReducedMotionKey, value ? 1 : 0); }

    public static float LeadSeconds(CornerNoteTiming timing) =>
        timing switch { CornerNoteTiming.Early => EarlyLeadSeconds, CornerNoteTiming.Late => LateLeadSeconds, _ => NormalLeadSeconds };

    public static string VisibilityName(CornerNoteVisibility visibility) =>
        visibility switch { CornerNoteVisibility.Off => "OFF", CornerNoteVisibility.Minimal => "PRIMARY ONLY", _ => "STANDARD" };

    public static string TimingName(CornerNoteTiming timing) =>
        timing switch { CornerNoteTiming.Early => "EARLY", CornerNoteTiming.Late => "LATE", _ => "NORMAL" };

    static void Store(string key, int value)
    {
        Preferences.SetInt(key, value);
        Commit();
    }

    /// <summary>
    /// Raised after the value is stored, so handlers that read the property see the new one.
    /// </summary>
    static void Commit()
    {
        Preferences.Save();
        Changed.Raise();
    }
}

/*
 * Sets the timetable of the results reveal and the two curves that turn a moment into a share of a
 * movement. Ramp gives linear progress, which the pose then eases; BackOut bends such a share so
 * that it swings past its end.
 */
namespace Vantor.UI.Race;

/// <summary>When each piece of the results comes in, in seconds of the reveal, and how far it travels, in canvas units.</summary>
static class RevealTimes
{
    public const float ScrimSeconds = 0.3f;
    public const float VerdictAt = 0.1f, VerdictSeconds = 0.35f, FlickerSeconds = 0.15f;
    public const float LightAt = 0.2f;
    public const float DockAt = 0.35f, DockSeconds = 0.2f, DockRise = 60f, DockLiveAt = 0.55f;
    public const float ReplayAt = 0.45f, ReplaySeconds = 0.2f;
    public const float PlateAt = 0.45f, PlateSeconds = 0.25f, PlatePunch = 1.15f;
    public const float HeroCountAt = 0.45f, HeroCountSeconds = 0.8f;
    public const float PanelAt = 0.6f, PanelSeconds = 0.3f, PanelRise = 80f;
    public const float TagsAt = 0.6f, TagsSeconds = 0.4f;
    public const float DeltaAt = 0.75f, DeltaSlideSeconds = 0.2f, DeltaSlide = 40f;
    public const float CoinAt = 0.95f, CoinSlideSeconds = 0.25f, CoinRise = 60f;
    /// <summary>
    /// The count lasts 0.8 seconds, so ticks at least 0.075 apart come to 11 at most, and the cap
    /// of 12 bites if the count is made longer.
    /// </summary>
    public const float CountAt = 1f, CountEnd = 1.8f, CountTickEvery = 0.075f, RecountSeconds = 0.6f;
    public const int MaxCountTicks = 12;
    public const float TilePunch = 1.08f, PunchSeconds = 0.2f;
    public const float LevelAt = 1.2f, StarTileAt = 1.3f, TileFadeSeconds = 0.2f;
    public const float XpAt = 1.85f, XpPopSeconds = 0.2f, RingSweepSeconds = 0.8f, LevelFlipDelay = 0.75f;
    public const float StarDelay = 0.1f, StarSeconds = 0.4f, GatePopSeconds = 0.22f;
    public const float AdDelay = 0.45f, AdDelayNoStar = 0.1f, AdSeconds = 0.3f, AdRise = 60f, AdShineSeconds = 0.6f;

    /// <summary>A time by which everything has come to rest.</summary>
    public const float Settled = 10000f;

    /// <summary>
    /// Zero until at, one from at + seconds on: Ramp(0.5, 0.45, 0.25) is 0.2. An infinite at gives
    /// zero, which holds back pieces whose start is not yet known. The length must be above zero.
    /// </summary>
    public static float Ramp(float t, float at, float seconds) => Maths.Clamp01((t - at) / seconds);

    /// <summary>
    /// Goes above one before it settles, so blend with an unclamped lerp or the swing is lost.
    /// </summary>
    public static float BackOut(float share) => Easing.OutBack(share, overshoot: 1.9f);
}

/*
 * Turns one running time in seconds into the scales, alphas and star counts of a cleared pin's
 * celebration. The screen's TickBeat moves Seconds on, PlayMoments fires what falls due between
 * two frames, and AnimateBeat reads the derived values. As these follow from Seconds, the
 * constructor's arguments and a few fields, EndBeat reaches the final look just by setting Seconds
 * to BeatEnd.
 */
using Vantor.CityMap;
using Vantor.Story;

namespace Vantor.UI.CityMap;

/// <summary>The clock of a cleared pin's celebration, and what follows from it at each moment.</summary>
sealed class PinClearShow(int pin, bool leaves, int from, int to)
{
    public const float BeatFlashStart = 0.3f, BeatFlashFade = 0.6f, BeatFlashEnd = 0.85f, BeatLift = 0.5f, BeatLand = 1.2f, BeatPop = 1.35f;
    public const float BeatLockTick = 1.7f, BeatRelease = 1.9f, BeatGlowStart = 2.4f, BeatInputLive = 2.8f, BeatEnd = 3.9f;
    public const float MarksFadeSeconds = 0.12f, LocksFadeSeconds = 0.2f, BeatPopSeconds = 0.3f, BeatRingSeconds = 0.4f, BeatFastSpeed = 4f;

    const float CountStep = 0.08f;

    /// <summary>Negative until the screen is in sight.</summary>
    public float Seconds = -1f;

    /// <summary>
    /// A skip raises it to BeatFastSpeed; above 1 it also keeps BeatBlocking true until the beat
    /// ends.
    /// </summary>
    public float Speed = 1f;
    public int NextPin = -1;
    public bool Eased, GlowLit;

    public int Pin => pin;
    public bool Leaves => leaves;
    public bool GainsStars => to > from;
    public bool EndsSeason => GainsStars && pin < MapPins.FirstSidePin && MapCareerEvents.StoryComplete;
    public bool ChipGone => Seconds >= BeatLift + MarksFadeSeconds;
    public bool PinGone => leaves && Seconds >= BeatPop + BeatPopSeconds;
    public bool LockReleased => Seconds >= BeatLockTick;
    public bool LocksGone => Seconds >= BeatLockTick + LocksFadeSeconds;
    public bool Flashes => Seconds is >= BeatFlashStart and < BeatFlashEnd;
    public int StarsCounted => LockReleased ? to : from;
    /// <summary>
    /// The first new star counts on landing, and one more every 0.08 s: going from 3 to 5, 1.25 s
    /// shows 4 and 1.3 s shows 5.
    /// </summary>
    public int StarsShown =>
        LockReleased ? to : Seconds < BeatLand ? from : Math.Min(to, from + (int)((Seconds - BeatLand) / CountStep) + 1);
    /// <summary>
    /// Not clamped: 0 at lift, 1 at landing, and beyond both outside that span.
    /// </summary>
    public float FlightShare => GainsStars ? (Seconds - BeatLift) / (BeatLand - BeatLift) : -1f;
    public float FlashAlpha => Seconds < BeatGlowStart ? 1f - Ramp(BeatFlashFade, 0.25f) : 1f;
    public float MarksAlpha => leaves && !ChipGone ? 1f - Ramp(BeatLift, MarksFadeSeconds) : 1f;
    public float LocksAlpha => LocksGone ? 1f : 1f - Ramp(BeatLockTick, LocksFadeSeconds);
    /// <summary>
    /// The literals 0.42 and 0.43 continue from BeatFlashStart + 0.12 to BeatFlashEnd, so they must
    /// move with those.
    /// </summary>
    public float FlashScale =>
        Seconds < BeatFlashStart + 0.12f ? 1.3f * Easing.OutBack(Ramp(BeatFlashStart, 0.12f)) : 1.3f - 0.3f * Ramp(0.42f, 0.43f);
    public float LockScale => 1f + 0.25f * Swell(BeatLockTick, 0.35f);
    public float GlowScale =>
        Seconds < BeatGlowStart + 0.35f ? Easing.OutBack(Ramp(BeatGlowStart, 0.35f)) : 1f + 0.15f * Swell(2.75f, 0.5f);

    public float Punch =>
        !GainsStars ? 1f : 1f + 0.18f * (Easing.OutQuad(Ramp(BeatLand, 0.06f)) - Easing.OutBack(Ramp(BeatLand + 0.06f, 0.25f)));

    /// <summary>
    /// A leaving pin shrinks to 0 at 0.08 + 0.22 s, which is BeatPopSeconds, just as PinGone turns
    /// true.
    /// </summary>
    public float PinScale => leaves
        ? (1f + 0.12f * Easing.OutQuad(Ramp(BeatPop, 0.08f))) * (1f - Maths.SmoothStep(Ramp(BeatPop + 0.08f, 0.22f)))
        : 1f + 0.12f * Swell(BeatPop, BeatPopSeconds);

    public bool GlowFor(int other) => (other == pin && Flashes) || (other == NextPin && GlowLit);

    /// <summary>
    /// Going from 3 to 5 opens what needs 4 or 5; what needs 3 was open before.
    /// </summary>
    public bool Opens(int starsRequired) => from < starsRequired && starsRequired <= to;

    public float Ramp(float start, float length) => Maths.Clamp01((Seconds - start) / length);

    float Swell(float start, float length) => MathF.Sin(Maths.Pi * Ramp(start, length));
}

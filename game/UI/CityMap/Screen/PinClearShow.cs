namespace Vantor.UI.CityMap;

/// <summary>The clock of a cleared pin's celebration, and what follows from it at each moment.</summary>
sealed class PinClearShow(int pin, bool leaves, int from, int to)
{
    public const float FlashStart = 0.3f, Lift = 0.5f, FlashFade = 0.6f, FlashEnd = 0.85f, Land = 1.2f, Pop = 1.35f, PopEnd = 1.65f;
    public const float LockTick = 1.7f, Release = 1.9f, GlowStart = 2.4f, InputLive = 2.8f, End = 3.9f;
    public const float RingSeconds = 0.4f, FastSpeed = 4f;

    const float CountStep = 0.08f;

    /// <summary>Negative until the screen is in sight.</summary>
    public float Seconds = -1f;

    public float Speed = 1f;
    public int NextPin = -1;
    public bool Eased, GlowLit;

    public int Pin => pin;
    public bool Leaves => leaves;
    public bool GainsStars => to > from;
    public bool ChipGone => Seconds >= Lift;
    public bool PinGone => leaves && Seconds >= PopEnd;
    public bool LockReleased => Seconds >= LockTick;
    public bool Flashes => Seconds is >= FlashStart and < FlashEnd;
    public int StarsCounted => LockReleased ? to : from;
    public int StarsShown => LockReleased ? to : Seconds < Land ? from : Math.Min(to, from + (int)((Seconds - Land) / CountStep) + 1);
    public float FlightShare => GainsStars ? (Seconds - Lift) / (Land - Lift) : -1f;
    public float FlashAlpha => Flashes ? 1f - Ramp(FlashFade, 0.25f) : 1f;
    public float FlashScale =>
        Seconds < FlashStart + 0.12f ? 1.3f * Easing.OutBack(Ramp(FlashStart, 0.12f)) : 1.3f - 0.3f * Ramp(0.42f, 0.43f);
    public float LockScale => 1f + 0.25f * Swell(LockTick, 0.35f);
    public float GlowScale => Seconds < GlowStart + 0.35f ? Easing.OutBack(Ramp(GlowStart, 0.35f)) : 1f + 0.15f * Swell(2.75f, 0.5f);

    public float Punch =>
        !GainsStars ? 1f : 1f + 0.18f * (Easing.OutQuad(Ramp(Land, 0.06f)) - Easing.OutBack(Ramp(Land + 0.06f, 0.25f)));

    public float PinScale => leaves
        ? (1f + 0.12f * Easing.OutQuad(Ramp(Pop, 0.08f))) * (1f - Maths.SmoothStep(Ramp(Pop + 0.08f, 0.22f)))
        : 1f + 0.12f * Swell(Pop, PopEnd - Pop);

    public bool GlowsOn(int other) => (other == pin && Flashes) || (other == NextPin && GlowLit);

    public bool Opens(int starsRequired) => from < starsRequired && starsRequired <= to;

    public float Ramp(float start, float length) => Maths.Clamp01((Seconds - start) / length);

    float Swell(float start, float length) => MathF.Sin(Maths.Pi * Ramp(start, length));
}

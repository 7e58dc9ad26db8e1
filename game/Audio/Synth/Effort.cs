using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>
/// How much of its power a car uses. A foot that stays down through a bend makes no engine pull: the speed that it gains tells.
/// Spinning wheels hold the revs near the top, and there it roars in any case.
/// </summary>
public struct Effort()
{
    const float Least = 0.32f, NearSeconds = 0.08f, FarSeconds = 0.25f, DragPerSquare = 0.001f, EaseSeconds = 0.07f;
    const float ForgetSeconds = 20f, WeakestPull = 1.5f, StrongestPull = 9f;    // of its best pull so far, in m/s²

    float near, far, best = 3f, share = 1f;

    /// <summary>From <see cref="Least"/> to 1. A car that stands is free to roar.</summary>
    public readonly float Share => share;

    public void Advance(in CarState state, float rev, float dt)
    {
        // While the clutch is open the speed tells nothing.
        if (state.Clutch < 0.5f) return;
        float speed = state.Speed > 0f ? Math.Min(state.Speed, 150f) : 0f;
        Follow(ref near, speed, NearSeconds, dt);
        Follow(ref far, speed, FarSeconds, dt);
        float pull = Math.Min((near - far) / (FarSeconds - NearSeconds) + DragPerSquare * near * near, StrongestPull);
        Follow(ref best, Math.Max(pull, WeakestPull), pull > best ? 0.3f : ForgetSeconds, dt);
        float used = Math.Max(Ramp(0.1f, 0.65f, pull / best), Ramp(0.84f, 0.92f, rev));
        Follow(ref share, Lerp(1f, Lerp(Least, 1f, used), Ramp(8f, 16f, near)), EaseSeconds, dt);
    }
}

/*
 * Shapes the slowed clock after a catch and carries the caught car from the road to storage.
 * CompleteCatch starts both through DropBack and catchDipActive, and the two Tick methods advance
 * them. A faded car leaves fallingBack through Retire, which either releases it or hands it to
 * parkedCaught for CleanupAllRivals to release.
 */
using Vantor.Car.Look;

namespace Vantor.Race;

// What marks a catch: a short slow motion, while the rival drops back and fades. Both run in real time.
public sealed partial class ChaseSessionDirector
{
    const float ShortestDipPhase = 0.01f, SlowestDip = 0.05f;

    readonly List<ChaseCar> fallingBack = new(4), parkedCaught = [];

    float catchDipElapsed;
    bool catchDipActive;

    /// <summary>
    /// Each end builds on the one before, and the shortest phase keeps them apart. With the default
    /// tuning they fall at 0.06, 0.22 and 0.56 seconds.
    /// </summary>
    float DipEaseEnd => MathF.Max(ShortestDipPhase, settings.catchSlowMotionEaseSeconds);
    float DipHoldEnd => DipEaseEnd + MathF.Max(ShortestDipPhase, settings.catchSlowMotionHoldSeconds);
    float DipEnd => DipHoldEnd + MathF.Max(ShortestDipPhase, settings.catchSlowMotionRecoverSeconds);

    void RestoreTimeScale() => (catchDipActive, Time.Scale) = (false, 1f);

    void TickCatchDip()
    {
        // A clock that stands still is left alone, since the write below would set it running
        // again.
        if (!catchDipActive || Time.Scale <= 0f) return;
        catchDipElapsed += Time.UnscaledFrame;
        float depth = Maths.SmoothRamp(0f, DipEaseEnd, catchDipElapsed) - Maths.SmoothRamp(DipHoldEnd, DipEnd, catchDipElapsed);
        Time.Scale = Maths.Lerp(1f, Maths.Clamp(settings.catchSlowMotionScale, SlowestDip, 1f), depth);
        if (catchDipElapsed >= DipEnd) RestoreTimeScale();
    }

    void EaseOutOfCatchDip()
    {
        // Jumps to the recovery phase, and the maximum keeps a recovery already under way from
        // starting over.
        if (catchDipActive) catchDipElapsed = MathF.Max(catchDipElapsed, DipHoldEnd);
    }

    void DropBack(ChaseCar caught)
    {
        caught.CapSpeed(settings.caughtRivalSpeed, settings.rendezvousCapResponse);
        caught.LeaveField();
        (caught.Dissolve, caught.FadeStart) = (new CarDissolve(caught.Car.Node), Time.UnscaledNow);
        fallingBack.Add(caught);
    }

    void TickFades()
    {
        // Runs backwards because RemoveAt shifts the later cars down.
        for (int i = fallingBack.Count - 1; i >= 0; i--)
        {
            ChaseCar caught = fallingBack[i];
            // A fade time of zero gives infinity or NaN, which fails the test below and retires
            // the car at once.
            float fade = (Time.UnscaledNow - caught.FadeStart) / settings.caughtFadeSeconds;
            if (caught.Usable && fade < 1f)
            {
                caught.Dissolve.Show(MathF.Max(fade, NearCarFade.Share(caught.Car.Node)));
                continue;
            }
            fallingBack.RemoveAt(i);
            if (Retire(caught)) caught.Park();
        }
    }

    /// <summary>At the end of the chase the roster's cars stay on the road, for the results.</summary>
    void FinishFades()
    {
        foreach (ChaseCar caught in fallingBack) Retire(caught);
        fallingBack.Clear();
    }

    /// <returns>True when the car is kept.</returns>
    bool Retire(ChaseCar caught)
    {
        // Only a usable roster car is kept.
        if (caught is not { Usable: true, Pooled: true })
        {
            caught.Release();
            return false;
        }
        caught.Dissolve.Show(0f);
        caught.ClearSpeedCap();
        parkedCaught.Add(caught);
        return true;
    }
}

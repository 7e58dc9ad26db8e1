/*
 * Sums up how the player's car is driven and writes a line for each judged race and each settled
 * drift stretch. Watch adds a frame's share whenever the newcomer reports Moving, and the last
 * Note writes the sums and clears them, so a line covers only what came since the one before.
 * Dispose has to be called, because StretchSettled is a static event and would go on calling the
 * diary.
 */
using Vantor.Race;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Tells after each try at a race how it ended, and how the player's car was driven.</summary>
public sealed class RaceDiary : IDisposable
{
    readonly Newcomer newcomer;
    readonly Action<string> write;
    CarController_V2 car;
    float metres, seconds, wallSeconds;
    int touches;

    public RaceDiary(Newcomer newcomer, Action<string> write)
    {
        (this.newcomer, this.write) = (newcomer, write);
        newcomer.Moving += Watch;
        newcomer.Judged += Note;
        DriftBattlePrototypeController.StretchSettled += Note;
    }

    public void Dispose()
    {
        newcomer.Moving -= Watch;
        newcomer.Judged -= Note;
        DriftBattlePrototypeController.StretchSettled -= Note;
        // Following no car takes the handler off the last one.
        Follow(null);
    }

    void Watch()
    {
        if (!Newcomer.IsRacing) return;
        Follow(GameManager.Instance.PlayerCar.OrNull());
        if (car == null) return;
        (seconds, metres) = (seconds + Time.Frame, metres + car.ActualSpeed * Time.Frame);
        if (car.IsWallScraping) wallSeconds += Time.Frame;
    }

    void Follow(CarController_V2 next)
    {
        // Watch calls this every racing frame, so the same car must leave the sums alone.
        if (next == car) return;
        if (car.IsAlive()) car.WallHit -= Count;
        car = next;
        if (car != null) car.WallHit += Count;
        metres = 0f;
        seconds = 0f;
        wallSeconds = 0f;
        touches = 0;
    }

    void Count(float side, float severity) => touches++;

    void Note(DriftBattleStretchRow stretch) =>
        Note($"stretch {stretch.Number}: {stretch.PlayerPoints} to {stretch.RivalPoints}", !stretch.PlayerWon);

    void Note(PostRaceResult result, bool lost)
    {
        // Without a number of seconds the result's own text stands in. A gap of zero is written as
        // +0.0 s.
        string gap = float.IsNaN(result.DeltaSeconds) ? result.Delta : FormattableString.Invariant($"{result.DeltaSeconds:+0.0;-0.0} s");
        Note($"{result.Verdict} {gap} {result.HeroText}", lost);
    }

    void Note(string what, bool lost)
    {
        // The floors of one metre and one second keep the divisions finite. With 500 m in 20 s and
        // 2 touches the line says 90 km/h and 4.0 touches a km.
        float km = MathF.Max(metres, 1f) / 1000f;
        write(FormattableString.Invariant(
            $"{(lost ? "LOST" : "won "),-5}{what,-36}{km,5:0.0} km {3.6f * metres / MathF.Max(seconds, 1f),4:0} km/h {touches / km,5:0.0} touches a km {wallSeconds / MathF.Max(seconds, 1f),4:0%} at walls"));
        metres = 0f;
        seconds = 0f;
        wallSeconds = 0f;
        touches = 0;
    }
}

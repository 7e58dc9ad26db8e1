using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>Watches one car through a race for whatever a player would hold against its driver.</summary>
public sealed partial class Conduct(Entrant entrant)
{
    public readonly record struct Sample(float Progress, float Kmh, float Slip, float Lateral, float Lead, float Assist, float Pace,
        float Aim, bool Nitro);

    /// <summary>The launch is no crawl.</summary>
    const float LaunchSeconds = 6f;
    const float HairpinCurvature = 0.025f;

    readonly uint teleportsAtStart = entrant.Car.TeleportRevision;
    float hairpinSeconds, hairpinSlip, seconds, carefulSeconds;

    public Entrant Entrant => entrant;
    public List<Sample> Samples { get; } = [];
    public float WallSeconds { get; private set; }
    public float SlowestSpeed { get; private set; } = float.MaxValue;

    /// <summary>Degrees between the car's path and the road's direction.</summary>
    public float WorstHeading { get; private set; }

    public float HairpinSlip => hairpinSlip / MathF.Max(hairpinSeconds, Time.Step);
    public float CarefulShare => carefulSeconds / seconds;
    IEnumerable<float> LeadBySixths => from sixth in Enumerable.Range(1, 6) select Samples[Samples.Count * sixth / 6 - 1].Lead;
    public bool WasReset => entrant.Car.TeleportRevision != teleportsAtStart;

    public void Step(Entrant player)
    {
        CarController_V2 car = entrant.Car;
        float lead = entrant.Progress - player.Progress;
        seconds += Time.Step;
        if (car.IsWallScraping) WallSeconds += Time.Step;
        if (entrant.Bot is { SafetyIntervention: true }) carefulSeconds += Time.Step;
        if (seconds > LaunchSeconds)
        {
            SlowestSpeed = MathF.Min(SlowestSpeed, car.ActualSpeed);
            WorstHeading = MathF.Max(WorstHeading, car.RoadPlaneVelocity.Angle(Vector2.UnitX));
        }
        if (MathF.Abs(car.UpcomingCurvature) > HairpinCurvature)
            (hairpinSeconds, hairpinSlip) = (hairpinSeconds + Time.Step, hairpinSlip + MathF.Abs(car.BodyDriftAngle) * Time.Step);
        if (entrant != player) WatchFight(player.Car, lead);
        Samples.Add(new Sample(entrant.Progress, car.SpeedKmh, car.BodyDriftAngle, car.LateralOffset, lead,
            entrant.Bot?.PaceScript?.Assist ?? 0f, car.ExternalPaceMultiplier,
            entrant.Bot?.TargetLateral ?? car.Node.Get<SimpleDriver>()?.lane ?? 0f, car.Nitro.Active));
    }

    public override string ToString() =>
        $"{entrant.Car.AppliedDefinition.Id,-10}{entrant.Progress,6:0} m  walls {WallSeconds,4:0.0} s"
        + $"  slowest {SlowestSpeed * 3.6f,3:0} km/h"
        + $"  heading {WorstHeading,2:0}  hairpin slip {HairpinSlip,2:0}  careful {CarefulShare,4:P0}"
        + $"  shunts {Shunts} ({HardestShunt:0.0} m/s)  cut in {CutIns} ({HardestCutIn:0.0} m/s)"
        + $"  run into {HitsFromBehind} ({HardestHitFromBehind:0.0} m/s)"
        + $"  tried {Tries}, level {TimesLevel}, passed {PassesOnPlayer}, was passed {PassesByPlayer}{(WasReset ? "  RESET" : "")}"
        + $"  lead {string.Join(' ', LeadBySixths.Select(lead => $"{lead:+0;-0}"))}";
}

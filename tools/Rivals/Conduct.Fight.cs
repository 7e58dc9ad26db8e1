using Vantor.Vehicle;

namespace Vantor.Tools;

// What goes on between a rival and the player.
public sealed partial class Conduct
{
    const float ClearlyAhead = 5f, NoseLength = 0.7f, InLineWidth = 0.9f;

    /// <summary>Whoever was in another lane so shortly before has cut in.</summary>
    const float CutInSeconds = 1.5f;

    bool wasTouching, wasPassing, wasLevel, movedOver;
    int side;
    float sinceOtherLane = float.MaxValue;
    Vector2 approach;

    /// <summary>Touches that it made with its nose on the player's car, and the fastest of them in m/s.</summary>
    public int Shunts { get; private set; }
    public float HardestShunt { get; private set; }

    /// <summary>Touches that it made by moving over onto the player's car, from beside or before it.</summary>
    public int CutIns { get; private set; }
    public float HardestCutIn { get; private set; }

    /// <summary>Touches in which the player ran into its tail, without its having cut in.</summary>
    public int HitsFromBehind { get; private set; }
    public float HardestHitFromBehind { get; private set; }
    public float TouchingSeconds { get; private set; }

    /// <summary>Every touch on the player's car: its sample, and how hard it was in m/s.</summary>
    public List<(int Sample, float Blow)> Touches { get; } = [];

    /// <summary>How often it pulled out to pass the player's car, and how often it got beside it so.</summary>
    public int Tries { get; private set; }
    public int TimesLevel { get; private set; }
    public int PassesOnPlayer { get; private set; }
    public int PassesByPlayer { get; private set; }

    void WatchFight(CarController_V2 player, float lead)
    {
        CarController_V2 car = entrant.Car;
        float reach = car.BodyHalfLength + player.BodyHalfLength;
        bool inLine = MathF.Abs(car.LateralOffset - player.LateralOffset) < InLineWidth * (car.BodyHalfWidth + player.BodyHalfWidth);
        bool touching = car.HasActiveCarContact && player.HasActiveCarContact && MathF.Abs(lead) < reach + 1f;
        if (!inLine) movedOver = ClosesInMoreThan(player);
        if (touching && !wasTouching) JudgeTouch(player, lead / reach, inLine);
        if (touching) TouchingSeconds += Time.Step;
        sinceOtherLane = inLine ? sinceOtherLane + Time.Step : 0f;

        bool passing = entrant.Bot is { IsPassing: true } && lead < 0f, level = !inLine && MathF.Abs(lead) < reach;
        if (passing && !wasPassing) Tries++;
        if (level && !wasLevel && side < 0) TimesLevel++;
        (wasPassing, wasTouching, wasLevel) = (passing, touching, level);
        approach = car.RoadPlaneVelocity - player.RoadPlaneVelocity;

        if (MathF.Abs(lead) < ClearlyAhead) return;
        if (side < 0 && lead > 0f) PassesOnPlayer++;
        if (side > 0 && lead < 0f) PassesByPlayer++;
        side = Math.Sign(lead);
    }

    /// <param name="lead">In half lengths of both cars: -1 is nose to tail.</param>
    void JudgeTouch(CarController_V2 player, float lead, bool inLine)
    {
        CarController_V2 car = entrant.Car;
        float towards = Math.Sign(player.LateralOffset - car.LateralOffset);
        // A rub along the doors is none, however fast.
        bool behind = inLine && lead < -NoseLength;
        if (behind) (Shunts, HardestShunt) = (Shunts + 1, MathF.Max(HardestShunt, approach.X));
        bool before = inLine && lead > NoseLength, onto = before && movedOver && sinceOtherLane < CutInSeconds;
        float blow = before ? -approach.X : towards * approach.Y;
        Touches.Add((Samples.Count, MathF.Max(blow, behind ? approach.X : 0f)));
        if (before && !onto) (HitsFromBehind, HardestHitFromBehind) = (HitsFromBehind + 1, MathF.Max(HardestHitFromBehind, blow));
        else if (onto || (!before && !behind && ClosesInMoreThan(player))) (CutIns, HardestCutIn) = (CutIns + 1, MathF.Max(HardestCutIn, blow));
        Log.Info($"[Touch] {car.Node.Name} @ {car.RoadDistance:0} m  lead {lead:0.00}  aside {car.LateralOffset - player.LateralOffset:0.0}"
            + $"  approach {approach.X:0.0}, {approach.Y:0.0}  nitro {car.Nitro.Active}  passing {entrant.Bot is { IsPassing: true }}"
            + $"  speed {car.ActualSpeed:0}/{player.ActualSpeed:0}  brake {entrant.Bot?.BrakeInput ?? 0f:0.00}+{car.AdaptiveCornerDeceleration:0.0}/{player.AdaptiveCornerDeceleration:0.0}"
            + $"  pace {car.ExternalPaceMultiplier:0.00}  sideways {car.RoadPlaneVelocity.Y:0.0}/{player.RoadPlaneVelocity.Y:0.0}"
            + $"  moved over {movedOver}  player's nitro {player.Nitro.Active}  {entrant.Bot?.ActiveMistake}");
    }

    /// <summary>Whether it, more than the player, is bringing the two cars' lanes together.</summary>
    bool ClosesInMoreThan(CarController_V2 player)
    {
        float towards = Math.Sign(player.LateralOffset - entrant.Car.LateralOffset);
        return towards * entrant.Car.RoadPlaneVelocity.Y > -towards * player.RoadPlaneVelocity.Y;
    }
}

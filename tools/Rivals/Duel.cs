using Vantor.Race;

namespace Vantor.Tools;

/// <summary>How much of a fight a race was, seen from the player's seat.</summary>
public sealed class Duel
{
    const float Near = 20f, Clearly = 3f, GridSeconds = 6f, InView = 60f, Beside = 4.5f;

    /// <summary>The part of a race in which the rival should lead about as often as the player.</summary>
    const float OpenShare = 0.75f;
    const int Shares = 8;

    readonly float[] leads;

    public Duel(TrialRace race, int attempt)
    {
        (Attempt, Won) = (attempt, race.Won);
        float[] all = [.. Enumerable.Range(0, race.Cars[0].Samples.Count).Select(step => -race.Rivals.Max(rival => rival.Samples[step].Lead))];
        (Seconds, leads) = (all.Length * Time.Step, all[(int)(GridSeconds / Time.Step)..]);
        int side = 0;
        foreach (float lead in leads.Where(lead => MathF.Abs(lead) > Clearly))
        {
            if (side * lead < 0f) Changes++;
            side = Math.Sign(lead);
        }
        Entrant behind = race.Margin > 0f ? race.Rivals.MaxBy(rival => rival.Entrant.Progress).Entrant : race.Cars[0].Entrant;
        (Margin, MarginSeconds) = (race.Margin, race.Margin / MathF.Max(behind.Car.ActualSpeed, 10f));
        Led = Share(leads[..(int)(OpenShare * leads.Length)], lead => lead < 0f);
        Seen = Share(leads, lead => lead is > -InView and < Beside);
        HardestByRival = race.Rivals.Max(rival => MathF.Max(rival.HardestShunt, rival.HardestCutIn));
        HardestByPlayer = race.Rivals.Max(rival => rival.HardestHitFromBehind);
        (Walls, RivalWalls) = (race.Cars[0].WallSeconds, race.Rivals.Max(rival => rival.WallSeconds));
    }

    public int Attempt { get; }
    public bool Won { get; }
    public float Seconds { get; }
    public float Margin { get; }
    public float MarginSeconds { get; }
    public int Changes { get; }

    /// <summary>For how much of the open part of the race a rival was in front.</summary>
    public float Led { get; }

    /// <summary>For how much of the race the player had a rival beside him, or ahead and near enough to hunt.</summary>
    public float Seen { get; }
    public float HardestByRival { get; }
    public float HardestByPlayer { get; }
    public float Walls { get; }
    public float RivalWalls { get; }

    public static string Sum(IReadOnlyCollection<Duel> duels)
    {
        Duel[] first = [.. duels.Where(duel => duel.Attempt == 0)];
        return $"of {duels.Count}: first tries won {Share(first, duel => duel.Won):P0}"
            + $"  changes {Median(duel => duel.Changes):0.0}, any in {Share(duels, duel => duel.Changes > 0):P0}"
            + $"  rival led {duels.Average(duel => duel.Led):P0}, in view {duels.Average(duel => duel.Seen):P0}"
            + $"  margin {Median(duel => MathF.Abs(duel.MarginSeconds)):0.00} s"
            + $"  over 5 m/s {duels.Count(duel => MathF.Max(duel.HardestByRival, duel.HardestByPlayer) > 5f)}"
            + $"  walls {duels.Average(duel => duel.Walls):0.0}/{duels.Average(duel => duel.RivalWalls):0.0}";

        float Median(Func<Duel, float> of)
        {
            float[] sorted = [.. duels.Select(of).Order()];
            return (sorted[(sorted.Length - 1) / 2] + sorted[sorted.Length / 2]) / 2f;
        }
    }

    public override string ToString()
    {
        string shares = string.Join(' ', Enumerable.Range(1, Shares).Select(share => $"{leads[leads.Length * share / Shares - 1],4:+0;-0}"));
        return $"{(Won ? "won " : "LOST")} {Margin,5:+0;-0} m {MarginSeconds,5:+0.0;-0.0} s  largest {leads.MaxBy(MathF.Abs),5:+0;-0} m"
            + $"  changes {Changes}  near {Share(leads, lead => MathF.Abs(lead) < Near),4:P0}  led {Led,4:P0}  seen {Seen,4:P0}"
            + $"  after {Seconds,5:0.0} s  lead {shares}  hardest {HardestByRival:0.0}/{HardestByPlayer:0.0}  walls {Walls:0.0}/{RivalWalls:0.0}";
    }

    static float Share<T>(IReadOnlyCollection<T> of, Func<T, bool> fits) => of.Count(fits) / (float)Math.Max(of.Count, 1);
}

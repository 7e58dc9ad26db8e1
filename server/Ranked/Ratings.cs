namespace Vantor.Server;

/// <summary>What a match is worth.</summary>
public static class Ratings
{
    public const int Highest = 10_000, HighestFirst = 2500;
    const double Swing = 100, Spread = 2000;

    public static (int Stake, int Win) Terms(int own, int rival)
    {
        double expected = 1 / (1 + Math.Pow(10, (rival - own) / Spread));
        return (Math.Min(own, (int)Math.Round(Swing * expected)), Math.Max(1, (int)Math.Round(Swing * (1 - expected))));
    }

    /// <summary>Beating k of a route's rivals earns the k-th lowest of their ratings. A tie loses.</summary>
    public static int FirstRating(int timeMs, IReadOnlyCollection<RivalRun> rivals)
    {
        int beaten = rivals.Count(rival => timeMs < rival.time_ms);
        return beaten == 0 ? 0 : Math.Min(rivals.Select(rival => rival.elo).Order().ElementAt(beaten - 1), HighestFirst);
    }
}

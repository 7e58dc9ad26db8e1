namespace Vantor.Online;

/// <summary>All that the server knows of the game. The content build writes it.</summary>
public sealed class Catalogue
{
    public const string BuiltFile = "Online/catalogue.json";

    /// <summary>The middle of every road, as three numbers for each point. A loop ends where it began.</summary>
    public Dictionary<string, float[]> roads = [];

    /// <summary>Every record key, with where it is driven.</summary>
    public Dictionary<string, Course> boards = [];

    /// <summary>The most that a metre of road can bring in a drift race.</summary>
    public float driftPointsPerMetre;

    public string[] cars = [];
    public Badge[] badges = [];
    public DailyCourse[] dailyCourses = [];
    public int dailyFinishSilver;

    /// <summary>Best first.</summary>
    public DailyPrize[] dailyPrizes = [];

    /// <summary>Track ids, with the length of a lap in metres.</summary>
    public Dictionary<string, float> rankedRoutes = [];

    public Rival[] rivals = [];
    public BoardReset[] resets = [];

    public sealed record Badge(int code, bool provenOnDevice);

    /// <param name="start">In metres along the road; null for a whole loop, which may begin anywhere.</param>
    /// <param name="metres">Less than 0 against the road's direction.</param>
    public sealed record Course(string road, float? start, float metres);

    public sealed record DailyCourse(string track, bool reversed, string weather, float metres);

    public sealed record DailyPrize(float topPercent, int silver, int tripleSpins, int superspins);

    public sealed record Rival(string key, string name, int elo);

    /// <summary>
    /// Empties a key's boards. Times are Unix seconds, 0 for never; builds before <paramref name="build"/> drove the old road.
    /// </summary>
    public sealed record BoardReset(string key, long timesAt, long driftsAt, int build);
}

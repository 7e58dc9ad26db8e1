namespace Vantor.Online;

/// <summary>All that the server knows of the game. The content build writes it.</summary>
public sealed class Catalogue
{
    public const string BuiltFile = "Online/catalogue.json";

    /// <summary>Every record key, with the length of its course in metres.</summary>
    public Dictionary<string, float> courses = [];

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

    public sealed record DailyCourse(string track, bool reversed, string weather, float metres);

    public sealed record DailyPrize(float topPercent, int silver, int tripleSpins, int superspins);

    public sealed record Rival(string key, string name, int elo);

    /// <summary>
    /// Empties a key's boards. Times are Unix seconds, 0 for never; builds before <paramref name="build"/> drove the old road.
    /// </summary>
    public sealed record BoardReset(string key, long timesAt, long driftsAt, int build);
}

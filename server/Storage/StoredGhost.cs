namespace Vantor.Server;

/// <summary>An uploaded ghost as it was measured on arrival. Bytes that the game would not play have no duration.</summary>
public sealed class StoredGhost
{
    const int SlackMs = 500;
    const double LeastShareOfCourse = 0.8;
    public const double FastestAverage = 120;    // metres a second

    public string sha256, car;
    public long duration_ms;
    public double metres;

    public bool IsValid => duration_ms > 0;

    /// <summary>Null unless it is there and the caller's.</summary>
    public static StoredGhost OfCaller(Call call, string bucket, string path) => call.Sql.One<StoredGhost>($"""
        select sha256, car, duration_ms, metres from objects o where bucket = {bucket} and path = {path} and {GhostStorage.IsCallers(call)}
        """);

    /// <summary>Whether it could be that run. This stops nonsense, not a careful cheat.</summary>
    /// <param name="timeMs">Null where no time is claimed.</param>
    public bool Fits(string carId, int? timeMs, double courseMetres) => IsValid && car == carId
        && (timeMs == null || timeMs > 0 && Math.Abs(duration_ms - timeMs.Value) <= SlackMs)
        && metres >= LeastShareOfCourse * courseMetres && metres < FastestAverage * duration_ms / 1000;
}

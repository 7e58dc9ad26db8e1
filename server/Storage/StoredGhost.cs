namespace Vantor.Server;

/// <summary>An uploaded ghost as it was measured on arrival. Bytes that the game would not play have no duration.</summary>
public sealed class StoredGhost
{
    const int SlackMs = 100;
    const double ShareOfCourse = 0.99, StartsWithin = 20;

    public string sha256, car, road;
    public long duration_ms;
    public double start, metres;
    public bool copied;

    public bool IsValid => duration_ms > 0;

    /// <summary>The caller's own.</summary>
    public static StoredGhost? OfCaller(Call call, string bucket, string path) => call.Sql.One<StoredGhost>($"""
        select o.sha256, o.car, o.duration_ms, t.road, t.start, t.metres, t.copied
        from objects o left join trails t on t.bucket = o.bucket and t.path = o.path
        where o.bucket = {bucket} and o.path = {path} and {GhostStorage.IsCallers(call)}
        """);

    /// <summary>Whether it could be that run. This stops nonsense, not a careful cheat.</summary>
    /// <param name="timeMs">Null where no time is claimed.</param>
    public bool Fits(string carId, int? timeMs, Catalogue.Course course) => IsValid && car == carId
        && (timeMs == null || timeMs > 0 && Math.Abs(duration_ms - timeMs.Value) <= SlackMs)
        // A ghost that came before the server knew the roads has no trail.
        && (road == null || road == course.road && metres / course.metres is > ShareOfCourse and < 2 - ShareOfCourse
            && (course.start == null || Math.Abs(start - course.start.Value) < StartsWithin));
}

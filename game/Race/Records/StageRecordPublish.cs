namespace Vantor.Race;

/// <summary>The gate between a new best and the online boards: only a value that was offered here may be uploaded.</summary>
public static class StageRecordPublish
{
    public const byte KindTime = 0, KindDrift = 1;

    /// <summary>With the course's key, the car's id and the kind.</summary>
    public static event Action<string, string, byte> Published;

    /// <summary>A best is published as it is offered, so the results screen never has to ask.</summary>
    public static event Action PromptChanged { add { } remove { } }

    public static bool HasPrompt => false;
    public static List<PublishRecord> Rows => LocalRecords.Data.published ??= [];

    public static int TimeMs(float seconds) => seconds * 1000f is >= 1f and < int.MaxValue and var ms ? Maths.RoundToInt(ms) : 1;

    public static void OfferTime(string key, string carId, float seconds)
    {
        if (float.IsFinite(seconds) && seconds > 0f) Offer(key, carId, KindTime, TimeMs(seconds));
    }

    public static void OfferDrift(string key, string carId, int score) => Offer(key, carId, KindDrift, score);

    public static void Offer(string key, string carId, byte kind, int value)
    {
        if (string.IsNullOrEmpty(key) || string.IsNullOrEmpty(carId) || value < 1) return;
        PublishRecord? row = Find(key, carId, kind);
        if (row is { publishedValue: >= 1 } && !Better(kind, value, row.publishedValue)) return;
        if (row == null) Rows.Add(row = new PublishRecord { key = key, carId = carId, kind = kind });
        (row.publishedValue, row.queued) = (value, true);
        Commit();
        Published.Raise(key, carId, kind);
    }

    public static bool Better(byte kind, int value, int than) => kind == KindDrift ? value > than : value < than;

    public static bool MayUpload(string key, string carId, byte kind, int value) =>
        value > 0 && Find(key, carId, kind)?.publishedValue == value;

    public static void MarkSent(string key, string carId, byte kind)
    {
        if (Find(key, carId, kind) is not { queued: true } row) return;
        row.queued = false;
        Commit();
    }

    public static bool HasPublished(string key, string carId, byte kind) => Find(key, carId, kind) is { publishedValue: > 0 };

    public static bool HasBest(string key, string carId, byte kind) =>
        kind == KindDrift ? DriftRecords.HasScore(key, carId) : LocalRecords.HasBestTime(key, carId);

    /// <summary>Removes the rows whose best went with a board's reset. The caller commits.</summary>
    public static int PruneAfterReset(string key, bool time, bool drift) =>
        Rows.RemoveAll(row => row.key == key && (row.kind == KindDrift ? drift : time) && !HasBest(key, row.carId, row.kind));

    public static void Commit() => LocalRecords.Commit();

    public static bool Publish() => false;

    public static bool Decline() => false;

    public static void ClearPrompt() { }

    static PublishRecord? Find(string key, string carId, byte kind) =>
        Rows.Find(row => row.kind == kind && row.key == key && row.carId == carId);
}

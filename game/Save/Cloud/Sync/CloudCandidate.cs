namespace Vantor.Save;

public enum CloudCandidateSource { ThisDevice, Cloud }

/// <summary>One whole save that may become the one that is kept.</summary>
public sealed class CloudCandidate
{
    public CloudCandidateSource Source { get; private init; }

    /// <summary>The file as it was stored, which travels unchanged.</summary>
    public required byte[] Bytes { get; init; }

    public required PlayerSaveEnvelope Envelope { get; init; }
    public required PlayerSaveData Data { get; init; }
    public required CloudSaveSummary Summary { get; init; }

    /// <summary>The same for saves that differ only in what goes on by itself.</summary>
    public string Progress => field ??= SaveProgress.HashOf(Data);

    public string CommitId => Envelope.commitId;
    public string LineageId => Envelope.lineageId;
    public string OwnerAccount => Envelope.ownerAccount ?? "";

    /// <summary>It holds progress worth protecting.</summary>
    public bool IsEstablished => Data.IsEstablished;

    /// <summary>When the bytes do not decode, the result tells why.</summary>
    public static CloudCandidate? TryCreate(byte[]? bytes, CloudCandidateSource source, out SaveDecodeResult decoded)
    {
        decoded = SaveSerializer.Decode(bytes);
        if (!decoded.Ok) return null;
        decoded.Data.Normalize();
        return new CloudCandidate
        {
            Source = source,
            Bytes = bytes!,
            Envelope = decoded.Envelope,
            Data = decoded.Data,
            Summary = CloudSaveSummary.From(decoded.Data, decoded.Envelope),
        };
    }
}

/// <summary>The figures by which a player tells one save from another.</summary>
public sealed record CloudSaveSummary(
    int Level, int CompletedMissions, int CareerWins, int CarsOwned, int Silver, int Gold, long PlaySeconds, DateTime SavedLocal)
{
    public static CloudSaveSummary From(PlayerSaveData data, PlayerSaveEnvelope envelope) => new(
        PlayerProgression.Evaluate(Math.Max(data.story.xp, 0)).Level,
        data.story.completedMissionIds.Count,
        data.story.careerRaceWins,
        data.story.ownedCars.Count,
        data.story.cash,
        data.club.gold,
        data.profile.totalPlaySeconds,
        SavedAt(envelope.writtenUtcTicks));

    static DateTime SavedAt(long utcTicks) =>
        utcTicks < 1 || utcTicks > DateTime.MaxValue.Ticks
            ? DateTime.MinValue
            : new DateTime(utcTicks, DateTimeKind.Utc).ToLocalTime();
}

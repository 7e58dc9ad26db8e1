/*
 * Carries one batch of driving figures and answers whether it holds any, and whether some of them
 * concern races.
 */
namespace Vantor.Save;

/// <summary>One batch of driving figures on its way into the lifetime totals. The ids may be empty.</summary>
public record struct StatsDelta
{
    public long DistanceMeters;
    public long DriveSeconds;
    public long NitroSeconds;
    public long DriftMeters;
    public long DriftSeconds;
    public int WallHits;
    public int Drifts;
    public int CleanFinishes;
    public int Started;
    public int Finished;
    public int Wins;
    public int Podiums;
    public float TopSpeedKmh;
    public float LongestDriftMeters;
    public string ModeId;
    public string? TrackId;
    public string? CarInstanceId;

    /// <summary>
    /// OR is zero only when each count is zero; a sum would let 1 and -1 cancel out.
    /// </summary>
    public readonly bool CountsRaces => (Started | Finished | Wins | Podiums) != 0;

    /// <summary>
    /// The ids are not looked at, and a negative or NaN float counts as nothing.
    /// </summary>
    public readonly bool IsEmpty => (DistanceMeters | DriveSeconds | NitroSeconds | DriftMeters | DriftSeconds) == 0
        && (WallHits | Drifts | CleanFinishes) == 0
        && !CountsRaces
        && !(TopSpeedKmh > 0 || LongestDriftMeters > 0);
}

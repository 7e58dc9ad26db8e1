/*
 * Stores the running totals and bests that PlayerStats updates, with one row per mode or track,
 * added when first needed.
 */
namespace Vantor.Save;

/// <summary>Lifetime totals.</summary>
public sealed class PlayerStatsSaveData
{
    public long distanceMeters;
    public long driveSeconds;
    /// <summary>
    /// A best, replaced only by a higher value, where its neighbours are sums.
    /// </summary>
    public float topSpeedKmh;
    public long nitroSeconds;
    public int wallHits;
    public long driftMeters;
    public long driftSeconds;
    public float longestDriftMeters;
    public int drifts;
    public int cleanFinishes;
    public int carsEverOwned;
    public List<ModeStatRow> modes = [];
    public List<TrackStatRow> tracks = [];

    /// <summary>
    /// Replaces missing lists only; a null row inside one stays, so readers test for it.
    /// </summary>
    internal void Normalize()
    {
        modes ??= [];
        tracks ??= [];
    }
}

/// <summary>Totals of one race mode.</summary>
public sealed class ModeStatRow
{
    public string modeId;
    public int started;
    public int finished;
    public int wins;
    public int podiums;
}

/// <summary>Totals of one track.</summary>
public sealed class TrackStatRow
{
    public string trackId;
    public int runs;
    public long distanceMeters;
}

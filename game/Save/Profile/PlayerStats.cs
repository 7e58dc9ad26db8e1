/*
 * Reads and updates the lifetime figures in the current save. Apply takes the delta of a drive
 * and, inside one transaction, adds it to the totals, to the rows of its mode and track, and to
 * the car's odometer, then requests the commit. The sums over modes are worked out from the rows
 * at each read, so there is no second total to keep in step.
 */
namespace Vantor.Save;

/// <summary>The player's lifetime figures, as the licence card shows them.</summary>
public static class PlayerStats
{
    public static PlayerStatsSaveData Data => SaveCoordinator.Data.stats;

    /// <summary>
    /// A negative stored total reads as 0; 1500 metres give 1.5.
    /// </summary>
    public static float DistanceKm => Math.Max(Data.distanceMeters, 0) / 1000f;
    public static float DriftKm => Math.Max(Data.driftMeters, 0) / 1000f;
    public static int TotalStarted => Sum(row => row.started);
    public static int TotalFinished => Sum(row => row.finished);
    public static int TotalWins => Sum(row => row.wins);
    public static int TotalPodiums => Sum(row => row.podiums);

    /// <summary>The car that has been driven farthest.</summary>
    public static OwnedCarData? FavouriteCar
    {
        get
        {
            OwnedCarData? favourite = null;
            foreach (var car in SaveCoordinator.Data.story.ownedCars)
            {
                // A null car compares as false. The comparison is strict, so a tie keeps the
                // earlier car, and with no distance on any odometer the result is null.
                if (car?.odometerMeters > (favourite?.odometerMeters ?? 0)) favourite = car;
            }
            return favourite;
        }
    }

    /// <summary>
    /// Normalize leaves null rows in place, so they are skipped here. With duplicate ids the first
    /// row wins.
    /// </summary>
    public static ModeStatRow? Mode(string modeId) => Data.modes.Find(row => row != null && row.modeId == modeId);

    public static TrackStatRow? Track(string? trackId) => Data.tracks.Find(row => row != null && row.trackId == trackId);

    /// <summary>Committed by the transaction that brings the car.</summary>
    public static void CountCarAcquired() => Data.carsEverOwned = Math.Max(Data.carsEverOwned, 0) + 1;

    public static void Apply(StatsDelta delta)
    {
        // Leaves before the transaction, so an empty delta requests no commit.
        if (delta.IsEmpty) return;
        SaveCoordinator.Transact(SaveReason.Stats, () =>
        {
            AddTotals(delta);
            AddToMode(delta);
            AddToTrack(delta);
            // When no car is found for the id, only this step is skipped; the totals and rows
            // still count the distance.
            if (delta.DistanceMeters > 0) CarInventory.GetByInstanceId(delta.CarInstanceId)?.odometerMeters += delta.DistanceMeters;
            SaveCoordinator.RequestCommit(SaveReason.Stats);
        });
    }

    static void AddTotals(in StatsDelta delta)
    {
        var stats = Data;
        stats.distanceMeters += delta.DistanceMeters;
        stats.driveSeconds += delta.DriveSeconds;
        stats.nitroSeconds += delta.NitroSeconds;
        stats.wallHits += delta.WallHits;
        stats.driftMeters += delta.DriftMeters;
        stats.driftSeconds += delta.DriftSeconds;
        stats.drifts += delta.Drifts;
        stats.cleanFinishes += delta.CleanFinishes;
        if (delta.TopSpeedKmh > stats.topSpeedKmh) stats.topSpeedKmh = delta.TopSpeedKmh;
        if (delta.LongestDriftMeters > stats.longestDriftMeters) stats.longestDriftMeters = delta.LongestDriftMeters;
    }

    static void AddToMode(in StatsDelta delta)
    {
        // Driving without a mode or a race count adds no row, though AddTotals has already counted
        // it.
        if (string.IsNullOrEmpty(delta.ModeId) || !delta.CountsRaces) return;
        var row = Mode(delta.ModeId);
        if (row == null) Data.modes.Add(row = new() { modeId = delta.ModeId });
        row.started += delta.Started;
        row.finished += delta.Finished;
        row.wins += delta.Wins;
        row.podiums += delta.Podiums;
    }

    static void AddToTrack(in StatsDelta delta)
    {
        // A track unknown to the registry gets no row, so the tracks' distances can add up to less
        // than the lifetime total.
        if (delta is { Started: 0, DistanceMeters: 0 } || ContentRegistry.GetTrackById(delta.TrackId) == null) return;
        var row = Track(delta.TrackId);
        // The first visit creates the row: 400 metres with one start leave it at 1 run and 400
        // metres.
        if (row == null) Data.tracks.Add(row = new() { trackId = delta.TrackId! });
        row.runs += delta.Started;
        row.distanceMeters += delta.DistanceMeters;
    }

    static int Sum(Func<ModeStatRow, int> column)
    {
        int sum = 0;
        foreach (var row in Data.modes) sum += row == null ? 0 : column(row);
        return sum;
    }
}

namespace Vantor.Race;

/// <summary>The best drift score of each car on each course.</summary>
public static class DriftRecords
{
    /// <summary>With the course's key, the car's id and the score.</summary>
    public static event Action<string, string, int> NewBestSaved;

    public static int BestScore(string trackKey, string carId) => LocalRecords.DriftBest(trackKey, carId);

    public static bool HasScore(string trackKey, string carId) => BestScore(trackKey, carId) > 0;

    public static bool SaveIfBest(string trackKey, string carId, int score, string? ghost = null)
    {
        if (string.IsNullOrEmpty(trackKey) || string.IsNullOrEmpty(carId) || BestScore(trackKey, carId) >= score) return false;
        LocalRecords.SetDriftBest(trackKey, carId, score, ghost);
        NewBestSaved.Raise(trackKey, carId, score);
        return true;
    }
}

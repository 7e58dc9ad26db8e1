namespace Vantor.Story;

/// <summary>The career's star count, and the star that the first run brings.</summary>
public static class CareerStars
{
    public const string FirstRunSource = MapCareerEvents.FirstRunId;

    public static int Total => MapCareerEvents.StarTotal;
    public static int TotalAvailable => MapCareerEvents.StarsAvailable;

    /// <summary>Stars gate the map's events; no challenge needs any.</summary>
    public static int Required(CareerChallengeDefinition? challenge) => 0;

    /// <summary>Keeps the best time. True when this run earned the star.</summary>
    public static bool RecordFirstRun(float seconds)
    {
        if (!IsRunTime(seconds)) return false;
        bool newStar = !StorySave.Data.mapStarSourceIds.Contains(FirstRunSource);
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            var data = StorySave.Data;
            if (newStar) data.mapStarSourceIds.Add(FirstRunSource);
            if (data.firstRunBestSeconds <= 0 || seconds < data.firstRunBestSeconds) data.firstRunBestSeconds = seconds;
            StorySave.Save();
        });
        return newStar;
    }

    internal static bool IsRunTime(float seconds) => seconds > 0 && float.IsFinite(seconds);
}

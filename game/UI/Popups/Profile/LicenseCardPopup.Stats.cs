/*
 * Builds the statistics page as one rich-text string and opens it in a popup. StatsPageText reads
 * the counters from the player stats, story save, car inventory and profile when it is called, so
 * the page is a snapshot. AddGroup writes each heading and its rows, while Distance, Duration and
 * Count format the numbers and raise negative ones to zero.
 */
using System.Text;
using Vantor.Story;

namespace Vantor.UI.Popups;

// Everything that the save has counted, in five groups.
public static partial class LicenseCardPopup
{
    const string StatsContentPath = "UI/Menu/Popups/StatsContent";

    public static void OpenStats(PopupService popups) => Open("[Stats]", StatsContentPath, "Stats", StatsPageText(), null,
        [new PopupButtonDefinition("Close", style: PopupButtonStyle.Cancel)]);

    public static string StatsPageText()
    {
        PlayerStatsSaveData stats = PlayerStats.Data;
        StorySaveData story = SaveCoordinator.Data.story;
        // The larger count is used for cars ever owned, so it can't read lower than the garage: 3
        // recorded with 5 owned gives 5.
        List<(string, string)> garage =
        [
            ("CARS OWNED", Count(CarInventory.Count)), ("CARS EVER OWNED", Count(Math.Max(stats.carsEverOwned, CarInventory.Count))),
            ("PLAY TIME", Duration(LocalPlayerProfile.Profile.totalPlaySeconds)),
        ];
        // Index 2 lies between CARS EVER OWNED and PLAY TIME, so a change to the list above must
        // keep this in step. The empty label sets the odometer under the car's name as a second
        // line.
        if (PlayerStats.FavouriteCar is { } favourite && ContentRegistry.GetCarById(favourite.carId) is { } car)
            garage.InsertRange(2, [("FAVOURITE CAR", car.DisplayName.ToUpperInvariant()), ("", Distance((long)favourite.odometerMeters))]);

        // AddGroup compares the page's length with this exact opening tag to recognise the first
        // group, so both must change together.
        var page = new StringBuilder("<align=left>");
        AddGroup(page, "DRIVING",
        [
            ("DRIVEN", Distance(stats.distanceMeters)), ("DRIVE TIME", Duration(stats.driveSeconds)),
            ("TOP SPEED", $"{MathF.Round(stats.topSpeedKmh)} KM/H"), ("NITRO TIME", Duration(stats.nitroSeconds)),
            ("WALL HITS", Count(stats.wallHits)),
        ]);
        AddGroup(page, "RACING",
        [
            ("RACES", Count(PlayerStats.TotalStarted)), ("FINISHED", Count(PlayerStats.TotalFinished)),
            ("WINS", Count(PlayerStats.TotalWins)), ("PODIUMS", Count(PlayerStats.TotalPodiums)),
            ("CLEAN FINISHES", Count(stats.cleanFinishes)),
        ]);
        AddGroup(page, "DRIFTING",
        [
            ("DRIFTED", Distance(stats.driftMeters)), ("DRIFT TIME", Duration(stats.driftSeconds)), ("DRIFTS", Count(stats.drifts)),
            ("LONGEST DRIFT", $"{MathF.Round(stats.longestDriftMeters)} M"),
        ]);
        AddGroup(page, "CAREER",
        [
            ("LEVEL", Count(StoryEconomy.Level)), ("CAREER STARS", Count(CareerStars.Total)),
            ("CAREER WINS", Count(story.careerRaceWins)), ("MISSIONS CLEARED", Count(story.completedMissionIds.Count)),
        ]);
        AddGroup(page, "GARAGE", garage);
        return page.Append("</align>").ToString();
    }

    static string Distance(long meters) => $"{Math.Max(meters, 0) / 1000f:0.0} KM";

    /// <summary>
    /// 3725 seconds give 3725 / 3600 = 1 hour and 3725 / 60 % 60 = 2 minutes, shown as "1H 02M";
    /// the last 5 seconds are dropped.
    /// </summary>
    static string Duration(long seconds) => $"{Math.Max(seconds, 0) / 3600}H {Math.Max(seconds, 0) / 60 % 60:00}M";

    static string Count(int number) => $"{Math.Max(number, 0)}";

    static void AddGroup(StringBuilder page, string title, IReadOnlyList<(string Label, string Value)> rows)
    {
        // Rows already end in a line break, so this extra one leaves a blank line between groups
        // but none above the first.
        if (page.Length > "<align=left>".Length) page.Append('\n');
        page.Append($"<size=88%><color=#5CE8FF>{title}</color></size>\n");
        // The fixed position starts the values in one column, whatever the length of the label.
        foreach ((string label, string value) in rows)
            page.Append($"<color=#7F91A8>{label}</color><pos=62%><color=#F4F8FF>{value}</color>\n");
    }
}

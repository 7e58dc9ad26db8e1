namespace Vantor.Economy;

public sealed partial class EconomySpec
{
    /// <summary>A kind of player that the pacing is worked out for.</summary>
    public sealed class PlayProfile
    {
        public string Name;
        public int MinutesPerDay = 25;
        public bool CompletesMissions = true;
        public bool PlaysDailyRace = true;
        public int AdsPerDay;
    }

    /// <summary>When a player should reach what. Only the paint tour's prize is paid from here.</summary>
    public sealed class Pacing
    {
        public MinuteBand FirstRace = new(0, 2);
        public MinuteBand FirstPartAfterIntro = new(0, 3);
        public MinuteBand FirstSpin = new(10, 15);
        public MinuteBand SecondCar = new(60, 90);
        public int PaintTourSilver = 1500;
        public MinuteBand StoryLength = new(120, 200);
        public int DayOneSpinsByMinute = 75;
        public int StoryPartsSilver;
        public int StoryPartsBought = 14;
        public IntRange StoryEndLevel = new(6, 7);
        public int StoryEndFreeSilver = 40000;
        public FloatRange FullBuildHours = new(3, 5);

        public List<PlayProfile> Profiles =
        [
            new() { Name = "Casual", MinutesPerDay = 12, CompletesMissions = false, PlaysDailyRace = false },
            new() { Name = "Engaged", AdsPerDay = 2 },
            new() { Name = "Enthusiast", MinutesPerDay = 60, AdsPerDay = 8 },
        ];
    }

    /// <summary>The shares of players that should come back after 1, 7 and 30 days; for reference.</summary>
    public sealed class Health
    {
        public float D1 = 0.35f;
        public float D7 = 0.12f;
        public float D30 = 0.05f;
    }
}

using Vantor.Race;
using Vantor.Story;

namespace Vantor.Tools;

/// <summary>
/// Has people race the story's rivals with the player's own controls, and tells how close it was: the gap at the line, the largest on the
/// way, how often the lead changed hands, and for how much of the race the player had a rival to look at.
/// </summary>
public static class StoryPeople
{
    /// <summary>Somebody who has won so far. Who loses is helped in his next try, as in the game.</summary>
    const float Carried = PlayerSupport.CarriedMin, HelpPerLoss = PlayerSupport.PerLoss + PlayerSupport.PerEventLoss;

    const float RegularsReaction = 0.13f;

    public static void Print(DriveSetup setup, IEnumerable<RaceConfig> races, Arguments arguments)
    {
        TestDrive drive = TestDrive.Open(setup);
        InputDevice[] devices = arguments.OneOrAll<InputDevice>("device");
        PlayerSkill[] skills = arguments.OneOrAll("skill", PlayerSkill.Novice, PlayerSkill.Regular);
        var duels = new List<Duel>();
        foreach (RaceConfig config in races)
        {
            foreach (var (device, skill) in devices.SelectMany(device => skills.Select(skill => (device, skill))))
            {
                int losses = 0;
                for (int attempt = 0; attempt < arguments.Get("rounds", 1); attempt++)
                {
                    TrialRace race = SetOff(drive, setup, config, device, skill, attempt, losses, arguments);
                    foreach (Conduct rival in race.Rivals) rival.Entrant.Bot.logDriving = arguments.Has("log");
                    race.Finish();
                    losses = race.Won ? 0 : losses + 1;
                    duels.Add(new Duel(race, attempt));
                    Console.WriteLine($"{config.MapEventId ?? config.MissionId ?? config.TrackStageId,-30}{device,-8} {skill,-8} {duels[^1]}");
                    if (arguments.Has("touches")) TouchTrace.Print(race.Cars);
                }
            }
        }
        if (duels.Count > 1) Console.WriteLine(Duel.Sum(duels));
    }

    public static TrialRace SetOff(
        TestDrive drive, DriveSetup setup, RaceConfig config, InputDevice device, PlayerSkill skill, int attempt, int losses, Arguments arguments)
    {
        float support = config.IsSideWork
            ? PlayerSupport.EventLevelFor(losses)
            : Math.Clamp(Carried + losses * HelpPerLoss, PlayerSupport.LevelMin, PlayerSupport.LevelMax);
        (config.LoanerCar, config.AttemptIndex, config.SupportLevel) = (setup.Car, attempt, support);
        if (arguments.Has("weather")) config.Weather = setup.Conditions.IsRaining ? WeatherOverride.Rain : WeatherOverride.Clear;
        DriveSetup here = StoryMargins.Begin(drive, setup, config);
        float reaction = ReactionOf(skill, arguments), mood = arguments.Get("mood", 0f) + 37f * attempt;
        int? parts = arguments.Has("parts") ? arguments.Get("parts", 0) : null;
        return TrialRace.SetOff(drive, here, skill, () => Person.AtTheWheel(device, slides: false, reaction, mood), parts);
    }

    /// <summary>In seconds; the command line has it in milliseconds.</summary>
    public static float ReactionOf(PlayerSkill skill, Arguments arguments) =>
        arguments.Get("late", 1000f * (skill == PlayerSkill.Novice ? Person.UsualReaction : RegularsReaction)) / 1000f;
}

using Vantor.AI;
using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.Race;
using Vantor.Story;

namespace Vantor.Tools;

/// <summary>
/// Has people race the story's rivals with the player's own controls, and tells how close it was: the gap at the line, the largest on the
/// way, how often the lead changed hands, and for how much of the race the best rival was near.
/// </summary>
public static class StoryPeople
{
    /// <summary>Somebody who has won so far. Who loses is helped in his next try, as in the game.</summary>
    const float Carried = PlayerSupport.CarriedMin, HelpPerLoss = PlayerSupport.PerLoss + PlayerSupport.PerEventLoss;

    const float RegularsReaction = 0.13f, Near = 20f, Clearly = 3f, GridSeconds = 6f;
    const int Shares = 8;

    public static void Print(DriveSetup setup, IEnumerable<RaceConfig> races, Arguments arguments)
    {
        TestDrive drive = TestDrive.Open(setup);
        InputDevice[] devices = arguments.Has("device") ? [arguments.Get("device", InputDevice.Keys)] : Enum.GetValues<InputDevice>();
        PlayerSkill[] skills = arguments.Has("skill") ? [arguments.Get("skill", PlayerSkill.Regular)] : [PlayerSkill.Novice, PlayerSkill.Regular];
        int? parts = arguments.Has("parts") ? arguments.Get("parts", 0) : null;
        foreach (RaceConfig config in races)
        {
            foreach (var (device, skill) in devices.SelectMany(device => skills.Select(skill => (device, skill))))
            {
                int losses = 0;
                for (int attempt = 0; attempt < arguments.Get("rounds", 1); attempt++)
                {
                    float support = config.IsSideWork
                        ? PlayerSupport.EventLevelFor(losses)
                        : Math.Clamp(Carried + losses * HelpPerLoss, PlayerSupport.LevelMin, PlayerSupport.LevelMax);
                    (config.LoanerCar, config.AttemptIndex, config.SupportLevel) = (setup.Car, attempt, support);
                    DriveSetup here = StoryMargins.Begin(drive, setup, config);
                    float reaction = ReactionOf(skill, arguments), mood = arguments.Get("mood", 0f) + 37f * attempt;
                    TrialRace race = TrialRace.SetOff(drive, here, skill, () => Person.AtTheWheel(device, slides: false, reaction, mood), parts);
                    foreach (Conduct rival in race.Rivals) rival.Entrant.Bot.logDriving = arguments.Has("log");
                    race.Finish();
                    losses = race.Won ? 0 : losses + 1;
                    Console.WriteLine($"{config.MapEventId ?? config.MissionId ?? config.TrackStageId,-30}{device,-8} {skill,-8} {Describe(race)}");
                    if (arguments.Has("touches")) TouchTrace.Print(race.Cars);
                }
            }
        }
    }

    /// <summary>In seconds; the command line has it in milliseconds.</summary>
    public static float ReactionOf(PlayerSkill skill, Arguments arguments) =>
        arguments.Get("late", 1000f * (skill == PlayerSkill.Novice ? Person.UsualReaction : RegularsReaction)) / 1000f;

    static string Describe(TrialRace race)
    {
        float[] leads = [.. Enumerable.Range(0, race.Cars[0].Samples.Count).Select(step => -race.Rivals.Max(rival => rival.Samples[step].Lead))];
        float[] rolling = leads[(int)(GridSeconds / Time.Step)..];
        (int changes, int side) = (0, 0);
        foreach (float lead in rolling.Where(lead => MathF.Abs(lead) > Clearly))
        {
            if (side * lead < 0f) changes++;
            side = Math.Sign(lead);
        }
        var behind = race.Margin > 0f ? race.Rivals.MaxBy(rival => rival.Entrant.Progress) : race.Cars[0];
        float seconds = race.Margin / MathF.Max(behind.Entrant.Car.ActualSpeed, 10f);
        string shares = string.Join(' ', Enumerable.Range(1, Shares).Select(share => $"{rolling[rolling.Length * share / Shares - 1],4:+0;-0}"));
        return $"{(race.Won ? "won " : "LOST")} {race.Margin,5:+0;-0} m {seconds,5:+0.0;-0.0} s  largest {rolling.MaxBy(MathF.Abs),5:+0;-0} m"
            + $"  changes {changes}  near {rolling.Count(lead => MathF.Abs(lead) < Near) / (float)rolling.Length,4:P0}"
            + $"  after {leads.Length * Time.Step,5:0.0} s  lead {shares}"
            + $"  hardest {race.Rivals.Max(rival => MathF.Max(rival.HardestShunt, rival.HardestCutIn)):0.0}/{race.Rivals.Max(rival => rival.HardestHitFromBehind):0.0}"
            + $"  walls {race.Cars[0].WallSeconds:0.0}/{race.Rivals.Max(rival => rival.WallSeconds):0.0}";
    }
}

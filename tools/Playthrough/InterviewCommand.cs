/*
 * Plays the first drive once for each pairing of input device and reaction time, and prints one
 * table row per drive. Run builds the pairs, and Drive boots a fresh game for each. Its local
 * function Ended, which the newcomer polls before each move, both counts the rewinds and decides
 * when to stop.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// Has people take the first drive, from a beginner with the usual eyes to one who is far too late and one who never steers, and tells
/// how often each corner and the rival put them back.
/// </summary>
public sealed class InterviewCommand : ICommand
{
    const int Stages = 5;

    /// <summary>
    /// In milliseconds. Infinity marks the driver who never steers, since it has no finite reaction
    /// to pass on.
    /// </summary>
    static readonly float[] Lateness = [220f, 450f, 700f, float.PositiveInfinity];

    public string Name => "interview";
    public string Purpose => "Has clumsy drivers take the first drive, and tells how often each corner put them back.";
    public string Usage => "[--device pointer|keys|gamepad] [--late 220] [--seconds 420]";

    public int Run(Arguments arguments)
    {
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        Log.ConsoleLevel = LogLevel.Warning;
        InputDevice[] devices = arguments.OneOrAll<InputDevice>("device");
        float[] reactions = arguments.Has("late") ? [arguments.Get("late", 220f)] : Lateness;
        Console.WriteLine($"{"",-32}{"put back at corner 1 to 4, and by the rival",-46}seconds");
        foreach (var (device, late) in devices.SelectMany(device => reactions.Select(late => (device, late))))
        {
            string who = float.IsFinite(late) ? $"{device}, {late:0} ms late" : $"{device}, never steers";
            Console.WriteLine($"{who,-32}{Drive(device, late / 1000f, arguments.Get("seconds", 420f))}");
        }
        return 0;
    }

    static string Drive(InputDevice device, float reaction, float patience)
    {
        var newcomer = new Newcomer(ScriptedPlayer.Boot("--screen Garage"), device) { IsABeginner = true };
        // A set Blunder takes Hands past its beginner's branch: the steering stays at 0, while the
        // adviser still supplies the rest.
        if (float.IsFinite(reaction)) newcomer.Hands.Reaction = reaction;
        else newcomer.Hands.Blunder = 0f;
        StoryMissionFlow.Start(PrologueProgress.PendingMission);
        newcomer.CarryOn(() => Newcomer.IsRacing, "the road");

        var rewinds = new int[Stages];
        float begun = Time.UnscaledNow, seconds = 0f;
        CarController_V2 car = GameManager.Instance.PlayerCar;
        // Read once the race is on, so that only later changes count as rewinds.
        uint teleports = car.TeleportRevision;
        // CarryOn throws after its own 900 seconds' worth of frames; the shorter default patience
        // ends the drive first, with a row that says it gave up.
        newcomer.CarryOn(Ended, "the end of the road");
        return $"{string.Join("", rewinds.Select(count => $"{count,4}")),-46}{seconds,4:0}{(StoryMissionFlow.StageIndex == 3 ? "" : "  gave up")}";

        bool Ended()
        {
            seconds = Time.UnscaledNow - begun;
            if (car.IsAlive() && DrivingTutorialDirector.Instance is { Lessons.Count: > 0 } lesson && car.TeleportRevision != teleports)
            {
                // Booked under the lesson current at this poll. Several teleports between two
                // polls count as one.
                rewinds[lesson.LessonIndex]++;
                teleports = car.TeleportRevision;
            }
            return seconds > patience || StoryMissionFlow.StageIndex == 3;
        }
    }
}

using Vantor.Story;
using Vantor.Race;

namespace Vantor.Tools;

public sealed class PlaythroughCommand : ICommand
{
    public string Name => "playthrough";
    public string Usage => "FOLDER";

    public int Run(Arguments arguments)
    {
        if (!ContentCommand.BuildStale()) return 1;
        Screen.Size = new(486, 972);
        var driver = new Newcomer(ScriptedPlayer.Boot("--screen Garage"), arguments.Get("device", InputDevice.Pointer));
        int n = 0;
        driver.Meeting += name => { Console.WriteLine($"{Time.UnscaledNow:0.0} {name} {GameManager.Instance.PlayerCar?.RoadDistance}"); if (arguments.Has("pic")) driver.Player.SavePicture($"/tmp/career/a/{n++:000}.png"); };
        StoryMissionFlow.Start(PrologueProgress.PendingMission);
        object last = null;
        driver.CarryOn(() => { var d = DrivingTutorialDirector.Instance; var now = (d.LessonIndex, d.Phase, d.Lessons.ElementAtOrDefault(d.LessonIndex)?.DriftPoints >= 20); if (!now.Equals(last)) { driver.Meet(now.ToString()); } last = now; return driver.Met.Contains("intro.delivered"); }, "end", 240f);
        return 0;
    }
}

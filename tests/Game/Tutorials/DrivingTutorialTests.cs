using Vantor.Race;
using Vantor.Story;
using Vantor.Tools;
using Vantor.UI.Framework;
using Vantor.UI.Tutorial;

namespace Vantor.Tests.Tutorials;

public sealed class DrivingTutorialTests : SceneTest
{
    static DrivingTutorialDirector Director => DrivingTutorialDirector.Instance;

    [Theory]
    [InlineData(InputDevice.Pointer, "TAP TO DRIVE")]
    [InlineData(InputDevice.Keys, "PRESS TO DRIVE")]
    [InlineData(InputDevice.Gamepad, "PRESS TO DRIVE")]
    public void The_first_drive_is_delivered_with_any_one_device(InputDevice device, string prompt)
    {
        Newcomer driver = FirstDay(device);
        driver.Meeting += name => Assert.True(name != "STEER" || driver.Player.Sees(prompt));

        driver.CarryOn(() => driver.Met.Contains("intro.delivered") || driver.Player.Sees("customer") && Delivered(), "the delivery", 240f);

        Assert.Equal(["STEER", "RED WALLS", "DRIFT"], driver.Met.Intersect(["STEER", "RED WALLS", "DRIFT", "NOT DELIVERED", "results"]));
        Assert.Equal((false, 1f), (StorySave.HasProfile, Time.Scale));
    }

    static bool Delivered() => false;

    static Newcomer FirstDay(InputDevice device = InputDevice.Pointer)
    {
        var driver = new Newcomer(ScriptedPlayer.Boot("--screen Garage"), device);
        StoryMissionFlow.Start(PrologueProgress.PendingMission);
        return driver;
    }
}

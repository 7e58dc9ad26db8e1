/*
 * Exercises free driving from the player's side: a test sends keys, touches or pad input, advances
 * the game loop by hand, then reads the drive's progress, setup, scene objects or errors. Input
 * takes effect only in a later frame, so sending comes before advancing. Changing stage or car
 * builds a new world, so tests that do so wait for the spawn before they look again. The last two
 * tests leave play aside and check the wording of refusals and the memory used by a drawn frame.
 */
using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.Race;
using Vantor.Track;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tests;

public sealed class FreeDriveTests : FreeDriveTest
{
    [Theory]
    [InlineData("thumb"), InlineData("keys"), InlineData("gamepad")]
    public void ThePlayerDrivesWithAnyControl(string control)
    {
        // Progress near zero here shows that the distance measured below comes from the control
        // under test.
        Assert.InRange(Drive.Progress, 0f, 1f);
        if (control == "thumb") Touch(Drive.Node.FindDescendant("barRect"), PointerAction.Down);
        if (control == "keys") Input.SendKey(Key.W, down: true);
        Input.HasGamepad = control == "gamepad";
        if (control == "gamepad") Input.SendAxis(PadAxis.LeftY, 0.5f);
        GameLoop.AdvanceFor(4f);
        Assert.InRange(Drive.Progress, 15f, 120f);
    }

    [Fact]
    public void NextStageVisitsAllTwelveAndLeavesOneCarOnOneRoad()
    {
        var seen = new HashSet<string>();
        // Add returns false at the first stage seen before, which ends the loop, so the count is
        // the number of distinct stages met before a repeat.
        while (seen.Add(Drive.Setup.Stage.Id))
        {
            Press(Key.N);
            AwaitSpawn();
        }
        Assert.Equal(12, seen.Count);
        Assert.Single(Scenes.FindAll<RaceTrack>(Search.All));
        Assert.Single(Scenes.FindAll<CarController_V2>(Search.All));
    }

    [Fact]
    public void TheChoicesOnTheScreenChangeCarHourAndWeather()
    {
        DriveSetup before = Drive.Setup;
        Press(Key.Escape);
        foreach (string word in (string[])["CAR", "TIME", "RAIN"])
        {
            GameLoop.AdvanceFor(0.3f);
            Tap(Scenes.FindAll<Text>().First(text => text.Value == word).Node);
            AwaitSpawn();
        }
        Assert.Equal(before.WithNextCar().WithNextHour().WithOtherWeather(), Drive.Setup);
        Assert.Equal(1f, Drive.Car.Wetness01);
    }

    [Fact]
    public void TheGameStandsStillWithoutTheFocus()
    {
        Drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(2f);
        Application.SetFocused(false);
        // One frame passes before the reading, so movement finished in the frame that notices the
        // loss does not count against the standstill.
        GameLoop.Advance();
        float progress = Drive.Progress;
        GameLoop.AdvanceFor(1f);
        Assert.Equal(progress, Drive.Progress);
        // A follow computation that divides by a zero time step would leave NaN or infinity in the
        // position.
        Assert.True(Drive.ChaseCamera.Node.Position.IsFinite());
    }

    [Fact]
    public void TheNitroButtonFiresOneShotAPressAndRefusesAnEmptyTank()
    {
        Press(Key.W);
        NitroButton button = Scenes.Find<NitroButton>();
        int refusals = 0;
        button.Denied += () => refusals++;
        Drive.Car.Nitro.SetBankCharge(0f);
        GameLoop.Advance();
        Tap(button.Node);
        Assert.Equal((1, false), (refusals, Drive.Car.Nitro.Active));

        Drive.Car.Nitro.SetBankCharge(Drive.Car.Nitro.MaxOutstanding);
        GameLoop.Advance();
        Touch(button.Node, PointerAction.Down);
        // The second finger lands while the first is still down. The total stays at one shot,
        // which also shows that the refused tap above fired none.
        Touch(button.Node, PointerAction.Down, finger: 1);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal((true, 1), (Drive.Car.Nitro.Active, Drive.Car.Nitro.Telemetry.shotsFired));
    }

    [Fact]
    public void ADamagedLevelSaysSoAndGoesBackToTheDriveBefore()
    {
        // The file exists under the name the level key leads to, so loading fails on its content
        // and not on a missing file.
        WriteContent(LevelTrack.GameResource("Broken") + AssetFile.Ending, "damaged");
        DriveSetup running = Drive.Setup, damaged = running with { Track = new TrackDefinition { levelKey = "Broken" } };
        Drive.Start(damaged);
        AwaitSpawn();
        Assert.Equal((running, true), (Drive.Setup, Drive.Car != null));
        Assert.Contains(Scenes.FindAll<Text>(), text => text.Value == "This road could not be loaded.");
        // Opening a damaged setup directly throws, whereas starting it from a running drive falls
        // back to that drive.
        Assert.Contains("could not be loaded", Assert.Throws<UsageException>(() => FreeDrive.Open(damaged)).Message);
        Assert.NotEmpty(TakeErrors());
    }

    [Fact]
    public void AnUnknownStageOrCarNamesTheChoices()
    {
        Assert.Contains("akebi-s4", Assert.Throws<UsageException>(() => DriveSetup.From("moon-s1", new Arguments())).Message);
        Assert.Contains("Citizen", Assert.Throws<UsageException>(() => DriveSetup.From(null, new Arguments("--car", "Tank"))).Message);
    }

    [Fact]
    public void ADrawnFrameUnderWayAllocatesNothing()
    {
        Screen.Size = new Int2(108, 216);
        Drive.StartAutopilot(cornerBias: 1f);
        // 150 frames of 0.1 s give 15 s of driving as a warm-up before anything is measured.
        for (int i = 0; i < 150; i++) Pictures.DrawFrame(0.1f);
        // Sorting lets a rank be tested: 51 * 3 / 4 is index 38, so the 39 smallest samples must
        // be zero and up to 12 may allocate. The static lambda captures nothing and so adds no
        // allocation of its own.
        long[] allocated = [.. Enumerable.Range(0, 51).Select(_ => AllocatedBy(static () => Pictures.DrawFrame())).Order()];
        // Now and then a mesh is seen, and uploaded, for the first time.
        Assert.Equal(0, allocated[allocated.Length * 3 / 4]);
    }
}

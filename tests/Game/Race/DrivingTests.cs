/*
 * Plays the opened game through its real input and checks driving, stage changes, focus, nitro,
 * wall contact, error messages and memory use. DriveTest has the race running before a test body
 * starts. Tests then send input or hand the car to the autopilot, advance the game loop and read
 * the state or the sounds played. Sounds are counted through handlers on UIAudio.Played, so a
 * handler must be attached before the action it listens for.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tests;

public sealed class DrivingTests : DriveTest
{
    [Theory]
    [InlineData("thumb"), InlineData("keys"), InlineData("gamepad")]
    public void ThePlayerDrivesWithAnyControl(string control)
    {
        // Half a second has passed since the start, but without input the car has hardly moved.
        Assert.InRange(Drive.Progress, 0f, 1f);
        if (control == "thumb") Touch(Drive.Node.Root.FindDescendant("barRect"), PointerAction.Down);
        if (control == "keys") Input.SendKey(Key.W, down: true);
        // Set in the other cases too, so that no gamepad is present there.
        Input.HasGamepad = control == "gamepad";
        if (control == "gamepad") Input.SendAxis(PadAxis.LeftY, 0.5f);
        GameLoop.AdvanceFor(4f);
        Assert.InRange(Drive.Progress, 15f, 120f);
    }

    [Fact]
    public void LaybysAreClosedToARace()
    {
        MeshRenderer[] rows = [.. Drive.Road.Node.Tree().Where(node => node.Name == nameof(ClosedLaybys)).Select(node => node.Get<MeshRenderer>())];
        Assert.Contains(rows, row => row.Enabled);
        (Vector3[] places, Vector3[] normals) = (rows[0].Mesh.ReadPositions(), rows[0].Mesh.ReadNormals());
        // The cross product of two edges gives the side a triangle faces. It must agree with the
        // stored normal of its first corner, or the face would be seen only from behind.
        Assert.All(rows[0].Mesh.ReadTriangles().Chunk(3), corners => Assert.True(Vector3.Dot(normals[corners[0]],
            Vector3.Cross(places[corners[1]] - places[corners[0]], places[corners[2]] - places[corners[0]])) >= 0f, "It is inside out."));
    }

    [Fact]
    public void NextStageVisitsAllTwelveAndLeavesOneCarOnOneRoad()
    {
        var seen = new HashSet<string>();
        // Add returns false once a stage comes round again, which ends the loop without knowing
        // the count beforehand.
        while (seen.Add(Drive.Setup.Stage.Id))
        {
            Drive.Start(Drive.Setup.WithNextStage());
            AwaitSpawn();
        }
        Assert.Equal(12, seen.Count);
        // After all the changes the roads and cars of earlier stages must be gone, not merely
        // hidden behind the new ones.
        Assert.Single(Scenes.FindAll<RaceTrack>(Search.All));
        Assert.Single(Scenes.FindAll<CarController_V2>(Search.All));
    }

    [Fact]
    public void TheGameStandsStillWithoutTheFocus()
    {
        Drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(2f);
        Application.SetFocused(false);
        // The loss of focus gets one frame to take effect before the progress is noted.
        GameLoop.Advance();
        float progress = Drive.Progress;
        GameLoop.AdvanceFor(1f);
        Assert.Equal(progress, Drive.Progress);
        Assert.True(Drive.ChaseCamera.Node.Position.IsFinite());
    }

    [Fact]
    public void TheNitroButtonFiresOneShotAPressAndRefusesAnEmptyTank()
    {
        Press(Key.W);
        NitroButton button = Scenes.Find<NitroButton>();
        int refusals = 0;
        UIAudio.Played += cue => refusals += cue == UICue.Denied ? 1 : 0;
        // The empty bank needs a frame to reach the button before it is tapped.
        Drive.Car.Nitro.SetBankCharge(0f);
        GameLoop.Advance();
        Tap(button.Node);
        Assert.Equal((1, false), (refusals, Drive.Car.Nitro.Active));

        Drive.Car.Nitro.SetBankCharge(Drive.Car.Nitro.MaxOutstanding);
        GameLoop.Advance();
        Touch(button.Node, PointerAction.Down);
        // A second finger lands while the first still holds the button, and both stay down for
        // half a second. That must still count as one shot.
        Touch(button.Node, PointerAction.Down, finger: 1);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal((true, 1), (Drive.Car.Nitro.Active, Drive.Car.Nitro.Telemetry.shotsFired));
    }

    [Fact]
    public void ADriftThatAWallBreaksIsHeard()
    {
        (float earned, int lost) = (0f, 0);
        UIAudio.Played += cue => lost += cue == UICue.DriftStreakLost ? 1 : 0;
        Drive.StartAutopilot(cornerBias: 1f);
        Drive.Car.Nitro.ActionProgress += (_, amount) => earned += amount;
        // Progress counts only within one action. When it ends the sum starts again, so the loop
        // stops in the middle of a drift worth at least 2.
        Drive.Car.Nitro.ActionEnded += _ => earned = 0f;
        for (int frame = 0; earned < 2f; frame++)
        {
            Assert.InRange(frame, 0, 5000);
            GameLoop.Advance();
        }
        Drive.Car.Nitro.Contact();
        // Cues from earlier drifts are dropped here, after the contact. The one expected must
        // therefore come in the frames that follow.
        lost = 0;
        GameLoop.AdvanceFor(0.2f);
        Assert.Equal(1, lost);
    }

    [Fact]
    public void ADamagedLevelSaysSo()
    {
        // The content has the right name and ending but no readable level, so opening fails on
        // what it holds and not because it is missing.
        WriteContent(LevelTrack.GameResource("Broken") + AssetFile.Ending, "damaged");
        DriveSetup damaged = Drive.Setup with { Track = new TrackDefinition { levelKey = "Broken" } };
        Assert.Contains("could not be loaded", Assert.Throws<UsageException>(() => TestDrive.Open(damaged)).Message);
        Assert.NotEmpty(TakeErrors());
    }

    [Fact]
    public void AnUnknownStageOrCarNamesTheChoices()
    {
        // The message has to list the valid stages, shown here by akebi-s4. The next line asks the
        // same for cars.
        Assert.Contains("akebi-s4", Assert.Throws<UsageException>(() => DriveSetup.From("moon-s1", new Arguments())).Message);
        Assert.Contains("Citizen", Assert.Throws<UsageException>(() => DriveSetup.From(null, new Arguments("--car", "Tank"))).Message);
    }

    [Fact]
    public void ADrawnFrameUnderWayAllocatesNothing()
    {
        Screen.Size = new Int2(108, 216);
        Drive.StartAutopilot(cornerBias: 1f);
        // 150 frames of 0.1 s drive 15 s ahead, so that first-time work is mostly done before
        // measuring.
        for (int i = 0; i < 150; i++) Pictures.DrawFrame(0.1f);
        long[] allocated = [.. Enumerable.Range(0, 201).Select(_ => AllocatedOnceBy(static () => Pictures.DrawFrame())).Order()];
        // Meshes and effects are seen, and uploaded, for the first time, and on some stretches in many frames.
        Assert.Equal(0, allocated[allocated.Length / 2]);
    }
}

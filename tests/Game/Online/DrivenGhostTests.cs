/*
 * Lets the autopilot drive whole races and checks that honest runs pass the server's test of
 * ghosts. Each test opens a TestDrive, then AssertFits drives it to the end, measures the recorded
 * ghost, finds its trail on the served roads and asks StoredGhost.Fits for a verdict against a
 * course.
 */
using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Server;

namespace Vantor.Tests.Online;

/// <summary>Whole runs, really driven, under the check that the server makes of their ghosts.</summary>
public sealed class DrivenGhostTests : SceneTest
{
    /// <summary>
    /// Comes from the built folder, so roads and boards are those the build made, not values typed
    /// in here.
    /// </summary>
    static readonly Catalogue Served = WireJson.Read<Catalogue>(File.ReadAllText(Path.Combine(Folders.Built, Catalogue.BuiltFile)));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARecordFits(bool slides)
    {
        TestDrive drive = TestDrive.OpenRecords(DriveSetup.From("vuzezad-s2", new Arguments()), slides ? GameMode.Drift : GameMode.Timed);
        AssertFits(drive, slides, Served.boards["Vuzezad.s2"]);
    }

    // As the daily race and ranked matches are set up.
    [Fact]
    public void ALapOfAWholePassFits()
    {
        TestDrive drive = TestDrive.Open(DriveSetup.From("akebi-s1", new Arguments()));
        SelectionState.SelectedCar = drive.Setup.Car;
        // Own car, full loop, reverse direction. The course below has its length negated to match
        // the reverse direction.
        drive.Start(drive.Setup, race => (race.LoanerCar, race.UseFullLoop, race.ReverseDirection) = (null, true, true));
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        AssertFits(drive, slides: false, new("Akebi", null, -Served.rankedRoutes["Akebi"]));
    }

    static void AssertFits(TestDrive drive, bool slides, Catalogue.Course course)
    {
        drive.StartAutopilot(slides ? 1f : 0f);
        for (int frames = 0; drive.Manager.CurrentState == GameState.Racing; frames++)
        {
            // Ends a drive that never finishes: 20,000 frames of a thirtieth of a second are about
            // 11 minutes of race.
            Assert.InRange(frames, 0, 20_000);
            GameLoop.Advance(1f / 30f);
        }
        FinishedRun run = FinishedRun.Last;
        // Value throws if the ghost cannot be measured, which fails the test here.
        GhostMeasure ghost = GhostFormat.Measure(run.Ghost, out GhostRecordingFrame[] driven).Value;
        Assert.InRange(ghost.Steered, 0.2, 0.5);
        Trail trail = Trail.Of(driven, ghost.Seconds, Served.roads);
        // Fills in the fields Fits reads. Where no trail is found the road is empty and the length
        // 0, so the failure is reported by the assertion with its figures instead of a null
        // reference.
        var stored = new StoredGhost
        {
            car = ghost.CarId, duration_ms = (long)(1000 * ghost.Seconds),
            road = trail?.Road ?? "", start = trail?.Start ?? 0, metres = trail?.Metres ?? 0,
        };
        Assert.True(stored.Fits(drive.Setup.Car.Id, run.TimeMs, course), $"{ghost} and {trail} for {run.TimeMs} ms on {course}");
    }
}

/*
 * Checks on baked level data that covered road changes the acoustics. One test drives a real level
 * and reads the area tracker at three places; the other compares ambience ranges with tunnel spans
 * without starting a drive.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Race;
using Vantor.Track;

namespace Vantor.Tests;

public class CoveredRoadTests : SceneTest
{
    /// <summary>The baked road itself says where it is covered, and by what.</summary>
    [Fact]
    public void TheHomePassEchoesInItsTunnelAndLessUnderItsRockShed()
    {
        TestDrive drive = null;
        GameStartup.Stages.Run(() => drive = TestDrive.Open(DriveSetup.From("vuzezad-s1", new Arguments()) with { Laps = 1 }));
        drive.Manager.StartAtOnce();
        var path = Assets.Load<LevelPath>(LevelTrack.PathResource("Vuzezad"));
        (AcousticSpace Space, float Weight, float Cutoff) HeardAt(float metres)
        {
            // The car is frozen so that it stays at the given distance while the tracker's values
            // settle for two seconds.
            drive.Car.SetFrozen(true);
            drive.Car.TeleportToDistance(metres);
            GameLoop.AdvanceFor(2f);
            return (AudioAreaTracker.Instance.CurrentSpace, AudioAreaTracker.TunnelWeight, AudioAreaTracker.OutsideCutoffHz);
        }

        var tunnel = HeardAt((path.tunnelSpans[0].X + path.tunnelSpans[0].Y) / 2f);
        var shed = HeardAt((path.galleries[0].startDistance + path.galleries[0].endDistance) / 2f);
        // Assumes open road 300 metres before the first gallery, so a level change there can break
        // this test.
        var open = HeardAt(path.galleries[0].startDistance - 300f);

        Assert.Equal((AcousticSpace.Stone, 1f), (tunnel.Space, tunnel.Weight));
        Assert.InRange(tunnel.Cutoff, 500f, 3000f);
        Assert.Equal((AcousticSpace.Gallery, 0.5f), (shed.Space, shed.Weight));
        Assert.Equal(0f, open.Weight);
    }

    /// <summary>The deepest stretch is the one that is heard, so a longer cutting would drown the tunnel in it.</summary>
    [Theory]
    [InlineData("Vuzezad")]
    [InlineData("Akebi")]
    [InlineData("Dadoruri")]
    public void NoCuttingIsHeardInPlaceOfATunnel(string level)
    {
        var path = Assets.Load<LevelPath>(LevelTrack.PathResource(level));
        // Without a tunnel the check below would pass without comparing anything.
        Assert.NotEmpty(path.tunnelSpans);
        // Two stretches overlap if each starts before the other ends. Merely touching is allowed:
        // a range of 100 to 200 beside a tunnel of 200 to 300 passes.
        Assert.All(Assets.Load<AmbienceProfile>("Ambience/" + level).acousticRanges, range =>
            Assert.DoesNotContain(path.tunnelSpans, tunnel => range.startMetres < tunnel.Y && range.endMetres > tunnel.X));
    }
}

/*
 * Bakes allowed speeds for small roads and compares them with known limits or with one another: by
 * place, side, driving direction and car. A spawned track carries a bake with a signature of its
 * settings. When the settings no longer match, TrackSpeedBaker.ResolveRuntimeGeometry still hands
 * the bake out with a warning, and it makes one where none exists.
 */
using Vantor.Track;

namespace Vantor.Tests.Track;

public class SpeedBakeTests : SceneTest
{
    readonly CornerVisualizerSettings settings = new();

    static float Allowed(TrackSpeedBakeData bake, float distance, float lateral = 0f, bool reversed = false)
    {
        Assert.True(bake.TrySampleAllowedSpeed(reversed, distance, lateral, out float kmh));
        return kmh;
    }

    /// <summary>
    /// The bend of 50 m radius runs from 100 to about 257 m, so 180 is well inside it. The straight
    /// gives the full 220 even 60 m ahead of the bend, since the cornering limit takes no account
    /// of braking.
    /// </summary>
    [Theory]
    [InlineData(LevelPath.NeutralBank, 135.3f)]
    [InlineData(LevelPath.FastBank, 135.3f * 1.05f)]
    public void GripAndBankingSetTheCorneringLimit(byte bank, float kmh)
    {
        var path = new TestRoad().Straight(100f).Bend(50f, 180f).BuildPath();
        path.speedBank = [.. path.distance.Select(_ => bank)];

        var bake = TrackSpeedBaker.BakePath(path, settings);

        bake.TrySampleCorneringLimit(false, 180f, 0f, out float inTheBend);
        bake.TrySampleCorneringLimit(false, 40f, 0f, out float onTheStraight);
        Assert.Equal(kmh, inTheBend, 2.5f);
        Assert.Equal(220f, onTheStraight, 0.01f);
    }

    [Fact]
    public void SpeedFallsAheadOfAHairpinInBothDirections()
    {
        var bake = Roads.Pass().Spawn().TrackSpeedBake;

        Assert.InRange(Allowed(bake, 130f), 60f, 80f);
        Assert.InRange(Allowed(bake, 50f), Allowed(bake, 90f) + 10f, Allowed(bake, 10f) - 10f);
        Assert.Equal(Allowed(bake, 130f), Allowed(bake, bake.trackLength - 130f, reversed: true), 2f);

        // The hairpin turns right, so negative offsets are outside. -9 lies beyond the outermost
        // line and takes its speed; half of 2.45 m gives the mean, which shows that speeds are
        // blended between lines.
        float outside = Allowed(bake, 130f, -9f), centre = Allowed(bake, 130f);
        Assert.True(outside > centre + 2f);
        Assert.Equal((outside + centre) / 2f, Allowed(bake, 130f, -2.45f / 2f), 0.01f);
        Assert.True(bake.TrySampleLineSpeedSpread(false, 130f, out float best, out float worst));
        Assert.Equal((outside, Allowed(bake, 130f, 9f)), (best, worst));
    }

    [Fact]
    public void ARoadThatStartsDownhillIsNotTakenForACrest()
    {
        var bake = new TestRoad().Straight(200f, grade: -0.1f).Spawn().TrackSpeedBake;

        Assert.Equal((220f, 220f), (MathF.Round(Allowed(bake, 0f)), MathF.Round(Allowed(bake, 0f, reversed: true))));
    }

    [Fact]
    public void TheOutsideOfABendIsTheLongerWay()
    {
        float Gained(float lateral)
        {
            // A curvature of 0.05 is a radius of 20 m, so an offset of 2 m turns the 10 m into 11
            // or 9. A car held to 10 km/h at the start gains more over the longer way.
            var line = new TrackSpeedLineData
            {
                distance = [0f, 10f],
                lateralOffset = [lateral, lateral],
                curvature = [0.05f, 0.05f],
                grade = [0f, 0f],
                verticalCurvature = [0f, 0f],
                corneringLimitKmh = [10f, 200f],
            };
            return TrackSpeedBaker.SimulateUnbrakedSpeedKmh(line, new TrackSpeedVehicleModel(), settings, closedLoop: false)[1];
        }

        Assert.True(Gained(lateral: 2f) > Gained(lateral: -2f));
    }

    [Fact]
    public void AnotherCarGetsItsOwnSpeedsAndLeavesTheBakeAlone()
    {
        var bake = Roads.Pass().Spawn().TrackSpeedBake;
        float before = Allowed(bake, 130f);

        var slippery = TrackSpeedBaker.Resimulate(bake, new TrackSpeedVehicleModel { tyreFriction = 1f }, settings);

        Assert.True(Allowed(slippery, 130f) < before * 0.8f);
        Assert.Equal(before, Allowed(bake, 130f));
        Assert.Same(bake, TrackSpeedBaker.Resimulate(bake, null, settings));
    }

    [Fact]
    public void AStaleBakeIsServedAndAMissingOneMadeEachWithOneWarning()
    {
        var stale = Roads.Pass().Spawn();
        var bare = Roads.Kilometre(loop: true, path => path.speedBake = null);
        bare.DriveReversed = true;

        Assert.True(stale.TrackSpeedBake.IsUsable(stale, TrackSpeedBaker.ComputeSignature(stale, CornerVisualizerSettings.InForce)));
        // The safety factor is part of the signature, so the bake that has just passed as usable
        // now counts as stale.
        settings.speedSafetyFactor = 0.9f;
        // Asked twice, each track may still warn once. The bake made for the bare road is kept on
        // the track and not on its path, so binding the path again loses it.
        for (int ask = 0; ask < 2; ask++)
        {
            Assert.Same(stale.Path.speedBake, TrackSpeedBaker.ResolveRuntimeGeometry(stale, settings));
            Assert.Same(TrackSpeedBaker.ResolveRuntimeGeometry(bare, settings), bare.TrackSpeedBake);
        }

        Assert.Collection(Warnings, first => Assert.Contains("stale", first), second => Assert.Contains("no usable", second));
        Assert.True(bare.DriveReversed);
        bare.Bind(bare.Path);
        Assert.Null(bare.TrackSpeedBake);
    }
}

/*
 * Pins down how rivals are generated from a seed or from a context, slot and difficulty. The tests
 * go from the random draws, through the finished sheet, to the driver that races it. The early
 * tests compare exact values, so a change in the order or number of draws shows up there, while
 * the difficulty test compares only averages over many seeds. The last test follows one sheet into
 * a driver and its chasing copy, and on to the parts fitted to the car.
 */
using Vantor.AI;

namespace Vantor.Tests.Data;

public sealed class RivalTests : SceneTest
{
    [Fact]
    public void TheDrawsNeverChange()
    {
        // Three draws in a row from seed 0 fix the sequence itself, not just its first value.
        // Rounding to five places keeps the literals short.
        var rng = new RivalGenerator.Rng(0);
        Assert.Equal([0.03134, 0.79945, 0.33437], new[] { rng.Value(), rng.Value(), rng.Value() }.Select(draw => Math.Round(draw, 5)));
    }

    // The car is forced to one without wings, so that these hold while the roster grows.
    [Theory]
    [InlineData("vuzezad-s1", 0, 0f,
        "LOCAL 01: 3 parts, matte pc-4-3, gloss pc-0-6, -0.41, Stock, redline, 0.17 FastStarter")]
    [InlineData("vuzezad-s1", 1, 0.5f,
        "LOCAL 02: 14 parts, pearl pc-14-7, pearl pc-6-7, -2.21, SportCatBack, apexrs, 0.60 ComebackDriver")]
    [InlineData("finals", 9, 1f,
        "LOCAL 10: 19 parts, pearl pc-20-6, carbon pc-11-4, -9.84, StraightPipe, dspec, 0.86 LatePusher")]
    public void ASeedAlwaysGivesTheSameRival(string context, int slot, float difficulty, string expected)
    {
        // The body and rim have to exist before the definitions that name them are looked up, and
        // all of it before the rival is created.
        WriteContent("Test/Body.xml", "<Node/>");
        WriteContent("Test/Rim.xml", "<Node/>");
        WriteContent("Wheels/test.json", """{ "template": "Test/Rim" }""");
        WriteContent("Cars/Test.json", """{ "templatePath": "Test/Body" }""");
        var rival = RivalGenerator.Create(context, slot, difficulty, car: ContentRegistry.GetCarById("Test"));
        // One string covers the build, look, tyres and temper, so a shift in any draw is seen.
        // Slots count from zero but names from one, in two digits: slot 9 becomes LOCAL 10.
        Assert.Equal(expected, $"{rival.DisplayName}: {rival.Build.Count} parts, {rival.PaintPresetId} {rival.PaintColorId}, "
            + $"{rival.RimFinishId} {rival.RimColorId}, {rival.Stance.RearCamber:0.00}, {rival.Muffler}, {rival.Visual.Tires.CompoundId}, "
            + $"{rival.Aggression:0.00} {rival.RaceArc}");
    }

    [Fact]
    public void HarderRivalsDriveFasterCleanerLouderCarsAndFightHarder()
    {
        // All three difficulties use the same hundred seeds, so difficulty is the only input that
        // differs between the averages.
        static GeneratedRivalSheet[] Field(float difficulty) =>
            [.. Enumerable.Range(0, 100).Select(seed => RivalGenerator.CreateFromSeed(seed, difficulty))];
        // Each measure must rise with difficulty. Dirt falls instead, so it is negated to fit the
        // same comparison.
        Func<GeneratedRivalSheet, float>[] measures =
        [
            rival => RivalGenerator.CarPerformanceScore(rival.Car), rival => rival.Build.Count, rival => rival.Aggression,
            rival => RivalGenerator.ExhaustLoudness(rival.Exhaust), rival => -rival.Visual.Wear.Max(VehicleWearKind.Dirt),
        ];
        var (easy, middle, hard) = (Field(0), Field(0.5f), Field(1));
        Assert.All(measures, measure =>
            Assert.True(easy.Average(measure) < middle.Average(measure) && middle.Average(measure) < hard.Average(measure)));
        Assert.All([.. easy, .. middle, .. hard], rival => Assert.True(rival.Car.HasTemplate && ContentRegistry.Cars.Contains(rival.Car)));
    }

    [Fact]
    public void AGeneratedDriverRacesItsOwnBuildOnlyInItsOwnCarAndWithoutAProfile()
    {
        var sheet = RivalGenerator.Create("street", 0, 0.9f);
        var driver = new BotDriverDefinition();
        driver.ConfigureGeneratedRuntime(sheet);
        // The chaser is a copy that then adopts the driver's generated state and only afterwards
        // takes its chase number. The build must reach it as the same object.
        var chaser = Authoring.Copy(driver);
        chaser.AdoptGeneratedRuntime(driver);
        chaser.ConfigureChaseRuntime(12, rename: true);

        Assert.Equal(("RIVAL 12", sheet.Visual), (chaser.DisplayName, chaser.ResolveVisualCustomization(sheet.Car)));
        Assert.Same(sheet.Build, BotCarSetup.ResolveBuild(chaser, sheet.Car, null));
        Assert.Empty(BotCarSetup.ResolveBuild(chaser, ContentRegistry.Cars.First(car => car != sheet.Car), null));
        // A difficulty profile takes precedence over the sheet: at rival stage 1 the car gets six
        // parts, whatever its own build holds.
        Assert.Equal(6, BotCarSetup.ResolveBuild(chaser, sheet.Car, new RaceDifficultyProfile { rivalStage = 1 }).Count);
    }
}

/*
 * Checks where the nitro lesson is laid along a road, then plays it within a season with a driver
 * who is told not to fire by himself. PlayNextStep carries him through the career step, and Met
 * records the cards and lines he was shown.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Hud;
using static Vantor.Story.NitroLessonPlan;

namespace Vantor.Tests.Tutorials;

public sealed class NitroLessonTests : SceneTest
{
    /// <summary>
    /// Bends come as pairs of start and end. The longest straight between bends, 200 to 400 in the
    /// first row, becomes boost1, and the later one wins a tie, as in the second row. The last
    /// straight of 89 m in the third row and the middle one of 149 m in the fourth are too short. A
    /// retry lies 40 m before its charge, but not below 5.
    /// </summary>
    [Theory]
    [InlineData(new float[] { 20, 100, 120, 200, 400, 480, 500, 600 }, 700,
        "charge1 20-200 (retry 5), boost1 200-400, charge2 400-600 (retry 360), boost2 600-700")]
    [InlineData(new float[] { 50, 100, 300, 400, 600, 700 }, 800,
        "charge1 50-400 (retry 10), boost1 400-600, charge2 600-700 (retry 560), boost2 700-800")]
    [InlineData(new float[] { 50, 100, 300, 400 }, 489, "no layout")]
    [InlineData(new float[] { 50, 100, 249, 400 }, 900, "no layout")]
    public void The_lesson_lies_round_the_last_longest_straight(float[] bends, float length, string layout) =>
        Assert.Equal(layout, Describe(Build([.. bends.Chunk(2).Select(ends => new Bend(ends[0], ends[1]))], length, new Settings())));

    [Fact]
    public void A_driver_with_an_empty_bottle_is_sent_back_and_then_led_to_both_shots()
    {
        using var season = new Playthrough(from: MapCareerEvents.Stage1CompleteId).Enter();
        Newcomer driver = season.Newcomer;
        driver.Hands.FiresNitro = false;

        season.PlayNextStep();
        driver.CarryOn(() => driver.Met.Contains("FILL YOUR NITRO"), "the first card");
        driver.CarryOn(() => NitroLessonDirector.Instance.CurrentStep == NitroLessonDirector.Step.Charge1, "the zone").Hands.Drive();
        driver.Player.Wait(0.1f).Press(Key.Escape).Tap("RESTART");
        driver.CarryOn(() =>
        {
            // Emptied at each poll, the bottle can't fill however well he drifts, which forces the
            // retry.
            GameManager.Instance.PlayerCar?.Nitro.SetBankCharge(0f);
            return driver.Met.Contains("NOT ENOUGH DRIFT");
        }, "the retry");
        Assert.False(CornerNotesHudView.Active.Model.Shown);    // the corner that lay ahead of the lost try
        season.PlayNextStep();

        // The first card comes twice because of the restart.
        Assert.Equal(
            ["FILL YOUR NITRO", "FILL YOUR NITRO", "NOT ENOUGH DRIFT", "ready", "TAP NITRO", "fired", "TAP NITRO", "win"],
            driver.Met.SkipWhile(name => name != "FILL YOUR NITRO").Where(name => !name.StartsWith("HOLD")).Select(name => name.Split('.')[^1]).Take(8));
        // Neither the restart nor the retry counts as another attempt.
        Assert.Equal((1, 1f), (MapCareerEvents.FindRecord(MapCareerEvents.NitroPracticeId).attempts, Time.Scale));
    }

    [Fact]
    public void Whoever_fires_as_time_comes_to_a_stop_is_not_told_to_fire()
    {
        using var season = new Playthrough(from: MapCareerEvents.NitroPracticeId).Enter();
        Newcomer driver = season.Newcomer;
        driver.Hands.FiresNitro = false;
        driver.Moving += () =>
        {
            // He fires in the short span when the beat has begun but the clock hasn't stopped yet.
            if (NitroLessonDirector.Instance is { CurrentStep: NitroLessonDirector.Step.Boost1, BeatRunning: true } && Time.Scale > 0f
                && GameManager.Instance.PlayerCar.Nitro is { Active: false }) driver.Hands.FireNitro();
        };
        season.PlayNextStep();
        Assert.Contains("s1.kit.nitro_practice.fired", driver.Met);
        Assert.DoesNotContain("s1.kit.nitro_practice.ready", driver.Met);
    }
}

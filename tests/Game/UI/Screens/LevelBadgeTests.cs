/*
 * Rolls a level badge from 40 XP below level 3 to one point short of it or exactly onto it,
 * ticking by hand past the one-second duration, and expects the level-up and the new label only
 * when the threshold is reached.
 */
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class LevelBadgeTests : CanvasTest
{
    [Theory]
    [InlineData(-1, false, "LEVEL 2")]
    [InlineData(0, true, "LEVEL 3")]
    public void The_flourish_comes_only_when_the_roll_reaches_a_new_level(int beyond, bool levelsUp, string label)
    {
        var badge = Show("""<Use src="UI/Kit/LevelBadge"/>""").Get<LevelBadge>();
        int third = (int)PlayerProgression.XpRequiredForLevel(3);
        badge.Play(third - 40, third + beyond, duration: 1f);
        Assert.False(badge.LeveledUp);
        for (int frame = 0; frame < 100; frame++) badge.Tick(Time.Step);

        Assert.Equal((levelsUp, false), (badge.LeveledUp, badge.Running));
        Assert.Equal(label, badge.Node.FindDescendant("levelLabel").Get<Text>().Value);
        Assert.Empty(ScreenCheck.Run());
    }
}

/*
 * Plays matches of two or three stretches and checks when they end and who has won. Decide closes
 * the current stretch, GoOn moves to the next one and Reopen takes the last decision back.
 */
using Vantor.Race;

namespace Vantor.Tests;

public sealed class DriftMatchTests
{
    /// <summary>
    /// With two wins needed, "WL" stands at 1:1 and goes on. With three needed, "WLW" is won 2:1
    /// because the stretches run out.
    /// </summary>
    [Theory]
    [InlineData(2, "W", false, false), InlineData(2, "WW", true, true), InlineData(2, "WLW", true, true), InlineData(2, "LL", true, false)]
    [InlineData(2, "WL", false, false), InlineData(3, "WLW", true, true), InlineData(3, "LWL", true, false)]
    public void AMatchEndsWithItsWinsOrItsLastStretch(int winsNeeded, string stretches, bool over, bool won)
    {
        var match = new DriftMatch(stretches: 3, winsNeeded);
        foreach (var (stretch, result) in stretches.Index())
        {
            if (stretch > 0) match.GoOn();
            // A tie leaves the stretch open.
            Assert.False(match.Decide(500, 500));
            Assert.True(match.Decide(result == 'W' ? 900 : 100, 500));
            Assert.False(match.Decide(900, 500));
        }
        Assert.Equal((over, won), (match.IsOver, match.IsWon));
    }

    [Fact]
    public void AStretchThatIsDrivenAgainNoLongerCounts()
    {
        var match = new DriftMatch(stretches: 2, winsNeeded: 2);
        match.Decide(900, 500);
        match.Reopen();
        Assert.Equal((0, false, false), (match.PlayerWins, match.IsDecided, match.Row(0).Decided));
        match.Decide(100, 500);
        match.GoOn();
        match.Decide(900, 500);
        // One win each is no win for the player.
        Assert.Equal((1, 1, true, false), (match.PlayerWins, match.RivalWins, match.IsOver, match.IsWon));
    }
}

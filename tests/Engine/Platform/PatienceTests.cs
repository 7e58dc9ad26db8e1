/*
 * Checks a time limit that counts a long standstill as one second only.
 */
namespace Vantor.Engine.Tests;

public sealed class PatienceTests
{
    [Fact]
    public async Task ALongStandstillCountsAsOneSecondAndNoLimitIsForgotten()
    {
        var patience = new Patience(TimeSpan.FromSeconds(1.1));
        // Sleeps past the 1.1 s limit, but only 1 s counts, so 0.1 s is left.
        Thread.Sleep(1200);
        Assert.False(patience.IsOver);
        Assert.False(await Patience.Outlasts(new TaskCompletionSource().Task, TimeSpan.FromMilliseconds(20)));
        Assert.True(await Patience.Outlasts(Task.Delay(20), TimeSpan.FromMinutes(1)));
    }
}

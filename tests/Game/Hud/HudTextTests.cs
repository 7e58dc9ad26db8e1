/*
 * Checks HudText's clock, which takes time in units of its last decimal: 754 tenths read 1:15.4,
 * and negative time reads zero.
 */
using Vantor.UI.Hud;

namespace Vantor.Tests;

public sealed class HudTextTests
{
    [Theory]
    [InlineData(754, 1, "1:15.4"), InlineData(59, 0, "0:59"), InlineData(-1, 2, "0:00.00"), InlineData(360_105, 2, "60:01.05")]
    public void AClockPadsItsSecondsAndDecimals(long scaled, int decimals, string expected)
    {
        HudText.Begin();
        HudText.AppendClock(scaled, decimals);
        Assert.Equal(expected, HudText.Composed);
    }
}

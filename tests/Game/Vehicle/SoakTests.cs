/*
 * Boots the game with a scripted player, lets the suspension soak run until the car is racing, and
 * checks its log.
 */
using Vantor.Race;

namespace Vantor.Tests.Vehicle;

public sealed class SoakTests : SceneTest
{
    [Fact]
    public void TheSuspensionSoakStartsARaceAndLogsWholeRows()
    {
        ScriptedPlayer player = ScriptedPlayer.Boot("--screen Sample --save mid");
        // The second call is refused because a soak is already running.
        Assert.Equal([true, false], [SuspensionJitterSoakTest.Begin("Citizen"), SuspensionJitterSoakTest.Begin()]);
        player.FrameSeconds = 0.1f;
        player.WaitUntil(() => GameManager.Instance.PlayerCar is { ActualSpeed: > 20f } && FinishLineTrigger.IsRunUnderWay, "speed", 40f);
        SuspensionJitterSoakTest.Instance.Node.DestroyNow();

        // Lines that start with # are not rows. An empty line would fail at its first character.
        string[] rows = [.. File.ReadLines(SuspensionJitterSoakTest.LastLogPath).Where(line => line[0] != '#')];
        Assert.True(rows.Length > 100);
        Assert.All(rows, row => Assert.Equal(39, row.Split(',').Length));
    }
}

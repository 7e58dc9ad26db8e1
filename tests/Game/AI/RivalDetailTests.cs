using Vantor.AI;
using Vantor.Car.Look;

namespace Vantor.Tests.AI;

public sealed class RivalDetailTests : SceneTest
{
    [Fact]
    public void A_rival_who_drives_away_changes_his_version_twice_and_does_not_flicker()
    {
        new Node("Camera").Add(new Camera { isMain = true });
        var rival = new Node("Rival");
        var detail = rival.Add<CarDetail>();
        rival.Add<RivalDetail>();

        List<CarDetailLevel> seen = [detail.Level];
        for (float metres = 0f; metres < 100f; metres += 0.05f)
        {
            // The lens is a frame behind: after a long one everything seems farther off.
            foreach (float lag in (float[])[0f, 1f])
            {
                rival.Position = Vector3.Forward * (metres + lag);
                GameLoop.Advance();
                if (detail.Level != seen[^1]) seen.Add(detail.Level);
            }
        }
        Assert.Equal([CarDetailLevel.Race, CarDetailLevel.Middle, CarDetailLevel.Far], seen);
    }
}

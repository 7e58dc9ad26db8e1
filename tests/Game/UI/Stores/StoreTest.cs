using Vantor.Story;
using Vantor.Tests.Economy;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

/// <summary>The real game at noon of a fixed day, so that the stores always hold the same goods.</summary>
public abstract class StoreTest : SceneTest
{
    protected StoreTest(string save = "mid")
    {
        Player = ScriptedPlayer.Boot($"--screen Sample --save {save}");
        Clock.Now = new DateTimeOffset(2040, 1, 9, 12, 0, 0, TimeSpan.Zero);
        BoosterClock.Restart(Clock);
    }

    protected ScriptedPlayer Player { get; }
    protected EconomyTest.DeviceClock Clock { get; } = new();
    protected static (int Silver, int Gold) Purse => (StoryEconomy.Cash, ClubEconomy.Gold);

    protected static void SetPurse(int silver, int gold)
    {
        (StorySave.Data.cash, ClubEconomy.Data.gold) = (silver, gold);
        ClubEconomy.NotifyReplaced();
    }

    protected static void OfferAdverts()
    {
        RemoteTuning.Stage(new Dictionary<string, string> { ["ads_enabled"] = "1" });
        RemoteTuning.ResetStatics();
    }

    protected ScriptedPlayer TapTwice(string target) => TapTwice(Player.Locate(target));

    /// <summary>Presses the popup's last button, which is the one that pays.</summary>
    protected ScriptedPlayer PayTwice() => TapTwice(Player.Popups.Top.Node.FindAllInChildren<Slab>().Last().Rect.ScreenRect.Center);

    ScriptedPlayer TapTwice(Vector2 pixel) => Player.TapAt(pixel).TapAt(pixel).Settle();
}

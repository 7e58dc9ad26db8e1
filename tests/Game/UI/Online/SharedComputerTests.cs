using Vantor.Save;

namespace Vantor.Tests.UI.Online;

public sealed class SharedComputerTests : OnlineScreenTest
{
    [Fact]
    public void AFriendAtThisComputerIsSomebodyElseOnlineUntilTheyHaveGone()
    {
        string Folder(string name) => Directory.CreateDirectory(Path.Combine(Scratch, name)).FullName;
        (string ours, string theirs) = (Folder("ours"), Folder("theirs"));
        File.WriteAllText(Path.Combine(theirs, "player.json"), $$"""{"id":"{{new string('a', 32)}}","secret":"{{new string('x', 64)}}"}""");
        Open($"--screen MainMenu --cloud {ours}");
        Player.WaitUntil(() => CloudSyncRuntime.Coordinator.Status == CloudSyncStatus.Synced && !Client.IsSyncing, "the upload");
        string me = Client.PlayerId;
        Player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow").Tap("TURN OFF").Tap("cloudRow").Tap("CHOOSE FOLDER")
            .Type(theirs).Tap("USE FOLDER").WaitForText("ACCOUNT CHANGED").Settle().Tap("OK").WaitUntil(() => Client.PlayerId != me, "the friend");
        Player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow").Tap("TURN OFF").Settle().Tap("CHANGE PLAYER").WaitForText("ACCOUNT CHANGED")
            .WaitUntil(() => Client.PlayerId == me, "the player");
    }
}

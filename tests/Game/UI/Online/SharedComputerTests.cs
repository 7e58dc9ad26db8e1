/*
 * Plays through one computer shared by two players: Ann's best is recorded, the cloud folder is
 * switched to one holding a friend's identity, Bob's best is recorded, and the friend is sent away
 * again. The test ends by reading the server's database, where both bests must stand under their
 * own names. Play names the current player and offers a best, while the test itself steers the
 * account pages between the two.
 */
using Vantor.Race;

namespace Vantor.Tests.UI.Online;

public sealed class SharedComputerTests : OnlineScreenTest
{
    [Theory]
    [InlineData(false, true), InlineData(true, true), InlineData(false, false)]
    public void AFriendAtThisComputerIsSomebodyElseOnlineUntilTheyHaveGone(bool whileTheirBestIsSent, bool theOwnerHasAFolder)
    {
        string Folder(string name) => Directory.CreateDirectory(Path.Combine(Scratch, name)).FullName;
        (string ours, string theirs) = (Folder("ours"), Folder("theirs"));
        File.WriteAllText(Path.Combine(theirs, "player.json"), $$"""{"id":"{{new string('a', 32)}}","secret":"{{new string('x', 64)}}"}""");
        Open("--screen MainMenu" + (theOwnerHasAFolder ? " --cloud " + ours : ""));
        Player.WaitUntil(() => CloudSyncRuntime.Coordinator is not { Status: not CloudSyncStatus.Synced, Provider.IsSupported: true }
            && !Client.IsSyncing, "the upload");
        string me = Client.PlayerId;
        Play("Ann", "Vuzezad.s2");
        Player.WaitUntil(() => !Client.IsSyncing, "Ann's best");
        Player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow");
        if (theOwnerHasAFolder) Player.Tap("TURN OFF").Tap("cloudRow");
        Player.Tap("CHOOSE FOLDER").Type(theirs).Tap("USE FOLDER");
        if (!theOwnerHasAFolder)
        {
            Player.WaitForText("SAME PLAYER?").Settle();
            Snap("same-player");
            Player.Tap("NO, KEEP BOTH");
        }
        Player.WaitForText("ACCOUNT CHANGED").Settle().Tap("OK").WaitUntil(() => Client.PlayerId != me, "the friend");
        // The gate starts open unless the friend is to leave mid-send. While it is shut, the write
        // started below waits inside the database until gone.Set(), and it runs as a task because
        // waiting on this thread would never reach that call.
        using var gone = new ManualResetEventSlim(!whileTheirBestIsSent);
        Play("Bob", "Vuzezad.s1", () => Task.Run(() => Server.Backend.Database.Write(_ => gone.Wait())));
        Player.WaitUntil(() => whileTheirBestIsSent ? Line.Count("Vuzezad.s1") > 0 : !Client.IsSyncing, "Bob's best");
        Player.Tap("settingsButton").Tap("ACCOUNT").Tap("cloudRow").Tap("TURN OFF").Settle().Tap("CHANGE PLAYER").WaitForText("ACCOUNT CHANGED");
        gone.Set();
        Player.WaitUntil(() => Client.PlayerId == me && !Client.IsSyncing, "the player");
        Assert.Equal(["Ann Vuzezad.s2", "Bob Vuzezad.s1"], Server.Backend.Database.Read(sql => sql.All<string>($"""
            select distinct p.name || ' ' || b.track from records r join players p on p.id = r.player join boards b on b.id = r.board order by 1
            """)));
    }

    /// <summary>
    /// The hook runs after the name has synced and before the best is saved, so a write that it
    /// blocks cannot hold up the name.
    /// </summary>
    void Play(string name, string road, Action beforeTheBest = null)
    {
        Assert.True(LocalPlayerProfile.TrySetDisplayName(name, out _));
        Player.WaitUntil(() => LocalPlayerProfile.Tag > 0 && !Client.IsSyncing, "the name");
        beforeTheBest?.Invoke();
        DriftRecords.SaveIfBest(road, Car, 5000);
        StageRecordPublish.OfferDrift(road, Car, 5000);
    }
}

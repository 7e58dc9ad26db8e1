/*
 * Checks that each career keeps its own server account, pay, gifts and cloud folder when two
 * people take turns on one computer. AnnPlays comes first in nearly all tests: it signs Ann in and
 * lays out a career for Bob that has not been online. GoOnAs then changes the player in the
 * running game, while Quit and BobStarts do it across a restart. Results are read from the
 * server's database through Players and from Client.PlayerId. Some tests first alter preferences,
 * files or database rows to recreate what an earlier version left.
 */
using Vantor.Online;
using Vantor.Server;

namespace Vantor.Tests.Online;

/// <summary>Ann's computer, on which Bob has a career too.</summary>
public sealed class ChangedHandsTests : OnlineTest
{
    /// <summary>
    /// The account names under which the two careers are saved. They are null until AnnPlays has
    /// run.
    /// </summary>
    string ann, bob;

    /// <summary>
    /// Queries the database at each access, so it can be used as a condition that is asked again
    /// and again. Entries are sorted and look like "Ann GE".
    /// </summary>
    string[] Players => [.. Server.Backend.Database.Read(sql => sql.All<string>($"select name || ' ' || country from players order by 1"))];

    [Fact]
    public void AFriendWhomTheServerCannotTellYetIsNotTheOwner()
    {
        AnnPlays();
        // The server fails just when it is asked whose identity Bob's is. Not knowing must not
        // lead to Bob playing on under Ann's account, neither now nor after the next sync.
        Line.Answer("bind-platform-identity", 500);
        GoOnAs(bob);
        Assert.Equal(["Ann GE", "Bob GE"], Players);
        Sync();
        Assert.Equal(["Ann GE", "Bob GE"], Players);
    }

    [Fact]
    public void WhoeverDeletesTheirAccountSignsOutNobodyElse()
    {
        AnnPlays();
        string me = Client.PlayerId;
        GoOnAs(bob);
        Assert.True(Verdict(Client.DeleteAccount).Worked);
        GoOnAs(ann);
        Assert.Equal(me, Client.PlayerId);

        // Second half: Bob's deletion must outlast a restart. He comes back signed out with Ann
        // alone on the server, and only the explicit CreateAccount gives him a row again.
        Assert.True(CloudSyncRuntime.ChangePlayer(bob));
        Quit();
        BobStarts();
        RunUntil(() => Client.AccountState == SupabaseAccountState.SignedOut);
        Assert.Equal("Ann GE", Assert.Single(Players));
        Assert.True(Verdict(Client.CreateAccount).Worked);
        Settle();
        Assert.Equal(2, Players.Length);
    }

    [Fact]
    public void ADeletedAccountStaysAwayWhenAFriendGoesOnline()
    {
        AnnPlays();
        Assert.True(Verdict(Client.DeleteAccount).Worked);
        GoOnAs(bob);
        // Coming back must not quietly make Ann a new account. ChangePlayer is used alone here
        // because the state to wait for is SignedOut, not a finished sync.
        Assert.True(CloudSyncRuntime.ChangePlayer(ann));
        RunUntil(() => Client.AccountState == SupabaseAccountState.SignedOut);
        Assert.StartsWith("Bob", Assert.Single(Players));
    }

    [Fact]
    public void ALateAnswerToADeletionConcernsWhoeverAskedForIt()
    {
        AnnPlays();
        var late = new TaskCompletionSource();
        Line.HoldAnswer("delete-account", late.Task);
        Client.DeleteAccount(null);
        RunUntil(() => Line.Count("delete-account") > 0);
        // The change falls between Ann's request and its answer. The answer arrives with Bob at
        // the wheel, but it must sign Ann out and leave him online.
        Assert.True(CloudSyncRuntime.ChangePlayer(bob));
        late.SetResult();
        GoOnAs(bob);
        RunUntil(() => Players is [var left] && left.StartsWith("Bob"));    // his name goes out once the deletion is through
        Assert.True(CloudSyncRuntime.ChangePlayer(ann));
        RunUntil(() => Client.AccountState == SupabaseAccountState.SignedOut);
    }

    [Fact]
    public void AFriendWhoPlaysFirstAfterAnUpdateLeavesTheOwnerTheirAccount()
    {
        AnnPlays();
        string me = Client.PlayerId;
        Quit();
        // As an earlier version left it, which knew nobody without a folder.
        Server.Backend.Database.Write(sql => sql.Run($"delete from bindings where kind = 'google_play_games'"));
        // With the binding gone from the server and the notes gone from the computer, nothing says
        // that the stored login is Ann's. Bob, who starts first, must still get a row of his own.
        ForgetWhoseLoginItIs();
        BobStarts();
        Settle();
        Assert.Equal(["Ann GE", "Bob GE"], Players);
        GoOnAs(ann);
        Assert.Equal(me, Client.PlayerId);
    }

    [Fact]
    public void AnAccountThatAFriendDeletedInAnEarlierVersionIsNotMissedByTheOwner()
    {
        AnnPlays();
        string me = Client.PlayerId;
        Quit();
        ForgetWhoseLoginItIs();
        // Stands for the deletion Bob made. The flag names nobody, so it has to be taken as his,
        // who starts next, and must not keep Ann from her account.
        Preferences.SetInt(ServerScope.Key("Vantor.Supabase.SignedOut"), 1);
        BobStarts();
        RunUntil(() => Client.AccountState == SupabaseAccountState.SignedOut);
        GoOnAs(ann);
        Assert.Equal((me, "Ann GE"), (Client.PlayerId, Assert.Single(Players)));
    }

    /// <summary>
    /// The note of who holds the login may lie under either key, and both must be understood.
    /// </summary>
    [Theory]
    [InlineData("platform_identity_bind_v1")]
    [InlineData("platform_identity_bind_v2")]
    public void ALoginThatBothHadInAnEarlierVersionStaysWithWhoeverHadItLast(string noted)
    {
        AnnPlays();
        (string me, string login) = (Client.PlayerId, Client.UserId);
        Quit();
        // The server knows a folder by the SHA-256 of its proof. Computed the same way here, it
        // makes Bob's game find the player 'bobs' that is inserted by hand.
        string hash = Digest.Sha256Hex(CloudFolder.ProofFor(Path.Combine(Scratch, "Bob's"), ServerScope.Identity));
        Server.Backend.Database.Write(sql =>
        {
            sql.Run($"insert into players (id, name, tag, handle) values ('bobs', 'Bob', 77, 'Bob#0077')");
            sql.Run($"insert into bindings values ('google_play_games', {hash}, 'bobs')");
            // The login that was Ann's now leads to Bob's player, as when both had used it and he
            // came last.
            sql.Run($"update logins set player = 'bobs'");
        });
        // Must come before the note is written, because it deletes the v2 key that one of the two
        // cases sets.
        ForgetWhoseLoginItIs();
        // The note ties the login to Bob's account. He therefore keeps both login and player,
        // while Ann has to get her old player back by her own identity.
        string binding = WireJson.Write(new { login, fingerprint = bob, player_id = "bobs" });
        Preferences.SetString(ServerScope.Key(noted), binding);
        BobStarts();
        Settle();
        Assert.Equal(("bobs", login), (Client.PlayerId, Client.UserId));
        GoOnAs(ann);
        Assert.Equal(me, Client.PlayerId);
    }

    [Fact]
    public void WhatAFriendDrivesOfflineIsTheirsOnceTheServerIsBack()
    {
        AnnPlays();
        PublishTime(90);
        Settle();
        string me = Client.PlayerId;
        Quit();

        // Boot without Launch or GoOnline leaves the game offline. Bob's 95 seconds are thus saved
        // before the server has heard of him.
        MainThread.Post(CloudSyncRuntime.Boot);
        GameLoop.Advance(0.001f);
        Assert.True(CloudSyncRuntime.ChangePlayer(bob));
        PublishTime(95);
        Quit();

        MainThread.Post(CloudSyncRuntime.Boot);
        Launch();
        Settle();
        // Times are stored in milliseconds, so 90 seconds read as 90000. The distinct folds rows
        // that repeat a name and time, and a time filed under the wrong player would show up as a
        // further line.
        Assert.Equal(["Ann 90000", "Bob 95000"], Server.Backend.Database.Read(sql => sql.All<string>($"""
            select distinct p.name || ' ' || r.sort from records r join players p on p.id = r.player order by 1
            """)));
        GoOnAs(ann);
        Assert.Equal(me, Client.PlayerId);
    }

    [Fact]
    public void AGiftStaysWithWhoeverItWasFor()
    {
        AnnPlays();
        ProfileBadges.Install();
        BadgeGifts.Install();
        // Granted on the server to the handle of the moment, Ann's, and brought to the game by the
        // sync. The change to Bob happens in the same process, so anything remembered from her
        // must be dropped.
        HostCommands.Grant(Server.Backend, LocalPlayerProfile.Handle, "1");
        Sync();
        Assert.True(FounderGift.IsFounder);
        GoOnAs(bob);
        Assert.False(FounderGift.IsFounder);
    }

    [Fact]
    public void PayThatComesLateWaitsForWhoeverEarnedIt()
    {
        AnnPlays();
        int before = StoryEconomy.Cash;
        var late = new TaskCompletionSource();
        Line.HoldAnswer("daily_claim_rewards", late.Task);
        DailyRaceTests.Race(100);
        RunUntil(() => Line.Count("daily_claim_rewards") > 0);
        // Ann's claim is on its way when Bob takes over. His cash is noted before the answer is
        // let go and must stay the same; her 2250 may show only once she is back.
        Assert.True(CloudSyncRuntime.ChangePlayer(bob));
        int bobs = StoryEconomy.Cash;
        late.SetResult();
        GoOnAs(bob);
        Assert.Equal(bobs, StoryEconomy.Cash);
        GoOnAs(ann);
        Assert.Equal(before + 2250, StoryEconomy.Cash);
    }

    [Fact]
    public void WhoeverJoinsHerOtherComputersFolderIsOnTheBoardsOnce()
    {
        // Set up without AnnPlays, since this is one person with two accounts: the one she gets
        // here and 'elder', bound to the folder of her other computer.
        MainThread.Post(CloudSyncRuntime.Boot);
        GoOnline();
        Begin(SaveCoordinator.Current, "Ann");
        PublishTime(90);
        Settle();
        string home = NewFolder("Ann's"), player = CloudFolder.PlayerIn(home, new('a', 32));
        string hash = Digest.Sha256Hex(CloudFolder.ProofFor(home, ServerScope.Identity));
        Server.Backend.Database.Write(sql =>
        {
            sql.Run($"insert into players (id, name, tag, handle) values ('elder', 'Ann', 77, 'Ann#0077')");
            sql.Run($"insert into bindings values ('google_play_games', {hash}, 'elder')");
        });
        CloudSyncRuntime.UseFolder(home, player);
        RunUntil(() => Client.PlayerId == "elder");
        Sync();
        // The 90 seconds were driven under the account she had before. They must move to the elder
        // one, or she would stand on the board twice.
        Assert.Equal("Ann#0077", Assert.Single(Top().Rows).username);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverComesBackHasTheirFolderAgainOnceItIsThere(bool isAway)
    {
        AnnPlays();
        string home = NewFolder("Ann's");
        CloudSyncRuntime.UseFolder(home, CloudFolder.PlayerIn(home, CloudFolder.PlayerId));
        Settle();
        // Kept because the runtime gets another coordinator when the player changes, and this one
        // has to be watched until it stops.
        CloudSyncCoordinator hers = CloudSyncRuntime.Coordinator;
        CloudFolder.Forget();
        CloudSyncRuntime.ChooseProviderAgain();
        GoOnAs(bob);
        // Her folder still gets her last changes.
        RunUntil(() => !hers.IsRunning);
        // Moved only after her coordinator has stopped, which may write to the folder until then.
        if (isAway) Directory.Move(home, home + " away");
        GoOnAs(ann);
        // The path has to be restored even while the folder is missing. Once it is back, a plain
        // sync must succeed without her choosing the folder again.
        RunUntil(() => CloudFolder.Path == home);
        if (isAway) Directory.Move(home + " away", home);
        CloudSyncRuntime.SyncNow();
        RunUntil(() => CloudSyncRuntime.Coordinator.Status == CloudSyncStatus.Synced);
    }

    [Fact]
    public void WhomAnEarlierVersionDidNotNoteIsNotSentBackToAFriendsFolder()
    {
        AnnPlays();
        // Without this file the computer has no note of which folder Ann used, if any. Bob's
        // folder, in use just before, must not be taken for hers.
        File.Delete(Path.Combine(Folders.Persistent, "Cloud", CloudFolder.PlayerId + ".json"));
        GoOnAs(bob);
        string home = Path.Combine(Scratch, "Bob's");
        CloudSyncRuntime.UseFolder(home, new('b', 32));
        Settle();
        GoOnAs(ann);
        // A hundred frames with a real pause each give background work time to do harm, while the
        // game's clock moves on by only a thousandth of a second.
        for (int frame = 0; frame < 100; frame++, Thread.Sleep(1)) GameLoop.Advance(0.00001f);
        Assert.Equal((ann, ""), (SaveCoordinator.Current.Owner, CloudFolder.Path));
    }

    string NewFolder(string name) => Directory.CreateDirectory(Path.Combine(Scratch, name)).FullName;

    /// <summary>
    /// Leaves Ann online, named and current, and Bob with a named career on disk that the server
    /// has not seen. Tests rely on both: Bob's account first appears when he is switched to.
    /// </summary>
    void AnnPlays()
    {
        MainThread.Post(CloudSyncRuntime.Boot);
        GoOnline();
        Client.SetLocaleManual("Germany", "", "", null);
        Settle();
        ann = GooglePlayCloudSaveProvider.AccountOf(CloudFolder.PlayerId);
        Begin(SaveCoordinator.Current, "Ann");
        // Puts her account on the career that is open, so that a later ChangePlayer(ann) finds
        // this one.
        Assert.True(SaveCoordinator.Current.TryClaim(ann, out _));

        // Bob's account is derived from a player in this folder. Tests that need his identity
        // build the same path again from Scratch and "Bob's".
        string home = NewFolder("Bob's");
        bob = GooglePlayCloudSaveProvider.AccountOf(CloudFolder.PlayerIn(home, new('b', 32)));
        Begin(SaveCoordinator.OpenAccount(SaveCoordinator.RootDirectory, bob, "test", out _), "Bob");
    }

    /// <summary>As an earlier version left it, which had one login for the whole computer.</summary>
    static void ForgetWhoseLoginItIs()
    {
        foreach (string key in new[] { "platform_identity_bind_v2", "Vantor.Supabase.PlainCareer" }) Preferences.Delete(ServerScope.Key(key));
    }

    /// <summary>He played last.</summary>
    void BobStarts()
    {
        // Lets go of any folder first, so that the career to open is decided by who played last.
        // The assertion below makes sure that it was Bob.
        CloudFolder.Forget();
        MainThread.Post(CloudSyncRuntime.Boot);
        Launch();
        Assert.Equal(bob, SaveCoordinator.Current.Owner);
    }

    static void Begin(SaveCoordinator career, string name)
    {
        (career.Root.profile.displayName, career.Root.story.initialized) = (name, true);
        // Without the commit, name and story would be lost when another career is opened.
        Assert.True(career.Commit(SaveReason.Debug));
    }

    static void GoOnAs(string account)
    {
        // ChangePlayer only begins the change, so the pending switch and then the sync are waited
        // for. Tests that must act in the middle call it directly instead.
        Assert.True(CloudSyncRuntime.ChangePlayer(account));
        RunUntil(() => !CloudSyncRuntime.AccountSwitchPending);
        Settle();
    }
}

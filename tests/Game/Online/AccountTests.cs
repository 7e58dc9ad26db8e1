/*
 * Takes a player's online account through sign-up, restoring, token refresh, loss of credentials,
 * deletion, cloud identity and changes of server, against a test server with a real database. Most
 * tests go online with GoOnline or Launch, let the game run with Settle, Sync or RunUntil, and
 * compare the client's state with rows counted on the Server. Line counts the requests sent,
 * across launches too, and can replace an answer or lose it on the way back. Starting again keeps
 * what was stored on the device, which is how the tests tell a restored account from a new one.
 */
using Vantor.Online;
using Vantor.Server;
using Vantor.Story;

namespace Vantor.Tests.Online;

public sealed class AccountTests : OnlineTest
{
    [Fact]
    public void AnAccountComesWithTheFirstNameAndIsRestoredWithoutASecond()
    {
        using var log = new LogCapture();
        // Verbose logging in a development build makes the log say as much as it can before it is
        // searched for secrets.
        Preferences.SetInt(SupabaseLog.LevelOverrideKey, (int)SupabaseLogLevel.Verbose);
        Application.IsDevelopmentBuild = true;
        try
        {
            Launch();
            // The client has reached the server by now, so the missing sign-up is due to the
            // missing name and not to a lack of time.
            RunUntil(() => Line.Count("get_client_config") > 0);
            Assert.Equal((OnlineState.NoAccount, 0), (OnlineStatus.State, Line.Count("signup")));
            LocalPlayerProfile.TrySetDisplayName("Ann", out _);
            Settle();
        }
        finally
        {
            Application.IsDevelopmentBuild = false;
        }
        (string user, string handle) = (Client.UserId, LocalPlayerProfile.Handle);
        Assert.Matches(@"^Ann#\d{4}$", handle);

        // The secrets are collected while the client still runs, since Quit ends it.
        SupabaseCredentialVault.TryRead("device_secret", out string deviceSecret);
        string[] secrets = [Client.AccessToken, Client.RefreshToken, deviceSecret, Server.Address.Key];
        // While the game runs, it goes on writing.
        Quit();
        string[] inTheClear = [.. log.Entries.Select(entry => entry.Text),
            .. Directory.GetFiles(Scratch, "*", SearchOption.AllDirectories).Select(File.ReadAllText)];
        // Shows that the verbose requests did reach the log, with the device hash given by its
        // length. Otherwise the searches below could succeed on an empty log.
        Assert.Contains(inTheClear, text => text.Contains("<p_device_hash len 64"));
        foreach (string secret in secrets)
            Assert.DoesNotContain(inTheClear, text => text.Contains(secret));

        Launch();
        Settle();
        // The second launch neither signs up again nor needs a refresh, because the stored access
        // token still holds.
        Assert.Equal((user, handle, 1, 0), (Client.UserId, Client.Username, Line.Count("signup"), Line.Count("/token")));
    }

    [Fact]
    public void LostAnswersToARefreshCostNothing()
    {
        GoOnline();
        string user = Client.UserId;
        // Two hours make the access token stale, so the next launch must refresh. Both losses are
        // arranged before it, and the third request has to succeed even though the server has
        // already answered the first two.
        Server.Now += TimeSpan.FromHours(2);
        Line.LoseAnswer("/token");
        Line.LoseAnswer("/token");
        Launch();
        Settle();
        Assert.Equal((user, 3), (Client.UserId, Line.Count("/token")));
        Assert.NotNull(Top());
    }

    [Fact]
    public void CallsThatMeetAStaleTokenShareOneRefresh()
    {
        GoOnline();
        // The token ends on the server alone, so the client learns of it only from the refused
        // calls. Four calls meet the refusal, and one request to /token has to serve them all.
        Server.Backend.Database.Write(sql => sql.Run($"update logins set access_until = 0"));
        List<NetOutcome> outcomes = [];
        for (int i = 0; i < 4; i++) Client.StartRoutine(Client.RpcRoutine("get_friends", null, response => outcomes.Add(response.Outcome)));
        RunUntil(() => outcomes.Count == 4);
        Assert.Equal((NetOutcome.Ok, 1), (Assert.Single(outcomes.Distinct()), Line.Count("/token")));
    }

    [Fact]
    public void ALockedKeyringIsNeverTakenForAFirstLaunch()
    {
        // The same keyring object serves both launches, which makes the second one a return to the
        // same computer.
        var keyring = new Keyring();
        SupabaseCredentialVault.KeyStore = keyring;
        GoOnline();
        string user = Client.UserId;

        Launch();
        SupabaseCredentialVault.KeyStore = keyring;
        // It has to be locked before the loop runs on. A locked keyring reads as empty, just like
        // one that was never used, and the client must stop for recovery instead of signing up.
        keyring.Locked = true;
        RunUntil(() => OnlineStatus.State == OnlineState.NeedsRecovery);
        Assert.Equal("credential_storage_unavailable", Client.AccountRecoveryReason);
        Assert.False(Verdict(Client.StartNewAccount).Worked);
        Assert.NotEmpty(TakeErrors());

        // Once it is unlocked, the retry finds the old user, and the count of sign-ups stays at
        // one.
        keyring.Locked = false;
        Client.RetryRecovery();
        Settle();
        Assert.Equal((user, 1), (Client.UserId, Line.Count("signup")));
    }

    [Fact]
    public void AVaultThatCouldNotBeMadeIsMadeAtTheNextTryAndRemembersTheServer()
    {
        // A folder in the place of the key file makes writing the key fail, until the folder is
        // deleted below.
        string inTheWay = Path.Combine(Folders.Persistent, "vault_v1.key");
        Directory.CreateDirectory(inTheWay);
        Launch();
        Assert.True(LocalPlayerProfile.TrySetDisplayName("Ann", out _));
        RunUntil(() => OnlineStatus.State == OnlineState.NeedsRecovery);
        Assert.NotEmpty(TakeErrors());

        Directory.Delete(inTheWay);
        Client.RetryRecovery();
        Settle();
        Quit();
        // The game is started by hand, with the address it remembers instead of one given by the
        // test. The clock is set before the client is created. A single login row proves that no
        // second account was made.
        OnlineClock.Source = Server;
        SupabaseBootstrap.Create(ServerLink.ToRemembered());
        ClientUpdateGate.InstallNow();
        Settle();
        Assert.Equal(1, Server.Count($"logins"));
    }

    [Fact]
    public void AFolderCopiedToAnotherComputerCanHaveAnAccountThere()
    {
        SupabaseCredentialVault.KeyStore = new Keyring();
        GoOnline();
        string user = Client.UserId;

        Launch();
        // An empty keyring beside the same files is what a copied folder meets on another
        // computer: the vault is there, but its key is not.
        SupabaseCredentialVault.KeyStore = new Keyring();
        RunUntil(() => OnlineStatus.State == OnlineState.NeedsRecovery);
        Assert.Equal((true, "Your Vantor account is ready."), Verdict(Client.StartNewAccount));
        Assert.NotEmpty(TakeErrors());

        // The keyring now holds the key made with the new account. It is kept across Quit, so that
        // the next start can open the vault and find the created user instead of asking for a
        // third login.
        IKeyStore here = SupabaseCredentialVault.KeyStore;
        string created = Client.UserId;
        Quit();
        SupabaseCredentialVault.KeyStore = here;
        OnlineClock.Source = Server;
        SupabaseBootstrap.Create(ServerLink.ToRemembered());
        ClientUpdateGate.InstallNow();
        Settle();
        Assert.NotEqual(user, created);
        Assert.Equal((created, 2), (Client.UserId, Server.Count($"logins")));
    }

    [Fact]
    public void ACopiedFolderThatHasLostItsFriendsServerAsksForTheAddress()
    {
        SupabaseCredentialVault.KeyStore = new Keyring();
        GoOnline();
        Quit();
        SupabaseCredentialVault.KeyStore = new Keyring();
        // Started from what is remembered alone, with the vault unreadable, the game cannot tell
        // which server to use. StartNewAccount then fails with a message that names the option for
        // giving one.
        SupabaseBootstrap.Create(ServerLink.ToRemembered());
        ClientUpdateGate.InstallNow();
        RunUntil(() => OnlineStatus.State == OnlineState.NeedsRecovery);
        (bool worked, string message) = Verdict(Client.StartNewAccount);
        Assert.NotEmpty(TakeErrors());
        Assert.False(worked);
        Assert.Contains("--server", message);
    }

    [Fact]
    public void RejectedCredentialsWaitForThePlayerWhoseDeviceThenFindsItsWayBack()
    {
        GoOnline();
        (string user, string player, string handle) = (Client.UserId, Client.PlayerId, Client.Username);
        // Only the logins go; the player's row stays. The client cannot restore itself, but it
        // still knows which user it was.
        Server.Backend.Database.Write(sql => sql.Run($"delete from logins"));
        Assert.Null(Top());
        Assert.Equal((OnlineState.NeedsRecovery, user), (OnlineStatus.State, Client.KnownUserId));
        Assert.Single(TakeErrors());

        // The first attempt meets a server error and reports failure, yet the wish persists:
        // Settle completes the sign-up without a second call. The new login has another user id
        // but leads to the same player and handle, since the device is recognised.
        Line.Answer("signup", 500);
        Assert.False(Verdict(Client.StartNewAccount).Worked);
        Settle();
        Assert.NotEqual(user, Client.UserId);
        Assert.Equal((player, handle), (Client.PlayerId, LocalPlayerProfile.Handle));
    }

    [Fact]
    public void ADeletedAccountStaysAwayUntilThePlayerWantsAnother()
    {
        GoOnline();
        Client.SetLocaleManual("Germany", "b-y", " Bayern ", null);
        Settle();
        Assert.Equal(1, Server.Count($"players where country = 'GE' and region = 'BY'"));
        // A server without this function answers 404. The account must then stay Ready, since
        // nothing was deleted.
        Line.Answer("delete-account", 404);
        Assert.Contains("isn't available", Verdict(Client.DeleteAccount).Sentence);
        Assert.Equal(SupabaseAccountState.Ready, Client.AccountState);

        // A badge is set beforehand to show that deletion also clears what the server had granted.
        ProfileBadges.SetServerCodes([4]);
        Assert.True(Verdict(Client.DeleteAccount).Worked);
        // Without an account the handle is the bare display name, with no tag.
        Assert.Equal((LocalPlayerProfile.DisplayName, false), (LocalPlayerProfile.Handle, ProfileBadges.ServerHolds(4)));
        Launch();
        // The name is still stored, and at a first launch a name is enough to sign up. After a
        // deletion the client stays signed out until CreateAccount is called.
        RunUntil(() => Client.AccountState == SupabaseAccountState.SignedOut);
        Assert.Equal((OnlineState.NoAccount, 0), (OnlineStatus.State, Server.Count($"players")));
        Assert.Equal((true, "Your Vantor account is ready."), Verdict(Client.CreateAccount));
    }

    [Fact]
    public void AnAccountIsGoneThoughTheAnswerToItsDeletionWasLost()
    {
        GoOnline();
        // The server carries out the deletion and only its answer is lost, so the client at first
        // reports a failure.
        Line.LoseAnswer("delete-account");
        Assert.False(Verdict(Client.DeleteAccount).Worked);
        RunUntil(() =>
        {
            // The reconnect is requested inside the condition, hence again at each check, until
            // the server's refusal has shown that the account is gone. Either state may end the
            // wait, but the client must then have no account and no stored anchor.
            Client.RequestReconnect("test");
            return Client.AccountState is SupabaseAccountState.SignedOut or SupabaseAccountState.RecoveryRequired;
        });
        Assert.Equal((OnlineState.NoAccount, false), (OnlineStatus.State, SupabaseSessionStore.HasAccountAnchor));
    }

    [Fact]
    public void AGiftThatCouldNotBeSavedComesWithTheNextAnswer()
    {
        GoOnline();
        SaveCoordinator save = SaveCoordinator.Current;
        save.Root.story.initialized = true;
        save.Commit(SaveReason.Debug);
        BadgeGifts.Install();
        HostCommands.Grant(Server.Backend, LocalPlayerProfile.Handle, "1");
        // With saving broken, the badge arrives but the gift is not granted. It must not be lost:
        // the next Sync after saving works again grants it.
        save.FaultInjector = _ => throw new IOException("disk full");
        Sync();
        Assert.True(ProfileBadges.ServerHolds(1) && !FounderGift.IsFounder);
        TakeErrors();

        save.FaultInjector = null;
        Sync();
        Assert.True(FounderGift.IsFounder);
    }

    [Fact]
    public void ASaveFolderMakesThisDeviceThePlayerWhoOwnsIt()
    {
        GoOnline();
        PublishTime(90);
        Settle();
        // The folder is chosen first, because the proof used below is made for it.
        Assert.True(CloudFolder.TryChoose(Scratch, out _));
        Caller elsewhere = Caller.SignUp(Server, "Ann");
        elsewhere.Send("POST /functions/v1/bind-platform-identity",
            new { platform = "google_play_games", serverAuthCode = CloudFolder.ProofFor(Scratch, ServerScope.Identity) });

        // Cloud sync starts only after the other device has bound the folder's identity. This
        // device then finds an owner and becomes that player, and its time of 90 seconds moves
        // over as 90,000 ms.
        MainThread.Post(CloudSyncRuntime.Boot);
        Settle();
        Sync();
        Assert.Equal(elsewhere.Handle, LocalPlayerProfile.Handle);
        Assert.Equal(90_000, Assert.Single(elsewhere.Ask("get_my_times").As<MyTimeRow[]>()).time_ms);
    }

    [Fact]
    public void WhoeverTookTheirNameBackOnAnotherComputerHasItsNewTagHere()
    {
        MainThread.Post(CloudSyncRuntime.Boot);
        GoOnline();
        Caller elsewhere = Caller.SignUp(Server);
        // The other device presents the same platform player as this one, so the binding makes
        // both the same player on the server.
        elsewhere.Send("POST /functions/v1/bind-platform-identity",
            new { platform = "google_play_games", serverAuthCode = PlayGamesSnapshots.ProofOf(CloudFolder.PlayerWithoutFolder()) });
        Assert.Equal(Client.PlayerId, elsewhere.Id);

        // Giving up "Ann" and taking it back yields the handle that this device has to adopt at
        // its next Sync.
        elsewhere.Ask("set_username", new { new_username = "Fox" });
        string handle = elsewhere.Ask("set_username", new { new_username = "Ann" }).As<string>();
        Server.Now += TimeSpan.FromHours(1);
        Sync();
        Assert.Equal(handle, LocalPlayerProfile.Handle);
    }

    [Fact]
    public void ANewComputerFindsThePlayerWhomAnEarlierVersionMadeKnown()
    {
        Server.Pin = "0a";
        Assert.True(CloudFolder.TryChoose(Scratch, out _));
        Caller elsewhere = Caller.SignUp(Server, "Ann");
        // It knew a server by its address.
        elsewhere.Send("POST /functions/v1/bind-platform-identity",
            new { platform = "google_play_games", serverAuthCode = CloudFolder.ProofFor(Scratch, Server.Address.Origin) });

        MainThread.Post(CloudSyncRuntime.Boot);
        GoOnline();
        Sync();
        // The proof was made for the server's origin instead of its identity, and is still
        // recognised. One player row means that the two accounts were joined.
        Assert.Equal((elsewhere.Handle, 1), (LocalPlayerProfile.Handle, Server.Count($"players")));
    }

    [Fact]
    public void EachServerGetsAnAccountOfItsOwnAndTheBestsAgain()
    {
        GoOnline();
        PublishTime(90);
        Settle();
        string user = Client.UserId;

        using TestServer second = NewServer();
        Launch(second);
        Settle();
        // The time was driven while on the first server. The second one lists it because the
        // client submits its stored best there as well.
        Assert.Equal(Client.Username, Assert.Single(Top().Rows).username);
        // The hash differs between the servers, so the device does not show the same secret to
        // both.
        string SecretOn(TestServer server) => server.Backend.Database.Read(sql => sql.One<string>($"select secret_hash from bindings"));
        Assert.NotEqual(SecretOn(Server), SecretOn(second));

        Launch();
        Settle();
        // Back on the first server the old session still holds, with no refresh. The two
        // submissions are one for each server.
        Assert.Equal((user, 0, 2), (Client.UserId, Line.Count("/token"), Line.Count("submit_time")));
    }

    [Fact]
    public void AServerThatMovesKeepsItsPlayersAndAnotherInItsPlaceIsAnother()
    {
        Server.Pin = "0a";
        GoOnline();
        (string user, string scope, ServerAddress before) = (Client.UserId, ServerScope.Current, Server.Address);
        // As an earlier version left it, which kept the pin in the vault alone.
        foreach (string key in new[] { ServerScope.Key("Vantor.ServerOrigin"), ServerScope.Key("Vantor.ServerPin"), "Vantor.ServerOfPin.0a" })
            Preferences.Delete(key);
        // Only the host changes and the pin stays, so the account is found again at the new
        // address.
        Server.Host = "localhost";
        Launch();
        Settle();
        Assert.Equal((user, 1), (Client.UserId, Server.Count($"players")));
        Assert.StartsWith(Server.Address.Origin + "/friend", InviteLinks.FriendLink("Ann#1"));

        // The same address with another pin is another server and gets another scope; choosing the
        // earlier pin brings the earlier scope back.
        ServerScope.Choose(before with { Pin = "0b" });
        Assert.NotEqual(scope, ServerScope.Current);
        ServerScope.Choose(before);
        Assert.Equal((scope, before.Origin), (ServerScope.Current, ServerScope.Origin));

        // Its host, whose router does not lead back home, invites friends all the same.
        ServerScope.Choose(before with { Origin = "https://race.example:7440" });
        // The scope follows the pin and stays the same. The public origin is kept as well, even
        // though the address chosen last is the earlier one, unlike above, where choosing it did
        // replace the local host.
        ServerScope.Choose(before);
        Assert.Equal((scope, "https://race.example:7440"), (ServerScope.Current, ServerScope.Origin));
    }

    /// <summary>
    /// A full name is a conflict and is not sent again, and a rate limit leaves the name pending
    /// with one push so far. Only the server error is tried once more by the timer; that push
    /// succeeds, as the prepared answer serves for one request.
    /// </summary>
    [Theory]
    [InlineData("username_full", 400, PlayerProfileSyncState.Conflict, 1)]
    [InlineData("rate_limited", 429, PlayerProfileSyncState.Pending, 1)]
    [InlineData("server_error", 500, PlayerProfileSyncState.Synced, 2)]
    public void OnlyANameThatMetAServerFaultIsPushedAgainByTheTimer(string code, int status, PlayerProfileSyncState state, int pushes)
    {
        Line.Answer("set_username", status, WireJson.Write(new { code, message = code }));
        GoOnline();
        GameLoop.Advance(16);
        Settle();
        Assert.Equal((state, pushes), (LocalPlayerProfile.SyncState, Line.Count("set_username")));
    }

    /// <summary>
    /// A key store in memory. A new instance acts as another computer, and Locked makes a known one
    /// unreadable.
    /// </summary>
    sealed class Keyring : IKeyStore
    {
        readonly Dictionary<string, byte[]> kept = [];

        public bool Locked { get; set; }

        /// <summary>
        /// A locked store and a missing name both give an empty array, so the caller cannot tell
        /// them apart from this answer alone.
        /// </summary>
        public byte[] Read(string name) => Locked ? [] : kept.GetValueOrDefault(name, []);

        /// <summary>
        /// When it is locked, the assignment is skipped and the stored keys stay as they were.
        /// </summary>
        public bool TryWrite(string name, byte[] key) => !Locked && (kept[name] = key) != null;
    }

    [Fact]
    public void TheCardIsPublishedAlsoAfterTheClockHadRunAhead()
    {
        GoOnline();
        StorySave.Data.initialized = true;
        // The first card is published with the clock a year ahead. Going back 364 days puts the
        // second one long before it, yet its 9,000 m must still replace the 5 km.
        Server.Now += TimeSpan.FromDays(365);
        PlayerStats.Data.distanceMeters = 5_000;
        Sync();
        Assert.Equal(1, Server.Count($"players where distance_km = 5"));

        Server.Now -= TimeSpan.FromDays(364);
        PlayerStats.Data.distanceMeters = 9_000;
        Sync();
        Assert.Equal(1, Server.Count($"players where distance_km = 9"));
    }
}

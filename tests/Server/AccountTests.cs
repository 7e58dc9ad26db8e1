/*
 * Drives a running server over HTTP, through Caller, to check how accounts are kept, named,
 * joined, deleted and managed by the host. A test signs up its callers, changes something, and
 * then looks from two sides: at the replies on the wire, and at row counts that Server.Count takes
 * from the database. Time is Server.Now, which a test moves by hand. A login and a player are
 * separate things here: binding a secret can move a login to another player, so several tests ask
 * which player a reply names.
 */
namespace Vantor.Tests;

public sealed class AccountTests : ServerTest
{
    [Fact]
    public void ARefreshTokenStaysGoodUntilItsSuccessorIsUsed()
    {
        // The session still holds the first refresh token while it is tried by hand below, because
        // Refresh(token) leaves Session alone and the overload without arguments replaces it.
        Caller ann = SignUp();
        string first = ann.Session.refresh_token;
        // An hour is enough for the access token to run out, while the refresh token still works.
        Server.Now += TimeSpan.FromHours(1);
        Assert.Equal("not_authenticated", ann.Ask("get_friends").Error);

        // Stands for a reply that got lost on its way: the server has issued a successor, but the
        // caller goes on with the first token. Using the first again yields another successor and
        // voids the lost one.
        string lost = ann.Refresh(first).As<SupabaseAuthResponse>().refresh_token;
        ann.Refresh();
        Assert.Equal("refresh_token_not_found", ann.Refresh(lost).Error);
        // This uses the second successor, and that use is what finally ends the first token.
        ann.Refresh();
        Assert.Equal("refresh_token_not_found", ann.Refresh(first).Error);
        Assert.Null(ann.Ask("get_friends").Error);
        // Neither raw token matches its hash column, so a copy of the table does not hold usable
        // tokens.
        Assert.Equal(
            0, Server.Count($"logins where access_hash = {ann.Session.access_token} or refresh_hash = {ann.Session.refresh_token}"));
    }

    [Fact]
    public void NamesAreCheckedAndRationed()
    {
        Caller ann = SignUp("Ann");
        // Gives the error code if there is one, otherwise the new handle, so that one comparison
        // covers both outcomes.
        string Rename(string name) =>
            ann.Ask("set_username", new { new_username = name }) is var reply ? reply.Error ?? reply.As<string>() : null;

        Assert.Matches(@"^Ann#\d{4}$", ann.Handle);
        Assert.Equal(ann.Handle, Rename("Ann"));
        // A change of case keeps the four digits: Ann#0042 would become ANN#0042.
        Assert.Equal(ann.Handle.ToUpperInvariant(), Rename("ANN"));
        // Too short, a digit in front, and a letter outside ASCII.
        Assert.Equal(
            ["username_invalid_length", "username_invalid_chars", "username_invalid_chars"], new[] { "An", "1nn", "Änn" }.Select(Rename));
        // The names are tried in order as the sequence is read: three get through and the fourth
        // meets the limit.
        Assert.Equal([true, true, true, false], new[] { "Bea", "Cea", "Dea", "Eva" }.Select(name => Rename(name) != "rate_limited"));

        // Takes each tag from 1 to 9999 for one name. Adding 10000 and dropping the first digit
        // pads with zeros: 7 becomes 10007, then 0007. The name is stored in lower case, yet "Max"
        // finds it full.
        Server.Backend.Database.Write(sql => sql.Run($"""
            with recursive n (i) as (select 1 union all select i + 1 from n where i < 9999)
            insert into players (id, name, tag, handle) select 'p' || i, 'max', i, 'max#' || substr(cast(10000 + i as text), 2) from n
            """));
        Assert.Equal("username_full", SignUp().Ask("set_username", new { new_username = "Max" }).Error);
    }

    [Fact]
    public void ASecretLeadsBackToItsPlayerAndTheSaveFolderOutranksTheDevice()
    {
        object device = new { p_device_hash = Digest.NewSecret() };
        object folder = new { platform = "google_play_games", serverAuthCode = Digest.NewSecret() };
        const string Platform = "POST /functions/v1/bind-platform-identity";
        Caller ann = SignUp("Ann"), again = SignUp(), bob = SignUp("Bob");
        Assert.Equal("created", ann.Ask("bind_device_identity", device).As<BindResponse>().outcome);
        // The same device secret moves the second login to Ann's player. Its own empty player
        // disappears, which leaves the two counted below.
        Assert.Equal(ann.Handle, again.Ask("bind_device_identity", device).As<BindResponse>().username);
        Assert.Equal(2, Server.Count($"players"));

        bob.Send(Platform, folder);
        Assert.Equal("joined", again.Send(Platform, folder).As<BindResponse>().outcome);
        // The device first led to Ann, but this login has since joined Bob through the folder, and
        // the device does not pull it back.
        Assert.Equal(bob.Id, again.Ask("bind_device_identity", device).As<BindResponse>().player_id);
        Assert.Equal("platform_unsupported", ann.Send(Platform, new { platform = "other", publicKeyUrl = Server.Address.Origin }).Error);
    }

    [Fact]
    public void APlayerToWhomNothingLeadsBackLeavesTheBoards()
    {
        object device = new { p_device_hash = Digest.NewSecret() };
        object folder = new { platform = "google_play_games", serverAuthCode = Digest.NewSecret() };
        Caller ann = SignUp("Ann"), bob = SignUp("Bob");
        ann.Ask("bind_device_identity", device);
        ann.Drive(Stage, Coupe, 50_000);
        // The first call, made by Bob himself, ties the folder to his player; later callers who
        // show the same folder join him.
        void JoinBob(Caller caller, string how = "") =>
            Assert.Null(caller.Send("POST /functions/v1/bind-platform-identity" + how, folder).Error);

        JoinBob(bob);
        JoinBob(ann);
        // Ann's login now belongs to Bob, but her device still leads to her old player, so its
        // time stays on the board.
        Assert.Single(Rows(bob));
        Caller again = SignUp();
        JoinBob(again);
        // Now the device moves to Bob as well. Nothing leads to Ann's old player any more, and its
        // row goes.
        Assert.Equal(bob.Id, again.Ask("bind_device_identity", device).As<BindResponse>().player_id);
        Assert.Empty(Rows(bob));

        Caller elsewhere = SignUp("Bob");
        elsewhere.Ask("bind_device_identity", new { p_device_hash = Digest.NewSecret() });
        // This player has a device of its own that leads to it, and merging still folds it into
        // Bob's, the one player left.
        JoinBob(elsewhere, "?merge=true");
        Assert.Equal(1, Server.Count($"players"));
    }

    [Fact]
    public void DeletionLeavesOnlyTheRivalsBehind()
    {
        Caller ann = SignUp("Ann"), bob = SignUp("Bob");
        ann.Befriend(bob);
        ann.Drive(Stage, Coupe, 50_000);
        bob.Drive(Stage, Coupe, 60_000);
        ann.RaceDaily(90_000);
        // Needs Ann's handle, as the host's grant finds her by it.
        ann.RecordRivals(Route, 3);
        Assert.Null(ann.Send("POST /functions/v1/delete-account").Error);

        Assert.Equal("refresh_token_not_found", ann.Refresh(ann.Session.refresh_token).Error);
        Assert.Equal([(1L, 1L)], Rows(bob).Select(row => (row.rank, row.total)));
        // Four objects remain: Bob's ghost and the three rival runs that Ann recorded. Her own
        // time and daily ghosts are gone.
        Assert.Equal((0, 0, 4), (Server.Count($"links"), Server.Count($"attempts"), Server.Count($"objects")));
        Assert.Null(bob.Download((string)CreateMatch(bob)["ghost_path"]).Error);
    }

    [Fact]
    public void TheHostGrantsBansAndBacksUp()
    {
        Caller ann = SignUp("Ann"), bob = SignUp("Bob");
        ann.Ask("publish_badges", new { p_codes = new[] { 1, 3, 77 } });
        // Of the three published codes one is kept. Code 1 has to come from the host before it can
        // be worn.
        Assert.Equal([3], ann.Ask("get_my_badges").As<MyBadges>().codes);
        Assert.Equal("badge_not_held", ann.Ask("set_worn_badge", new { p_code = 1 }).Error);
        HostCommands.Grant(Server.Backend, ann.Handle, "1");
        ann.Ask("set_worn_badge", new { p_code = 1 });
        ann.Drive(Stage, Coupe, 50_000);
        Assert.True(bob.Ask("get_profile_card", new { p_profile_id = ann.Id })
            .As<ProfileCard>() is { badge: 1, records: 1, elo: -1, has_card: false });

        bob.Ask("report_player", new { p_target_profile_id = ann.Id, p_reason = "cheating" });
        Caller unnamed = SignUp();
        // Read before the ban, since Id asks the server each time and needs a login that works.
        string id = unnamed.Id;
        bob.Ask("report_player", new { p_target_profile_id = id, p_reason = "cheating" });
        Assert.Contains(ann.Handle, HostCommands.Reports(Server.Backend));
        Assert.Contains(id, HostCommands.Reports(Server.Backend));
        HostCommands.Ban(Server.Backend, id);
        Assert.Equal("not_authenticated", unnamed.Ask("get_friends").Error);
        if (Server.Backend.Database.IsSqlite)
        {
            // Database is given a folder, not a file, so the copy gets a folder of its own and the
            // file name looked for there. The one object is the ghost from Ann's drive.
            string copy = Directory.CreateDirectory(Path.Combine(Server.Backend.Folder, "copy")).FullName;
            HostCommands.Backup(Server.Backend, Path.Combine(copy, "vantor.db"));
            using var restored = new Database(copy, "");
            Assert.Equal(1, restored.Read(sql => sql.Count($"objects")));
        }

        // A ban works by handle as well as by id. It clears the board, ends the access token at
        // once and is named as the reason when refreshing.
        HostCommands.Ban(Server.Backend, ann.Handle);
        Assert.Empty(Rows(bob));
        Assert.Equal("not_authenticated", ann.Ask("get_friends").Error);
        Assert.Equal("user_banned", ann.Refresh(ann.Session.refresh_token).Error);
    }
}

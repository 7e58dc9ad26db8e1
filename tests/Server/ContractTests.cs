/*
 * Holds the server's calls in one table and puts each through the same trials: made twice, made
 * without key or login, made by a stranger, and made with broken arguments. The constructor builds
 * a world in which each call has something to work on, and xUnit runs it anew for each test. The
 * tests walk the table from top to bottom, and entries rely on what earlier ones left behind, so
 * their order matters. Make picks the way a call is sent, and Dump turns the database into text,
 * so that a change shows as a difference between two strings.
 */
using System.Text.Json.Nodes;

namespace Vantor.Tests;

/// <summary>One table of every call, tried as a stranger, without a token, twice, and with junk.</summary>
public sealed class ContractTests : ServerTest
{
    /// <summary>
    /// Prefixes for whole routes. An entry in the table without a space is instead the name of a
    /// result, which goes through the batch.
    /// </summary>
    const string Rpc = "POST /rest/v1/rpc/", Fn = "POST /functions/v1/";

    /// <summary>
    /// The tables that Dump reads. A change in a table not named here goes unnoticed by the tests.
    /// </summary>
    static readonly string[] Tables =
    [
        "players", "logins", "bindings", "badges", "quotas", "objects", "trails", "records", "tallies", "attempts", "runs", "rival_runs", "matches",
        "links", "respects", "reports", "listings", "invites",
    ];

    // Names that only fail once they are read.
    static readonly byte[] HalfCharacters = [.. "{\"\\ud800"u8, .. new string('_', 64).Select(c => (byte)c),
        .. "\":1,\"properties\":{\"\\ud800\":\"\"}}"u8];

    readonly Caller ann, bob;
    /// <summary>
    /// Body is null for no body, a byte array for raw content, and otherwise an object that becomes
    /// JSON.
    /// </summary>
    readonly List<(string Route, object Body)> calls;

    public ContractTests()
    {
        (ann, bob) = (SignUp("Ann"), SignUp("Bob"));
        Caller cat = SignUp("Cat"), dan = SignUp("Dan");
        // Also makes Ann a recorder, which the calls on rival runs in the table depend on, and
        // gives the ranked matches runs to race against.
        ann.RecordRivals(Route, 3);
        // Taken today and used tomorrow: the claim, confirm and replay calls need a day that has
        // closed.
        string closedDay = ann.Ask("daily_prepare_attempt").As<DailyPrepared>().event_id, closedAttempt = ann.RaceDaily(90_000).attempt_id;
        // The four callers are passed along because their access tokens would not outlast the day.
        Pass(TimeSpan.FromDays(1), ann, bob, cat, dan);
        ann.Befriend(bob);
        // Left unanswered, so that answer_friend_request has a request to accept.
        cat.Ask("send_friend_request", new { p_handle = ann.Handle });
        ann.Drive(Stage, Wagon, 61_000);

        // Started but not submitted: daily_submit_result in the table finishes it.
        JsonObject daily = ann.StartDailyRun(91_000);
        JsonNode match = StartMatch(ann);
        // Gives the match just begun a minute, as long as the 60,000 ms result that is submitted
        // for it below.
        Server.Now += TimeSpan.FromMinutes(1);
        // One run fits the 1000-metre stage and one the 4000-metre route. The third is a single
        // byte that no record names, so it can be downloaded and then deleted.
        string ghost = ann.Upload(Caller.Ghost(Coupe, 60_000, 1000)), lap = ann.Upload(Caller.Ghost(Coupe, 60_000, 4000)), loose = ann.Upload([1]);
        string rival = ann.Upload(Caller.Ghost(Coupe, 70_000, 4000));
        // A room of Ann's own for the lobby calls, and one of Dan's for her to join and leave.
        RoomSeat room = NewRoom(ann), theirs = NewRoom(dan);
        var board = new GetLeaderboardsRequest { p_track_id = Stage, p_scope = "global", p_limit = 10, p_window = 2 };
        object friend = new { p_profile_id = bob.Id }, other = new { p_profile_id = dan.Id }, none = new { };
        // An entry goes after what it needs and before what would take that away: a record is
        // submitted before the boards are read and the times deleted, the lobby opened before
        // anyone is invited, and Bob removed as a friend after the calls that need one. Binding
        // can change the player behind a login, so it stands near the end, and delete-account
        // comes last because it ends Ann's login.
        calls =
        [
            ("GET /auth/v1/health", null),
            (Rpc + "get_client_config", none),
            (Rpc + "get_remote_config", none),
            (Rpc + "client_bootstrap", new { p_include_records = true }),
            (Rpc + "set_username", new { new_username = "Anna" }),
            ($"GET /rest/v1/profiles?id=eq.{ann.Login}&select=username,tag", null),
            (Rpc + "set_locale", new { p_country = "DE", p_region = "BY", p_region_name = "Bayern" }),
            (Rpc + "publish_profile_card", new { p_level = 3, p_distance_km = 4, p_career_stars = 5, p_since_unix = 6 }),
            (Rpc + "get_profile_card", friend),
            (Rpc + "publish_badges", new { p_codes = new[] { 1, 3 } }),
            (Rpc + "get_my_badges", none),
            (Rpc + "set_worn_badge", new { p_code = 3 }),
            ($"POST /storage/v1/object/ghosts/{ann.Login}/new.bin", new byte[] { 1, 2 }),
            ($"GET /storage/v1/object/authenticated/ghosts/{loose}", null),
            ("POST /storage/v1/object/list/ghosts", new { prefix = ann.Login + "/", limit = 100, offset = 0 }),
            ("DELETE /storage/v1/object/ghosts", new { prefixes = new[] { loose } }),
            ("submit_time", new { p_track_id = Stage, p_car_id = Coupe, p_time_ms = 60_000, p_ghost_path = ghost, p_car_snapshot = "{}" }),
            ("submit_drift_score",
                new { p_track_id = Stage, p_car_id = Coupe, p_score = 900, p_ghost_path = ghost, p_car_snapshot = "{}" }),
            (Rpc + "get_leaderboards", board),
            (Rpc + "get_drift_leaderboards", board),
            (Rpc + "get_my_best_records", new { p_limit = 3 }),
            (Rpc + "get_my_times", none),
            (Rpc + "get_my_drift_scores", none),
            (Rpc + "delete_my_times", new { p_track_id = Stage }),
            (Rpc + "delete_my_drift_scores", new { p_track_id = Stage }),
            (Rpc + "daily_get_status", none),
            (Rpc + "daily_prepare_attempt", none),
            (Rpc + "daily_start_run",
                new { p_attempt_id = daily["p_attempt_id"], p_run_id = Guid.NewGuid(), p_client_started_at = Server.Now }),
            ("daily_submit_result", daily),
            (Rpc + "daily_get_board", none),
            (Rpc + "daily_friends", none),
            (Rpc + "daily_claim_rewards", new { p_attempt_id = closedAttempt }),
            (Rpc + "daily_confirm_rewards", new { p_attempt_id = closedAttempt }),
            (Rpc + "daily_get_replay_manifest", new { p_event_id = closedDay, p_kind = "top10" }),
            (Rpc + "ranked_get_status", none),
            (Rpc + "ranked_start_match", new { p_match_id = match["match_id"] }),
            (Fn + "measure-ranked-ghost", new { path = ghost }),
            ("ranked_submit_result", new { p_match_id = match["match_id"], p_finish_time_ms = 60_000, p_ghost_path = lap }),
            (Rpc + "ranked_leave_match", new { p_match_id = match["match_id"] }),
            (Rpc + "ranked_register_bot_run",
                new { p_bot_key = "d", p_route_id = Route, p_finish_time_ms = 70_000, p_ghost_path = rival, p_compatibility_version = 3 }),
            (Rpc + "ranked_list_bot_runs", none),
            (Rpc + "ranked_delete_bot_runs",
                new { p_run_ids = new[] { ann.Ask("ranked_list_bot_runs").As<RankedBotRunInventory>().runs[0].id } }),
            (Rpc + "get_friends", none),
            (Rpc + "mark_friend_news_seen", none),
            (Rpc + "send_friend_request", new { p_handle = dan.Handle }),
            (Rpc + "send_friend_request_to", other),
            (Rpc + "answer_friend_request", new { p_profile_id = cat.Id, p_accept = true }),
            (Rpc + "block_player", other),
            (Rpc + "unblock_player", other),
            (Rpc + "set_friend_requests", new { p_allow = false }),
            (Rpc + "publish_showcase", new { p_car_id = Coupe, p_snapshot = "{}", p_picked = true, p_level = 2 }),
            (Rpc + "give_respect", new { p_profile_id = bob.Id, p_subject = "car" }),
            (Rpc + "report_player", new { p_target_profile_id = dan.Id, p_reason = "name" }),
            (Rpc + "open_lobby", new { p_join_code = room.code, p_track = Route, p_mode = "sprint", p_visible = true }),
            (Rpc + "invite_to_lobby", friend),
            (Rpc + "get_lobbies", none),
            (Rpc + "report_live_result", new { p_session_id = "s", p_opponent_handle = bob.Handle, p_i_won = true }),
            (Rpc + "close_lobby", none),
            ("POST /rooms/join", new { theirs.code }),
            ("POST /rooms/reconnect", new { theirs.room_id }),
            ("POST /rooms/mine", none),
            ("POST /rooms/leave", new { theirs.room_id }),
            ("POST /rooms/create", new { properties = new { gameVersion = "v1" } }),
            (Rpc + "remove_friend", friend),
            (Rpc + "bind_device_identity", new { p_device_hash = Digest.NewSecret() }),
            (Fn + "bind-platform-identity", new { platform = "google_play_games", serverAuthCode = Digest.NewSecret() }),
            (Rpc + "ranked_create_match", new { p_recent_opponent_ids = new[] { "a" } }),
            ("POST /auth/v1/signup", none),
            ("POST /auth/v1/token?grant_type=refresh_token", new { bob.Session.refresh_token }),
            (Fn + "delete-account", none),
        ];
    }

    /// <summary>
    /// Shows that each call succeeds once in the prepared world, and that a client which repeats
    /// it, for instance after a lost reply, does no further harm.
    /// </summary>
    [Fact]
    public void EveryCallWorksAndChangesNothingTheSecondTime()
    {
        // A procedure that is registered but missing from the table fails here, so a new one needs
        // an entry above. Queries are cut off, since the registered names have none.
        Assert.Empty(Procedures.All.Keys.Concat(Procedures.Results.Keys).Except(calls.Select(call => call.Route.Split('?')[0])));
        foreach ((string route, object body) in calls)
        {
            Reply first = Make(ann, route, body);
            Assert.True(first.Status == 200, $"{route}: {first.Text}");
            string after = Dump();
            // The repeat may be refused, as when the object is already deleted, but must not end
            // in a server fault.
            Assert.True(Make(ann, route, body).Status < 500, route);
            // Signing up, refreshing and creating a match are meant to make something new each
            // time, so they are left out of the comparison.
            if (!route.Contains("/auth/") && !route.EndsWith("create_match"))
                Assert.True(after == Dump(), $"{route} changed something twice");
        }
    }

    [Fact]
    public void WithoutTheKeyOrALoginNothingOpens()
    {
        string before = Dump();
        foreach ((string route, object body) in calls)
        {
            // Ann's session is good here, so the refusal shows that the key is checked apart from
            // the login and reported first.
            Assert.Equal("invalid_api_key", Make(new Caller(Server) { Key = "guess", Session = ann.Session }, route, body).Error);
            // These routes answer without a login: signing up and refreshing have to, and the
            // configurations are open to anyone who has the key.
            if (route.Contains("/auth/") || route.EndsWith("_config")) continue;
            Assert.Equal("not_authenticated", Make(new Caller(Server), route, body).Error);
            // A refresh token is good for refreshing alone and does not pass as an access token.
            Assert.Equal("not_authenticated",
                Make(new Caller(Server) { Session = new() { access_token = ann.Session.refresh_token } }, route, body).Error);
        }
        // The callers in the loop never signed up, so even one new row would mean that a refused
        // call had left something behind.
        Assert.Equal(before, Dump());
    }

    [Fact]
    public void AStrangerWithAnothersIdsNeitherChangesNorLearnsAnything()
    {
        // Kept in a variable because Id sends a request at each read, which would otherwise happen
        // for each row filtered below.
        string id = ann.Id;
        // Her rows are those that contain her player id or her login. The runs table is taken
        // whole, whoever its rows belong to.
        string Hers() =>
            string.Join('\n', Dump().Split('\n').Where(row => row.Contains(id) || row.Contains(ann.Login) || row.StartsWith("runs")));
        // Asked before the snapshot, so that anything this call writes about Ann is already part
        // of it.
        ann.Ask("daily_get_status");
        string before = Hers();
        Caller eve = SignUp("Eve");
        foreach ((string route, object body) in calls)
        {
            Reply reply = Make(eve, route, body);
            Assert.True(reply.Status < 500, route);
            Assert.True(before == Hers(), $"{route} changed her rows");
            // Boards and matches hand out ghost paths, and a path begins with its owner's login,
            // so her login may appear in these replies.
            bool showsPublicGhosts = route.EndsWith("leaderboards") || route.EndsWith("create_match");
            if (!showsPublicGhosts) Assert.DoesNotContain(ann.Login, reply.Text);
            // Covers the upload into her folder and the download of a file that no record names.
            if (route.Contains("/object/") && route.Contains(ann.Login)) Assert.NotEqual(200, reply.Status);
            // These two succeed but come back empty, so the stranger gets no sign that there is
            // something to see.
            if (route.Contains("profiles") || route.Contains("/list/")) Assert.Equal("[]", reply.Text);
            // The attempt is Ann's. The reply must still be a success, or As fails the test, but
            // it grants nothing.
            if (route.EndsWith("claim_rewards")) Assert.False(reply.As<DailyReward>().granted);
        }
    }

    [Fact]
    public void JunkIsNeverAFaultOfTheServer()
    {
        // Each is valid JSON but wrong for most members: nothing, the lowest int, a number beyond
        // the range of a float, a NUL character, a quote with SQL and a format placeholder behind
        // it, and nested shapes.
        string[] values =
            ["null", "-2147483648", "1e99", "\"\\u0000\"", "\"'; drop table players; --{0}\"", "[[1],\"\\u0000\"]", "{\"a\":{}}"];
        foreach ((string route, object body) in calls)
        {
            // Spreads the many calls over time. At 20 seconds for each of the seventy or so routes
            // the test stays under half an hour, short of the hour after which Ann's token is
            // known to have run out.
            Server.Now += TimeSpan.FromSeconds(20);
            // Whole bodies that are wrong: JSON that breaks off, an array in place of an object,
            // bytes that are not UTF-8, and names with half a character. A batched call gets the
            // number 7 as its arguments, because Submit writes JSON itself and cannot send raw
            // bytes.
            IEnumerable<object> bodies = route.Contains(' ') ? ["{"u8.ToArray(), "[]"u8.ToArray(), new byte[] { 0xff, 0 }, HalfCharacters] : [7];
            // Without a JSON object there are no members to spoil, so these routes get just the
            // bodies above.
            if (body is not (null or byte[]))
            {
                var sound = WireJson.Read<JsonObject>(WireJson.Write(body));
                // Spoils one member at a time and leaves the others sound, so the call gets as far
                // as reading that member. The five members of submit_time and seven values make 35
                // bodies, and the number 7 makes 36.
                bodies = bodies.Concat(from member in sound from value in values select With(sound, member.Key, JsonNode.Parse(value)));
            }
            foreach (object junk in bodies)
            {
                Reply reply = Make(ann, route, junk);
                // Success is allowed, as a call may ignore or tolerate a value. A 401 is not on
                // the list, so Ann has to stay logged in throughout.
                Assert.True(reply.Status is 200 or 400 or 403 or 404 or 409, $"{route} with {WireJson.Write(junk)}: {reply.Text}");
            }
            // The sound call follows, so that later entries find the state they rely on.
            Make(ann, route, body);
        }
    }

    /// <summary>
    /// Works on a copy because the bodies of a route share one sound original. The value must be
    /// freshly parsed each time, as a JsonNode can have only one parent; a parsed null is a C# null
    /// here and is written as JSON null.
    /// </summary>
    static JsonNode With(JsonObject sound, string name, JsonNode value)
    {
        JsonNode copy = sound.DeepClone();
        copy[name] = value;
        return copy;
    }

    /// <summary>
    /// A space marks a full route with its method; a bare name is submitted as the one item of a
    /// batch.
    /// </summary>
    static Reply Make(Caller caller, string route, object body) =>
        route.Contains(' ') ? caller.Send(route, body) : caller.Submit(route, body);

    /// <summary>
    /// One line per row, headed by its table and sorted, so the order in which the database returns
    /// rows makes no difference. The factory takes the finished text as its format, which keeps the
    /// table's name part of the statement; interpolated directly, it would be an argument, and a
    /// table name cannot be a parameter in SQL.
    /// </summary>
    string Dump() => Server.Backend.Database.Read(sql => string.Join('\n',
        from table in Tables
        from row in sql.All<object>(System.Runtime.CompilerServices.FormattableStringFactory.Create($"select * from {table}"))
        let line = $"{table} {row}"
        orderby line
        select line));
}

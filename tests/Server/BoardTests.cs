/*
 * Checks the leaderboards from the outside: who stands where, which times and scores are believed,
 * how long a ghost file is kept and what a reset clears. Runs are made by Caller, whose Drive
 * builds a ghost as long as the stage, uploads it and submits the time; tests that need a faulty
 * ghost build and claim it themselves. The boards are then read back through Rows or a direct
 * call. Stage is 1000 metres long, which explains the lengths passed to Caller.Ghost. Where the
 * server is stopped and started, its records and logins carry over.
 */
using Vantor.Replay;

namespace Vantor.Tests;

public sealed class BoardTests : ServerTest
{
    [Fact]
    public void RanksMatchAPlainSortAfterRandomChanges()
    {
        // A fixed seed repeats the same 200 steps on each run, so a failure can be reproduced.
        var random = new Random(7);
        Caller[] drivers = [.. Enumerable.Range(0, 16).Select(i => SignUp($"Driver{i}"))];
        var places = drivers.ToDictionary(driver => driver, _ => (Country: "", Region: ""));
        // The model that the server is compared with: the best score of each driver and the step
        // that set it.
        var bests = new Dictionary<Caller, (int Score, int Step)>();
        for (int step = 0; step < 200; step++)
        {
            // Gives each step its own second, so that equal scores have a clear order: the earlier
            // one ranks higher.
            Server.Now += TimeSpan.FromSeconds(1);
            Caller driver = drivers[random.Next(drivers.Length)];
            // Twelve possible scores, 1, 101 and so on up to 1101, among sixteen drivers make ties
            // common. Of ten choices one deletes, two move the driver and seven submit a score.
            int choice = random.Next(10), score = 1 + random.Next(12) * 100;
            if (choice == 0)
            {
                driver.Ask("delete_my_drift_scores").As<int>();
                bests.Remove(driver);
            }
            else if (choice < 3)
            {
                // Writes the place to the model and sends the same values. A country may come
                // without a region.
                var (country, region) = places[driver] = (random.Next(2) == 0 ? "DE" : "JP", random.Next(2) == 0 ? "01" : "");
                Assert.Null(driver.Ask("set_locale", new { p_country = country, p_region = region, p_region_name = "" }).Error);
            }
            else
            {
                driver.Submit("submit_drift_score", new { p_track_id = Stage, p_car_id = step % 2 == 0 ? Coupe : Wagon, p_score = score })
                    .As<SubmitReply>();
                // Cars alternate, but the model keeps one best per driver across both. An equal
                // score does not replace the earlier one, and a driver without a best counts as 0,
                // so a score of 1 enters.
                if (score > bests.GetValueOrDefault(driver).Score) bests[driver] = (score, step);
            }
        }

        foreach (Caller me in drivers)
        {
            foreach (string scope in new[] { "global", "country", "region" })
            {
                // A driver without a country or region shares that board with nobody, not even
                // with themselves. The region compares the whole pair, so 01 in DE is not 01 in
                // JP.
                bool Shares(Caller other) => scope == "global" || (scope == "country"
                    ? places[me].Country != "" && places[other].Country == places[me].Country
                    : places[me].Region != "" && places[other] == places[me]);
                List<Caller> sorted =
                    [.. bests.Keys.Where(Shares).OrderByDescending(driver => bests[driver].Score).ThenBy(driver => bests[driver].Step)];
                int own = sorted.IndexOf(me);
                // The page asked for, places 2 and 3, joined with two rows either side of the
                // caller, and no row twice. For a caller at index 6 this gives ranks 2, 3 and 5 to
                // 9. The total counts the whole scope, not the rows returned.
                var expected = sorted.Index().Where(row => row.Index is 1 or 2 || own >= 0 && Math.Abs(row.Index - own) <= 2)
                    .Select(row => (row.Index + 1L, row.Item.Handle, bests[row.Item].Score, row.Item == me, (long)sorted.Count));
                var asked = new GetLeaderboardsRequest { p_track_id = Stage, p_scope = scope, p_offset = 1, p_limit = 2, p_window = 2 };
                LeaderboardRow[] rows = me.Ask("get_drift_leaderboards", asked).As<LeaderboardRow[]>();
                Assert.Equal(expected, rows.Select(row => (row.rank, row.username, row.score, row.is_me, row.total)));
            }
        }
    }

    [Fact]
    public void EachCarKeepsItsBestAndTheBestOfAllStandsForThePlayer()
    {
        Caller ann = SignUp("Ann"), bob = SignUp("Bob"), cat = SignUp();
        ann.Befriend(bob);
        ann.Drive(Stage, Coupe, 60_000);
        ann.Drive(Stage, Wagon, 58_000);
        bob.Drive(Stage, Coupe, 59_000);
        cat.Drive(Stage, Coupe, 50_000);
        // The comparison is with the best of the same car: 61 seconds loses to the Coupe's 60, and
        // the 58 in the Wagon plays no part.
        Assert.True(ann.Drive(Stage, Coupe, 61_000).As<SubmitReply>() is { accepted: false, verified_time_ms: 60_000 });

        // One row per player when no car is named, so Ann appears with her Wagon. The driver who
        // never chose a name is shown as DRIVER.
        Assert.Equal([("DRIVER", Coupe), (ann.Handle, Wagon), (bob.Handle, Coupe)], Rows(bob).Select(row => (row.username, row.car_id)));
        // With a car named, Ann's slower Coupe time counts again. The fastest driver is missing
        // because they are no friend of Bob's.
        Assert.Equal([59_000, 60_000], Rows(bob, "friends", Coupe).Select(row => row.time_ms));
        BestRecord best = Assert.Single(ann.Ask("get_my_best_records", new { p_limit = 3 }).As<BestRecord[]>());
        Assert.True(best is { rank: 2, total: 3, value: 58_000, top: [{ value: 50_000 }, { is_me: true }, _] });
    }

    [Fact]
    public void ATimeNeedsAGhostThatFits()
    {
        Caller ann = SignUp(), bob = SignUp();
        byte[] sound = Caller.Ghost(Coupe, 60_000, 1000);
        float Shaken(int step) => step % 2 * 0.01f;
        byte[] hurried = Caller.Ghost(Coupe, 63_000, 1000, aside: ann.Lane);
        // Overwrites the step length, the float just before the frames. A run of 63 seconds has
        // 3150 steps and so 3151 frames; at 0.02 * 60 / 63 seconds a step it plays in exactly 60,
        // the time that is claimed. It keeps to Ann's lane, so that it does not resemble Bob's
        // run.
        BitConverter.TryWriteBytes(hurried.AsSpan(hurried.Length - 3151 * GhostFormat.FrameSize - sizeof(float)), 0.02f * 60 / 63);
        string Claim(string path, string key = Stage) =>
            ann.Submit("submit_time", new { p_track_id = key, p_car_id = Coupe, p_time_ms = 60_000, p_ghost_path = path }).Error;

        // The elements are evaluated in order, so Bob's upload is on the server before Ann sends
        // hers, and the uploads are done before the first claim.
        string[] unfit =
        [
            "", bob.Upload(sound), ann.Upload(sound[..^1]),
            // What another has sent, as it is and with trifling changes.
            ann.Upload(sound), ann.Upload(Caller.Ghost(Coupe, 60_000, 1000, 0.5f, Shaken)),
            // Played faster than it was driven; another car, time, stage and direction; too short, and beside the road.
            ann.Upload(hurried),
            ann.Upload(Caller.Ghost(Wagon, 60_000, 1000, aside: step => 3)), ann.Upload(Caller.Ghost(Coupe, 60_400, 1000)),
            ann.Upload(Caller.Ghost(Coupe, 60_000, 1000, 1000)), ann.Upload(Caller.Ghost(Coupe, 60_000, -1000, 1000)),
            ann.Upload(Caller.Ghost(Coupe, 60_000, 970)), ann.Upload(Caller.Ghost(Coupe, 60_000, 1000, aside: step => step == 99 ? 15 : 0)),
        ];
        Assert.All(unfit, path => Assert.Equal("implausible_time", Claim(path)));
        Assert.Equal("unknown_stage", Claim(ann.Upload(sound), "Nowhere.s1"));
        // The counterpart to the refusals: the same run two metres to the side is different enough
        // from Bob's to be accepted.
        Assert.Null(Claim(ann.Upload(Caller.Ghost(Coupe, 60_000, 1000, 0, step => 2))));
    }

    [Fact]
    public void AllWhoOnlyHoldOneKeyStandOnTheBoard()
    {
        // Without steering and lane the two uploads are identical byte for byte. Both must count,
        // since holding one key leaves drivers nothing to differ in.
        byte[] run = Caller.Ghost(Coupe, 60_000, 1000, steers: false);
        foreach (Caller driver in new[] { SignUp(), SignUp() })
        {
            Assert.Null(driver.Submit(
                "submit_time", new { p_track_id = Stage, p_car_id = Coupe, p_time_ms = 60_000, p_ghost_path = driver.Upload(run) }).Error);
        }
    }

    [Fact]
    public void OnAPrivateServerANewAccountTakesTheBestsAlong()
    {
        Server.Stop();
        // Set while the server is down, so that the next start runs with it.
        Server.IsPrivate = true;
        Server.Start();
        // This run does steer, and two accounts send the same bytes. On a server that is not
        // private such a copy is refused, as ATimeNeedsAGhostThatFits shows.
        byte[] best = Caller.Ghost(Coupe, 60_000, 1000);
        foreach (Caller account in new[] { SignUp(), SignUp() })
        {
            Assert.Null(account.Submit(
                "submit_time", new { p_track_id = Stage, p_car_id = Coupe, p_time_ms = 60_000, p_ghost_path = account.Upload(best) }).Error);
        }
    }

    [Fact]
    public void NobodyIsFasterThanACarOrSlidesForMoreThanTheRoadGives()
    {
        Caller ann = SignUp();
        // The limit lies between these two: 1000 metres in 8.6 seconds is about 116 metres a
        // second, in 8.8 about 114.
        Assert.Equal("implausible_time", ann.Drive(Stage, Coupe, 8_600).Error);
        Assert.Null(ann.Drive(Stage, Coupe, 8_800).Error);
        Reply Slide(int score) => ann.Submit("submit_drift_score", new { p_track_id = Stage, p_car_id = Coupe, p_score = score });
        Assert.Equal("implausible_score", Slide(100_001).Error);
        Assert.Null(Slide(100_000).Error);
    }

    [Fact]
    public void AGhostIsPublicAndKeptOnlyWhileARecordNamesIt()
    {
        Caller ann = SignUp(), bob = SignUp();
        ann.Drive(Stage, Coupe, 60_000);
        string beaten = Rows(bob)[0].ghost_path;
        Assert.Equal(Caller.Ghost(Coupe, 60_000, 1000, aside: ann.Lane), bob.Download(beaten).Bytes);
        // A path that is taken cannot be written again, not even by its owner.
        Assert.Equal("Duplicate", ann.Send($"POST /storage/v1/object/ghosts/{beaten}", new byte[1]).Error);
        Assert.Equal("invalid_request", ann.Send($"POST /storage/v1/object/ghosts/{ann.Login}/a..b", new byte[1]).Error);

        ann.Drive(Stage, Coupe, 59_000);
        string standing = Rows(bob)[0].ghost_path;
        // Bob loses sight of the old ghost as soon as no record names it, before the sweep has
        // run.
        Assert.Equal(404, bob.Download(beaten).Status);
        // Asks to delete a ghost that a record still names; the last line shows that it stays.
        ann.Send("DELETE /storage/v1/object/ghosts", new { prefixes = new[] { standing } });
        // Passing ann along keeps her logged in, as an access token does not last the hour, let
        // alone 25.
        Pass(TimeSpan.FromHours(25), ann);
        Server.Backend.Sweep();
        Assert.Equal((404, 200), (ann.Download(beaten).Status, ann.Download(standing).Status));
    }

    [Fact]
    public void AResetEmptiesItsOwnBoardsOnceAndTurnsOldBuildsAway()
    {
        Caller ann = SignUp();
        ann.Drive(Stage, Coupe, 60_000);
        ann.Drive(Stage + "__yb", Coupe, 60_000);
        // Names one board, so the times of the stage's "__yb" board have to survive. The reset
        // takes effect at the restart.
        Server.Catalogue.resets = [new(Stage, timesAt: 5, driftsAt: 0, build: 2000)];
        Server.Stop();
        Server.Start();

        Assert.Equal([Stage + "__yb"], ann.Ask("get_my_times").As<MyTimeRow[]>().Select(row => row.track_id));
        Assert.Equal(2, ann.Ask("get_client_config").As<ClientConfig>().records_epoch);
        // The caller's build is 1000 by default, below the 2000 that the reset asks for.
        Assert.Equal("stale_epoch", ann.Drive(Stage, Coupe, 70_000).Error);
        ann.Build = 2000;
        ann.Drive(Stage, Coupe, 70_000);
        // The same reset is still in the catalogue at this second start. It must not run again, or
        // the new time would vanish.
        Server.Stop();
        Server.Start();
        Assert.Equal(1, Assert.Single(Rows(ann)).total);
    }
}

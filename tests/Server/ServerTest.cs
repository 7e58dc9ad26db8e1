/*
 * Gives server tests a running TestServer with a small catalogue, and short forms of the requests
 * they share. xUnit creates the class anew for each test, so accounts, rooms and ratings don't
 * carry over. A ranked match goes through CreateMatch, StartMatch and RankedRun in that order, and
 * the last result is what a test submits. Pass and RankedRun move the server's clock.
 */
using System.Text.Json.Nodes;

namespace Vantor.Tests;

/// <summary>A fresh server that knows a small game: one pass, two cars, four rivals.</summary>
public abstract class ServerTest : IDisposable
{
    protected const string Stage = "Pass.s1", Route = "Pass", Coupe = "Coupe", Wagon = "Wagon";

    /// <summary>
    /// The road's 4000 recurs in rankedRoutes, in the daily courses and in RankedRun's ghost, so
    /// change them together. RankedTests relies on the rivals' ids and on the ratings 300 and 1200.
    /// </summary>
    protected TestServer Server { get; } = new(new Catalogue
    {
        roads = { [Route] = [0, 0, 0, 4000, 0, 0] },
        boards = { [Stage] = new(Route, 0, 1000), [Stage + "__yb"] = new(Route, 0, 1000) },
        driftPointsPerMetre = 100,
        cars = [Coupe, Wagon],
        badges = [new(1, provenOnDevice: false), new(3, provenOnDevice: true)],
        dailyCourses = [new(Route, false, "clear", 4000), new(Route, true, "clear", 4000)],
        dailyFinishSilver = 2250,
        dailyPrizes = [new(10, 0, 1, 0), new(25, 4000, 0, 0), new(50, 2000, 0, 0)],
        rankedRoutes = { [Route] = 4000 },
        rivals = [new("a", "Ash", 300), new("b", "Birch", 1200), new("c", "Cedar", 4000), new("d", "Dogwood", 9000)],
    });

    public virtual void Dispose()
    {
        Server.Dispose();
        GC.SuppressFinalize(this);
    }

    protected Caller SignUp(string name = null) => Caller.SignUp(Server, name);

    /// <summary>Lets time pass, and renews the sessions of those who go on.</summary>
    protected void Pass(TimeSpan time, params Caller[] callers)
    {
        // The clock moves first, so that sessions are renewed at the new time. Callers who aren't
        // named keep their old ones.
        Server.Now += time;
        foreach (Caller caller in callers) caller.Refresh();
    }

    protected static LeaderboardRow[] Rows(
        Caller caller, string scope = "global", string car = null, string procedure = "get_leaderboards") =>
        caller.Ask(procedure, new GetLeaderboardsRequest { p_track_id = Stage, p_car_id = car, p_scope = scope, p_limit = 100 })
            .As<LeaderboardRow[]>();

    protected static RoomSeat NewRoom(Caller host) =>
        host.Send("POST /rooms/create", new { properties = new { gameVersion = "v1" } }).As<RoomSeat>();

    /// <summary>
    /// Without further arguments this sends an empty list, not null.
    /// </summary>
    protected static JsonNode CreateMatch(Caller caller, params string[] recent) =>
        caller.Ask("ranked_create_match", new { p_recent_opponent_ids = recent }).As<JsonNode>();

    protected static JsonNode StartMatch(Caller caller)
    {
        JsonNode match = CreateMatch(caller);
        Assert.True(caller.Ask("ranked_start_match", new { p_match_id = (string)match["match_id"] }).As<RankedStart>().started);
        return match;
    }

    /// <summary>Takes as long as the run did.</summary>
    protected object RankedRun(Caller caller, JsonNode match, int timeMs)
    {
        // Must come after the start of the match: the server refuses a finish time longer than the
        // time since then. A run of 100,000 ms moves the clock by 100 seconds.
        Server.Now += TimeSpan.FromMilliseconds(timeMs);
        return new
        {
            p_match_id = (string)match["match_id"],
            p_finish_time_ms = timeMs,
            p_ghost_path = caller.Upload(Caller.Ghost(Coupe, timeMs, 4000)),
        };
    }
}

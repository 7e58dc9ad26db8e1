/*
 * A client for the tests that talks to the server in plain HTTP and JSON. A Caller is made by
 * SignUp, which stores the session that later requests carry; Ask, Submit, Upload and Download are
 * built on Send, and the larger helpers, such as Drive or RaceDaily, on those. Replies come back
 * as a Reply, which separates refusal from success: Error gives the code to compare, while As
 * fails the test unless the status is 200. Ghost writes the run files byte by byte, so they can be
 * checked against the server's own reading.
 */
using System.Text;
using System.Text.Json.Nodes;
using Vantor.Online;

namespace Vantor.Tests;

public sealed record Reply(int Status, byte[] Bytes)
{
    public string Text => Encoding.UTF8.GetString(Bytes);

    /// <summary>The error's code; null on success.</summary>
    public string Error => Status == 200 ? null : (string)JsonNode.Parse(Text)["code"];

    /// <summary>
    /// For calls that must succeed: a refusal fails the test with its status and body in the
    /// message.
    /// </summary>
    public T As<T>()
    {
        Assert.True(Status == 200, $"{Status} {Text}");
        return WireJson.Read<T>(Text);
    }
}

/// <summary>Someone who speaks the wire by hand, from an address of their own.</summary>
public sealed class Caller(TestServer server)
{
    /// <summary>
    /// Shared by the callers, so nothing of one caller may be set on it; key, token and address go
    /// on each request.
    /// </summary>
    static readonly HttpClient Http = new(new SocketsHttpHandler { UseProxy = false });
    static int made;

    /// <summary>
    /// Interlocked because test classes can run at the same time. The number decides the address
    /// and the lane, and lanes repeat after a hundred callers.
    /// </summary>
    readonly int number = Interlocked.Increment(ref made);

    /// <summary>
    /// The number is written in hex as one group of an IPv6 address: caller 26 gets fd00:1a::1.
    /// Send passes it on as X-Forwarded-For, so callers on one machine look like separate clients.
    /// </summary>
    string Address => $"fd00:{number:x}::1";

    public string Key { get; set; } = server.Address.Key;
    public int Build { get; set; } = 1000;
    public SupabaseAuthResponse Session { get; set; }
    /// <summary>
    /// Set by SignUp when a name is given, otherwise null. A later rename does not update it.
    /// </summary>
    public string Handle { get; private set; }
    /// <summary>
    /// The login stays the same when a bind moves it to another player. Id can change then, which
    /// is why Id asks the server at each read.
    /// </summary>
    public string Login => Session.user.id;
    public string Id => Ask("client_bootstrap", new { p_include_records = false }).As<AccountSnapshot>().player_id;

    public static Caller SignUp(TestServer server, string name = null)
    {
        var caller = new Caller(server);
        // There is no session yet, so this request carries the server's key as its bearer token.
        caller.Session = caller.Send("POST /auth/v1/signup").As<SupabaseAuthResponse>();
        if (name != null) caller.Handle = caller.Ask("set_username", new { new_username = name }).As<string>();
        return caller;
    }

    /// <summary>How far beside the middle this driver keeps: nobody drives like another.</summary>
    public float Lane(int step) => 0.05f * (number % 100);

    /// <summary>A straight run in the ghost file's layout, written without the game's help.</summary>
    /// <param name="metres">Less than 0 for the other way.</param>
    /// <param name="aside">How far beside the middle the car is at each step.</param>
    /// <param name="steers">False for a driver who only holds one key.</param>
    public static byte[] Ghost(string car, int timeMs, float metres, float start = 0, Func<int, float> aside = null, bool steers = true)
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write("GTGV"u8);
        writer.Write(19);
        // BinaryWriter puts the length in front of the text, so the header's size depends on the
        // car's name.
        writer.Write(car);
        writer.Write(new byte[26 + 16 * 4]);    // empty texts, and numbers
        writer.Write(0);
        // Steps of 20 ms, the 0.02 written below. 60,000 ms make 3000 steps and 3001 frames, as
        // both ends are recorded. The time must be at least 20 ms, or the division by steps has no
        // meaning; a remainder below 20 ms is dropped.
        int steps = timeMs / 20;
        writer.Write(steps + 1);
        writer.Write(0.02f);
        for (int i = 0; i <= steps; i++)
        {
            // The first number is the way along the road, the third the distance beside it.
            // Halfway through 1000 metres, at step 1500 of 3000, the first is start + 500. With
            // the three bytes below, a frame takes 31 bytes.
            foreach (float number in new[] { start + metres * i / steps, 0, aside?.Invoke(i) ?? 0, 0, 0, 0, 1 }) writer.Write(number);
            // A driver who steers switches sides at each step; one who does not holds the same
            // side throughout.
            writer.Write((sbyte)(steers && i % 2 == 0 ? -1 : 1));
            writer.Write(new byte[2]);
        }
        return stream.ToArray();
    }

    /// <summary>
    /// The route is method and path with one space between, so the path itself must not contain a
    /// space. A byte array is sent as it stands, anything else as JSON, and null as no body at all.
    /// </summary>
    public Reply Send(string route, object body = null)
    {
        string[] words = route.Split(' ');
        using var request = new HttpRequestMessage(new HttpMethod(words[0]), server.Address.Origin + words[1]);
        request.Content = body == null ? null : new ByteArrayContent(body as byte[] ?? Encoding.UTF8.GetBytes(WireJson.Write(body)));
        // Above 1 MiB the client waits for the server's go-ahead, so a refusal can arrive before
        // the body is sent.
        request.Headers.ExpectContinue = body is byte[] { Length: > 1 << 20 };
        request.Headers.Add("apikey", Key);
        request.Headers.Add("x-client-build", $"{Build}");
        request.Headers.Add("X-Forwarded-For", Address);
        // Without a session the key takes the token's place, which the server treats as not logged
        // in.
        request.Headers.Add("Authorization", "Bearer " + (Session?.access_token ?? Key));
        using HttpResponseMessage response = Http.Send(request);
        using var bytes = new MemoryStream();
        response.Content.ReadAsStream().CopyTo(bytes);
        return new Reply((int)response.StatusCode, bytes.ToArray());
    }

    public Reply Ask(string procedure, object arguments = null) => Send("POST /rest/v1/rpc/" + procedure, arguments);

    /// <summary>
    /// Returns the new session without adopting it, so a test can try old tokens by hand.
    /// </summary>
    public Reply Refresh(string token) => Send("POST /auth/v1/token?grant_type=refresh_token", new { refresh_token = token });

    public void Refresh() => Session = Refresh(Session.refresh_token).As<SupabaseAuthResponse>();

    /// <summary>Answers the one item of the batch as if it had been a call.</summary>
    public Reply Submit(string rpc, object args)
    {
        // The batch is JSON inside JSON: an array of one call, written to a string that is itself
        // a member of the body.
        Reply batch = Send("POST /functions/v1/submit-result", new { batch_json = WireJson.Write(new[] { new { rpc, args } }) });
        // If the batch as a whole is refused, there are no results to unpack.
        if (batch.Status != 200) return batch;
        JsonNode item = JsonNode.Parse(batch.Text)["results"][0];
        // The item's error is rewritten into the form that Reply.Error reads, so refused
        // submissions and refused calls compare alike. An item without a status counts as 200.
        string text = item["submit_error"] is { } code ? WireJson.Write(new { code = (string)code }) : item.ToJsonString();
        return new Reply((int?)item["status"] ?? 200, Encoding.UTF8.GetBytes(text));
    }

    /// <summary>
    /// The path starts with the caller's own login, and a fresh Guid avoids names already taken.
    /// The path returned is what a submission names as its ghost.
    /// </summary>
    public string Upload(byte[] ghost, string bucket = "ghosts")
    {
        string path = $"{Login}/{Guid.NewGuid():N}.bin";
        Assert.Null(Send($"POST /storage/v1/object/{bucket}/{path}", ghost).Error);
        return path;
    }

    public Reply Download(string path, string bucket = "ghosts") => Send($"GET /storage/v1/object/authenticated/{bucket}/{path}");

    /// <summary>
    /// The key has to be on one of the catalogue's boards, from which the ghost takes its length.
    /// The driver's lane keeps equal times by different callers from looking like copies.
    /// </summary>
    public Reply Drive(string key, string car, int timeMs) => Submit("submit_time", new SubmitTimeRequest
    {
        p_track_id = key,
        p_car_id = car,
        p_time_ms = timeMs,
        p_ghost_path = Upload(Ghost(car, timeMs, server.Catalogue.boards[key].metres, aside: Lane)),
        p_car_snapshot = $$"""{"CarId":"{{car}}"}""",
    });

    /// <summary>Becomes a recorder and registers a run of each of the first rivals on a route: 200 s, 190 s, and so on.</summary>
    public void RecordRivals(string route, int count)
    {
        // Registering runs needs this right, which the host grants by handle, so the caller must
        // have signed up with a name.
        Vantor.Server.HostCommands.Grant(server.Backend, Handle, "recorder");
        foreach ((int index, Catalogue.Rival rival) in server.Catalogue.rivals.Take(count).Index())
        {
            int time = 200_000 - index * 10_000;
            Assert.Null(Ask("ranked_register_bot_run", new
            {
                p_bot_key = rival.key,
                p_route_id = route,
                p_finish_time_ms = time,
                p_ghost_path = Upload(Ghost(server.Catalogue.cars[0], time, server.Catalogue.rankedRoutes[route], aside: Lane)),
                p_compatibility_version = 3,
            }).Error);
        }
    }

    /// <summary>Starts a run of today's race, and gives the arguments that submit it.</summary>
    public JsonObject StartDailyRun(int timeMs)
    {
        var prepared = Ask("daily_prepare_attempt").As<DailyPrepared>();
        string run = $"{Guid.NewGuid()}", car = server.Catalogue.cars[0];
        // The longest course, so that the run is long enough whichever of them is today's.
        float metres = server.Catalogue.dailyCourses.Max(course => course.metres);
        // In reverse the run starts at the far end and counts down to 0.
        byte[] ghost = prepared.reverse_direction ? Ghost(car, timeMs, -metres, metres, Lane) : Ghost(car, timeMs, metres, aside: Lane);
        // Turned into a JsonObject so that the start and the later submission send the same ids,
        // and tests can pick out single members.
        var arguments = WireJson.Read<JsonObject>(WireJson.Write(new
        {
            p_attempt_id = prepared.attempt_id,
            p_run_id = run,
            p_client_started_at = server.Now,
            p_player_level = 4,
            p_finish_time_ms = timeMs,
            p_ghost_path = Upload(ghost, "daily-race-ghosts"),
            p_ghost_sha256 = Digest.Sha256Hex(ghost),
            p_car_id = car,
            p_performance_data = new { performance_standard = "street_tune_v1" },
        }));
        Assert.Null(Ask("daily_start_run", arguments).Error);
        return arguments;
    }

    public DailyResult RaceDaily(int timeMs) => Submit("daily_submit_result", StartDailyRun(timeMs)).As<DailyResult>();

    /// <summary>
    /// Two requests that cross make a friendship, so the second is answered with "accepted". Both
    /// callers need a name.
    /// </summary>
    public void Befriend(Caller other)
    {
        Ask("send_friend_request", new { p_handle = other.Handle }).As<string>();
        Assert.Equal("accepted", other.Ask("send_friend_request", new { p_handle = Handle }).As<string>());
    }
}

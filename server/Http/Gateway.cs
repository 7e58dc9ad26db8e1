/*
 * Turns an HTTP request into a procedure's answer. Handle first offers it to Pages; Answer then
 * checks the key, pace, size, build, switches and login, reads the body and runs the procedure
 * through Turns. A check that fails throws, and Handle turns the exception into a status and an
 * error body. The limiters, the intake and the turns are shared by all calls that go through the
 * same Gateway, so they live as long as it does.
 */
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Vantor.Server;

/// <summary>What every call passes on its way to its procedure: key, pace, size, build, switches, login.</summary>
public sealed class Gateway(Backend backend, string key)
{
    /// <summary>
    /// In bytes: 1048576 for JSON and 8388608 for an upload.
    /// </summary>
    public const int LargestJson = 1 << 20, LargestUpload = 8 << 20;
    const int LargestBatch = 8;

    readonly Turns turns = new();
    readonly Intake intake = new();
    // Whoever joins may bring a best with every car on every road, two calls each, and a dozen friends who meet share one address.
    readonly RateLimiter perLogin = new(2400, Moments.Minute), perAddress = new(240, Moments.Minute), signUps = new(50, Moments.Hour);

    public async Task Handle(HttpContext http)
    {
        object? answer;
        http.Response.Headers.XContentTypeOptions = "nosniff";
        try
        {
            if (await Pages.TryShow(http)) return;
            answer = await Answer(http);
        }
        catch (Exception exception)
        {
            Refusal refusal = RefusalFor(exception);
            http.Response.StatusCode = refusal.Status;
            answer = new PostgrestError { code = refusal.Message, message = refusal.Message };
        }
        // Bytes, such as a stored file, go out as they are; anything else is written as JSON,
        // errors included.
        byte[] body = answer as byte[] ?? Encoding.UTF8.GetBytes(WireJson.Write(answer));
        http.Response.ContentType = answer is byte[]? "application/octet-stream" : "application/json";
        http.Response.ContentLength = body.Length;
        await http.Response.Body.WriteAsync(body);
    }

    /// <summary>Lets go of the network addresses that no limit needs any more.</summary>
    public void Sweep()
    {
        foreach (RateLimiter limiter in new[] { perLogin, perAddress, signUps }) limiter.Sweep(backend.Now);
    }

    static Refusal RefusalFor(Exception exception)
    {
        // A refusal is an ordinary answer, so it is passed on without a note in the journal.
        if (exception is Refusal refusal) return refusal;
        // Covers a caller who hangs up or sends too slowly: Intake.Read ends with a cancellation
        // when its time is over. This is not noted either.
        if (exception is BadHttpRequestException or OperationCanceledException or Microsoft.AspNetCore.Connections.ConnectionResetException)
            return new Refusal("request_timeout", 408);
        // A full disk fails every write, and a trace of each would not help it.
        bool isDiskFull = exception is SqliteException { SqliteErrorCode: SQLitePCL.raw.SQLITE_FULL };
        Journal.Note($"A call failed: {(isDiskFull ? exception.Message : exception)}");
        return new Refusal("server_error", 500);
    }

    async Task<object?> Answer(HttpContext http)
    {
        HttpRequest request = http.Request;
        // For keys of equal length the comparison takes the same time wherever they differ, so the
        // delay does not tell how much of a guess was right.
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes($"{request.Headers["apikey"]}"), Encoding.UTF8.GetBytes(key)))
            throw new Refusal("invalid_api_key", 401);
        http.Features.Get<Doorman.Guest>()?.HasKey = true;

        ServerSettings settings = backend.Settings;
        string route = $"{request.Method} {request.Path.Value}", address = AddressOf(http, settings);
        // A short read of its own, finished before the body is awaited, so a slow sender keeps no
        // transaction open.
        string? login = backend.Database.Read(sql => Logins.Authenticate(sql, request.Headers.Authorization, backend.Now));
        string caller = login ?? address;
        (login == null ? perAddress : perLogin).Admit(caller, backend.Now);

        // Null stands for a batch as well as for an unknown path, since Submit has no entry in the
        // tables. The checks below must therefore allow for null until the route decides between
        // the two.
        Procedure? procedure = Procedures.All.GetValueOrDefault(route) ?? GhostStorage.ProcedureFor(route);
        bool isUpload = ReferenceEquals(procedure, Procedures.Upload);
        int largest = isUpload ? LargestUpload : LargestJson;
        // Uses the declared length, before a byte is read. Without one the comparison is false,
        // and Intake.Read counts the bytes as they come.
        if (request.ContentLength > largest) throw Refusal.TooLarge;

        // A missing or unreadable build counts as 0, which is too old as soon as MinBuild is 1 or
        // more.
        int build = int.TryParse(request.Headers["x-client-build"], out int sent) ? sent : 0;
        // The pattern is also true for null, so batches are held back by an old build or by
        // maintenance too.
        if (procedure is not { IsAlwaysOn: true })
        {
            if (build < settings.MinBuild) throw new Refusal("client_too_old", 426);
            if (settings.Maintenance) throw new Refusal("maintenance", 503);
        }
        RequireFeature(procedure);
        // Stands before the check for unknown paths, so without a login those are answered as not
        // authenticated and not as missing.
        if (login == null && procedure is not { IsOpen: true }) throw Refusal.NotAuthenticated;
        if (procedure == null && route != Procedures.Submit) throw Refusal.NotFound;
        // Comes after the other checks, so a sign-up that they turn down does not use up the
        // address's hourly share.
        if (route == Procedures.SignUp) signUps.Admit(address, backend.Now);

        using IDisposable room = intake.MakeRoom(request, largest, login, address);
        // Read before Turns is asked, so waiting for the network is no part of the caller's turn.
        byte[] body = await Intake.Read(request, largest);
        Args args = isUpload ? default : Args.Parse(body);
        // Sql is null here until Call.Read or Call.Write makes a copy with a transaction's. A
        // procedure that is built without Reads or Writes has to call one of them before it
        // touches the database.
        object? Run(Procedure what, Args with) =>
            what.Run(new Call(backend, null!, with, login) { Request = request, Body = body, Build = build });
        return await turns.Take(caller,
            () => procedure == null ? RunBatch(args.Embedded("batch_json", LargestBatch), Run) : Run(procedure, args));
    }

    /// <summary>Each item is a transaction of its own, and is refused by itself.</summary>
    object RunBatch(Args[] items, Func<Procedure, Args, object?> run)
    {
        // All names are looked up before the first item runs. An item without a name, or one whose
        // feature is off, thus refuses the whole batch with nothing written, while an unknown name
        // fails only its own item.
        Procedure?[] procedures = Array.ConvertAll(items, item => Procedures.Results.GetValueOrDefault(item.Text("rpc")));
        Array.ForEach(procedures, RequireFeature);
        object?[] results = [.. procedures.Zip(items, (procedure, item) =>
        {
            try
            {
                return run(procedure ?? throw Refusal.NotFound, item.Object("args"));
            }
            catch (Refusal refusal)
            {
                // Only refusals become an item's error. Any other exception leaves the batch and
                // fails the call.
                return new SubmitGatewayItemError { submit_error = refusal.Message, status = refusal.Status };
            }
        })];
        return new { results };
    }

    /// <summary>
    /// Lets null pass: a batch is checked item by item in RunBatch, and an unknown path is refused
    /// later in Answer.
    /// </summary>
    void RequireFeature(Procedure? procedure)
    {
        if (procedure != null && (OnlineFeatures.MaskOf(backend.FeaturesOff) & OnlineFeatures.Bit(procedure.Feature)) != 0)
            throw new Refusal("feature_off", 503);
    }

    /// <summary>
    /// Gives the address that limits are counted by. The header matters only when the peer itself
    /// is the trusted proxy; from "first, second" it takes "second", and if that cannot be read,
    /// the proxy's own address stays.
    /// </summary>
    static string AddressOf(HttpContext http, ServerSettings settings)
    {
        IPAddress peer = Doorman.Plain(http.Connection.RemoteIpAddress!);
        // Only the last entry is the proxy's own word.
        string forwarded = $"{http.Request.Headers["X-Forwarded-For"]}".Split(',')[^1].Trim();
        if (peer.ToString() == settings.TrustedProxy && IPAddress.TryParse(forwarded, out IPAddress? client)) peer = Doorman.Plain(client);
        return Doorman.HouseholdOf(peer);
    }
}

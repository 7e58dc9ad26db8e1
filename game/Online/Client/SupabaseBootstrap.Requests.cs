/*
 * Sends server calls as coroutines and hands the caller a NetResponse, whether it came from the
 * server or from a local check. Send runs SendRoutine, which tests the service switches, waits for
 * the link and session, tests the connection, then checks credentials, transmits and classifies.
 * Classify feeds the answer into the shared online state, which the checks consult before later
 * calls. The parsing helpers turn reply text into objects and give null for text that is not valid
 * JSON.
 */
using System.Text.Json;
using Vantor.App;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// The one way by which every call leaves the game.
public sealed partial class SupabaseBootstrap
{
    public const string ClientPlatformHeader = "desktop";
    const float SessionSettleWaitSeconds = 20;
    const int UpdateRequiredCode = 426, ServiceClosedCode = 503;
    const string ClientTooOldError = "client_too_old", KeyRefusedError = "invalid_api_key";
    const string MaintenanceError = """{"code":"maintenance","message":"online is under maintenance"}""";
    /// <summary>
    /// Searched for as raw text in a 503 body, so spacing counts: a space after the colon would not
    /// match.
    /// </summary>
    const string MaintenanceCodeField = "\"code\":\"maintenance\"", FeatureOffCodeField = "\"code\":\"feature_off\"";

    public static string EscapeJsonString(string value) => WireJson.Write(value ?? "");

    /// <summary>
    /// Auth paths such as /auth/v1/token fall outside, so a 503 from them does not switch on
    /// maintenance in ObeySwitches. A null path counts as outside too.
    /// </summary>
    public static bool IsSwitchedApi(string? path) => path != null && (path.StartsWith("/rest/v1/") || path.StartsWith("/functions/v1/"));

    /// <summary>Warns of text of another shape.</summary>
    public static T? ParseObject<T>(string json) where T : class => Parse<T>(json, Rpc, $"Could not parse {typeof(T).Name}", null);

    /// <summary>
    /// The JSON literal null gives an empty array while malformed text gives null, so a caller can
    /// tell "no rows" from "unreadable" and need not wipe local data over a bad reply.
    /// </summary>
    public static T[]? ParseArray<T>(string json) => Parse<T[]>(json, Rpc, "Failed to parse RPC result", []);

    public IEnumerator RpcRoutine(string function, string? json, Action<NetResponse>? onComplete, string? channel = null) =>
        Send(NetRequest.Rpc(function, json, channel), onComplete);

    /// <summary>
    /// User calls run under the sync pass's guard here; the sign-up and refresh code wraps its own
    /// anonymous calls in it. The callback runs after the inner routine has ended, and gets
    /// NetResponse.None if that ended without an answer.
    /// </summary>
    public IEnumerator Send(NetRequest request, Action<NetResponse>? onComplete)
    {
        NetResponse response = NetResponse.None;
        IEnumerator sending = SendRoutine(request, answer => response = answer);
        yield return request.Auth == NetAuth.User ? syncPass.Guarded(sending) : sending;
        onComplete?.Invoke(response);
    }

    /// <summary>
    /// Two different nulls: valid JSON that says null yields whenNull, malformed JSON yields null
    /// after a warning. JsonException alone is caught; other exceptions reach the caller.
    /// </summary>
    static T? Parse<T>(string json, string channel, string failure, T? whenNull) where T : class
    {
        try
        {
            return WireJson.Read<T>(json) ?? whenNull;
        }
        catch (JsonException exception)
        {
            Warn(channel, $"{failure}: {exception.Message}");
            return null;
        }
    }

    /// <summary>The reply of a call that succeeded.</summary>
    static T? ReplyOf<T>(NetResponse response) where T : class => response.Ok ? ParseObject<T>(response.Text) : null;

    /// <summary>
    /// Null stands for a failed call as well as an unreadable reply, so a caller that must tell
    /// them apart has to look at response.Ok too.
    /// </summary>
    internal static T? ReplyOf<T>(NetResponse response, string channel, string what) where T : class =>
        response.Ok ? Parse<T>(response.Text, channel, $"Failed to parse {what}", null) : null;

    /// <summary>Starts a remote procedure whose arguments are the members of a record.</summary>
    internal void Call(string function, object? arguments, Action<NetResponse>? onComplete, string? channel = null) =>
        StartRoutine(Ask(function, arguments, onComplete, channel));

    /// <summary>
    /// Not an iterator, so the arguments are serialized when Ask is called rather than when the
    /// routine first runs; changing the object afterwards does not change the request.
    /// </summary>
    internal IEnumerator Ask(string function, object? arguments, Action<NetResponse>? onComplete, string? channel = null) =>
        RpcRoutine(function, arguments == null ? null : WireJson.Write(arguments), onComplete, channel);

    /// <summary>
    /// Answers through done, either with a refusal made here or with the classified reply. A
    /// non-null refusal is what stops the sending.
    /// </summary>
    IEnumerator SendRoutine(NetRequest request, Action<NetResponse> done)
    {
        NetResponse? refusal = RefusalBySwitches(request);
        // A call already refused by a switch does not wait. Without a link there is nothing to
        // wait for, and WaitUntilSendable would dereference null.
        if (refusal == null && !SimulateOffline) yield return WaitUntilSendable(request);
        // Judged after the wait, because the online state may have changed during it. An earlier
        // refusal is kept.
        refusal ??= RefusalByConnection(request);

        // Two passes at most: retry is false on the first and true on the second, whose answer is
        // returned even if it is another 401.
        for (bool retry = false; refusal == null; retry = true)
        {
            // Runs again on the retry pass, so a refresh that ended in account recovery turns into
            // a refusal instead of a second request with a dead token.
            if (request.Auth == NetAuth.User) yield return CheckCredentials(request, refused => refusal = refused);
            if (refusal != null) break;

            // Read after the credential check, which may itself have renewed the token; compared
            // below to see whether this very token is still the current one.
            string sentToken = AccessToken;
            Task<HttpAnswer> sending = Transmit(request, retry, out SupabaseLog.Call trace);
            yield return sending;
            NetResponse response = Classify(request, sending.Result, trace);
            if (response.Code != 401 || request.Auth != NetAuth.User || retry)
            {
                done(response);
                yield break;
            }
            Decide(request.Channel, $"Refreshing the session and retrying {request.Label} once.",
                "HTTP 401 means the access token went stale in flight; one refresh normally fixes it.");
            // Another call may have renewed it meanwhile, and a second refresh would pull the token from under that one.
            if (AccessToken == sentToken) yield return RefreshSessionRoutine();
        }
        done(refusal.Value);
    }

    /// <summary>
    /// Probes pass, and auth requests are probes, so tokens can still be refreshed during
    /// maintenance. The refusals carry the codes the server would send, 426 and 503, but do not go
    /// through Classify and so change no state. A required update is reported ahead of maintenance.
    /// </summary>
    static NetResponse? RefusalBySwitches(NetRequest request)
    {
        if (request.Probe || request.AllowWhenOutdated) return null;
        if (OnlineStatus.UpdateRequired)
        {
            return Refuse(request, "this build is below the server's online floor; nothing was sent.",
                new(NetOutcome.UpdateRequired, UpdateRequiredCode, ClientTooOldError));
        }
        if (!OnlineStatus.Maintenance) return null;
        return Refuse(request, "the server is under maintenance; nothing was sent.",
            new(NetOutcome.ServerError, ServiceClosedCode, MaintenanceError));
    }

    /// <summary>
    /// The wait for the link has no time limit; the wait for the session ends after 20 seconds.
    /// Probes skip the second one, since the session itself is set up through them.
    /// </summary>
    IEnumerator WaitUntilSendable(NetRequest request)
    {
        while (link!.IsPreparing) yield return null;
        if (request.Probe || request.Auth != NetAuth.User) yield break;
        // Started at 100.0, the wait ends by about 120.0 even if the state is still Connecting;
        // CheckCredentials then refuses the call for want of a session.
        double giveUp = Time.UnscaledNowExact + SessionSettleWaitSeconds;
        while (OnlineStatus.State == OnlineState.Connecting && !SessionEstablished && Time.UnscaledNowExact < giveUp) yield return null;
    }

    /// <summary>
    /// Probes go out although the state is Offline, because an answer to one is what reaches
    /// ReportReachable. Other calls are refused at once.
    /// </summary>
    NetResponse? RefusalByConnection(NetRequest request)
    {
        if (request.Probe && SimulateOffline) return new(NetOutcome.Offline, 0, "simulated_offline");
        if (!request.Probe && (SimulateOffline || OnlineStatus.State == OnlineState.Offline))
            return Refuse(request, "the device is offline; nothing was sent.", new(NetOutcome.Offline, 0, "offline"));
        // With no link one of the checks above has already returned, so link is set here. Transmit
        // attaches the key and perhaps the player's token, which must not go to another host.
        if (link!.Owns(request.Path)) return null;
        return Refuse(request, "the address is not this server's; nothing was sent.", new(NetOutcome.Rejected, 0, "foreign_address"));
    }

    /// <summary>
    /// Calls refuse when the request must not go out; if it returns without calling it, the request
    /// may proceed.
    /// </summary>
    IEnumerator CheckCredentials(NetRequest request, Action<NetResponse> refuse)
    {
        if (!IsAuthenticated || !SessionEstablished)
        {
            refuse(
                Refuse(request, $"no usable session (state {OnlineStatus.State}).", new(NetOutcome.NotSignedIn, 0, "not_authenticated")));
            yield break;
        }
        // A failed renewal is not yet a refusal: with 90 seconds left the token is due for renewal
        // but has not expired, so the request still goes out.
        yield return EnsureValidAccessToken();
        if (HasValidAccessToken) yield break;
        NetOutcome outcome = OnlineStatus.State == OnlineState.Offline ? NetOutcome.Offline : NetOutcome.NotSignedIn;
        refuse(Refuse(request, $"the access token could not be renewed ({outcome}).", new(outcome, 0, "no_valid_token")));
    }

    static NetResponse Refuse(NetRequest request, string because, NetResponse response)
    {
        Skip(request.Channel, request.Label, because);
        return response;
    }

    /// <summary>
    /// Headers are a flat list of name, value, name, value, and request.Headers must keep that
    /// pairing. They are built anew for each pass, so a retry carries the refreshed token. The
    /// trace has to reach End, which Classify calls.
    /// </summary>
    Task<HttpAnswer> Transmit(NetRequest request, bool retry, out SupabaseLog.Call trace)
    {
        bool asUser = request.Auth == NetAuth.User;
        string key = link!.Address?.Key ?? "";
        trace = Begin(request.Channel, retry ? request.Label + " (retry)" : request.Label, request.Method, link.UrlOf(request.Path),
            request.LogBody, asUser ? "user " + UserId : "anon key");
        return link.Send(request,
        [
            "apikey", key,
            "x-client-build", $"{ClientBuild.Number}",
            "x-client-platform", ClientPlatformHeader,
            "Authorization", "Bearer " + (asUser ? AccessToken : key),
            .. request.Headers ?? [],
        ]);
    }

    /// <summary>
    /// The order of the tests matters: the two cases that count as unreachable must return before
    /// ReportReachable. Both come back with code 0, so SendRoutine does not spend a token refresh
    /// on a refused key.
    /// </summary>
    NetResponse Classify(NetRequest request, HttpAnswer answer, SupabaseLog.Call trace)
    {
        bool ok = answer.Status is >= 200 and < 300;
        string text = answer.Text;
        End(trace, ok, answer.Status, text, answer.Error);
        if (answer.Status == 0)
        {
            ReportUnreachable($"{request.Label}: {answer.Error}");
            return new(NetOutcome.Offline, 0, answer.Error);
        }
        if (answer.Status == 401 && text.Contains(KeyRefusedError))
        {
            // Its host has replaced the key, and only a new address helps.
            ReportUnreachable($"{request.Label}: the server no longer takes this address's key");
            return new(NetOutcome.Offline, 0, KeyRefusedError);
        }
        // Even a 500 proves that the server answered, so failures count as reachable from here on.
        ReportReachable();
        if (ok) return new(NetOutcome.Ok, answer.Status, text, answer.Body);

        ObeySwitches(request, answer.Status, text);
        return new(answer.Status switch
        {
            401 or 403 => NetOutcome.Unauthorized,
            UpdateRequiredCode => NetOutcome.UpdateRequired,
            _ => OutcomeOfRefusal(answer.Status),
        }, answer.Status, text);
    }

    /// <summary>
    /// Timeouts, throttling and server faults are kept apart from a flat no: 429 gives ServerError,
    /// 404 gives Rejected. A redirect such as 304 also ends up as Rejected, since success means 200
    /// to 299.
    /// </summary>
    static NetOutcome OutcomeOfRefusal(int status) => status is 408 or 429 or >= 500 ? NetOutcome.ServerError : NetOutcome.Rejected;

    /// <summary>
    /// A 426 is obeyed on every path, a 503 on the switched APIs alone. Maintenance closes all
    /// features at once; feature_off sets no switch here and just has the gate refresh. A 503 with
    /// neither code changes nothing.
    /// </summary>
    static void ObeySwitches(NetRequest request, int status, string text)
    {
        if (status == UpdateRequiredCode)
        {
            Decide(request.Channel, $"{request.Label} refused: this build is below the server's online floor.",
                "HTTP 426 client_too_old. Online calls pause until a store update; offline play is untouched.");
            OnlineStatus.SetUpdateRequired(true);
        }
        if (status != ServiceClosedCode || !IsSwitchedApi(request.Path)) return;
        if (text.Contains(MaintenanceCodeField)) OnlineStatus.SetServiceSwitches(true, OnlineStatus.FeaturesOffMask);
        if (text.Contains(MaintenanceCodeField) || text.Contains(FeatureOffCodeField)) ClientUpdateGate.Refresh();
    }
}

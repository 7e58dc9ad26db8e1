using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// Results of every kind go through one function of the server, as a batch of one.
public sealed partial class SupabaseBootstrap
{
    const string ResultsStart = "\"results\":[";

    /// <summary>On success the response's text is the procedure's own reply.</summary>
    public IEnumerator SubmitRoutine(string rpc, string argsJson, Action<NetResponse> onComplete, string? channel = null)
    {
        string batch = $$"""[{"rpc":{{EscapeJsonString(rpc)}},"args":{{argsJson}}}]""";
        return Send(new NetRequest
        {
            Channel = channel ?? Rpc,
            Label = rpc + " via submit-result",
            Path = "/functions/v1/submit-result",
            Json = WireJson.Write(new SubmitGatewayBody { batch_json = batch }),
            LogBody = batch,
            TimeoutSeconds = NetRequest.TransferTimeoutSeconds,
        }, response => onComplete(UnwrapSubmission(response)));
    }

    public static NetResponse UnwrapSubmission(NetResponse response)
    {
        // A refusal of the whole call says nothing about the result, which must therefore stay queued.
        if (response is { Outcome: NetOutcome.Rejected } or { Outcome: NetOutcome.Unauthorized, Code: 403 })
            return new(NetOutcome.ServerError, response.Code, "submit_gateway_refused");
        if (!response.Ok) return response;

        int start = response.Text.IndexOf(ResultsStart, StringComparison.Ordinal), end = response.Text.LastIndexOf(']');
        if (start < 0 || end < start) return new(NetOutcome.ServerError, response.Code, "submit_gateway_bad_reply");
        string item = response.Text[(start + ResultsStart.Length)..end].Trim();
        if (!item.StartsWith("{\"submit_error\":", StringComparison.Ordinal)) return new(NetOutcome.Ok, response.Code, item);

        var error = WireJson.ReadOrDefault<SubmitGatewayItemError>(item);
        int status = error?.status > 0 ? error.status : 400;
        return new(OutcomeOfRefusal(status), status, WireJson.Write(new { message = error?.submit_error ?? "submit_failed" }));
    }

    public static bool ReplyAccepted(string text) => text?.Trim() switch
    {
        null or "" or ['f' or 'F', ..] => false,
        ['{', ..] => WireJson.ReadOrDefault<SubmitReply>(text)?.accepted == true,
        _ => true,
    };

    /// <summary>The result itself was refused as too old. While the whole build is held back, results wait for the update.</summary>
    public static bool IsClientTooOld(NetResponse response) =>
        response.Outcome != NetOutcome.UpdateRequired && response.Mentions(ClientTooOldError);
}

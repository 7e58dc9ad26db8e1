namespace Vantor.Online;

// The values with which a server's host tunes the game.
public sealed partial class SupabaseBootstrap
{
    sealed record RemoteValues(Dictionary<string, string> values);

    /// <summary>The task fails when the server gave none, so that the saved values stand.</summary>
    public Task<IReadOnlyDictionary<string, string>> FetchRemoteValues()
    {
        var answer = new TaskCompletionSource<IReadOnlyDictionary<string, string>>();
        var request = NetRequest.Rpc("get_remote_config", channel: SupabaseLog.Net);
        (request.Auth, request.AllowWhenOutdated) = (NetAuth.Anon, true);
        StartRoutine(Send(request, response =>
        {
            if (ReplyOf<RemoteValues>(response)?.values is { } values) answer.SetResult(values);
            else answer.SetException(new IOException($"{response.Outcome}"));
        }));
        return answer.Task;
    }
}

namespace Vantor.Online;

/// <summary>Chooses the server from the command line and brings the online side to life.</summary>
public static class OnlineStartup
{
    static ServerLink? chosen;

    static OnlineStartup() => GameLoop.Resetting += () => chosen = null;

    /// <summary>"--server ADDRESS|private|none". Without this call, as in tools and tests, the game stays offline.</summary>
    public static void Choose(Arguments arguments)
    {
        // The JSON reader learns its shapes on another thread while the window opens.
        Task.Run(() => (WireJson.Read<ClientConfig>("{}"), WireJson.Read<AccountSnapshot>("{}"), WireJson.Read<FriendsSnapshot>("{}")));
        InviteLinks.LaunchUrl = arguments.Words.FirstOrDefault();
        chosen = arguments.Get<string?>("server", null) switch
        {
            "none" => null,
            null when arguments.Has("drive") => null,
            null when !ServerScope.IsPrivate => ServerLink.ToRemembered(),
            null or ServerScope.Private =>
                ServerLink.To(new PrivateServer(PrivateServer.Program, Path.Combine(Folders.Persistent, "Server"))),
            var text => ServerLink.To(ServerAddress.Parse(text) ?? throw new UsageException(
                "--server expects private, none, or the whole address that ./serve printed, in quotes.")),
        };
    }

    public static void Install()
    {
        RemoteTuning.Source = SupabaseBootstrap.Create(chosen).FetchRemoteValues;
        if (chosen != null) MainThread.Post(RemoteTuning.FetchForNextLaunch);
        InviteLinks.Install();
        ClientUpdateGate.Install();
        FriendsCoordinator.Install();
    }
}

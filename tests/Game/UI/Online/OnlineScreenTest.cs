using Vantor.Online;
using Vantor.Tests.Online;

namespace Vantor.Tests.UI.Online;

/// <summary>
/// The real game's screens on the real server. With VANTOR_PICTURES=FOLDER the tests also leave pictures of what they see, in a usual
/// window and at full size.
/// </summary>
public abstract class OnlineScreenTest : OnlineTest
{
    static readonly string Album = global::System.Environment.GetEnvironmentVariable("VANTOR_PICTURES");
    static readonly (string Mark, Int2 Size)[] Sizes = [("", new(486, 972)), ("-full", new(1080, 2160))];

    protected ScriptedPlayer Player { get; set; }

    /// <summary>Boots the game on the test's server, and waits until it is online and has nothing to deliver.</summary>
    protected ScriptedPlayer Open(string commandLine)
    {
        string[] words = $"{commandLine} --save mid --server {Server.Address.Text}".Split(' ');
        Player = ScriptedPlayer.Begin(new Arguments(words));
        OnlineClock.Source = Server;
        Client.Link.Interceptor = Line.NewHandler();
        return Player.Settle().WaitUntil(() => OnlineStatus.IsOnline && !Client.IsSyncing, "the server").Wait(0.5f);
    }

    /// <summary>Stops the server, and lets the game find out by a call of its own: any other may have been answered just before.</summary>
    protected void LoseServer()
    {
        Server.Stop();
        Client.SetFriendRequests(true, null);
        Player.WaitUntil(() => !OnlineStatus.MayAsk, "the loss of the server");
    }

    protected void Snap(string name)
    {
        if (Album == null) return;
        Int2 usual = Screen.Size;
        foreach ((string mark, Int2 size) in Sizes)
        {
            Screen.Size = size;
            Player.Wait(1f).SavePicture(Path.Combine(Album, name + mark + ".png"));
        }
        Screen.Size = usual;
        Player.Frame();
    }
}

using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.Tests.Online;

/// <summary>Two players and the relay: one taps through the game, the other is a <see cref="Rival"/>.</summary>
public abstract class DuelTest : OnlineTest
{
    protected static string Pictures { get; } = global::System.Environment.GetEnvironmentVariable("DUEL_PICTURES");

    // Both ends and the relay share this process: if the computer halts it, nobody has left. Set before the server starts.
    readonly int usualSilence = AllowSilence(TimeSpan.FromHours(1));

    protected ScriptedPlayer Player { get; private set; }
    protected Rival Rival { get; set; }
    protected static MultiplayerRaceController Race => MultiplayerRaceController.Instance;

    // The rival lives on while the player taps and waits.
    protected DuelTest() => GameLoop.FrameStarting += PollRival;

    public override void Dispose()
    {
        GameLoop.FrameStarting -= PollRival;
        SeatLink.LongestSilenceMs = usualSilence;
        Rival?.Dispose();
        base.Dispose();
    }

    protected void HostALobby()
    {
        OpenMenus();
        OnlineMultiplayerPopup.ShowHost();
        Player.Settle();
        Picture("host");
        Player.CheckScreen().Tap("CODE ONLY").WaitFor<OnlineLobbyScreenView>();
        Until(() => Player.Sees("WAITING FOR OPPONENT"));
        Picture("alone");
        Player.CheckScreen();

        Rival = Rival.Join(Caller.SignUp(Server, "Bob"), MultiplayerSessionService.Instance.JoinCode);
        Until(() => Rival.Phase == MultiplayerPhase.Lobby);
        Assert.True(Player.Sees("WAITING FOR OPPONENT"));
        Rival.Introduce("Citizen");
        Until(() => Player.Sees("BOB#") && Rival.Looks.Count == 2);
        Assert.Equal((LocalPlayerProfile.Handle, "Bob"), (Rival.Players[0].DisplayName, DriverHandle.NameOf(Rival.Players[1].DisplayName)));
        Player.Wait(1f);
        Picture("both");
        Player.CheckScreen();
    }

    protected void JoinALobby()
    {
        OpenMenus();
        Rival = Rival.Host(Caller.SignUp(Server, "Bob"));
        OnlineMultiplayerPopup.ShowJoin();
        Player.Settle().Type(Rival.Seat.code).Tap("JOIN");
        Until(() => Player.Sees("THE HOST PICKS") && Race is { Phase: MultiplayerPhase.Lobby });
        // While the popup still fades, it takes the way back for itself.
        Player.Settle();
    }

    protected void OpenMenus()
    {
        Player = ScriptedPlayer.Boot("--screen MainMenu --save mid --open-held");
        // How much a race earns differs from run to run, and nobody here waits for a level-up.
        StorySave.Data.xp = (int)PlayerProgression.XpRequiredForLevel(StoryEconomy.Level);
        Client.Node.DestroyNow();
        // Races are timed by the frames that the test lets pass.
        RaceClock.LocalClock = static () => Time.UnscaledNowExact;
        Connect(Server);
        ClientUpdateGate.InstallNow();
        Until(() => OnlineStatus.IsOnline && LocalPlayerProfile.Tag > 0);
    }

    protected void Until(Func<bool> holds)
    {
        for (var patience = new Patience(TimeSpan.FromSeconds(90)); !holds(); Thread.Sleep(2))
        {
            Assert.False(patience.IsOver, $"Waited in vain, showing: {string.Join(" | ", Player.Texts)}");
            Player.Frame();
        }
    }

    protected void Picture(string name)
    {
        if (Pictures != null) Player.SavePicture(Path.Combine(Pictures, name + ".png"));
    }

    static int AllowSilence(TimeSpan time)
    {
        int usual = SeatLink.LongestSilenceMs;
        SeatLink.LongestSilenceMs = (int)time.TotalMilliseconds;
        return usual;
    }

    void PollRival() => Rival?.Poll();
}

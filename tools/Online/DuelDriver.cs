/*
 * Plays one side of the duel that DuelCommand starts, as host or guest by its name. Run puts a
 * LossyLink before the relay, connects to the server whose address arrives on standard input, goes
 * through Host or Join into a shared lobby, and then lets Drive see the race through. On the way
 * Note gathers positions in two buffers, which are written out after the verdict for DuelCommand
 * to compare. Standard output carries the join code and the verdict to the parent, which reads
 * them by their place, so further lines there would upset it.
 */
using System.Text;
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Race;
using Vantor.UI.Online;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>One of the two games of a duel: it goes through the menus as a player would, and notes what it drove and saw.</summary>
public sealed class DuelDriver(Arguments arguments)
{
    const float CutAfterSeconds = 10f, QuickSeconds = 22f, LastMetres = 150f, SettledAfterSeconds = 2f, PictureAfterSeconds = 9f;
    const int StripFrames = 24;
    const float StripInterval = 0.1f;

    readonly string name = arguments.Get("as", ""), notes = arguments.Get("notes", ""), pictures = arguments.Get<string>("pictures", null);
    readonly StringBuilder own = new(), other = new();
    ScriptedPlayer player;
    LossyLink link;

    /// <summary>
    /// The name alone settles the role, and with it the lane, the car and who cuts the link.
    /// </summary>
    bool IsHost => name == "Ann";

    static MultiplayerRaceController Race => MultiplayerRaceController.Instance;

    public int Run()
    {
        Log.ConsoleLevel = LogLevel.Warning;
        var faults = new NetworkFaults(arguments.Get("delay", 60f) / 1000f, arguments.Get("jitter", 25f) / 1000f, arguments.Get("loss", 10f) / 100f);
        // Has to be set before a session is opened. The link exists only once this has been
        // called, so Drive may use it but nothing earlier. The seed is 3 + 65 = 68 for Ann and 3 +
        // 66 = 69 for Bob, so the two lose different datagrams.
        MultiplayerManager.Detour = relay => (link = new LossyLink(relay, faults, seed: name.Length + name[0])).EndPoint;
        string address = Console.ReadLine();
        player = ScriptedPlayer.Boot("--screen MainMenu --save mid --open-held");
        player.KeepsPace = true;
        // Booting has already made a connection of its own; it must go before one to the scratch
        // server takes its place.
        SupabaseBootstrap.Instance.Node.DestroyNow();
        SupabaseBootstrap.Create(ServerLink.To(ServerAddress.Parse(address)));
        ClientUpdateGate.InstallNow();
        LocalPlayerProfile.TrySetDisplayName(name, out _);
        if (!IsHost) SelectionState.SelectedCar = ContentRegistry.GetCarById("Gazelle");
        player.WaitUntil(() => OnlineStatus.IsOnline && LocalPlayerProfile.Tag > 0, "the server");

        if (IsHost) Host();
        else Join();
        Drive();
        // The verdict has to open the line, for DuelCommand judges by its first letters.
        Console.WriteLine($"{OnlineRaceRecord.Verdict}, own {OnlineRaceRecord.LocalResult} {OnlineRaceRecord.LocalTime:F3}, "
            + $"rival {OnlineRaceRecord.OpponentResult} {OnlineRaceRecord.OpponentTime:F3}");
        Picture("result");
        File.WriteAllText(notes + ".own", $"{own}");
        File.WriteAllText(notes + ".other", $"{other}");
        // The other may still wait for this one's word.
        player.Wait(3f);
        return 0;
    }

    void Host()
    {
        OnlineMultiplayerPopup.ShowHost();
        player.Settle().Tap("CODE ONLY").WaitFor<OnlineLobbyScreenView>();
        player.WaitUntil(() => player.Sees("WAITING FOR OPPONENT"), "the lobby");
        Picture("waiting");
        Console.WriteLine(MultiplayerSessionService.Instance.JoinCode);
        // A player may be listed before the name has arrived, so both are waited for.
        player.WaitUntil(() => Race.Players.Count == 2 && Race.Players[1].DisplayName.Length > 0, "the guest", 60f).Wait(2f);
        Picture("lobby");
        player.TapNow("startButton");
    }

    void Join()
    {
        string code = Console.ReadLine();
        OnlineMultiplayerPopup.ShowJoin();
        player.Settle().Tap("inputField").Type(code).Tap("JOIN").WaitFor<OnlineLobbyScreenView>();
        player.WaitUntil(() => player.Sees("THE HOST PICKS"), "the host").Wait(1f);
        Picture("lobby");
    }

    void Drive()
    {
        player.WaitUntil(() => Race.Phase == MultiplayerPhase.Countdown, "the countdown", 90f);
        // The first picture compiles shaders for some seconds, in which this game would stand still.
        Picture("countdown");
        player.WaitUntil(() => GameManager.Instance.CurrentState == GameState.Racing, "the start");
        CarController_V2 car = GameManager.Instance.PlayerCar;
        car.Node.Add(new SimpleDriver { cornerBias = IsHost ? 0f : 0.5f, lane = IsHost ? -1.6f : 1.6f });
        double start = Race.Clock.Now;
        (long up, long down) = (link.BytesUp, link.BytesDown);
        // Each flag begins as done when its step was not asked for, so the loop takes either step
        // once at most.
        bool placed = !arguments.Has("quick"), pictured = pictures == null;
        float gap = arguments.Get("gap", 0f);
        while (GameManager.Instance.CurrentState == GameState.Racing)
        {
            player.Frame();
            double raced = Race.Clock.Now - start;
            // Only the guest cuts, and nothing joins the link again.
            if (!IsHost && arguments.Has("cut") && raced > CutAfterSeconds) link.IsCut = true;
            // With a gap of 5 the link is silent from 10 s to 15 s; with the default of 0 the span
            // is empty.
            link.IsSilent = raced > CutAfterSeconds && raced < CutAfterSeconds + gap;
            if (!pictured && raced > PictureAfterSeconds + gap)
            {
                pictured = true;
                // With a gap of 5 the strip comes at 14 s, still within the silence, which is
                // therefore lifted first.
                link.IsSilent = false;
                Png.Write(Path.Combine(pictures, $"{name}-race.png"), player.Strip(StripFrames, StripInterval));
            }
            if (!placed && raced > QuickSeconds)
            {
                placed = true;
                RaceEnd(car);
            }
            // The first two seconds and the finish presentation are kept out of the comparison.
            if (raced > SettledAfterSeconds && !GameManager.Instance.FinishPresentationActive) Note(car);
        }
        double seconds = Race.Clock.Now - start;
        // Upward rate first, then downward, averaged over the race alone since earlier traffic is
        // subtracted. LossyLink counts a datagram before it may drop it, so lost ones are
        // included.
        File.WriteAllText(notes + ".rates", FormattableString.Invariant($"{(link.BytesUp - up) / seconds:F0} {(link.BytesDown - down) / seconds:F0}"));
        player.WaitFor<PostRaceScreenView>();
        player.WaitUntil(() => OnlineRaceRecord.IsFinal, "the verdict", 60f);
    }

    /// <summary>Spares the road between, for a race that only has to end.</summary>
    static void RaceEnd(CarController_V2 car) =>
        car.TeleportToDistance(GameManager.Instance.Track.RaceEndDistance - LastMetres, car.ActualSpeed, car.LateralOffset);

    void Note(CarController_V2 car)
    {
        Write(own, car.Node.Position);
        // While the rival is stale or not running nothing is written, which leaves pauses in the
        // file that Compare has to allow for.
        if (Race.RemoteProxy is { IsStale: false, IsRunning: true } rival) Write(other, rival.Node.Position);
    }

    static void Write(StringBuilder to, Vector3 place) =>
        to.Append(FormattableString.Invariant($"{Race.Clock.Now:F4} {place.X:F3} {place.Y:F3} {place.Z:F3} {Time.UnscaledFrame:F4}\n"));

    void Picture(string what)
    {
        if (pictures == null) return;
        Directory.CreateDirectory(pictures);
        player.SavePicture(Path.Combine(pictures, $"{name}-{what}.png"));
    }
}

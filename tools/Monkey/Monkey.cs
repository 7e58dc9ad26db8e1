using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>Taps, drags, types, drives, looks away and restarts at random. The same seed does the same things.</summary>
public sealed class Monkey(string save, bool openHeld, int seed)
{
    // After so many tries on one screen it would rather see another. After so many more it goes back as far as it takes.
    const int Bored = 30, LongestStay = 200, DeepestView = 12, LongestScene = 120;

    const int ActionsADay = 250, MostLetters = 30;

    static readonly Key[] keys =
        [Key.Escape, Key.Enter, Key.Space, Key.Left, Key.Right, Key.Up, Key.Down, Key.A, Key.D, Key.W, Key.V, Key.LeftShift, Key.Tab, Key.Backspace];
    static readonly PadButton[] buttons = [PadButton.South, PadButton.East, PadButton.North, PadButton.Start, PadButton.RightShoulder, PadButton.Left, PadButton.Right];
    static readonly Int2[] sizes = [new(540, 1080), new(486, 972), new(540, 960), new(480, 1120)];
    static readonly string[] words = ["mika", "Rin_7", "", "Ö", "<b>x</b>", "ドライバー", "a very long name that nobody could ever read", "7"];

    // A visit is always paid to some car, so it begins in the shop, and a replay shows a race.
    static readonly Type[] places =
        [.. MenuClasses.Screens.Where(screen => screen != MenuNavigator.CarVisit && screen != MenuNavigator.Replay && !screen.Name.StartsWith("Sample"))];

    readonly Random random = new(seed);
    readonly Queue<string> deeds = new();
    readonly HashSet<string> known = [];
    readonly Dictionary<string, int> tapped = [];
    ScriptedPlayer player;
    Type lastScreen;
    int stay;

    public Action<string> Report { get; init; } = static _ => { };
    public bool Tells { get; init; }
    public int Faults { get; private set; }
    public SortedSet<string> Screens { get; } = [];

    string start;

    public void Play(int actions)
    {
        using var log = new LogCapture();
        Chance.Seed(seed);
        ScriptedPlayer.Boot();
        Leave();
        var fresh = StaticState.Read();
        for (int i = 0; i < actions; i++)
        {
            try
            {
                if (i % ActionsADay == 0 || player == null) Boot(firstTime: i == 0);
                (string name, Action act) = Choose();
                Remember($"{i} {player.CurrentScreen?.Name}: {name}");
                act();
                CheckTheWayOut();
                if (StoryEconomy.Cash < 0 || ClubEconomy.Gold < 0) throw new PlayException($"There are {StoryEconomy.Cash} Silver and {ClubEconomy.Gold} Gold");
            }
            catch (Exception exception) when (exception is not UsageException)
            {
                // Whatever it is, the report names it and the play goes on from a fresh start.
                Blame(exception is PlayException ? exception.Message : exception.ToString());
                player = null;
            }
            foreach (string error in log.Errors) Blame(error);
            log.Forget(static _ => true);
        }
        Leave();
        Chance.Seed(null);
        foreach ((string name, string value) in StaticState.Read())
            if (fresh.TryGetValue(name, out string before) && before != value) Blame($"A reset forgets {name}: {before} has become {value}");

        static void Leave()
        {
            Application.ShutDown();
            GameLoop.Reset();
        }
    }

    /// <summary>The first day begins at the title, others on any screen; a new player knows no other.</summary>
    void Boot(bool firstTime)
    {
        if (player != null) Application.ShutDown();
        start = $"--save {save}{(openHeld ? " --open-held" : "")}";
        if (!firstTime && save != PreparedSaves.New) start += " --screen " + Pick(places).Name;
        (player, stay, lastScreen) = (ScriptedPlayer.Boot(start), 0, null);
        player.FrameSeconds = 1f / 30f;
    }

    (string, Action) Choose()
    {
        if (GameManager.Instance is { CurrentState: GameState.Racing, PlayerCar: not null } && random.Next(3) > 0)
            return ("drives", Drive);
        if (Input.WantsText && random.Next(3) == 0 && Pick(words) is var text) return ($"types \"{text}\"", () => TypeOver(text));
        if (stay > Bored && random.Next(3) == 0) return ("goes back", () => player.Press(Key.Escape));
        return random.Next(100) switch
        {
            < 58 when Controls() is { Count: > 0 } controls && Newest(controls) is var control => ($"taps {control.Path}", () => TapCentre(control)),
            < 64 => ("taps somewhere", () => player.TapAt(Anywhere())),
            < 72 => ("drags", Drag),
            < 75 => ("turns the wheel", Wheel),
            < 85 when Pick(keys) is var key => ($"presses {key}", () => player.Press(key)),
            < 89 when Pick(buttons) is var button => ($"presses the pad's {button}", () => player.Press(button)),
            < 92 => ("looks away", LookAway),
            < 93 => ("changes the window", () => Screen.Size = Pick(sizes)),
            94 when random.Next(8) == 0 => ("restarts", Restart),
            95 or 96 => ("watches", Watch),
            _ => ("waits", () => player.Wait(random.NextSingle() * 3f)),
        };
    }

    // Only what a finger would reach: whatever lies on top at its centre.
    List<Node> Controls() => [.. Sight.Frontmost()
        .Select(seen => Pointers.FindHandler<IPointerHandler>(seen.Graphic.Node)).OfType<Node>().Distinct()
        .Where(node => node.Rect() is { } rect && new Rect(Vector2.Zero, Screen.Size).Contains(rect.ScreenRect.Center))];

    // Of a few at random the one that it knows least, or it would spend its life in the shops, which have the most to tap.
    Node Newest(List<Node> controls) =>
        new[] { Pick(controls), Pick(controls), Pick(controls) }.MinBy(control => tapped.GetValueOrDefault(control.Path));

    void TapCentre(Node control)
    {
        tapped[control.Path] = tapped.GetValueOrDefault(control.Path) + 1;
        player.TapAt(control.Rect().ScreenRect.Center);
        // A scene that waits for a tap never comes to rest.
        for (float waited = 0f; random.Next(3) > 0 && !player.IsSettled && waited < 3f; waited += 0.5f) player.Wait(0.5f);
    }

    void Drag()
    {
        Vector2 from = Anywhere(), to = Anywhere();
        player.Touch(PointerAction.Down, from);
        for (int i = 1; i <= 6; i++) player.Touch(PointerAction.Move, Vector2.Lerp(from, to, i / 6f));
        player.Touch(random.Next(8) == 0 ? PointerAction.Cancel : PointerAction.Up, to);
    }

    // What was there before goes first, or no name would ever be short enough.
    void TypeOver(string text)
    {
        for (int i = random.Next(2) * MostLetters; i > 0; i--) Input.SendKey(Key.Backspace, down: true);
        Input.SendKey(Key.Backspace, down: false);
        player.Frame().Type(text);
    }

    void Wheel()
    {
        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Wheel, Anywhere(), new Vector2(0f, random.Next(-3, 4))));
        player.Frame();
    }

    void Drive()
    {
        var hands = new Hands(player, Pick([InputDevice.Pointer, InputDevice.Keys, InputDevice.Gamepad]))
        {
            Slide = random.NextSingle(),
            Blunder = random.Next(4) == 0 ? random.NextSingle() * 2f - 1f : null,
        };
        for (int frames = random.Next(30, 300); frames > 0 && GameManager.Instance is { CurrentState: GameState.Racing, PlayerCar: not null }; frames--)
            hands.Drive();
        hands.LetGo();
    }

    // Most frames are not drawn, so whatever fails only while it is seen gets its chance here.
    void Watch()
    {
        player.Draws = true;
        player.Wait(0.1f);
        player.Draws = false;
    }

    void Restart()
    {
        var before = Playthrough.Purse;
        player.Restart(openHeld ? "--open-held" : "");
        if (before != Playthrough.Purse) throw new PlayException($"A restart turned {before} into {Playthrough.Purse}");
    }

    void LookAway()
    {
        Application.SetFocused(false);
        player.Wait(random.NextSingle());
        if (random.Next(2) == 0)
        {
            Application.SetPaused(true);
            Application.SetPaused(false);
        }
        Application.SetFocused(true);
    }

    void CheckTheWayOut()
    {
        Type screen = player.CurrentScreen;
        if (screen != null) Screens.Add(screen.Name);
        bool racing = GameManager.Instance is { CurrentState: GameState.Racing };
        stay = screen == lastScreen && !racing ? stay + 1 : 0;
        lastScreen = screen;
        if (stay <= LongestStay) return;
        for (int backs = 0; backs < DeepestView && player.CurrentScreen == screen; backs++) player.Back();
        // A long scene before a race is left by hearing it out.
        for (int lines = 0; lines < LongestScene && IsStuck(); lines++) player.Press(Key.Enter).Wait(0.5f);
        if (IsStuck()) throw player.Failure($"No way out was found in {LongestStay} tries");

        bool IsStuck() => player.CurrentScreen == screen && GameManager.Instance is not { CurrentState: GameState.Racing };
    }

    void Remember(string deed)
    {
        if (Tells) Report(deed);
        deeds.Enqueue(deed);
        if (deeds.Count > 12) deeds.Dequeue();
    }

    void Blame(string fault)
    {
        // One fault shows itself again and again; its first line tells it apart.
        if (!known.Add(fault.Split('\n')[0])) return;
        Faults++;
        Report($"FAULT with {start}, seed {seed}:\n{fault}\nafter\n  {string.Join("\n  ", deeds)}\n");
    }

    Vector2 Anywhere() => new Vector2(random.NextSingle(), random.NextSingle()) * (Vector2)Screen.Size;

    T Pick<T>(IReadOnlyList<T> choices) => choices[random.Next(choices.Count)];
}

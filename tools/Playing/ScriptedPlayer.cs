using Vantor.App;
using Vantor.Online;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Animation;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>The player could not do what the script asks.</summary>
public sealed class PlayException(string message) : Exception(message);

/// <summary>Plays the real game without a window, for tests and tools. Unless it is asked for pictures, nothing is drawn.</summary>
public sealed partial class ScriptedPlayer
{
    const float UsualPatience = 20f;

    // Game time runs far ahead of files, workers and the server, so giving up also takes this much real time.
    static readonly TimeSpan RealPatience = TimeSpan.FromSeconds(60);

    const double PacedFrame = 1 / 60.0, LongestPacedFrame = 0.25;

    static int started;

    readonly TimeProvider clock;
    double lastFrameAt;

    ScriptedPlayer(TimeProvider clock) => this.clock = clock;

    public MenuNavigator Navigator => MenuNavigator.Instance;
    public PopupService Popups => PopupService.Instance;
    public Type CurrentScreen => Navigator?.CurrentScreen;

    /// <summary>The length of a frame, in seconds.</summary>
    public float FrameSeconds { get; set; } = Time.Step;

    /// <summary>Draws every frame, for what only happens while it is seen.</summary>
    public bool Draws { get; set; }

    public Tape Tape
    {
        get;
        set => (field, FrameSeconds) = (value, 1f / Tape.FramesPerSecond);
    }

    /// <summary>Lets frames take as long as they cover, for a game that meets another.</summary>
    public bool KeepsPace { get; set; }

    /// <summary>True while no screen, popup or cover is on its way.</summary>
    public bool IsSettled => !BootHandoff.Active && !StartupSceneGate.IsBooting && Popups is not { IsMoving: true }
        && Navigator is null or { IsBusy: false, Host.AnyCoverShown: false } && !BackButton.AnyTransitionPlaying
        && !SideButtonSlide.AnyAnimating && !ShownFade.AnyLeaving;

    /// <summary>Starts the game in an empty data folder below the present one, and waits for its first screen.</summary>
    /// <param name="commandLine">As for "./play": "--screen Garage --save mid --open-held".</param>
    public static ScriptedPlayer Boot(string commandLine = "") => Boot(Parse(commandLine));

    public static ScriptedPlayer Boot(Arguments arguments) => Begin(arguments).Settle();

    /// <summary>As <see cref="Boot(Arguments)"/>, but it returns before the first frame.</summary>
    /// <param name="clock">The device's, also after a restart. Without one, every run finds the same goods in the shops.</param>
    public static ScriptedPlayer Begin(Arguments arguments, TimeProvider clock = null)
    {
        var player = new ScriptedPlayer(clock ?? new StillClock());
        player.Reset();
        Folders.Persistent = Path.Combine(Folders.Persistent, $"play{++started}");
        Start(arguments);
        return player;
    }

    /// <summary>Quits and starts again on the same data, as a player does the next day.</summary>
    public ScriptedPlayer Restart(string commandLine = "")
    {
        Application.ShutDown();
        Reset();
        Start(Parse(commandLine));
        return Settle();
    }

    void Reset()
    {
        GameLoop.Reset();
        BoosterClock.Restart(clock);
    }

    public T View<T>() where T : ScreenController =>
        Navigator?.CurrentView as T ?? throw Failure($"{typeof(T).Name} is not the current screen");

    public ScriptedPlayer Frame()
    {
        if (KeepsPace) WaitForNextFrame();
        if (Tape != null) Tape.Add(Pictures.Capture(FrameSeconds));
        else if (Draws) Pictures.DrawFrame(FrameSeconds);
        else GameLoop.Advance(FrameSeconds);
        return this;
    }

    public ScriptedPlayer Wait(float seconds)
    {
        for (int frames = (int)MathF.Round(seconds / FrameSeconds); frames > 0; frames--) Frame();
        return this;
    }

    void WaitForNextFrame()
    {
        double sinceLast = Time.Real - lastFrameAt;
        if (sinceLast < PacedFrame) Thread.Sleep(TimeSpan.FromSeconds(PacedFrame - sinceLast));
        FrameSeconds = (float)Math.Min(Time.Real - lastFrameAt, LongestPacedFrame);
        lastFrameAt = Time.Real;
    }

    /// <param name="what">Completes "waited in vain for …".</param>
    public ScriptedPlayer WaitUntil(Func<bool> holds, string what, float seconds = UsualPatience)
    {
        for (float waited = 0f; !holds() && waited < seconds; waited += FrameSeconds) Frame();
        for (var patience = new Patience(RealPatience); !holds(); Frame())
        {
            if (patience.IsOver) throw Failure($"Waited in vain for {what}");
            Thread.Sleep(TimeSpan.FromSeconds(FrameSeconds));
        }
        return this;
    }

    public ScriptedPlayer Settle() => WaitUntil(() => IsSettled, "the screen to come to rest");

    /// <summary>Until that screen is current and at rest.</summary>
    public ScriptedPlayer WaitFor(Type screen, float seconds = UsualPatience) =>
        WaitUntil(() => CurrentScreen == screen && IsSettled, screen.Name, seconds);

    public ScriptedPlayer WaitFor<T>(float seconds = UsualPatience) where T : ScreenController => WaitFor(typeof(T), seconds);

    public ScriptedPlayer WaitForText(string text, float seconds = UsualPatience) => WaitUntil(() => Sees(text), $"\"{text}\"", seconds);

    /// <summary>Waits for the start, and lets the game's own driver race to the finish, or for so many seconds.</summary>
    /// <param name="cornerBias">0 takes corners on grip, 1 in a full slide.</param>
    public ScriptedPlayer Drive(float seconds = 600f, float cornerBias = 0f)
    {
        WaitUntil(() => GameManager.Instance is { CurrentState: GameState.Racing, PlayerCar: not null }, "the race to start");
        SimpleDriver driver = GameManager.Instance.PlayerCar.Node.Add(new SimpleDriver { cornerBias = cornerBias });
        for (float driven = 0f; driven < seconds && IsOnTheRoad; driven += FrameSeconds) Frame();
        driver.OrNull()?.DestroyNow();
        return this;
    }

    // A workshop run shows its results while the race still stands, so that it can be tried again on the spot.
    static bool IsOnTheRoad => GameManager.Instance.CurrentState == GameState.Racing && PartsRunDirector.Instance is not { HasResult: true };

    /// <summary>What the next frame shows. A few are drawn before it, for whatever settles only while it is seen.</summary>
    public Texture Picture(int leadInFrames = 5)
    {
        for (int i = 0; i < leadInFrames; i++) Pictures.DrawFrame(FrameSeconds);
        return Pictures.Capture(FrameSeconds);
    }

    public ScriptedPlayer SavePicture(string file)
    {
        Png.Write(file, Picture());
        return this;
    }

    /// <summary>Every frame from now on, at the pace of a screen.</summary>
    public ScriptedPlayer Film(string file)
    {
        Tape = new Tape(file);
        return this;
    }

    /// <summary>Frames from now on, some seconds apart, side by side.</summary>
    public Texture Strip(int frames, float every, int columns = 8, Action<float> pass = null)
    {
        var pictures = new List<Texture>();
        while (pictures.Count < frames)
        {
            pictures.Add(Picture(leadInFrames: 0));
            if (pass != null) pass(every - FrameSeconds);
            else Wait(every - FrameSeconds);
        }
        return Pictures.Sheet(pictures, Math.Min(frames, columns));
    }

    /// <summary>Fails if anything in sight is clipped, overlaps, is too small or lacks its picture.</summary>
    public ScriptedPlayer CheckScreen() =>
        ScreenCheck.Run() is { Count: > 0 } faults ? throw Failure(string.Join("\n", faults) + "\n") : this;

    static void Start(Arguments arguments)
    {
        if (arguments.Has("server")) OnlineStartup.Choose(arguments);
        CloudFolder.Choose(arguments);
        GameStartup.Stages.Run(new Launch(arguments).Boot);
        if (!arguments.Has("radio")) RadioCardHider.Install();
    }

    static Arguments Parse(string commandLine) => new(commandLine.Split(' ', StringSplitOptions.RemoveEmptyEntries));

    internal PlayException Failure(string what) =>
        new($"{what} (on {CurrentScreen?.Name ?? "no screen"}, showing: {string.Join(" | ", Texts.Take(40))}).");
}

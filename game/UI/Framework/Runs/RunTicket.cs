namespace Vantor.UI.Framework;

public enum RunKind : byte
{
    Custom, Versus, DailyRace, Ranked, Records, Online, Career, MapEvent, StoryMission, DriftBattle, PartsRun, Endless,
    DrivingTutorial, Debug, Benchmark,
}

/// <summary>Where the player goes when a run ends.</summary>
public enum RunReturn : byte { Origin, PrologueMap, StoryBeat, MainMenu }

/// <summary>Says what kind of run begins, and how it is left.</summary>
/// <param name="Cleanup">Runs first when the run is left.</param>
/// <param name="Origin">The screen to return to; the navigator fills it in when it is left out.</param>
/// <param name="Landing">Takes the place of the way back.</param>
public readonly record struct RunTicket(RunKind Kind, RunReturn Return, Action? Cleanup, Type? Origin, Action? Landing = null)
{
    /// <summary>False only for the default ticket, which stands for no run.</summary>
    public bool Issued { get; } = true;

    public static RunTicket ToOrigin(RunKind kind, Action? cleanup = null) => new(kind, RunReturn.Origin, cleanup, null);

    public static RunTicket ToPrologueMap(RunKind kind, Action? cleanup = null) => new(kind, RunReturn.PrologueMap, cleanup, null);

    public static RunTicket ToStoryBeat(RunKind kind = RunKind.StoryMission) => new(kind, RunReturn.StoryBeat, null, null);

    public static RunTicket ToMainMenu(RunKind kind, Action? cleanup = null) => new(kind, RunReturn.MainMenu, cleanup, null);

    public RunTicket WithOrigin(Type? origin) => this with { Origin = origin };

    public RunTicket WithLanding(Action landing) => this with { Landing = landing };

    public override string ToString() => $"{Kind} -> {Return}";
}

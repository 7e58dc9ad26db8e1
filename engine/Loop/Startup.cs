namespace Vantor.Engine;

/// <summary>What a game does on its way to the first frame: one hand-written list a stage, run in this order.</summary>
public sealed class Startup
{
    public Action[] StaticResets { get; init; } = [];
    public Action[] BeforeSplash { get; init; } = [];
    public Action[] BeforeFirstScene { get; init; } = [];
    public Action[] AfterFirstScene { get; init; } = [];

    /// <summary>A step that throws is logged, and the others still run.</summary>
    public void Run(Action loadFirstScene)
    {
        using var stay = new MainThread.Stay();
        Action[] steps = [.. StaticResets, .. BeforeSplash, .. BeforeFirstScene, loadFirstScene, .. AfterFirstScene];
        foreach (Action step in steps) step.Raise();
    }
}

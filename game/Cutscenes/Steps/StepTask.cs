namespace Vantor.Cutscenes;

/// <summary>A step under way. It waits for its line, then for its delay, begins, and is ticked until it is done.</summary>
abstract class StepTask
{
    public float Delay;
    public int AtLine;

    public bool Begun { get; private set; }

    /// <summary>It could not reach its goal, which fails the scene.</summary>
    public bool Failed { get; protected set; }

    /// <summary>It goes on for as long as others of its group do, and nobody waits for it.</summary>
    public virtual bool IsAside => false;

    public virtual bool CoastsUnderWipe => false;
    public virtual bool FinishesOnSkip => false;

    protected virtual bool IsInstant => false;

    /// <param name="fast">The scene is being skipped.</param>
    public static StepTask Create(CutsceneStep step, bool fast) => step.kind switch
    {
        CutsceneStepKind.Dialogue => new DialogueTask(step),
        CutsceneStepKind.Wait => new WaitTask(step.Seconds),
        CutsceneStepKind.Goto => new GotoTask(step.location),
        CutsceneStepKind.Camera => new CameraTask(step),
        CutsceneStepKind.CarMove => new CarMoveTask(step),
        CutsceneStepKind.MapReveal => new MapRevealTask(fast),
        CutsceneStepKind.Lights => new LightsTask(step),
        CutsceneStepKind.Dim => new DimTask(step, fast),
        CutsceneStepKind.Sound => new SoundTask(step),
        CutsceneStepKind.CarFx => new CarFxTask(step),
        CutsceneStepKind.Freeze => new FreezeTask(step),
        CutsceneStepKind.Music => new MusicTask(step),
        CutsceneStepKind.Overlay => new OverlayTask(step),
        _ => new WaitTask(0f),
    };

    /// <summary>True when it is done, or when the line that it waits for can no longer come.</summary>
    public bool Advance(CutsceneHost host, float dt)
    {
        if (Begun) return Tick(host, dt);
        if (AtLine >= 1 && host.ShownLine < AtLine - 1) return host.BeatDialogueEnded;
        AtLine = 0;
        Delay -= dt;
        if (Delay > 0f) return false;
        Begun = true;
        Begin(host);
        return IsInstant || Tick(host, dt);
    }

    /// <summary>Called when it has begun and is cut short.</summary>
    public virtual void Settle(CutsceneHost host) { }

    public virtual void SkipAhead() => (Delay, AtLine) = (0f, 0);

    protected virtual void Begin(CutsceneHost host) { }

    protected abstract bool Tick(CutsceneHost host, float dt);
}

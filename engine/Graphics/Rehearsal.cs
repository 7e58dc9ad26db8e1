namespace Vantor.Engine;

/// <summary>
/// Each material of a scene is drawn once before anybody sees it, in view or not, so that the driver has its machine code and its textures.
/// That goes on for a while in each drawn frame.
/// </summary>
public sealed class Rehearsal
{
    // A draw that takes so much work has had machine code made for it. What comes from the disk takes half as much at most.
    const double SlowSeconds = 0.03;

    readonly List<Part> parts = [];
    int next, steppedIn = Time.FrameCount - 1;

    internal Rehearsal(
        IEnumerable<Renderer> waiting, IEnumerable<DrawItem> extras, IEnumerable<PipelineState> states, ShaderId[] laterKeywords)
    {
        Waiting = waiting;
        Extras = extras;
        States = states;
        LaterKeywords = laterKeywords;
    }

    /// <summary>Items of one shader variant, or else a described draw; perhaps with one more keyword on.</summary>
    /// <param name="IsToStay">The driver knows it by now, and shall hold it ready for the scene.</param>
    internal readonly record struct Part(DrawItem[] Alike, PipelineState? State, ShaderId? Keyword, bool IsToStay = false);

    /// <summary>False when it is over, and while nobody draws.</summary>
    public bool IsUnderWay => !IsOver && steppedIn >= Time.FrameCount - 1;

    /// <summary>Set while somebody else does a share of what is <see cref="Left"/>.</summary>
    public bool IsHeld { get; set; }

    /// <summary>The scene comes into sight right after this, so the driver shall hold all of it ready.</summary>
    public bool IsSeenNext { get; init; }

    /// <summary>How many parts the driver had not known.</summary>
    public int SlowParts { get; private set; }

    internal IEnumerable<Renderer> Waiting { get; }
    internal IEnumerable<DrawItem> Extras { get; }
    internal IEnumerable<PipelineState> States { get; }
    internal ShaderId[] LaterKeywords { get; }
    internal bool IsNew { get; set; } = true;
    internal bool IsOver { get; private set; }

    public int PartsLeft => parts.Count - next;

    /// <summary>The draws that are still to come, each kind once, the last first. Each takes a while to describe.</summary>
    public IEnumerable<PipelineState> Left()
    {
        using Display.Hold hold = Display.Take();
        foreach (PipelineState state in parts.Skip(next).Reverse().Where(part => !part.IsToStay).SelectMany(Graphics.Describe).Distinct())
            yield return state;
    }

    /// <summary>Lets go of the scene.</summary>
    public void Stop()
    {
        IsOver = true;
        parts.Clear();
    }

    internal void Add(Part part) => parts.Add(part);

    /// <summary>Has all of it compiled, in this order.</summary>
    internal void PrepareAll(Func<Part, bool> prepare) => parts.ForEach(part => prepare(part));

    /// <param name="isReady">Whether the driver has compiled it.</param>
    /// <param name="play">Draws one part, and answers how long the driver worked on its slowest thing.</param>
    internal void Step(double seconds, Func<Part, bool> isReady, Func<Part, double> play)
    {
        // Nobody waits for one that was asked for long ago, and it should not drag on.
        if (!IsUnderWay) seconds = double.PositiveInfinity;
        steppedIn = Time.FrameCount;
        double end = Time.Real + seconds;
        while (!IsHeld && next < parts.Count && Time.Real < end && isReady(parts[next]))
        {
            Part part = parts[next++];
            if (play(part) > SlowSeconds) SlowParts++;
        }
        if (next == parts.Count) Stop();
    }
}

namespace Vantor.Tools;

/// <summary>Where a frame's time goes: the same frame is drawn again and again, and what each shader draws in it several times.</summary>
/// <param name="only">The ends of the shaders' paths; none for all.</param>
public sealed class ShaderCosts(params string[] only)
{
    const int Repeats = 12;

    readonly Dictionary<Shader, Cost> costs = [];

    Cost whole;
    int frames;

    /// <param name="Frame">Milliseconds from start to end; the others are the processor's time.</param>
    readonly record struct Cost(double Frame, double Own, double Shading, double Triangles, double Draws)
    {
        public static Cost operator +(Cost a, Cost b) =>
            new(a.Frame + b.Frame, a.Own + b.Own, a.Shading + b.Shading, a.Triangles + b.Triangles, a.Draws + b.Draws);

        public static Cost operator *(Cost a, double by) => new(a.Frame * by, a.Own * by, a.Shading * by, a.Triangles * by, a.Draws * by);

        public static Cost Least(Cost a, Cost b) =>
            new(Math.Min(a.Frame, b.Frame), Math.Min(a.Own, b.Own), Math.Min(a.Shading, b.Shading), a.Triangles, a.Draws);
    }

    /// <summary>Measures the frame that the game now stands at.</summary>
    public ShaderCosts Add()
    {
        frames++;
        Shader[] shaders = FindDrawn();
        (Cost without, Cost[] with) = (FrameWith(null), Array.ConvertAll(shaders, FrameWith));

        // All in turn, and the best of each, so that other work on the machine counts for little.
        for (int repeat = 1; repeat < Repeats; repeat++)
        {
            without = Cost.Least(without, FrameWith(null));
            for (int i = 0; i < shaders.Length; i++) with[i] = Cost.Least(with[i], FrameWith(shaders[i]));
        }
        whole += without;
        for (int i = 0; i < shaders.Length; i++)
            costs[shaders[i]] = costs.GetValueOrDefault(shaders[i]) + (with[i] + without * -1) * (1.0 / Graphics.TimesDrawnAgain);
        return this;
    }

    /// <summary>The mean of all frames, the dearest shader first.</summary>
    public void Report()
    {
        Report("all", whole);
        foreach ((Shader shader, Cost cost) in costs.Where(entry => entry.Value.Draws > 0).OrderByDescending(entry => entry.Value.Shading))
            Report(shader.AssetPath ?? "(the picture's way to the screen)", cost);
    }

    static Cost FrameWith(Shader drawnAgain)
    {
        Graphics.DrawnAgain = drawnAgain;
        DriverThreads before = DriverThreads.Now;
        double frame = Bench.Milliseconds(static () => Pictures.DrawFrame(0f));
        DriverThreads after = DriverThreads.Now;
        Graphics.DrawnAgain = null;
        return new Cost(frame, after.Own - before.Own, after.Shading - before.Shading, Graphics.Triangles, Graphics.DrawCalls);
    }

    Shader[] FindDrawn()
    {
        HashSet<Shader> drawn = [];
        Graphics.Drawn = (item, _) => drawn.Add(item.Material.Shader);
        Pictures.DrawFrame(0f);
        Graphics.Drawn = null;
        return [.. drawn.Where(shader => only.Length == 0 || only.Any(shader.ToString().EndsWith))];
    }

    void Report(string name, Cost sum)
    {
        Cost cost = sum * (1.0 / frames);
        Console.WriteLine($"{name,-34} {cost.Frame,6:0.00} ms   {cost.Own,5:0.00} of the game's own, {cost.Shading,5:0.00} of all that shade   "
            + $"{cost.Triangles,6:0} triangles, {cost.Draws,5:0.0} draws");
    }
}

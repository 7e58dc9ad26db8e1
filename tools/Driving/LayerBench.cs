using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// Where a frame's time goes: the game is stopped at several places, and each shader is left out in turn.
/// It takes the options of a drive, and --rivals.
/// </summary>
public sealed class LayerBench : IBench
{
    const int Places = 6, Repeats = 7;
    const float SecondsBetweenPlaces = 5f;

    public string Name => "layers";

    /// <summary>Milliseconds, triangles and draws.</summary>
    static Vector3 Frame(Shader leftOut)
    {
        Graphics.LeftOut = leftOut;
        var time = (float)Bench.Milliseconds(static () => Pictures.DrawFrame(0f));
        Graphics.LeftOut = null;
        return new Vector3(time, Graphics.Triangles, Graphics.DrawCalls);
    }

    public void Run(Arguments arguments)
    {
        TestDrive.Open(DriveSetup.From(arguments.Get<string>("stage", null), arguments)).StartAutopilot(cornerBias: 1f);
        Dictionary<Shader, Vector3> costs = Shader.LoadAll().ToDictionary(shader => shader, _ => Vector3.Zero);
        Vector3 whole = Vector3.Zero;
        for (int place = 0; place < Places; place++)
        {
            for (float time = 0f; time < SecondsBetweenPlaces; time += 0.1f) Pictures.DrawFrame(0.1f);
            whole += Enumerable.Range(0, Repeats).Select(_ => Frame(null)).Aggregate(Vector3.Min) / Places;
            foreach (Shader shader in costs.Keys.ToArray()) costs[shader] += CostOf(shader) / Places;
        }
        Bench.Report($"layers: all ({whole.Y:0} triangles, {whole.Z:0} draws)", whole.X, "ms");
        foreach ((Shader shader, Vector3 cost) in costs.Where(entry => entry.Value.Z > 0f).OrderByDescending(entry => entry.Value.X))
            Bench.Report($"layers: {shader.AssetPath["Shaders/".Length..]} ({cost.Y:0}, {cost.Z:0})", cost.X, "ms");
    }

    // With and without in turn, and the best of each, so that other work on the machine counts for little.
    static Vector3 CostOf(Shader shader)
    {
        (Vector3 with, Vector3 without) = (Frame(null), Frame(shader));
        for (int i = 1; i < Repeats && with.Z != without.Z; i++)
            (with, without) = (Vector3.Min(with, Frame(null)), Vector3.Min(without, Frame(shader)));
        return with.Z == without.Z ? Vector3.Zero : with - without;
    }
}

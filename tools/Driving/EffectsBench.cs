using Vantor.Rendering;
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>What each effect adds to one frame of eight cars sliding at night. It is drawn with and without, turn and turn about.</summary>
public sealed class EffectsBench : IBench
{
    const float SecondsToTheBend = 22f;
    const int Rounds = 60;

    public string Name => "effects";

    public void Run(Arguments arguments)
    {
        TestDrive.Open(DriveSetup.From("vuzezad-s1", new Arguments(["--time", "night"])) with { Rivals = 7 })
            .StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(SecondsToTheBend);
        Bench.Report("effects, the whole frame", Bench.Measure(Rounds, static () => Pictures.DrawFrame(seconds: 0f)).Median, "ms");
        Compare("beams", on =>
        {
            VantorHeadlightManager.Mode = on ? VantorHeadlightMode.Custom : VantorHeadlightMode.Off;
            VantorHeadlightManager.SnapLit();
        });
        CompareShader("smoke", "Smoke");
        CompareShader("tyre marks", "Tyre Mark");
        CompareShader("shadows and ground glows", "Ground Projection");
    }

    static void CompareShader(string name, string shader)
    {
        var renderers = Scenes.FindAll<Renderer>().FindAll(renderer => renderer.Material?.Shader.FullName == "Vantor/Effects/" + shader);
        Compare(name, on => renderers.ForEach(renderer => renderer.ForcedOff = !on));
    }

    /// <summary>Neighbouring frames are compared, since whatever else the machine does slows both alike.</summary>
    static void Compare(string name, Action<bool> show)
    {
        double Frame(bool on)
        {
            show(on);
            return Bench.Milliseconds(static () => Pictures.DrawFrame(seconds: 0f));
        }

        double[] added = [.. Enumerable.Range(0, Rounds).Select(_ => -Frame(on: false) + Frame(on: true)).Order()];
        Bench.Report($"effects, {name}", added[Rounds / 2], "ms");
    }
}

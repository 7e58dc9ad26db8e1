using Vantor.Lighting;
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>What each effect adds to one frame of eight cars sliding at night. It is drawn with and without, turn and turn about.</summary>
public sealed class EffectsBench : IBench
{
    const float SecondsToTheBend = 22f;
    const int Rounds = 80;

    public string Name => "effects";

    public void Run(Arguments arguments)
    {
        Convoy.Start(FreeDrive.Open(DriveSetup.From("vuzezad-s1", new Arguments(["--time", "night"]))), rivalCount: 7, cornerBias: 1f);
        GameLoop.AdvanceFor(SecondsToTheBend);
        Time.Scale = 0f;
        Compare("beams", on =>
        {
            VantorHeadlightManager.Mode = on ? VantorHeadlightMode.Custom : VantorHeadlightMode.Off;
            VantorHeadlightManager.SnapLit();
        });
        CompareShader("smoke", "Smoke");
        CompareShader("tyre marks", "Tyre Mark");
        CompareShader("shadows and ground glows", "Ground Projection");
        Time.Scale = 1f;
    }

    static void CompareShader(string name, string shader)
    {
        var renderers = Scenes.FindAll<Renderer>().FindAll(renderer => renderer.Material?.Shader.FullName == "Vantor/Effects/" + shader);
        Compare(name, on => renderers.ForEach(renderer => renderer.ForcedOff = !on));
    }

    /// <summary>The quickest frames are compared: they are those that nothing else on the machine disturbed.</summary>
    static void Compare(string name, Action<bool> show)
    {
        double Frame(bool on)
        {
            show(on);
            return Bench.Milliseconds(static () => Pictures.DrawFrame());
        }

        (double Without, double With)[] rounds = [.. Enumerable.Range(0, Rounds).Select(_ => (Frame(false), Frame(true)))];
        Bench.Report($"effects, {name}", rounds.Min(round => round.With) - rounds.Min(round => round.Without), "ms");
    }
}

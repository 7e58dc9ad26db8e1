/*
 * Measures the cost of visual effects in milliseconds by switching them on and off in a running
 * race. Run drives to a bend, times the whole frame, and then lets Compare time pairs of frames
 * with and without each effect. CompareShader and CompareDrawing only choose which renderers
 * Compare hides. MeasureWork comes last and times the game loop instead of the drawing, with the
 * effects' components enabled and disabled by turns.
 */
using Vantor.Car.Effects;
using Vantor.Rendering;
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// What each effect adds to one frame of eight cars sliding at night, or with --alone of one in a hairpin by day, in its thickest smoke. It is
/// drawn with and without, turn and turn about.
/// </summary>
public sealed class EffectsBench : IBench
{
    const float SecondsToTheBend = 22f, SecondsToTheHairpin = 12f;
    const int Rounds = 60;

    public string Name => "effects";

    public void Run(Arguments arguments)
    {
        bool alone = arguments.Has("alone");
        DriveSetup setup = alone
            ? DriveSetup.From("akebi-s1", new Arguments(["--time", "day"]))
            : DriveSetup.From("vuzezad-s1", new Arguments(["--time", "night"])) with { Rivals = 7 };
        TestDrive.Open(setup).StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(alone ? SecondsToTheHairpin : SecondsToTheBend);
        // Zero seconds are passed to each drawn frame here and in Compare, so that the frames
        // compared show the same moment of the race.
        Bench.Report("effects, the whole frame", Bench.Measure(Rounds, static () => Pictures.DrawFrame(seconds: 0f)).Median, "ms");
        Compare("beams", on =>
        {
            VantorHeadlightManager.Mode = on ? VantorHeadlightMode.Custom : VantorHeadlightMode.Off;
            // The change of mode has to show at once, since the very next frame is the one that is
            // timed.
            VantorHeadlightManager.SnapLit();
        });
        CompareShader("smoke", "Smoke");
        CompareShader("tyre marks", "Tyre Mark");
        CompareShader("shadows and ground glows", "Ground Projection");
        CompareDrawing("fire, sparks and air", static renderer =>
            renderer.Material?.Shader.FullName is { } shader && (shader.StartsWith("Vantor/Exhaust ") || shader == "Vantor/Effects/Ribbon"));
        CompareDrawing("exhaust smoke", static renderer => renderer.Node.Name.StartsWith("ExhaustSmoke_"));
        MeasureWork();
    }

    static void CompareShader(string name, string shader) =>
        CompareDrawing(name, renderer => renderer.Material?.Shader.FullName == "Vantor/Effects/" + shader);

    static void CompareDrawing(string name, Predicate<Renderer> isMeant)
    {
        // Renderers that are forced off already are left out; otherwise the "on" half of the
        // comparison would bring them into view and leave them there.
        var renderers = Scenes.FindAll<Renderer>().FindAll(renderer => !renderer.ForcedOff && isMeant(renderer));
        Compare(name, on => renderers.ForEach(renderer => renderer.ForcedOff = !on));
    }

    /// <summary>What fire, sparks and air cost in a frame before anything is drawn.</summary>
    static void MeasureWork()
    {
        const int Blocks = 6, BlockFrames = 100;
        var effects = Scenes.FindAll<Component>().FindAll(static part => part is ExhaustController or ExhaustFlameVfx or ExhaustShakeController
            or CarImpactFeedback or WallSparksController_V2 or PositionLightTrailController or BodyWindLinesController or CarWindLinesController);
        double[] medians = new double[Blocks];
        for (int block = 0; block < Blocks; block++)
        {
            // Blocks 0, 2 and 4 run with the effects and 1, 3 and 5 without. The last one leaves
            // them disabled, so a measurement placed after this method would lack them.
            effects.ForEach(part => part.Enabled = block % 2 == 0);
            medians[block] = Bench.Measure(BlockFrames, static () => GameLoop.Advance(1f / 60f)).Median;
        }
        // The lowest median of each kind is taken, as the one least disturbed by other work on the
        // machine.
        double with = medians.Where((_, block) => block % 2 == 0).Min(), without = medians.Where((_, block) => block % 2 == 1).Min();
        Bench.Report("effects, fire, sparks and air, undrawn", with - without, "ms");
    }

    /// <summary>Neighbouring frames are compared, since whatever else the machine does slows both alike.</summary>
    static void Compare(string name, Action<bool> show)
    {
        double Frame(bool on)
        {
            show(on);
            return Bench.Milliseconds(static () => Pictures.DrawFrame(seconds: 0f));
        }

        // The frame without is drawn first and its time subtracted: 9.0 ms without and 9.4 ms with
        // give 0.4. Each pair ends with the effect shown, so the next comparison starts from the
        // full picture.
        double[] added = [.. Enumerable.Range(0, Rounds).Select(_ => -Frame(on: false) + Frame(on: true)).Order()];
        Bench.Report($"effects, {name}", added[Rounds / 2], "ms");
    }
}

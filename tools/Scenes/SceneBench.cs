/*
 * Measures the building of all figures, then boots the game once and times a conversation and a
 * cutscene in it. The parts share that one running game, so each is aborted before the next
 * begins.
 */
using Vantor.Bakery.People;
using Vantor.Cutscenes;
using Vantor.Race;
using Vantor.Story.Dialogue;

namespace Vantor.Tools;

/// <summary>What it costs to draw the people, to open a conversation and to start the most crowded cutscene, and their frames.</summary>
public sealed class SceneBench : IBench
{
    const int Frames = 60;

    public string Name => "scenes";

    public void Run(Arguments arguments)
    {
        Bench.Report("figures, processor time", DrawAllFigures(), "s");
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        // One picture is drawn before any timing, so the first frame's own costs do not fall into
        // the opening of the conversation.
        player.Picture();
        Bench.Report("dialogue, opening", Bench.Milliseconds(() => DialoguePlayer.Play("s1.kit.vurov.grid")), "ms");
        // Lets the conversation get past its opening, so that the frames measured are those of a
        // standing one.
        player.Wait(4f);
        ReportFrames("dialogue");
        DialoguePlayer.Abort();

        var scene = ContentRegistry.GetCutsceneById("s1.final.kaito_battle");
        SceneRehearsal.Begin(player, scene);
        ReportFrames("cutscene");
        // The scene was begun only to reach its place in the race. It is stopped here so that its
        // start alone can be timed below.
        CutsceneRunner.Abort();
        var game = GameManager.Instance;
        Bench.Report("cutscene, start with six extras",
            Bench.Milliseconds(() => CutsceneRunner.Play(scene, null, new RaceCutsceneWorld(game.Track, game.PlayerCar, scene))), "ms");
    }

    static double DrawAllFigures()
    {
        var scratch = Directory.CreateTempSubdirectory("vantor-figures-");
        // Processor time of the whole process, so work spread over threads is added up and waiting
        // for the disk is left out. The results go to a scratch folder, and its removal is not
        // counted.
        TimeSpan before = System.Environment.CpuUsage.TotalTime;
        foreach (string file in Directory.GetFiles(Path.Combine(Folders.Content, "People"), "*.figure"))
            new FigureRecipe().Build(new ContentJob("People/" + Path.GetFileName(file), Folders.Content, scratch.FullName));
        TimeSpan spent = System.Environment.CpuUsage.TotalTime - before;
        scratch.Delete(recursive: true);
        return spent.TotalSeconds;
    }

    static void ReportFrames(string name)
    {
        Timings frames = Bench.Measure(Frames, static () => Pictures.DrawFrame());
        Bench.Report($"{name}, frame", frames.Median, "ms");
        Bench.Report($"{name}, allocated", frames.BytesEach, "B/frame");
    }
}

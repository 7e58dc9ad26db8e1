using Vantor.Cutscenes;
using Vantor.Story.Dialogue;

namespace Vantor.Tools;

/// <summary>
/// A whole cutscene in the real game as a strip: a frame every so often (--every), and in a conversation
/// only at its first line and at those that steps wait for.
/// </summary>
public sealed class CutsceneSubject : IPictureSubject
{
    const int MostFrames = 32, Columns = 8;

    public string Name => "cutscene";
    public string Example => "VurovGrid [--every 1.2] [--save late]";
    public Int2 Size => new(270, 540);

    public Texture Draw(string what, Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        var player = ScriptedPlayer.Boot(arguments.With("screen", "Sample").With("save", arguments.Get("save", "mid")));
        var scene = ContentRegistry.GetCutsceneById(what) ?? throw new ArgumentException($"There is no cutscene {what}.");
        float every = arguments.Get("every", 1.2f), lineEnds = 0f;
        SceneRehearsal.Begin(player, scene);
        DialoguePlayer.DialogueProgressed += WatchLine;
        var frames = new List<Texture>();
        while (CutsceneRunner.IsActive && frames.Count < MostFrames)
        {
            bool reads = DialoguePlayer.IsPlaying && Time.UnscaledNow >= lineEnds;
            if (reads) player.Press(Key.Enter).Wait(0.1f);
            else frames.Add(player.Wait(every).Picture(leadInFrames: 1));
        }
        DialoguePlayer.DialogueProgressed -= WatchLine;
        return Pictures.Sheet(frames, Math.Min(frames.Count, Columns));

        void WatchLine(DialogueDefinition dialogue, int line)
        {
            var beats = scene.Steps.Where(step => step.ResolveLine(dialogue) == line + 1);
            float busy = beats.Select(step => step.Delay + 0.1f).DefaultIfEmpty(line == 0 ? 1f : 0f).Max();
            lineEnds = Time.UnscaledNow + busy + (busy > 0f ? 0.2f : 0f);
        }
    }
}

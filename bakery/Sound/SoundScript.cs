/*
 * Gathers parsed lines into named sounds and checks that they fit together. ReadAll reads the
 * texts in turn into one dictionary through ReadInto and LinesOf, and checks the calls last. A
 * head line opens a sound, and the lines after it belong to that sound until the next head.
 */
namespace Vantor.Bakery.Sound;

/// <summary>A named list of lines. With a loudness it is a clip; without, a recipe that other sounds call.</summary>
public sealed record SoundScript(SoundLine Head, List<SoundLine> Lines)
{
    public string Name => Head.Pitches[0];
    public bool IsClip => Head.Has("lufs");
    public bool Loops => Head.Has("loop");
    public int Takes => (int)Head.Get("takes", 1);

    public string NameOfTake(int take) => Takes > 1 ? $"{Name}_{take}" : Name;

    /// <summary>The sounds of some texts, which may call each other's.</summary>
    public static Dictionary<string, SoundScript> ReadAll(params (string File, string Text)[] texts)
    {
        var sounds = new Dictionary<string, SoundScript>();
        foreach ((string file, string text) in texts) ReadInto(sounds, file, text);
        // Done after all texts are read, so a sound may call one that comes later. Baking relies
        // on this when it looks up a name without a test.
        foreach (SoundLine line in sounds.Values.SelectMany(sound => sound.Lines))
            if (!line.IsLayer && !sounds.ContainsKey(line.Word)) throw line.Fault($"there is no sound '{line.Word}'");
        return sounds;
    }

    static void ReadInto(Dictionary<string, SoundScript> sounds, string file, string text)
    {
        // Starts empty for each text, so lines before its first head fault and do not join the
        // last sound of the text before.
        SoundScript current = null;
        foreach (SoundLine line in LinesOf(file, text))
        {
            if (!line.IsHead) (current ?? throw line.Fault("no sound has begun before this line")).Lines.Add(line);
            else if (!sounds.TryAdd(line.Pitches[0], current = new(line, []))) throw line.Fault($"there is already a '{current.Name}'");
        }
    }

    /// <summary>
    /// A semicolon splits a statement into several lines that share its line number in faults.
    /// </summary>
    static IEnumerable<SoundLine> LinesOf(string file, string text) =>
        from statement in Statement.Split(file, text)
        from part in statement.From(0).Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
        select new SoundLine(file, statement.Line, part.Split(' '));
}

/*
 * Turns the lines of two texts into one Song: each line becomes a statement, whose keyword picks
 * what is filled in. Names are looked up while reading, so whatever a line refers to must stand
 * above it; the studio text goes first, so that a song can use its entries, replace them or add to
 * them. The continuation in goOn lets a later line add to the latest sound or section. Mistakes
 * surface as ordinary exceptions and leave as a LineFault with file and line, which ends the
 * reading.
 */
using Vantor.Audio.Synth;

namespace Vantor.Bakery.Music;

/// <summary>Reads the studio text, which all songs share, and then one song's text.</summary>
public sealed class SongReader
{
    public const string StudioFile = "Music/studio.txt";

    const string PatternSigns = "XxoPpabcdefgh13578>-.", BeatSigns = "Xxor123456789._";

    readonly Song song = new();
    /// <summary>
    /// What a "with" line goes on with: replaced by each sound and section, untouched by other
    /// statements, and throwing until the first of them.
    /// </summary>
    Action<string[]> goOn = _ => throw new FormatException("there is no sound or section to go on with");

    /// <exception cref="LineFault">The first mistake.</exception>
    public static Song Read(string studioText, string songFile, string songText)
    {
        var reader = new SongReader();
        reader.song.Id = Path.GetFileNameWithoutExtension(songFile);
        foreach (Statement line in Statement.Split(StudioFile, studioText).Concat(Statement.Split(songFile, songText))) reader.Read(line);
        if (reader.song.Key == null || reader.song.Order.Count == 0) throw new LineFault(1, "a song needs a key and an order", songFile);
        return reader.song;
    }

    void Read(Statement line)
    {
        try
        {
            ReadStatement(line.Keyword, line.Arguments);
        }
        catch (Exception fault) when (fault is FormatException or KeyNotFoundException or ArgumentException or OverflowException)
        {
            throw new LineFault(line.Line, fault.Message, line.File);
        }
        catch (IndexOutOfRangeException)
        {
            // Words are indexed without counting them first, so a statement that is cut short, or
            // a pair without its equals sign, ends up here.
            throw new LineFault(line.Line, $"something is missing after {line.Keyword}", line.File);
        }
    }

    void ReadStatement(string keyword, string[] words)
    {
        switch (keyword)
        {
            case "song": (song.Title, song.Artist) = (words[0], words[2]); break;
            case "use": song.Use = Enum.Parse<SongUse>(words[0], ignoreCase: true); break;
            case "intensity": song.Intensity = int.Parse(words[0]); break;
            case "tempo": song.Tempo = Between(30, 300, words[0]); break;
            case "swing": song.Swing = float.Parse(words[0]); break;
            case "key": song.Key = SongKey.Parse(words[0], words[1]); break;
            case "reverb": song.ReverbSeconds = Between(.1f, 20, words[0]); break;
            case "echo": (song.EchoSteps, song.EchoFeedback) = (float.Parse(words[0]), float.Parse(words[1])); break;
            case "shelves": (song.LowShelf, song.HighShelf) = (float.Parse(words[0]), float.Parse(words[1])); break;
            case "tail": song.TailSeconds = Between(0, 20, words[0]); break;
            case "sound": ReadSound(words[0], words[1], words[2..]); break;
            case "part": song.Parts[words[0]] = song.Sounds[words[1]].With(words[2..]); break;
            // A repeated kit adds to its list, and drums walks the list in order, so for a piece
            // given twice the later sound wins.
            case "kit": Entry(song.Kits, words[0]).AddRange(Pairs(words[1..])); break;
            case "drums": foreach (var (piece, sound) in song.Kits[words[0]]) song.Parts[piece] = song.Sounds[sound]; break;
            case "pattern": song.Patterns[words[0]] = Grid(string.Join('|', words[1..]), PatternSigns); break;
            case "beat": ReadBeat(Entry(song.Beats, words[0]), words[1..]); break;
            case "chords": ReadChords(Entry(song.Progressions, words[0]), words[1..]); break;
            case "tune": ReadTune(Entry(song.Tunes, words[0]), words[1..]); break;
            case "section": ReadSection(words[0], words[1..]); break;
            case "with": goOn(words); break;
            case "order": song.Order.AddRange(words.Select(name => song.Sections[name])); break;
            default: throw new FormatException($"the statement {keyword} is not known");
        }
    }

    void ReadSound(string name, string origin, string[] fields)
    {
        // A model's name starts a fresh sound and goes before a sound of the same name; anything
        // else must be a sound read earlier.
        song.Sounds[name] = Enum.TryParse<Model>(origin, out var model) ? new Sound { model = model } : song.Sounds[origin];
        goOn = more => song.Sounds[name] = song.Sounds[name].With(more);
        goOn(fields);
    }

    /// <summary>
    /// Stores what it creates, so that a second statement of the same name goes on where the first
    /// stopped.
    /// </summary>
    static T Entry<T>(Dictionary<string, T> all, string name) where T : new() =>
        all.TryGetValue(name, out var old) ? old : all[name] = new();

    static IEnumerable<(string, string)> Pairs(string[] words) => words.Select(word => word.Split('=')).Select(pair => (pair[0], pair[1]));

    static float Between(float least, float most, string text) => float.TryParse(text, out float value) && value >= least && value <= most
        ? value
        : throw new FormatException($"a number from {least} to {most} was expected, not {text}");

    static string Grid(string text, string signs)
    {
        if (text.Split('|').FirstOrDefault(bar => bar.Length != Song.Bar) is { } wrong)
            throw new FormatException($"{wrong} has {wrong.Length} steps");
        string grid = text.Replace("|", "");
        if (grid.Except(signs).ToArray() is [var sign, ..]) throw new FormatException($"the sign {sign} is not one of {signs}");
        return grid;
    }

    static void ReadBeat(Dictionary<string, string> beat, string[] words)
    {
        foreach (var (piece, grid) in Pairs(words)) beat[piece] = Grid(grid, BeatSigns);
    }

    void ReadChords(List<Chord> steps, string[] bars)
    {
        foreach (var bar in bars)
        {
            var shares = bar.Split(',');
            if (song.Progressions.TryGetValue(bar, out var earlier)) steps.AddRange(earlier);
            else
                foreach (var share in shares.Select(share => share.Split(':')))
                {
                    // A share without a length gets an equal part of the bar, not what is left of
                    // it: C:12,G gives G 16 / 2 = 8 steps, and the total of 20 is refused below.
                    // Three bare shares get 5 each and fail too, at 15.
                    int length = share.Length > 1 ? int.Parse(share[1]) : Song.Bar / shares.Length;
                    steps.AddRange(Enumerable.Repeat(Chord.Parse(share[0]), length));
                }
            if (steps.Count % Song.Bar != 0) throw new FormatException($"{bar} does not fill its bar");
        }
    }

    void ReadTune(List<TuneNote> notes, string[] words)
    {
        // A length holds for the notes after it until another is given; before the first it is 2
        // steps.
        int steps = 2;
        // The added bar line puts the end of each statement to the same check, so a tune can go on
        // in another statement only from a full bar.
        foreach (var word in words.Append("|"))
        {
            if (word == "|")
            {
                int total = notes.Sum(note => note.Steps);
                if (total % Song.Bar != 0)
                    throw new FormatException($"a bar line stands at step {total % Song.Bar} of bar {total / Song.Bar + 1}");
                continue;
            }
            if (song.Tunes.TryGetValue(word, out var motif))
            {
                notes.AddRange(motif);
                continue;
            }
            var halves = word.Split(':');
            if (halves.Length > 1) steps = (int)Between(1, 256, halves[1]);
            // A dash lengthens the note before it, even one from a motif or an earlier statement:
            // C4:4 -:2 lasts 6 steps. The notes are values, so the motif's own tune keeps its
            // length. With no note before it, the index throws.
            if (halves[0] == "-") notes[^1] = notes[^1] with { Steps = notes[^1].Steps + steps };
            else notes.Add(new TuneNote(halves[0] == "." ? null : Pitches.Parse(halves[0].TrimStart('/')), steps, word[0] == '/'));
        }
    }

    void ReadSection(string name, string[] words)
    {
        // A like section starts from a copy, so its changes do not reach the section it came from.
        var settings = words[0] == "like" ? new(song.Sections[words[1]].Settings) : new Dictionary<string, string>();
        song.Sections[name] = new Section(name, settings);
        goOn = more => ReadSettings(settings, more);
        goOn(words[0] == "like" ? words[2..] : [$"bars={words[0]}", $"chords={words[1]}", .. words[2..]]);
    }

    void ReadSettings(Dictionary<string, string> settings, string[] words)
    {
        foreach (var (name, value) in Pairs(words))
        {
            string subject = name.Split('.')[0];
            bool known = subject is "bars" or "chords" or "drums" or "fill" or "turn" or "hit" or "rise" or "gap" or "shift" or "all";
            if (!known && !song.Parts.ContainsKey(subject)) throw new FormatException($"the part {subject} is not known");
            if (value != "off" && !Exists(name, value)) throw new FormatException($"{name}={value} names nothing that stands above");
            if (value != "off") CheckNumbers(name, value);
            settings[name] = value;
        }
    }

    void CheckNumbers(string setting, string value)
    {
        if (setting.Split('.') is [_, var lane])
        {
            if (lane is not ("open" or "gain")) throw new FormatException($"open or gain was expected, not {lane}");
            // A lane is one number or two ends, as in 200..8000, and each end must lie in range by
            // itself.
            foreach (string end in value.Split("..", 2)) _ = lane == "open" ? Between(20, Track.Open, end) : Between(-90, 24, end);
        }
        else if (setting is "bars" or "rise" or "gap" or "shift")
        {
            // Parsed only to refuse fractions, which the range check would let through.
            int.Parse(value);
            Between(setting switch { "bars" => 1, "shift" => -24, _ => 0 }, 256, value);
        }
        else if (song.Parts.ContainsKey(setting) && !Arranger.Line().IsMatch(value))
        {
            throw new FormatException($"a tune or pattern with a shift such as -12 was expected, not {value}");
        }
    }

    /// <summary>
    /// Beats joined by + must all be known, and each of their pieces must be a part. A part's value
    /// is cut at its shift first, so riff-12 looks for riff; settings that name nothing, such as
    /// bars or lead.gain, pass.
    /// </summary>
    bool Exists(string setting, string value) => setting switch
    {
        "chords" => song.Progressions.ContainsKey(value),
        "drums" or "fill" or "turn" =>
            value.Split('+').All(name => song.Beats.TryGetValue(name, out var beat) && beat.Keys.All(song.Parts.ContainsKey)),
        "hit" => value.Split('+').All(song.Parts.ContainsKey),
        _ => !song.Parts.ContainsKey(setting) || song.TuneOf(value) != null || song.Patterns.ContainsKey(value.Split('+', '-')[0]),
    };
}

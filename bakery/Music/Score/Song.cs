namespace Vantor.Bakery.Music;

public enum SongUse { Race, Menu, Sting }

/// <summary>A song as its text gives it. Time is counted in steps, sixteen to a bar.</summary>
public sealed class Song
{
    public const int Bar = 16;

    public string Id, Title, Artist;
    public SongUse Use;
    public int Intensity;
    public float Tempo = 120;
    public float Swing;                     // how late every second step falls, in steps
    public SongKey Key;
    public float ReverbSeconds = 2, EchoSteps = 3, EchoFeedback = .35f;
    public float LowShelf, HighShelf;       // dB on the whole mix
    public float TailSeconds = 2.3f;

    public readonly Dictionary<string, Sound> Sounds = [], Parts = [];
    public readonly Dictionary<string, List<(string Piece, string Sound)>> Kits = [];
    public readonly Dictionary<string, string> Patterns = [];
    public readonly Dictionary<string, Dictionary<string, string>> Beats = [];
    public readonly Dictionary<string, List<Chord>> Progressions = [];      // one entry a step
    public readonly Dictionary<string, List<TuneNote>> Tunes = [];
    public readonly Dictionary<string, Section> Sections = [];
    public readonly List<Section> Order = [];

    public float StepSeconds => 15 / Tempo;
    public float Seconds => Order.Sum(section => section.Steps) * StepSeconds + TailSeconds;
    public float TargetLoudness => Use switch { SongUse.Race => -13, SongUse.Menu => -15, _ => -24 };

    /// <summary>The tune that a section's setting names, or null if it names a pattern.</summary>
    public List<TuneNote> TuneOf(string setting) => Tunes.GetValueOrDefault(setting?.Split('+', '-', '~')[0] ?? "");
}

/// <summary>A note of a written tune; a rest has no pitch.</summary>
public readonly record struct TuneNote(int? Pitch, int Steps, bool Slides);

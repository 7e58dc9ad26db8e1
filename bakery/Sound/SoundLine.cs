/*
 * Parses and checks one line of a sound text, and answers questions about its settings. The first
 * word decides the kind: a head that opens a sound, a layer, or a call of another sound, each with
 * its own allowed keys. The constructor does the checking, so those who read a line later can rely
 * on its pitches and on the ranges of its numbers.
 */
using System.Text.RegularExpressions;
using Vantor.Audio.Synth;
using static System.MathF;

namespace Vantor.Bakery.Sound;

/// <summary>One line of a sound text: a word, pitches, and settings written key=value.</summary>
public sealed partial class SoundLine
{
    static readonly string[] HeadKeys = ["lufs", "loop", "room", "tail", "takes", "jitter", "cooldown"];
    static readonly string[] PlacingKeys =
        ["at", "db", "pan", "long", "times", "every", "step", "fade", "scatter", "over", "spread", "vary", "wide"];
    static readonly string[] LayerKeys =
        ["attack", "hold", "decay", "q", "partials", "tilt", "fm", "vibrato", "tremolo", "wander", "drift", "drive"];

    readonly Dictionary<string, float[]> settings = [];
    readonly string file;
    readonly int number;

    public readonly string Word;
    public readonly List<string> Pitches = [];

    public SoundLine(string file, int number, string[] words)
    {
        (this.file, this.number, Word) = (file, number, words[0]);
        string[] known = IsHead ? HeadKeys : IsLayer ? [.. PlacingKeys, .. LayerKeys] : PlacingKeys;
        foreach (string word in words[1..])
        {
            // A word without exactly one "=" counts as a pitch, or as the name on a head, and is
            // checked after the loop. If a key is repeated, the last one wins.
            if (word.Split('=') is not [var key, var value]) Pitches.Add(word);
            else if (known.Contains(key)) settings[key] = [.. value.Split(':', '>').Select(part => Number(key, part))];
            else throw Fault($"'{key}' means nothing after '{Word}'");
        }
        if (IsHead && Pitches.Count != 1) throw Fault("a sound takes one name");
        if (!IsHead && Pitches.Find(word => !IsPitch(word)) is { } wrong) throw Fault($"'{wrong}' is not a pitch");
    }

    public bool IsHead => Word == "sound";
    public bool IsLayer => Word is "tone" or "noise" or "low";
    public bool Has(string key) => settings.ContainsKey(key);
    public float Get(string key, float absent = 0f) => settings.TryGetValue(key, out float[] values) ? values[0] : absent;
    /// <summary>
    /// The last value, so a setting with one number gives the same from Get and Second, and a slide
    /// between them stands still.
    /// </summary>
    public float Second(string key) => settings.TryGetValue(key, out float[] values) ? values[^1] : 0f;
    public LineFault Fault(string text) => new(number, text, file);

    /// <summary>Hertz, a note such as F#5, or a multiple of the caller's pitch such as x1.5.</summary>
    public static float Hz(string pitch, float callerHz)
    {
        if (pitch[0] == 'x') return callerHz * float.Parse(pitch[1..]);
        if (!char.IsLetter(pitch[0])) return float.Parse(pitch);
        // The place in the string is the semitone: C is 0, E 4, F 5, A 9. A4 gives 9 + 48 = 57 and
        // so 440 Hz; F#5 gives 5 + 1 + 60 = 66, nine semitones higher, about 740 Hz.
        int semitone = "C D EF G A B".IndexOf(pitch[0]) + (pitch[1] == '#' ? 1 : 0) + 12 * (pitch[^1] - '0');
        return 440f * Pow(2f, (semitone - 57) / 12f);
    }

    /// <summary>
    /// Only a layer may glide with "&gt;"; a call takes a single pitch. Zero is refused because a
    /// glide divides by its points.
    /// </summary>
    bool IsPitch(string word) => (IsLayer ? word.Split('>') : [word]).All(point => Pitch().IsMatch(point) && Hz(point, 1f) > 0f);

    float Number(string key, string text)
    {
        if (!float.TryParse(text, out float value) || !float.IsFinite(value)) throw Fault($"'{key}' takes a number, not '{text}'");
        if (value < 0f && key is not ("lufs" or "db" or "pan" or "step" or "fade" or "tilt")) throw Fault($"'{key}' cannot be below 0");
        // Layers divide by attack and decay, both scaled by "long", so a zero in any of them would
        // spoil the envelope.
        if (value == 0f && key is "loop" or "tail" or "takes" or "long" or "attack" or "decay" or "q") throw Fault($"'{key}' cannot be 0");
        return value;
    }

    [GeneratedRegex(@"^(x?\d*\.?\d+|[A-G]#?\d)$")]
    private static partial Regex Pitch();
}

/*
 * Converts between note names, pitches and pitch classes, with ReadClass as the shared reader of a
 * name's start.
 */
namespace Vantor.Bakery.Music;

/// <summary>Pitches are semitones, 60 the middle C; a class is a pitch without its octave.</summary>
public static class Pitches
{
    static readonly string[] Names = ["C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"];

    /// <summary>
    /// % keeps the sign in C#, so 12 is added: -1 gives 11.
    /// </summary>
    public static int Class(int pitch) => (pitch % 12 + 12) % 12;
    public static int AtOrAbove(int lowest, int pitchClass) => lowest + Class(pitchClass - lowest);
    public static string Name(int pitch) => Names[Class(pitch)] + (pitch / 12 - 1);

    /// <summary>
    /// "Bb3" gives 10 + 12 * 4 = 58.
    /// </summary>
    public static int Parse(string text) => ReadClass(text, out var octave) + 12 * (int.Parse(octave) + 1);

    public static int ReadClass(string text, out string rest)
    {
        // A letter's position is its semitone. With the accidental the result can be -1 for Cb or
        // 12 for B#.
        int natural = "C D EF G A B".IndexOf(text[0]);
        if (natural < 0) throw new FormatException($"a note was expected, not {text}");
        int accidental = text.Length < 2 ? 0 : text[1] switch { '#' => 1, 'b' => -1, _ => 0 };
        rest = text[(accidental == 0 ? 1 : 2)..];
        return natural + accidental;
    }
}

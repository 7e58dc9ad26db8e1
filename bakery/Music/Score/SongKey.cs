/*
 * Builds a key from a tonic and one of three mode names, and tests a pitch by its distance from
 * the tonic; other mode names throw FormatException.
 */
namespace Vantor.Bakery.Music;

/// <summary>The seven notes that a song is at home in.</summary>
public sealed record SongKey(string Name, int Tonic, int[] Scale)
{
    public static SongKey Parse(string tonic, string mode) => new($"{tonic} {mode}", Pitches.ReadClass(tonic, out _), mode switch
    {
        "major" => [0, 2, 4, 5, 7, 9, 11],
        "minor" => [0, 2, 3, 5, 7, 8, 10],
        "dorian" => [0, 2, 3, 5, 7, 9, 10],
        _ => throw new FormatException("major, minor or dorian was expected"),
    });

    public bool Has(int pitch) => Scale.Contains(Pitches.Class(pitch - Tonic));
}

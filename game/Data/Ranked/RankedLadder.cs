/*
 * Maps a rating to a rank through one table of rising boundaries. ForElo finds the index, and a
 * Tier holds only that index and works out its names, limits and progress from the shared tables.
 * Get tiers from At or ForElo, which keep the index in range, since one built directly can read
 * past the tables.
 */
namespace Vantor.Data;

/// <summary>Turns a rating into one of 24 ranks: eight species of three divisions each.</summary>
public static class RankedLadder
{
    public const int MaximumElo = 10000;
    public const int SpeciesCount = 8;
    public const int DivisionsPerSpecies = 3;
    public const int TierCount = SpeciesCount * DivisionsPerSpecies;

    public static readonly IReadOnlyList<string> SpeciesNames =
        ["Jellyfish", "Sea Urchin", "Squid", "Octopus", "Koi", "Vuzezad", "Tiger", "Dragon"];
    public static readonly IReadOnlyList<string> DivisionNames = ["Novice", "Advanced", "Professional"];

    /// <summary>
    /// Holds 25 entries for 24 tiers, since entry i opens tier i and entry i + 1 closes it. They
    /// must keep rising for ForElo to work.
    /// </summary>
    static readonly int[] Boundaries =
    [
        0, 50, 100, 200, 350, 500, 700, 950, 1200, 1500, 1800, 2150, 2500,
        2900, 3350, 3800, 4350, 4950, 5550, 6200, 6900, 7600, 8350, 9150, MaximumElo,
    ];

    /// <summary>One rank. It runs from its minimum up to, but not including, its maximum.</summary>
    public readonly record struct Tier(int Index)
    {
        public int SpeciesIndex => Index / DivisionsPerSpecies;
        public int DivisionIndex => Index % DivisionsPerSpecies;
        public string Species => SpeciesNames[SpeciesIndex];
        public string Division => DivisionNames[DivisionIndex];
        public string Name => $"{Species} {Division}";
        public int MinimumElo => Boundaries[Index];
        /// <summary>
        /// Inside Tier this name hides the ladder's constant. The two are equal only for the last
        /// tier.
        /// </summary>
        public int MaximumElo => Boundaries[Index + 1];
        public bool IsFinal => Index == TierCount - 1;

        /// <summary>Outside 0 to 1 for a rating of another tier.</summary>
        public float Progress(int elo) => (ClampElo(elo) - MinimumElo) / (float)(MaximumElo - MinimumElo);
    }

    public static int ClampElo(int elo) => Math.Clamp(elo, 0, MaximumElo);

    public static Tier At(int index) => new(Math.Clamp(index, 0, TierCount - 1));

    /// <summary>
    /// A rating of 1000 last passes 950, at index 7: Squid Advanced. A negative rating finds -1 and
    /// 10000 finds 24, which At brings back to 0 and 23.
    /// </summary>
    public static Tier ForElo(int elo) => At(Array.FindLastIndex(Boundaries, boundary => elo >= boundary));

    public static string NameForElo(int elo) => ForElo(elo).Name;

    public static int EloToNextTier(int elo) => ForElo(elo).MaximumElo - ClampElo(elo);
}

/*
 * Describes the tyres in a fixed table and finds them by id or index. Get, GetById and IndexOf
 * fall back to the first entry, roadsport, which hides an unknown id; TryGetById reports it.
 * TireSettings stores the id, looks the compound up here when it is read, and takes its starting
 * sizes from the entry.
 */
namespace Vantor.Data;

/// <summary>One kind of tyre: its shape, its tread and what it is called.</summary>
public readonly record struct TireCompound(
    string Id, string DisplayName, string Description, int Design,
    float TreadWidthRatio, float ShoulderHeightRatio, float ShoulderWidthRatio, float CrownMm, float SidewallBulge,
    int TreadPitch, float DefaultAspect, float DefaultWidthScale, bool ReverseTread = false) : IIdentified
{
    /// <summary>
    /// False for default(TireCompound), which has no id; TryGetById relies on this to see that
    /// nothing matched.
    /// </summary>
    public bool IsValid => !string.IsNullOrEmpty(Id);

    /// <summary>
    /// Ids not listed cost 4500: apexrs, dspec, redline and emberspec, and a new entry until it is
    /// named here. This match heeds case, unlike the lookups, so ids in the table must be spelt as
    /// they are here.
    /// </summary>
    public int SilverPrice => Id switch
    {
        "roadsport" or "street90" or "whiteline" or "twinstripe" => 3000,
        "trackrt" or "azurespec" => 6000,
        _ => 4500,
    };
}

/// <summary>The ten tyres. Their ids are compared ignoring case, and an unknown one gives the first.</summary>
public static class TireCompoundCatalog
{
    // Design, tread width, shoulder height and width, crown, bulge, tread pitch, aspect, width.
    static readonly TireCompound[] Entries =
    [
        new("roadsport", "ROADSPORT GT", "ALL-ROUND ROAD RUBBER: ROUNDED SHOULDER, QUIET BLOCKS",
            0, 0.86f, 0.16f, 0.05f, 3, 1, 12, 32, 1),
        new("street90", "STREET 90", "NARROW ECONOMY CASING: TALL WALL, SOFT CROWN",
            1, 0.8f, 0.2f, 0.06f, 5, 1.25f, 10, 50, 0.86f),
        new("apexrs", "APEX RS", "SEMI-SLICK: STIFF STRETCHED WALL, WIDE FLAT BAND",
            2, 0.94f, 0.1f, 0.03f, 1, 0.35f, 16, 30, 0.92f),
        new("trackrt", "TRACK RT", "COMPETITION CASING: SQUARE SHOULDER, MINIMAL SIDEWALL",
            3, 0.97f, 0.07f, 0.02f, 0, 0.6f, 20, 25, 1.12f),
        new("dspec", "D-SPEC", "DRIFT SPEC: PULLED HARD OVER THE LIP, DIRECTIONAL BLOCKS",
            4, 0.9f, 0.12f, 0.035f, 2, 0.1f, 14, 35, 0.78f, ReverseTread: true),
        new("whiteline", "WHITELINE GT", "WHITE-BANDED TOURER: TALL SOFT WALL, ROUND SHOULDER",
            5, 0.84f, 0.18f, 0.055f, 4, 1.1f, 11, 45, 0.94f),
        new("twinstripe", "TWIN STRIPE", "DOUBLE-BANDED STREET WALL: EVEN CROWN, STOCK FITMENT",
            6, 0.87f, 0.16f, 0.05f, 3, 0.9f, 12, 40, 1),
        new("redline", "REDLINE RS", "RED-BANDED SPORT CASING: FIRM WALL, WIDE BAND",
            7, 0.92f, 0.12f, 0.04f, 2, 0.7f, 14, 33, 1.02f),
        new("azurespec", "AZURE SPEC", "BLUE-BANDED TIME ATTACK: SQUARE SHOULDER, LOW WALL",
            8, 0.95f, 0.09f, 0.03f, 1, 0.5f, 18, 28, 1.06f),
        new("emberspec", "EMBER SPEC", "ORANGE-BANDED DRIFT WALL: PULLED OVER THE LIP",
            9, 0.9f, 0.12f, 0.035f, 2, 0.15f, 15, 35, 0.82f, ReverseTread: true),
    ];

    public static IReadOnlyList<TireCompound> All => Entries;
    public static int Count => Entries.Length;
    public static TireCompound Default => Entries[0];

    /// <summary>
    /// Takes 0 to 9; an index such as -1 or 10 gives roadsport.
    /// </summary>
    public static TireCompound Get(int index) => index >= 0 && index < Count ? Entries[index] : Default;

    public static TireCompound GetById(string? id) => Entries[IndexOf(id)];

    public static bool TryGetById(string id, out TireCompound compound)
    {
        // Array.Find gives an empty compound and no exception when nothing matches.
        compound = Array.Find(Entries, entry => Ids.SameIgnoringCase(entry.Id, id));
        return compound.IsValid;
    }

    /// <summary>
    /// An id that isn't found comes back negative from the search and becomes 0, the same answer as
    /// for roadsport itself, so 0 alone doesn't prove a match.
    /// </summary>
    public static int IndexOf(string? id) => Math.Max(Ids.IndexOf(Entries, id, StringComparison.OrdinalIgnoreCase), 0);
}

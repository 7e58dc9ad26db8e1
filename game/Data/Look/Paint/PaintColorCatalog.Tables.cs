/*
 * Builds the colour tables that the catalog searches. Static fields are filled in the order
 * written here, so the hue and shade tables must stay above VividGrid, and VividGrid above
 * MatteGrid and Union, or the grids would be built from null. BuildGrid lays out cells row by row
 * and asks GridCell or RetiredCell for each. PaletteFor offers one of the two grids, while Union
 * also holds the legacy and retired colours, which Resolve maps to the nearest cell of a palette.
 */
namespace Vantor.Data;

public static partial class PaintColorCatalog
{
    const float GreyRange = 0.97f;    // from white down to a black that still shows its shading

    /// <summary>
    /// One hue for each column after the greys, in step with HueNames. Both need GridColumns -
    /// GreyColumns = 20 entries; with fewer, GridCell would index past the end.
    /// </summary>
    public static readonly IReadOnlyList<float> HueDegrees =
        [0, 12, 25, 36, 47, 57, 75, 95, 125, 150, 172, 190, 205, 220, 235, 255, 274, 292, 315, 338];

    public static readonly IReadOnlyList<string> HueNames =
    [
        "Red", "Vermilion", "Orange", "Amber", "Gold", "Yellow", "Chartreuse", "Lime", "Green", "Emerald",
        "Teal", "Cyan", "Sky", "Azure", "Blue", "Indigo", "Violet", "Purple", "Magenta", "Pink",
    ];

    public static readonly IReadOnlyList<string> ShadeNames =
        ["Ice", "Pastel", "Light", "Soft", "Bright", "Vivid", "Deep", "Dark", "Shadow", "Night"];

    static readonly float[] ShadeSaturation = [0.15f, 0.28f, 0.42f, 0.57f, 0.73f, 0.88f, 0.96f, 0.96f, 0.93f, 0.90f];
    static readonly float[] ShadeValue = [1, 1, 0.99f, 0.97f, 0.95f, 0.91f, 0.72f, 0.52f, 0.34f, 0.17f];

    static readonly PaintColor[] VividGrid = BuildGrid(GridColumns, GridRows, GridCell);
    /// <summary>
    /// Dulled keeps ids and order, so pc-2-5 names a cell in both palettes and a change of finish
    /// keeps the chosen cell.
    /// </summary>
    static readonly PaintColor[] MatteGrid = Array.ConvertAll(VividGrid, Dulled);

    /// <summary>
    /// Ids must not change: one that is no longer found resolves to the first cell of the palette.
    /// VibrantHex lifts racing-red from saturation 0.84 and value 0.84 to 0.94 and 0.88; the matte
    /// and chrome colours keep their exact hex.
    /// </summary>
    static readonly PaintColor[] LegacyColors =
    [
        new("white", "Championship White", VibrantHex(0xD9D6CB)),
        new("silver", "Gunmetal", VibrantHex(0x5F6870)),
        new("black", "Carbon Black", VibrantHex(0x111318)),
        new("racing-red", "Racing Red", VibrantHex(0xD7222E)),
        new("sunset", "Sunset Orange", VibrantHex(0xE8641B)),
        new("sunburst", "Sunburst Yellow", VibrantHex(0xF2C019)),
        new("lime", "Apple Lime", VibrantHex(0x7CC522)),
        new("emerald", "Emerald Green", VibrantHex(0x10A35C)),
        new("cyan", "Ice Cyan", VibrantHex(0x2BB7D4)),
        new("electric", "Electric Blue", VibrantHex(0x1B5FE0)),
        new("violet", "Neon Violet", VibrantHex(0x7A3BE0)),
        new("pink", "Rocket Pink", VibrantHex(0xE83D8C)),
        new("red", "Wine Red", VibrantHex(0x641D25)),
        new("blue", "Midnight Blue", VibrantHex(0x142D4F)),
        new("green", "British Green", VibrantHex(0x1E3D32)),
        new("yellow", "Bronze", VibrantHex(0x9C7A43)),
        new("orange", "Burnt Copper", VibrantHex(0x8B4A2D)),
        new("purple", "Plum Black", VibrantHex(0x2C1A32)),
        new("gold", "Old Gold", VibrantHex(0xA88B4A)),
        new("navy", "Navy Pearl", VibrantHex(0x10213F)),
        new("teal", "Smoke Teal", VibrantHex(0x245863)),
        new("matte-black", "Stealth Black", Hex(0x1B1D21)),
        new("matte-grey", "Nardo Grey", Hex(0x7E838A)),
        new("matte-white", "Chalk White", Hex(0xD9D6CC)),
        new("matte-olive", "Olive Drab", Hex(0x5C6244)),
        new("matte-tan", "Desert Tan", Hex(0xB29B73)),
        new("matte-red", "Ember Red", Hex(0xA8372F)),
        new("matte-blue", "Slate Blue", Hex(0x3F5B7A)),
        new("matte-mint", "Pastel Mint", Hex(0x9EC5AF)),
        new("matte-pink", "Sakura", Hex(0xD9A2B2)),
        new("matte-violet", "Dusk Violet", Hex(0x5A4870)),
        new("chrome-silver", "Silver Chrome", Hex(0xE9EDF1)),
        new("chrome-black", "Black Chrome", Hex(0x343940)),
        new("chrome-gold", "Gold Chrome", Hex(0xE1B55A)),
        new("chrome-rose", "Rose Chrome", Hex(0xE1A38D)),
        new("chrome-blue", "Ice Chrome", Hex(0xA9C9E9)),
        new("chrome-red", "Candy Chrome", Hex(0xB23B43)),
    ];

    /// <summary>
    /// The matte grid is left out because it has the same ids as VividGrid, so a lookup here gives
    /// the vivid colour.
    /// </summary>
    static readonly PaintColor[] Union = [.. VividGrid, .. LegacyColors, .. BuildGrid(columns: 13, rows: 5, RetiredCell)];

    static PaintColor[] BuildGrid(int columns, int rows, Func<int, int, PaintColor> cellAt)
    {
        var grid = new PaintColor[columns * rows];
        for (int index = 0; index < grid.Length; index++) grid[index] = cellAt(index % columns, index / columns);
        return grid;
    }

    static PaintColor GridCell(int column, int row)
    {
        string id = $"{CellPrefix}{column}-{row}";
        // Columns 0 and 1 are greys; column 2 is hue 0, Red, and column 21 is hue 19, Pink.
        if (column - GreyColumns is >= 0 and var hue)
            return new(
                id, $"{ShadeNames[row]} {HueNames[hue]}", Color.FromHsv(HueDegrees[hue] / 360, ShadeSaturation[row], ShadeValue[row]));

        // The ramp runs down column 0 and on down column 1 in 19 steps: pc-0-0 gives 1, pc-0-3
        // about 0.85 (Grey 85) and pc-1-9 gives 0.03. Without the f the division would be a
        // whole-number one and give 0 until the last step.
        float value = 1 - (row + GridRows * column) / (GreyColumns * GridRows - 1f) * GreyRange;
        string name = value switch { >= 0.97f => "Pure White", <= 0.06f => "Jet Black", _ => $"Grey {Maths.RoundToInt(value * 100)}" };
        return new(id, name, Color.FromHsv(0, 0, value));
    }

    static PaintColor Dulled(PaintColor vivid)
    {
        var (hue, saturation, value) = vivid.Color.ToHsv();
        // Value is squeezed into 0.1 to 0.9, so white and black both move towards grey. Vivid Red
        // goes from saturation 0.88 and value 0.91 to about 0.48 and 0.83.
        return vivid with { Color = Color.FromHsv(hue, saturation * 0.55f, value * 0.8f + 0.1f) };
    }

    /// <summary>A cell of the smaller grid that the game once had.</summary>
    static PaintColor RetiredCell(int column, int row)
    {
        const int Greys = 3;
        ReadOnlySpan<float> hues = [0, 30, 55, 95, 140, 180, 215, 250, 285, 320];
        ReadOnlySpan<float> saturations = [0.34f, 0.58f, 0.82f, 0.95f, 0.88f];
        ReadOnlySpan<float> values = [1, 0.97f, 0.88f, 0.6f, 0.3f];
        // These greys run across three columns before going down a row: px-0-0 is 1 and px-2-4,
        // step 14, is 0.03.
        var color = column < Greys
            ? Color.FromHsv(0, 0, 1 - (row * Greys + column) / 14f * GreyRange)
            : Color.FromHsv(hues[column - Greys] / 360, saturations[row], values[row]);
        return new($"px-{column}-{row}", "Retired", color);
    }
}

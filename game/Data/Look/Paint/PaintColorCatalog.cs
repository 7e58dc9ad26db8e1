using System.Globalization;

namespace Vantor.Data;

/// <summary>A named colour. The empty value stands for no colour.</summary>
public readonly record struct PaintColor(string Id, string DisplayName, Color Color) : IIdentified;

/// <summary>The paint colours: a grid of hues and shades, its matte twin, and the colours that older saves still name.</summary>
public static partial class PaintColorCatalog
{
    public const int GreyColumns = 2;
    public const int GridColumns = 22;
    public const int GridRows = 10;
    public const int VividRow = 5;
    public const string CellPrefix = "pc-";
    public const string ShiftPaletteFinishId = "colorshift";

    public static IReadOnlyList<PaintColor> All => Union;
    public static PaintColor Default => VividGrid[0];

    public static IReadOnlyList<PaintColor> PaletteFor(string? finishId) => finishId is "matte" or "plastic" ? MatteGrid : VividGrid;

    public static PaintColor DefaultFor(string finishId) => PaletteFor(finishId)[0];

    public static PaintColor GetById(string id) => Ids.Find(Union, id, Default);

    /// <summary>The colour to show under a finish: one that its palette lacks becomes the nearest that it has.</summary>
    public static PaintColor Resolve(string? finishId, string? colorId)
    {
        var palette = PaletteFor(finishId);
        if (Ids.IndexOf(palette, colorId) is >= 0 and var cell) return palette[cell];
        return Ids.IndexOf(Union, colorId) is >= 0 and var known ? Nearest(palette, Union[known].Color) : palette[0];
    }

    public static PaintColor ResolveShift(string? colorId) =>
        string.IsNullOrWhiteSpace(colorId) ? default : Resolve(ShiftPaletteFinishId, colorId);

    /// <summary>Nearest as the eye sees it: green counts most, blue least.</summary>
    public static PaintColor Nearest(IReadOnlyList<PaintColor> palette, Color color) => palette.MinBy(entry =>
    {
        var difference = entry.Color.Rgb - color.Rgb;
        return Vector3.Dot(difference * difference, new Vector3(0.3f, 0.59f, 0.11f));
    });

    public static bool TryParseCell(string colorId, out int column, out int row)
    {
        column = row = 0;
        if (colorId == null || !colorId.StartsWith(CellPrefix, StringComparison.Ordinal)) return false;
        var cell = colorId.AsSpan(CellPrefix.Length);
        return cell.IndexOf('-') is >= 0 and var dash
            && int.TryParse(cell[..dash], CultureInfo.InvariantCulture, out column)
            && int.TryParse(cell[(dash + 1)..], CultureInfo.InvariantCulture, out row)
            && column is >= 0 and < GridColumns
            && row is >= 0 and < GridRows;
    }

    public static Color Hex(int rgb) => Color.FromRgb((uint)rgb);

    public static Color VibrantHex(int rgb)
    {
        var (hue, saturation, value) = Hex(rgb).ToHsv();
        return Color.FromHsv(hue, Maths.Clamp01(saturation * 1.12f), Maths.Clamp01(value * 1.04f));
    }
}

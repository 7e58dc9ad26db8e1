/*
 * Keeps the palette and the selected colour, and shows them in whichever views are present. Taps
 * come in through Pick, which checks the lock; SetPalette and the setters go to Select, which does
 * not, so code can select a locked colour. EnsureInitialized loads the initial finish and colour
 * once, unless a source or palette was set before, and the finish side calls SetPalette whenever a
 * finish is applied.
 */
namespace Vantor.UI.Widgets;

/// <summary>
/// Picks a finish and a colour of that finish's palette. What needs a higher level is refused, or with <see cref="PreviewLocked"/>
/// let through to be tried on. Unless it is told otherwise it offers the car paints.
/// </summary>
public sealed partial class ColorPicker : Component
{
    [Authored(Optional = true)] Text sectionLabel, counterLabel, colorNameLabel;
    [Authored(Optional = true)] SwatchGrid swatchGrid;
    [Authored(Optional = true)] HueShadeRows hueShadeRows;
    [Authored(Optional = true)] Node editorPalettePreview;
    [Authored] string title = "PAINT FINISH", initialColorId = "pc-0-0";

    IReadOnlyList<PaintColor> palette = [];
    PaintColor selectedColor;
    Func<PaintColor, int>? colorLevelProvider;
    bool initialized;

    public event Action<Color> ColorChanged;

    /// <summary>With the level that it needs.</summary>
    public event Action<int> LockedColorPicked;

    public bool PreviewLocked { get; set; }
    public Color SelectedColor => selectedColor.Color;
    public string SelectedColorId => selectedColor.Id;
    public string SelectedColorName => selectedColor.DisplayName;
    public int SelectedColorRequiredLevel => colorLevelProvider?.Invoke(selectedColor) ?? 1;
    public bool SelectedColorLocked => !ContentLocks.IsUnlocked(SelectedColorRequiredLevel);
    public bool SelectionLocked => SelectedFinishLocked || SelectedColorLocked;
    /// <summary>
    /// A finish for level 5 with a colour for level 12 needs level 12.
    /// </summary>
    public int SelectionRequiredLevel => Math.Max(SelectedFinishRequiredLevel, SelectedColorRequiredLevel);

    public void SetTitle(string value)
    {
        title = value ?? "";
        sectionLabel?.Value = title.ToUpperInvariant();
    }

    /// <summary>Shows with the next finish source or palette.</summary>
    public void SetLockSource(Func<PaintColor, int>? colorLevel, Func<string, int> finishLevel) =>
        (colorLevelProvider, finishLevelProvider) = (colorLevel, finishLevel);

    public void SetDetails(Func<string, string?>? finishDetail, string onCarFinishId, string? onCarColorId)
    {
        EnsureInitialized();
        finishRow?.SetDetails(finishDetail, onCarFinishId);
        hueShadeRows?.SetOnCar(onCarColorId);
    }

    /// <summary>Offers plain colours in place of the palette.</summary>
    public void SetColors(IEnumerable<Color> colors, bool notify = false) => SetPalette(
        [.. (colors ?? []).Select((color, i) => new PaintColor($"custom-{i}-{Hex(color)}", "#" + Hex(color), color))], null, notify);

    /// <summary>False for a colour that the palette lacks.</summary>
    public bool SetSelectedId(string colorId, bool notify = false)
    {
        EnsureInitialized();
        return Select(IndexOf(colorId), notify);
    }

    public void SetSelectedColor(Color color, bool notify = false)
    {
        EnsureInitialized();
        Select(NearestIndex(color), notify);
    }

    /// <summary>-1 for an empty palette.</summary>
    public int NearestIndex(Color color) => palette.Count == 0 ? -1 : IndexOf(Nearest(palette, color).Id);

    protected override void OnEnable() => EnsureInitialized();

    static string Hex(Color color) => color.ToHexRgb().TrimStart('#');

    /// <summary>
    /// Squared differences are weighted 0.3, 0.59 and 0.11 for red, green and blue, so an error of
    /// 0.1 costs 0.0059 in green but 0.0011 in blue. Both callers rule out an empty list first.
    /// </summary>
    static PaintColor Nearest(IReadOnlyList<PaintColor> colors, Color target) => colors.MinBy(color =>
        Vector3.Dot(new Vector3(0.3f, 0.59f, 0.11f), (color.Color.Rgb - target.Rgb) * (color.Color.Rgb - target.Rgb)));

    int IndexOf(string colorId) => palette.Select(color => color.Id).ToList().IndexOf(colorId);

    void EnsureInitialized()
    {
        // Without a grid or rows to show colours nothing is set up here, so palette and finishes
        // may still be empty afterwards.
        if (initialized || (swatchGrid == null && hueShadeRows == null)) return;
        SetUpChrome();
        SetPalette(paletteProvider(selectedFinish.Id), initialColorId, notify: false);
    }

    void SetPalette(IReadOnlyList<PaintColor> colors, string? wantedId, bool notify)
    {
        // An empty palette is ignored and the old one stays.
        if (colors is not { Count: > 0 }) return;
        // Marks the picker as initialized, so that a later EnsureInitialized does not replace this
        // palette with the initial one.
        SetUpChrome();
        palette = colors;
        // The new palette is searched for the wanted id, or for the selected one if none is given;
        // failing that, for the colour nearest the selected one; failing that, the first is taken.
        int index = IndexOf(string.IsNullOrWhiteSpace(wantedId) ? selectedColor.Id : wantedId);
        if (index < 0 && !string.IsNullOrEmpty(selectedColor.Id)) index = NearestIndex(selectedColor.Color);
        swatchGrid?.Build(palette, Pick, colorLevelProvider);
        hueShadeRows?.Build(palette, Pick, colorLevelProvider);
        // After Build, so that the views hold the new colours when Select marks one.
        Select(Math.Max(index, 0), notify);
    }

    bool Select(int index, bool notify)
    {
        // IndexOf and NearestIndex give -1 for no match, which leaves the selection as it was.
        if (index < 0 || index >= palette.Count) return false;
        selectedColor = palette[index];
        swatchGrid?.SelectById(selectedColor.Id);
        hueShadeRows?.SelectById(selectedColor.Id);
        counterLabel?.Value = $"{index + 1}/{palette.Count}";
        colorNameLabel?.Value = selectedColor.DisplayName?.ToUpperInvariant();
        // The row gets the function, not a colour, as each finish is tinted from its own palette.
        finishRow?.SetTint(TintForFinish);
        if (notify) ColorChanged.Raise(selectedColor.Color);
        return true;
    }

    void Pick(PaintColor color)
    {
        int required = colorLevelProvider?.Invoke(color) ?? 1;
        if (PreviewLocked || ContentLocks.IsUnlocked(required)) Select(IndexOf(color.Id), notify: true);
        else LockedColorPicked.Raise(required);
    }

    Color TintForFinish(string finishId)
    {
        if (paletteProvider?.Invoke(finishId) is not { Count: > 0 } colors) return selectedColor.Color;
        // The colour with the same id, else the nearest one, so a finish's sample comes close to
        // what choosing it would select.
        return colors.FirstOrDefault(color => color.Id == selectedColor.Id, Nearest(colors, selectedColor.Color)).Color;
    }
}

/*
 * Holds the finishes on offer and the selected one, and turns each choice into a palette for the
 * colour side. Row taps and the arrow buttons meet in PickFinish, code comes in by SetFinishSource
 * or SetFinishId, and they end in ApplyFinish, which refreshes the controls through SetUpChrome,
 * sets the palette and raises the events. If no source has been given, SetUpChrome takes the
 * presets and palettes of the paint catalogues.
 */
namespace Vantor.UI.Widgets;

public sealed partial class ColorPicker
{
    /// <summary>A finish to offer, with what its chip needs to draw a sample of it.</summary>
    public readonly record struct FinishOption(
        string Id, string DisplayName, float Metallic = -1f, float Smoothness = -1f, float Flake = 0f, float Depth = 0f,
        int Pattern = PaintSampleLooks.NoPattern, PaintSampleLook Look = PaintSampleLook.Ramp, Color Second = default);

    [Authored(Optional = true)] FinishRow finishRow;
    [Authored(Optional = true)] Button previousFinishButton, nextFinishButton;
    [Authored(Optional = true)] Text finishLabel;
    [Authored] string initialFinishId = "pearl";

    FinishOption[] finishes = [];
    FinishOption selectedFinish;
    Func<string, IReadOnlyList<PaintColor>> paletteProvider;
    Func<string, int> finishLevelProvider;
    /// <summary>
    /// Set again only by a new source, since SetUpChrome runs far more often than the list changes
    /// and should not rebuild the row each time.
    /// </summary>
    bool rowDirty = true;

    public event Action<string> FinishChanged;

    /// <summary>With the level that it needs.</summary>
    public event Action<string, int> LockedFinishSelected;

    public string SelectedFinishId => selectedFinish.Id;
    public string SelectedFinishName => selectedFinish.DisplayName;
    public int SelectedFinishRequiredLevel => RequiredLevelOfFinish(selectedFinish.Id);
    public bool SelectedFinishLocked => !ContentLocks.IsUnlocked(SelectedFinishRequiredLevel);

    public static FinishOption FinishOptionFor(PaintPreset preset) => new(
        preset.Id, preset.DisplayName, preset.Metallic, preset.Smoothness, preset.FlakeStrength, preset.CandyDepth,
        PaintSampleLooks.PatternOf(preset), PaintSampleLooks.LookOf(preset), PaintSampleLooks.SecondOf(preset));

    public int RequiredLevelOfFinish(string finishId) => finishLevelProvider?.Invoke(finishId) ?? 1;

    public void SetFinishSource(
        IEnumerable<FinishOption> options, Func<string, IReadOnlyList<PaintColor>> paletteFor, string? selectedFinishId, bool notify = false)
    {
        // An empty offer or a missing palette function changes nothing; the earlier source stays.
        if (options?.ToArray() is not { Length: > 0 } offered || paletteFor == null) return;
        (finishes, paletteProvider, rowDirty) = (offered, paletteFor, true);
        SetUpChrome();
        ApplyFinish(Resolve(selectedFinishId ?? selectedFinish.Id), notify);
    }

    public void SetFinishId(string finishId, bool notify = false)
    {
        EnsureInitialized();
        SetUpChrome();
        ApplyFinish(Resolve(finishId), notify);
    }

    public void SetFinishCaption(string caption)
    {
        EnsureInitialized();
        finishLabel?.Value = caption?.ToUpperInvariant();
    }

    public void PreviousFinish() => StepFinish(-1);

    public void NextFinish() => StepFinish(1);

    /// <summary>
    /// An unknown id gives the first finish. The list must not be empty, as finishes[0] is read
    /// even when the id is found.
    /// </summary>
    FinishOption Resolve(string finishId) => finishes.FirstOrDefault(finish => finish.Id == finishId, finishes[0]);

    void SetUpChrome()
    {
        if (paletteProvider == null)
            (finishes, paletteProvider) = ([.. PaintPresetCatalog.All.Select(FinishOptionFor)], PaintColorCatalog.PaletteFor);
        // A new source may lack the selected finish, so the initial one takes its place, or the
        // first if that is missing too.
        if (!Array.Exists(finishes, finish => finish.Id == selectedFinish.Id)) selectedFinish = Resolve(initialFinishId);

        bool several = finishes.Length > 1;
        foreach (var choice in (Component[])[finishRow, previousFinishButton, nextFinishButton])
            choice?.Node.Active = several;
        if (several && rowDirty) finishRow?.Build(finishes, PickFinish, finishLevelProvider);
        rowDirty = false;
        finishRow?.SetSelected(selectedFinish.Id);
        finishLabel?.Node.Active = !several;
        finishLabel?.Value = selectedFinish.DisplayName?.ToUpperInvariant()
            + (SelectedFinishLocked ? "  " + ContentLocks.Label(SelectedFinishRequiredLevel) : "");
        if (initialized) return;

        initialized = true;
        previousFinishButton.BindWithSound(PreviousFinish);
        nextFinishButton.BindWithSound(NextFinish);
        editorPalettePreview?.Active = false;
        SetTitle(title);
    }

    // A finish that is refused stays selected and shows its palette; only the events differ.
    void ApplyFinish(FinishOption finish, bool notify)
    {
        selectedFinish = finish;
        // Read after selectedFinish is set, since SelectedFinishLocked looks at it. With
        // PreviewLocked a locked finish counts as a normal choice.
        bool blocked = !PreviewLocked && SelectedFinishLocked;
        SetUpChrome();
        // Asks for the same colour id in the new palette, and SetPalette falls back to the nearest
        // colour. ColorChanged thus comes before FinishChanged, and not at all for a refused
        // finish.
        SetPalette(paletteProvider(finish.Id), selectedColor.Id, notify && !blocked);
        if (notify && blocked) LockedFinishSelected.Raise(finish.Id, SelectedFinishRequiredLevel);
        else if (notify) FinishChanged.Raise(finish.Id);
    }

    void PickFinish(FinishOption finish)
    {
        // Picking the selected finish again does nothing unless it is locked: then the event is
        // raised once more.
        if (finish.Id != selectedFinish.Id || SelectedFinishLocked) ApplyFinish(finish, notify: true);
    }

    void StepFinish(int step)
    {
        EnsureInitialized();
        if (finishes.Length == 0) return;
        // Wraps at both ends: from the first of 5, a step of -1 gives index 4. The row's own
        // neighbour goes first, and this is the fallback when there is no row or it names none.
        int listed = Maths.Wrap(Array.FindIndex(finishes, finish => finish.Id == selectedFinish.Id) + step, finishes.Length);
        PickFinish(Resolve(finishRow?.Neighbour(selectedFinish.Id, step) ?? finishes[listed].Id));
    }
}

using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>What the panels that hold a colour picker have in common.</summary>
public static class PaintPicking
{
    /// <summary>Tells nobody. A colour that the finish's palette lacks becomes the nearest that it has.</summary>
    public static void ShowOnPicker(this ColorPicker picker, string finishId, PaintColor color)
    {
        picker.SetFinishId(finishId);
        if (!picker.SetSelectedId(color.Id)) picker.SetSelectedColor(color.Color);
    }

    /// <summary>Calls back on every pick, locked ones too, and returns what stops that.</summary>
    public static Action Listen(this ColorPicker picker, string title, Action picked)
    {
        picker.SetTitle(title);
        picker.PreviewLocked = true;
        picker.FinishChanged += OnFinishChanged;
        picker.ColorChanged += OnColorChanged;
        return () =>
        {
            picker.FinishChanged -= OnFinishChanged;
            picker.ColorChanged -= OnColorChanged;
        };

        void OnFinishChanged(string finishId) => picked();
        void OnColorChanged(Color color) => picked();
    }

    /// <summary>The car paints, with their locks as they are now.</summary>
    public static void OfferPaints(this ColorPicker picker, Func<string, IReadOnlyList<PaintColor>> paletteFor, string finishId)
    {
        picker.SetLockSource(color => ContentLocks.RequiredLevelForPaintColor(color.Id), ContentLocks.RequiredLevelForPaintFinish);
        picker.SetFinishSource(GaragePaintPanel.PaintFinishOptions, paletteFor, finishId);
    }

    public static bool ColorLocked(PaintColor color) =>
        !string.IsNullOrEmpty(color.Id) && !ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForPaintColor(color.Id));

    public static bool FinishLocked(PaintPreset finish) => !ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForPaintFinish(finish.Id));

    public static void LiftLocks(PaintPreset finish, PaintColor color)
    {
        if (FinishLocked(finish)) ContentLocks.Lift(ContentLocks.PaintFinishKey, finish.Id);
        if (ColorLocked(color)) ContentLocks.Lift(ContentLocks.PaintColorKey, color.Id);
    }
}

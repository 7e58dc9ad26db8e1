/*
 * Ties a row of chips to whichever paint booth preview is active. A tap asks the preview for a
 * look, and the rings follow the preview's Changed event rather than the tap. While enabled it
 * also follows changes of the active preview.
 */
using Vantor.Places;

namespace Vantor.UI.Widgets;

/// <summary>The chips that switch the paint booth's light between showroom, day, sunset and night.</summary>
public sealed class BoothLookSwitch : Component
{
    const int Count = 4;

    // Both in the order of the looks.
    [Authored] Button[] chips = [];
    [Authored] Graphic[] rings = [];
    [Authored] Color ringColor = new(1f, 1f, 1f, 0.85f), litRingColor = new(1f, 0.79f, 0.3f);

    PaintBoothLookPreview? watched;

    protected override void OnCreate()
    {
        // The handler reads the watched preview when tapped, so one binding serves later previews
        // too.
        foreach (var (index, chip) in chips.Take(Count).Index())
            chip.BindWithSound(() => watched?.Show((BoothLook)index));
    }

    protected override void OnEnable()
    {
        PaintBoothLookPreview.ActiveChanged += Watch;
        Watch(PaintBoothLookPreview.Active);
    }

    protected override void OnDisable()
    {
        PaintBoothLookPreview.ActiveChanged -= Watch;
        // Must come before Watch(null), which forgets the preview that has to return to the
        // showroom look.
        if (watched is { IsRunning: true }) watched.Show(BoothLook.Showroom);
        Watch(null);
    }

    void Watch(PaintBoothLookPreview? preview)
    {
        // Letting go of the old preview first keeps a repeated call from subscribing twice.
        watched?.Changed -= Light;
        watched = preview;
        watched?.Changed += Light;
        Light(watched?.Current ?? BoothLook.Showroom);
    }

    void Light(BoothLook look)
    {
        for (int i = 0; i < rings.Length; i++)
            rings[i]?.Color = i == (int)look ? litRingColor : ringColor;
    }
}

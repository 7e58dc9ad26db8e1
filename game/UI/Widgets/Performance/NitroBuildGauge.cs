/*
 * Divides a ring into one arc for each shot and colours the arcs for the bound stage or a
 * previewed one. Bind and SetPreviewStage store their stage and call Apply, which lays out the dim
 * tracks and the bright arcs, and OnFrame pulses the arcs while a preview differs from the bound
 * stage. Before the first Bind Apply does nothing, so an earlier preview appears with that Bind.
 */
namespace Vantor.UI.Widgets;

/// <summary>A ring of one arc for each nitro shot, in the colour that the car's stage gives its nitro.</summary>
public sealed class NitroBuildGauge : Component
{
    [Authored] ArcBar[] stageTracks = [], stageArcs = [];
    [Authored(Optional = true)] Text specMarker;
    [Authored] float arcGapDegrees = 12f, arcStartDegrees = 6f, trackAlpha = 0.22f;
    [Authored] Color boost1Color = new(0.15f, 0.8f, 1f), boost2Color = new(0.65f, 0.2f, 1f);
    [Authored] Color boost3Color = new(1f, 0.25f, 0.05f), boost4Color = new(1f, 0.78f, 0.12f);
    [Authored] float previewPulseDuration = 2f, previewMinimumAlpha = 0.25f;

    int boundStage = -1, previewStage = -1;

    public static string StageMark(int stage) => stage < 1 ? "S" : UpgradeSlots.LevelMark(stage);

    public Color StageColor(int stage) => stage switch { >= 4 => boost4Color, 3 => boost3Color, 2 => boost2Color, _ => boost1Color };

    public void Bind(int completedStage)
    {
        boundStage = Math.Max(completedStage, 0);
        Apply();
    }

    /// <param name="stage">-1 for none.</param>
    public void SetPreviewStage(int stage)
    {
        previewStage = stage;
        Apply();
    }

    protected override void OnFrame()
    {
        if (previewStage <= 0 || previewStage == boundStage) return;
        foreach (ArcBar arc in stageArcs) arc.Alpha = PreviewPulse.Between(previewMinimumAlpha, 1f, previewPulseDuration);
    }

    void Apply()
    {
        if (boundStage < 0 || NitroSettings.LoadDefault() is not { } nitro) return;
        // A preview of 0 counts as a preview too, and shows the ring without bright arcs.
        int shots = Math.Clamp(nitro.maxShots, 1, 3), shownStage = previewStage >= 0 ? previewStage : boundStage;
        LayOut(stageTracks, shots, StageColor(boundStage).WithAlpha(trackAlpha));
        LayOut(stageArcs, shownStage > 0 ? shots : 0, StageColor(shownStage));
        specMarker?.Value = StageMark(boundStage);
        // Puts the pulse on the new arcs at once and not a frame later.
        OnFrame();
    }

    void LayOut(ArcBar[] arcs, int shots, Color color)
    {
        for (int i = 0; i < arcs.Length; i++)
        {
            arcs[i].Enabled = i < shots;
            if (i >= shots) continue;
            // Three shots give steps of 120 degrees: arcs turned by -6, -126 and -246, each filled
            // to (120 - 12) / 360 = 0.3.
            float step = 360f / shots;
            arcs[i].Node.LocalRotation = Turn.AboutForward(-(arcStartDegrees + i * step));
            (arcs[i].Value, arcs[i].Tint) = (Math.Max(0f, step - arcGapDegrees) / 360f, color);
        }
    }
}

namespace Vantor.UI.Framework;

// Where all screens shade the stage behind them, it must not flash while one gives way to the next.
public sealed partial class MenuUIManager
{
    const float StageShade = 0.5f;
    static readonly Color StageShadeColor = Color.FromRgb(0x06142C);

    Image stageShade;

    protected override void OnLateFrame()
    {
        float seen = 0f;
        for (int i = 0; i < visible.Count; i++) seen += visible[i].RootGroup.Alpha;
        bool shaded = visible.Count > 0 && MenuAreaManager.Instance?.ActiveArea is { StaysShaded: true };
        stageShade.Alpha = shaded ? StageShade * (1f - Maths.Clamp01(seen)) : 0f;

        // Only now is it known whether a screen has begun to fade in this frame, and lets the stage through.
        nativeCanvas.CoversScreen = visible is [{ HidesScene: true }];
    }

    void BuildStageShade()
    {
        stageShade = new Node("StageShade", nativeHost).Add(new Image { Color = StageShadeColor, Alpha = 0f });
        stageShade.Rect.Fill();
    }
}

namespace Vantor.UI.Framework;

// Where all screens shade the stage behind them, it must not flash while one gives way to the next.
public sealed partial class MenuUIManager
{
    Image stageShade;

    protected override void OnLateFrame()
    {
        float seen = 0f;
        for (int i = 0; i < visible.Count; i++) seen += visible[i].RootGroup.Alpha;
        Color shade = visible.Count > 0 && MenuAreaManager.Instance?.ActiveArea is { } area ? area.Shade : Color.Clear;
        stageShade.Tint = shade.WithAlpha(shade.A * (1f - Maths.Clamp01(seen)));

        // Only now is it known whether a screen has begun to fade in this frame, and lets the stage through.
        nativeCanvas.CoversScreen = visible is [{ HidesScene: true }];
    }

    void BuildStageShade()
    {
        stageShade = new Node("StageShade", nativeHost).Add(new Image { Alpha = 0f });
        stageShade.Rect.Fill();
    }
}

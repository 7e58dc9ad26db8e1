namespace Vantor.UI.Widgets;

/// <summary>Gives canvas shaders a time that keeps running while the game is paused.</summary>
public static class UiShaderClock
{
    public static readonly ShaderId UnscaledTimeId = "_VN_UIUnscaledTime";

    static int publishedFrame = -1;

    public static void Install()
    {
        publishedFrame = -1;
        Canvases.BeforeDraw -= Tick;
        Canvases.BeforeDraw += Tick;
    }

    public static void Tick()
    {
        if (publishedFrame == Time.FrameCount) return;
        publishedFrame = Time.FrameCount;
        Shader.Globals.Set(UnscaledTimeId, Time.UnscaledNow);
    }
}

namespace Vantor.UI;

/// <summary>Keeps its rect clear of notches and system bars. Its parent must cover the whole screen.</summary>
public sealed class SafeAreaPanel : Component
{
    Rect lastSafeArea;
    Vector2 lastScreenSize;

    public void Apply()
    {
        (lastSafeArea, lastScreenSize) = (Screen.SafeArea, Screen.Size);
        if (lastScreenSize.X == 0f || lastScreenSize.Y == 0f) return;
        Node.Rect().Cover(lastSafeArea.Min / lastScreenSize, lastSafeArea.Max / lastScreenSize);
    }

    protected override void OnCreate() => Apply();

    protected override void OnFrame()
    {
        if (Screen.SafeArea != lastSafeArea || Screen.Size != lastScreenSize) Apply();
    }
}

using Vantor.UI.Framework;

namespace Vantor.App;

/// <summary>The cover of the start. It outlives the boot scene, and fades once the title has its first picture.</summary>
public sealed class BootHandoff : Component
{
    const float FadeSeconds = 0.4f, SplashTimeoutSeconds = 4f, MaxStep = 0.05f;
    const int StableFrames = 3;

    static BootHandoff? current;

    OpacityGroup group;
    Action? pendingStart;
    bool splashReady, released;

    public static bool Active => current.IsAlive();

    /// <summary>Hidden as soon as the hand-over begins.</summary>
    public Node? Spinner { get; set; }

    /// <param name="startTitle">Runs when the cover is gone; at once if there is none.</param>
    public static void SplashReady(Action? startTitle)
    {
        if (Active) (current!.pendingStart, current.splashReady) = (startTitle, true);
        else startTitle?.Invoke();
    }

    /// <summary>Lets the cover go although the boot scene is still running.</summary>
    public void Release() => released = true;

    protected override void OnCreate()
    {
        current = this;
        group = Node.GetOrAdd<OpacityGroup>();
        group.Interactable = group.BlocksRaycasts = false;
    }

    protected override void OnFirstFrame() => StartRoutine(HandOver());

    IEnumerator HandOver()
    {
        while (!released && StartupSceneGate.IsBooting) yield return null;
        Spinner?.Active = false;
        float deadline = Time.UnscaledNow + SplashTimeoutSeconds;
        while (!splashReady && Time.UnscaledNow < deadline) yield return null;
        for (int i = 0; i < StableFrames; i++) yield return null;
        for (float t = 0f; t < 1f;)
        {
            t = Maths.Clamp01(t + MathF.Min(Time.UnscaledFrame, MaxStep) / FadeSeconds);
            group.Alpha = 1f - MenuMotion.Ease(t);
            yield return null;
        }
        current = null;
        pendingStart.Raise();
        Node.Destroy();
    }
}

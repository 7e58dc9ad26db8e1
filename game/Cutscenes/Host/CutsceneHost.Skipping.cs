using Vantor.Car;
using Vantor.UI.Framework;

namespace Vantor.Cutscenes;

// While a scene runs it takes all input, and a press that is held skips it.
public sealed partial class CutsceneHost
{
    const float SkipHoldSeconds = 1f;
    const float SkipHintFrom = 0.2f;    // of the hold, so that a tap does not flash it
    const string CatcherPath = "CutsceneFx/InputCatcher";

    static readonly CutsceneStep MapRevealStep = CutsceneStep.Of(CutsceneStepKind.MapReveal);

    Node catcher;
    OpacityGroup? skipHint;
    Image? skipBar;
    float skipHeld;
    bool skipArmed, skipping, navLockHeld;

    public float SkipProgress => Running ? Maths.Clamp01(skipHeld / SkipHoldSeconds) : 0f;

    static bool IsPressed => Input.IsPointerHeld || Input.IsTapKeyDown;

    public void RequestSkip()
    {
        if (Running && !skipping) SkipToEnd();
    }

    // A press from before the scene counts only once it has been lifted.
    void TickSkipHold(float dt)
    {
        if (!Definition.Skippable || skipping) return;
        skipArmed |= !IsPressed;
        skipHeld = skipArmed && IsPressed ? skipHeld + dt : 0f;
        if (skipHeld >= SkipHoldSeconds) SkipToEnd();
    }

    // The player still ends up where the scene would have taken them.
    void SkipToEnd()
    {
        (skipping, skipHeld) = (true, 0f);
        var keptOnSkip = running.FindAll(task => task.FinishesOnSkip);
        running.RemoveAll(task => task.FinishesOnSkip);
        keptOnSkip.ForEach(task => task.SkipAhead());
        SettleOrCoast();
        running.AddRange(keptOnSkip);

        var later = groups.Skip(groupIndex + 1).SelectMany(group => group).ToList();
        groups.RemoveRange(groupIndex + 1, groups.Count - groupIndex - 1);
        if (later.FindLast(step => step.kind == CutsceneStepKind.Goto) is { } lastGoto) groups.Add([lastGoto]);
        if (later.Exists(step => step.kind == CutsceneStepKind.MapReveal)) groups.Add([MapRevealStep]);
        NextGroup();
    }

    void SettleOrCoast()
    {
        if (!LeavesByWipe) ScriptedDriveKinematics.MarkCameraCut();
        var begun = running.FindAll(task => task.Begun);
        running.Clear();
        foreach (var task in begun)
        {
            if (LeavesByWipe && task.CoastsUnderWipe) coasting.Add(task);
            else task.Settle(this);
        }
    }

    void AcquireControl()
    {
        if (!navLockHeld && MenuNavigator.Instance.OrNull() is { } navigator)
        {
            navigator.PushNavigationLock();
            navLockHeld = true;
        }
        if (catcher == null && Assets.Load<Template>(CatcherPath) is { } template)
        {
            catcher = template.Instantiate(Node);
            skipHint = catcher.FindInChildren<OpacityGroup>();
            skipBar = catcher.FindDescendant("SkipBar")!.Get<Image>();
            overlay = catcher.FindDescendant("CutsceneSpeedLines")!.Get<Image>()!;
            snowfall = catcher.FindDescendant("CutsceneSnowfall");
        }
        catcher?.Active = true;
        MenuNavigator.RefreshBackState();
    }

    void ReleaseControl()
    {
        catcher.OrNull()?.Active = false;
        if (navLockHeld) MenuNavigator.Instance.OrNull()?.PopNavigationLock();
        navLockHeld = false;
        MenuNavigator.RefreshBackState();
    }

    void ShowSkipProgress()
    {
        skipHint?.Alpha = Maths.InverseLerp(SkipHintFrom, 2f * SkipHintFrom, CutsceneRunner.SkipProgress);
        skipBar?.FillAmount = CutsceneRunner.SkipProgress;
    }
}

using Vantor.UI.Framework;

namespace Vantor.UI.Animation;

/// <summary>Fades its node in when it is shown and out when it is hidden, in place of a cut. On its way out it cannot be touched.</summary>
public sealed class ShownFade : Component
{
    const float InSeconds = 0.18f, OutSeconds = 0.1f;

    /// <summary>A press is answered in the very next picture.</summary>
    const float FirstGlimpse = 0.1f;

    static int leaving;

    OpacityGroup group;
    Routine fade;

    public static bool AnyLeaving => leaving > 0;

    /// <summary>Still in sight, but on its way out.</summary>
    public bool IsLeaving { get; private set; }

    public bool IsShown => Node.Active && !IsLeaving;

    OpacityGroup Group => group ??= Node.GetOrAdd<OpacityGroup>();

    public void SetShown(bool shown)
    {
        if (!Node.IsActiveInTree) Node.Active = shown;
        else if (shown == IsLeaving) Play(leave: !shown);
    }

    protected override void OnEnable()
    {
        Group.Alpha = FirstGlimpse;
        Play(leave: false);
    }

    // Its screen may go first, and would bring it back.
    protected override void OnDisable()
    {
        bool gone = IsLeaving;
        SetLeaving(false);
        Group.Alpha = 1f;
        if (gone) Node.Active = false;
    }

    void Play(bool leave)
    {
        StopRoutine(fade);
        SetLeaving(leave);
        fade = StartRoutine(Run(Group.Alpha, leave ? 0f : 1f));
    }

    IEnumerator Run(float from, float to)
    {
        yield return MenuMotion.Over(IsLeaving ? OutSeconds : InSeconds, t => Group.Alpha = Maths.Lerp(from, to, MenuMotion.Ease(t)));
        if (IsLeaving) Node.Active = false;
    }

    void SetLeaving(bool leaves)
    {
        if (leaves != IsLeaving) leaving += leaves ? 1 : -1;
        IsLeaving = leaves;
        (Group.Interactable, Group.BlocksRaycasts) = (!leaves, !leaves);
    }
}

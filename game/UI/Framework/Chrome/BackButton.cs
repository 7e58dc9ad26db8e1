/*
 * Runs the look and the confirmation of a screen's back button. Enabled plaques list themselves in
 * Active, and TryPlayTransition picks the last of them that can animate and starts Confirm, which
 * calls the given navigation partway through. Between confirmations, BackStateChanged leads
 * through ApplyScreenRules to SetShown, which fades the plaque in or out. The animating flag keeps
 * the two apart, since both write the group's opacity.
 */
namespace Vantor.UI.Framework;

/// <summary>A screen's back plaque. It shows itself by the navigator's rules, and swells in a glow as the player goes back.</summary>
public sealed class BackButton : Component
{
    const float GlowStartScale = 0.72f, FadeSeconds = 0.12f;

    /// <summary>
    /// In the order of enabling, so the last entry is the newest.
    /// </summary>
    static readonly List<BackButton> Active = [];

    [Authored(Optional = true)] Button button;
    [Authored(Optional = true)] Text label;

    // Lies behind the plaque, inactive until it is needed.
    [Authored(Optional = true)] Graphic glowImage;
    [Authored] float duration = 0.18f, navigationHandoff = 0.1f, selectedGrow = 1.12f, glowGrow = 1.28f;
    [Authored] Color confirmationGlow = new(1f, 0.3f, 0.1f, 0.9f);

    ScreenController? owner;
    OpacityGroup group;
    Routine animation, fade;
    /// <summary>
    /// Read once in OnCreate; each swell is reckoned from it, so repeated confirmations do not add
    /// up.
    /// </summary>
    Vector3 restingScale = Vector3.One;
    bool animating, isShown;

    public static bool AnyTransitionPlaying => Active.Exists(static plaque => plaque.animating);

    bool CanAnimate => !animating && IsRunning && button is { Interactable: true }
        && group is { Interactable: true, BlocksRaycasts: true, Alpha: > 0.001f };

    /// <summary>Lets the newest plaque in sight play its confirmation, in the course of which it navigates.</summary>
    /// <returns>False if there is none; the caller then navigates itself.</returns>
    public static bool TryPlayTransition(Action navigate)
    {
        if (Active.FindLast(static plaque => plaque.CanAnimate) is not { } newest) return false;
        newest.animation = newest.StartRoutine(newest.Confirm(navigate));
        return true;
    }

    protected override void OnCreate()
    {
        owner = Node.FindInParents<ScreenController>();
        button ??= Node.FindInChildren<Button>()!;
        // Without a button the group stays null as well, which is why later steps test for it.
        if (button == null) return;
        (group, restingScale) = (button.Node.GetOrAdd<OpacityGroup>(), button.Node.LocalScale);
        ScreenBehaviour.BindButton(button, OnTapped);
    }

    protected override void OnEnable()
    {
        Active.Add(this);
        MenuNavigator.BackStateChanged += ApplyScreenRules;
        ResetLook();
        // ResetLook may just have started a fade. A plaque that has only now been enabled takes
        // its final opacity at once instead.
        StopRoutine(fade);
        group?.Alpha = isShown ? 1f : 0f;
    }

    protected override void OnDisable()
    {
        Active.Remove(this);
        MenuNavigator.BackStateChanged -= ApplyScreenRules;
        StopRoutine(animation);
        StopRoutine(fade);
        // Confirm was stopped before its end and cannot clear this itself; left set, it would bar
        // the plaque from animating again.
        animating = false;
    }

    protected override void OnDestroy() => ScreenBehaviour.UnbindButton(button, OnTapped);

    static void OnTapped()
    {
        if (MenuNavigator.Instance is { AcceptsUserNavigation: true } navigator) navigator.SystemBack();
    }

    void ApplyScreenRules()
    {
        MenuNavigator navigator = MenuNavigator.Instance;
        // Another screen's state must not change this plaque, which keeps what it last showed.
        if (owner != null && navigator != null && navigator.CurrentScreen != owner.GetType()) return;
        label?.Value = MenuBackButton.Label;
        if (!animating) SetShown(navigator?.ShowsBackPlaque(owner, this) ?? !MenuBackButton.HiddenForIntro);
    }

    void SetShown(bool shown)
    {
        isShown = shown;
        // isShown is already noted by then, for OnEnable to read.
        if (group == null) return;
        (group.Interactable, group.BlocksRaycasts) = (shown, shown);
        (float from, float to) = (group.Alpha, shown ? 1f : 0f);
        // The new fade starts from the opacity reached so far, so a change of mind midway does not
        // jump.
        StopRoutine(fade);
        if (from == to) return;
        if (IsRunning) fade = StartRoutine(MenuMotion.Over(FadeSeconds, t => group.Alpha = Maths.Lerp(from, to, t)));
        else group.Alpha = to;
    }

    void ResetLook()
    {
        animating = false;
        button?.Node.LocalScale = restingScale;
        glowImage?.Node.Active = false;
        // Stands if ApplyScreenRules returns early because another screen is current.
        isShown = true;
        group?.Interactable = group.BlocksRaycasts = true;
        ApplyScreenRules();
    }

    IEnumerator Confirm(Action? navigate)
    {
        Type? outgoing = MenuNavigator.Instance?.CurrentScreen;
        animating = true;
        StopRoutine(fade);
        group.Interactable = group.BlocksRaycasts = false;
        glowImage?.Node.Active = true;
        // With the default times and steps of 0.04 s, navigation is raised at 0.12, the first step
        // past 0.1, and the loop ends at 0.20, the first past 0.18.
        for (float elapsed = 0f; elapsed < duration || navigate != null;)
        {
            ShowConfirmation(elapsed / duration);
            yield return null;
            elapsed += MenuMotion.Step;
            // Capped by the duration, so a longer handoff still navigates by the end of the
            // animation.
            if (elapsed < MathF.Min(navigationHandoff, duration)) continue;
            (Action? due, navigate) = (navigate, null);
            due.Raise();
        }
        ShowConfirmation(1f);
        animating = false;

        // On a screen that is leaving, the plaque stays gone.
        if (MenuNavigator.Instance?.CurrentScreen == outgoing) ResetLook();
    }

    void ShowConfirmation(float share)
    {
        // Halfway through the time t is already 0.875: with the default values the plaque is at
        // 1.105 of its size, its opacity at 0.125 and the glow's scale at 1.21.
        float t = Easing.OutCubic(share);
        button.Node.LocalScale = restingScale * Maths.Lerp(1f, selectedGrow, t);
        group.Alpha = 1f - t;
        glowImage?.Node.LocalScale = new Vector3(Maths.Lerp(GlowStartScale, glowGrow, t));
        glowImage?.Tint = confirmationGlow.WithAlpha(confirmationGlow.A * Easing.Arch(t));
    }
}

namespace Vantor.UI.Framework;

/// <summary>The parts of the menu frame that the host shows around a screen.</summary>
[Flags]
public enum SharedMenuChrome { None = 0, Railing = 1, PlayerPanel = 2, CurrencyBar = 4 }

/// <summary>The sections below the player panel.</summary>
[Flags]
public enum PlayerPanelContent { None = 0, RankedElo = 1, DailyMissions = 2, All = 3 }

/// <summary>Whether the back plaque shows only when there is somewhere to go back to.</summary>
public enum BackPolicy { HiddenAtRoot, Always }

/// <summary>A menu screen, on the root of its template. The host builds and binds it once, and then shows, ticks and hides it.</summary>
public abstract partial class ScreenController : ScreenBehaviour
{
    const float RiseHeight = 36f, RiseStep = 0.18f, LongestWait = 0.45f;

    [Authored(Optional = true)] ScreenSection[] sections = [];
    [Authored] SharedMenuChrome sharedChrome;
    [Authored] PlayerPanelContent sharedPlayerPanelContent = PlayerPanelContent.All;
    [Authored] BackPolicy backPolicy;

    // For a screen whose own ground fills the window.
    [Authored] bool hidesScene;

    OpacityGroup rootGroup;

    public BackPolicy BackPolicy => backPolicy;
    public SharedMenuChrome SharedChrome => sharedChrome;
    public PlayerPanelContent SharedPlayerPanelContent => sharedPlayerPanelContent;
    public IReadOnlyList<ScreenSection> Sections => sections;
    public MenuUIManager Manager { get; private set; }
    public bool Visible { get; private set; }

    /// <summary>True while the screen is still seen, but another one is already current.</summary>
    public bool Leaving { get; private set; }

    /// <summary>Nothing shows through it once it stands there.</summary>
    public bool HidesStage => hidesScene;

    /// <summary>Nothing shows through it now, so that what lies behind need not be drawn.</summary>
    public bool HidesScene => HidesStage && !Leaving && RootGroup.Alpha >= 1f;

    public Node Root => Node;
    public OpacityGroup RootGroup => rootGroup ??= Node.GetOrAdd<OpacityGroup>();
    public string? ScreenPrefabName => ScreenPrefabs.NameFor(GetType());
    public bool IsTransitionCovered => Manager is { IsCovered: true };

    /// <summary>True while back would first close something within the screen.</summary>
    public virtual bool HasInternalBack => false;

    public virtual bool OffersBack(BackButton plaque) => true;

    /// <summary>Once a frame while the screen is visible.</summary>
    public virtual void Tick() { }

    /// <returns>True when the screen has dealt with the system's back itself.</returns>
    public virtual bool OnBackRequested() => false;

    /// <summary>The stage behind it comes into sight, a moment before the screen itself does.</summary>
    public virtual void DressStage() { }

    public void Bind(MenuUIManager manager)
    {
        Manager = manager;
        _ = RootGroup;
        for (int i = 0; i < sections.Length; i++)
        {
            if (sections[i] != null) sections[i].Bind(this);
            else Log.Error($"[{GetType().Name}] Section slot {i} of {ScreenPrefabName} is empty; fill it.");
        }
        OnBind();
    }

    public void Unbind()
    {
        Hide();
        foreach (ScreenSection section in sections) section?.Unbind();
        OnUnbind();
        Manager = null!;
    }

    public void Show()
    {
        Leaving = false;
        if (Visible) return;
        ResetConfirm();
        Visible = true;
        OnShow();
    }

    public void BeginHide()
    {
        if (!Visible || Leaving) return;
        Leaving = true;
        OnBeginHide();
    }

    public void Hide()
    {
        if (!Visible) return;
        BeginHide();
        Visible = false;
        OnHide();
        Leaving = false;
    }

    public void SetAlpha(float alpha) => RootGroup.Alpha = alpha;

    /// <summary>Lets the content rise into place, one part a moment after the other, while the ground behind it stays.</summary>
    /// <param name="t">The share of the time that has passed. At 1 everything is there.</param>
    public void Rise(float t)
    {
        foreach (Node child in Node.Children)
        {
            if (child.Get<SafeAreaPanel>() != null) RiseParts(child, t);
        }
    }

    public void TickSections(float deltaTime)
    {
        foreach (ScreenSection section in sections)
        {
            if (section is { Active: true }) section.Tick(deltaTime);
        }
    }

    /// <summary>Enters one section and leaves all others; null leaves them all.</summary>
    public void ShowOnly(ScreenSection target)
    {
        foreach (ScreenSection section in sections)
        {
            bool wanted = section == target;
            if (section != null && section.Active != wanted) section.SetActive(wanted, immediate: false);
        }
    }

    /// <summary>Once, while the node is still inactive: no creation hook below it has run yet.</summary>
    protected virtual void OnBind() { }

    protected virtual void OnUnbind() { }

    protected virtual void OnShow() { }

    /// <summary>Exactly once before each <see cref="OnHide"/>.</summary>
    protected virtual void OnBeginHide() { }

    protected virtual void OnHide() { }

    // Only the nodes are moved, not their rects, which may be on a way of their own.
    static void RiseParts(Node panel, float t)
    {
        float wait = 0f;
        foreach (Node part in panel.Children)
        {
            if (part.Get<UiRect>() is not { } rect) continue;
            float share = Maths.Clamp01((t - wait) / (1f - LongestWait));
            part.LocalPosition = new Vector3(rect.LocalPosition + Vector2.Down * RiseHeight * (1f - Easing.OutCubic(share)), part.LocalPosition.Z);
            if (part.Active) wait = MathF.Min(wait + RiseStep, LongestWait);
        }
    }
}

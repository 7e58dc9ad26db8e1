/*
 * Holds what the tutorial overlay is to show and offers the static calls that change it. Calls
 * that show something go through Ensure, which builds the single instance and its view when
 * needed, then set the state and call Wake. Calls that take something away go through Existing, so
 * they build nothing; they only change the state, and OnFrame fades the overlay out once nothing
 * is left. The node is kept across scenes, so highlights can outlast the scene they were made in.
 */
using Vantor.Audio;
using Vantor.Vehicle;

namespace Vantor.UI.Tutorial;

/// <summary>The overlay that every tutorial speaks through: spotlights, a card, a gesture, a tap to go on, and fades.</summary>
public sealed partial class TutorialHighlighter : Component
{
    const string OverlayPath = "UI/Menu/Screens/TutorialHighlightOverlay";
    const float UsualPadding = 10f;

    static TutorialHighlighter instance;

    /// <summary>
    /// Oldest first; captions, the gesture's place and touches go by this order. A highlight is in
    /// here just while its Active is true, which HideAll depends on. Highlights hands out this very
    /// list, so whoever dismisses while walking through it needs a copy.
    /// </summary>
    readonly List<TutorialHighlight> active = [];
    /// <summary>
    /// Null until BuildOverlay has succeeded, and again after it fails.
    /// </summary>
    TutorialHighlightOverlayView view;
    UISteeringJoystick? gestureStick;
    Action? tapAnywhereAction;
    float tapAnywhereArmTime;
    /// <summary>
    /// The first stays true through the fade-out, so IsActive does too; the others drop as soon as
    /// their part is taken away.
    /// </summary>
    bool shown, messageShown, messageDims, gestureShown;

    public static bool IsActive => Existing is { shown: true };

    /// <summary>Keys and buttons that mean "go on" belong to the overlay meanwhile.</summary>
    public static bool WaitsForTap => Existing?.tapAnywhereAction != null;

    /// <summary>Oldest first.</summary>
    public static IReadOnlyList<TutorialHighlight> Highlights => Existing?.active ?? (IReadOnlyList<TutorialHighlight>)[];

    /// <summary>
    /// Looks at the clock alone and can be true with no action set. AnyTapAnswers tests both.
    /// </summary>
    public bool TapAnywhereArmed => Time.UnscaledNow >= tapAnywhereArmTime;

    bool AnyTapAnswers => tapAnywhereAction != null && TapAnywhereArmed;

    static TutorialHighlighter? Existing => instance.OrNull();

    /// <summary>
    /// TargetKind is left at its default, which is Rect because that is the first value of the
    /// enum. The answer is null without a target or when the overlay can't be built.
    /// </summary>
    public static TutorialHighlight? Show(UiRect? target, string? caption = null, bool dismissOnClick = false, float padding = UsualPadding,
        float fadeInSeconds = 0f, bool silentBlock = false) => target == null ? null : Add(new()
        {
            Target = target,
            Caption = caption,
            DismissOnClick = dismissOnClick,
            Padding = padding,
            FadeInSeconds = fadeInSeconds,
            SilentBlock = silentBlock,
        });

    public static TutorialHighlight? Show(
        Renderer renderer, string? caption = null, Camera? camera = null, bool dismissOnClick = false, float padding = UsualPadding) =>
        renderer == null ? null : ShowRenderers([renderer], caption, camera, dismissOnClick, padding);

    public static TutorialHighlight? Show(
        Node thing, string? caption = null, Camera? camera = null, bool dismissOnClick = false, float padding = UsualPadding)
    {
        if (thing == null) return null;
        // The renderers active now are collected once. Ones added to the node later are not
        // followed.
        if (thing.FindAllInChildren<Renderer>(Search.ActiveOnly) is { Count: > 0 } renderers)
            return ShowRenderers(renderers, caption, camera, dismissOnClick, padding);
        Log.Warning($"[TutorialHighlight] '{thing.Name}' has no renderers to highlight.");
        return null;
    }

    public static TutorialHighlight? Show(Bounds box, string? caption = null, Camera? camera = null, float padding = UsualPadding) =>
        Add(new() { TargetKind = TutorialHighlight.Kind.WorldBounds, WorldBounds = box, Caption = caption, Cam = camera, Padding = padding });

    /// <param name="screenRect">In pixels from the top left.</param>
    public static TutorialHighlight? Show(Func<Rect> screenRect, string? caption = null, float padding = UsualPadding) => screenRect == null
        ? null
        : Add(new() { TargetKind = TutorialHighlight.Kind.ScreenRect, ScreenRectProvider = screenRect, Caption = caption, Padding = padding });

    public static void Dismiss(TutorialHighlight highlight)
    {
        // A second call for the same highlight does nothing, so callers needn't keep track.
        if (highlight is not { Active: true } || Existing is not { } overlay) return;
        highlight.Active = false;
        overlay.active.Remove(highlight);
        // Lets the caption of an older highlight come back.
        overlay.RefreshCaption();
    }

    /// <summary>
    /// Takes away the spotlights only; a card, a gesture and a tap action stay. It ends because
    /// Dismiss removes a highlight each time round.
    /// </summary>
    public static void HideAll()
    {
        while (Existing?.active is [.., var newest]) Dismiss(newest);
    }

    /// <param name="lower">Units by which the card stands lower than it does over a race.</param>
    public static void ShowMessage(string title, string body, string prompt, bool dim, float lower = 0f)
    {
        if (Ensure() is not { } overlay) return;
        // The sound marks a card that appears. New words on a card already up come silently.
        if (!overlay.messageShown) UIAudio.PlayFallback(UICue.PopupNotice, priority: 1);
        (overlay.messageShown, overlay.messageDims) = (true, dim);
        overlay.view.ShowMessage(title, body, prompt, lower);
        overlay.Wake();
    }

    public static void HideMessage()
    {
        // The words stay in the view, so the card can fade out with them.
        if (Existing is { } overlay) overlay.messageShown = false;
    }

    /// <param name="stick">Performs the gesture too, and the hint follows its thumb.</param>
    public static void ShowGesture(TutorialGestureKind kind, UISteeringJoystick? stick = null)
    {
        if (Ensure() is not { } overlay) return;
        overlay.SetGesture(kind, stick);
        overlay.Wake();
    }

    public static void HideGesture()
    {
        if (Existing is { view: not null } overlay) overlay.SetGesture(TutorialGestureKind.None, null);
    }

    /// <summary>The action stays set until it is replaced, or cleared with null.</summary>
    public static void SetTapAnywhere(Action? action, float armDelay = 0f)
    {
        // Clearing must not build an overlay, so null only looks for an existing one.
        if ((action == null ? Existing : Ensure()) is not { } overlay) return;
        overlay.tapAnywhereAction = action;
        if (action == null) return;
        // Set before Wake, whose drawing already reads it for the prompt. With a delay of 0.5,
        // taps in the first half second don't answer and the prompt stays invisible.
        overlay.tapAnywhereArmTime = Time.UnscaledNow + Math.Max(0f, armDelay);
        overlay.Wake();
    }

    internal static void NoteCaptionChanged() => Existing?.RefreshCaption();

    protected override void OnDestroy()
    {
        if (instance == this) instance = null!;
        // Callers may still hold these highlights. Marked inactive, they are ignored by a later
        // Dismiss.
        foreach (TutorialHighlight highlight in active) highlight.Active = false;
        active.Clear();
    }

    static TutorialHighlight? ShowRenderers(List<Renderer> renderers, string? caption, Camera? camera, bool dismissOnClick, float padding) =>
        Add(new()
        {
            TargetKind = TutorialHighlight.Kind.Renderers,
            Renderers = renderers,
            Caption = caption,
            Cam = camera,
            DismissOnClick = dismissOnClick,
            Padding = padding,
        });

    static TutorialHighlight? Add(TutorialHighlight highlight)
    {
        if (Ensure() is not { } overlay) return null;
        (highlight.Active, highlight.ShownAt) = (true, Time.UnscaledNow);
        overlay.active.Add(highlight);
        // The caption is chosen before Wake draws, so the first picture already has the right
        // words.
        overlay.RefreshCaption();
        overlay.Wake(highlight.FadeInSeconds);
        return highlight;
    }

    /// <summary>
    /// Answers null when the overlay can't be built; the next call tries again. A new instance
    /// starts disabled and gets its frames only after Wake. If just the view has gone, the instance
    /// is kept and gets a new one.
    /// </summary>
    static TutorialHighlighter? Ensure()
    {
        if (Existing == null)
        {
            var node = new Node("__TutorialHighlighter");
            node.KeepAcrossScenes();
            instance = node.Add(new TutorialHighlighter { Enabled = false });
        }
        return instance.view.IsAlive() || instance.BuildOverlay() ? instance : null;
    }

    bool BuildOverlay()
    {
        Node? overlay = Assets.Load<Template>(OverlayPath)?.Instantiate(Node);
        view = overlay?.Get<TutorialHighlightOverlayView>()!;
        string? breach = overlay == null ? $"The overlay {OverlayPath} is missing."
            : view == null ? "The overlay's root lacks its TutorialHighlightOverlayView."
            : view.FindBreach();
        if (breach != null)
        {
            Log.Error("[TutorialHighlight] " + breach);
            overlay?.Destroy();
            view = null!;
            return false;
        }
        overlay!.Name = "TutorialHighlightOverlay";
        // Comes after FindBreach, as Prepare reads pieces that might be unassigned.
        view!.Prepare();
        view.OutsideBlocker.Clicked += OnOutsideClicked;
        return true;
    }

    void SetGesture(TutorialGestureKind kind, UISteeringJoystick? stick)
    {
        // Only a stick that is being replaced is stopped. HideGesture passes null, which ends the
        // demonstration of the last one.
        if (gestureStick != stick) gestureStick.OrNull()?.StopDemo();
        gestureStick = stick;
        stick?.PlayDemo(kind);
        gestureShown = kind != TutorialGestureKind.None;
        // The kind is left alone on hiding, so the hint doesn't change its picture while the
        // overlay fades.
        if (gestureShown) view.GestureHint.Kind = kind;
    }
}

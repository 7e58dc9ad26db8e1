/*
 * Draws the overlay and answers touches while it is awake. Wake switches the component on and
 * draws at once; OnFrame then drops lost targets, advances the cover and the fade, and either
 * draws or, when nothing is wanted and the fade has run out, switches everything off. Draw
 * refreshes the targets' screen rectangles and turns them into holes, from which the gesture and
 * the caption take their places. PollTouches comes after Draw, since it tests touches against
 * those rectangles.
 */
using Vantor.Audio;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Animation;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.UI.Tutorial;

// Each frame while anything is shown, on unscaled time, since lessons stop the game's.
public sealed partial class TutorialHighlighter
{
    const float FadeDuration = 0.22f, DeniedDecayPerSecond = 3.5f;
    const float CaptionGap = 64f, LeastCaptionGap = 38f, CaptionTailLength = 26f, CaptionDelay = 0.26f, CaptionOpenSeconds = 0.2f;
    const float GestureRestHeight = 0.32f;

    // A spotlight on a show leaves the show's own light around it, and one on a button most of what the button changes.
    const float DimRoundShow = 0.22f, DimRoundButton = 0.34f, DimmingPerSecond = 2f;

    readonly List<UiVectorMesh.Hole> holes = [];
    float fade, visualFadeInSeconds = FadeDuration, deniedFlash, captionShownAt;
    /// <summary>
    /// The mask's authored dimming, read on the first draw before Draw starts to overwrite it.
    /// </summary>
    float? usualDim;
    string? captionText;
    /// <summary>
    /// The first remembers, from a press to its click, that the press answered a card. The second
    /// tells whether a frame has found anything wanted since waking: what is shown and taken away
    /// before its first frame closes at once, without fading out.
    /// </summary>
    bool pressWasAnswer, seen;

    TutorialSpotlightGraphic Mask => view.SpotlightMask;
    bool Dims => active.Exists(static highlight => !highlight.IsUnderPopup) || (messageShown && messageDims) || tapAnywhereAction != null;
    /// <summary>
    /// Wider than Dims: a gesture, a cover or a highlight resting under a popup keeps the overlay
    /// awake without shading the screen.
    /// </summary>
    bool Wanted => active.Count > 0 || tapAnywhereAction != null || messageShown || gestureShown || fadePhase != FadePhase.None;

    protected override void OnFrame()
    {
        if (!view.IsAlive())
        {
            Enabled = shown = false;
            return;
        }
        float dt = Time.UnscaledFrame;
        deniedFlash = Math.Max(0f, deniedFlash - DeniedDecayPerSecond * dt);
        DropLostTargets();
        // Runs before Wanted is read, since a cover may end here and its action may show or
        // dismiss things.
        TickScreenFade(dt);
        fade = Clamp01(fade + (Wanted ? dt / visualFadeInSeconds : -dt / FadeDuration));
        seen |= Wanted;
        if (!Wanted && (fade <= 0f || !seen))
        {
            Mask.SetHoles(null);
            Enabled = shown = seen = view.Node.Active = false;
            view.MessagePanel.Node.Active = view.DrivingKeys.Node.Active = Mask.Node.Active = false;
            return;
        }
        Draw(dt);
        bool guides = tapAnywhereAction == null && active is [.., { TargetKind: TutorialHighlight.Kind.Rect, SilentBlock: false }];
        if (guides && Input.LastDevice != InputDevice.Pointer) KeyCursor.Wake();
        PollTouches();
    }

    /// <summary>
    /// Callers set their state first, because Draw does little while nothing is wanted. From rest
    /// the overlay stands there in full at once, unless a fade-in time is given; one already shown
    /// ignores that time and moves on at the usual speed.
    /// </summary>
    void Wake(float fadeInSeconds = 0f)
    {
        // A shade that is still going comes back from where it is.
        visualFadeInSeconds = shown || fadeInSeconds <= 0f ? FadeDuration : Math.Max(0.01f, fadeInSeconds);
        if (!shown) fade = fadeInSeconds > 0f ? 0f : 1f;
        Enabled = shown = view.Node.Active = true;
        Draw(dt: 0f);
    }

    void Draw(float dt)
    {
        // A spotlight that follows a talk comes as the talk goes, and not over its last line.
        float room = fadePhase == FadePhase.None ? 1f - DialoguePlayer.Opacity : 1f;
        (view.FadeGroup.Alpha, view.FadeGroup.BlocksRaycasts) = (SmoothStep(fade) * room, Wanted);
        // The shade goes as it last was, with its holes, its words and its gesture.
        if (!Wanted) return;
        view.MessagePanel.Node.Get<ShownFade>()!.SetShown(messageShown);
        view.GestureHint.Node.Active = gestureShown;
        usualDim ??= Mask.DimOpacity;
        bool isCard = tapAnywhereAction != null || messageShown;
        float dim = !Dims ? 0f
            : isCard ? usualDim.Value
            : active.TrueForAll(static highlight => highlight.SilentBlock) ? DimRoundShow : DimRoundButton;
        // It darkens the screen over a moment, or takes over from a talk's own shade.
        float before = Mask.Node.Active ? Mask.DimOpacity : room < 1f ? dim : 0f;
        // With dt at 0, as Wake passes it, the value stays where it was. From 0 to 0.34 takes 0.17
        // seconds.
        Mask.DimOpacity = MoveTowards(before, dim, DimmingPerSecond * dt);
        (Mask.Node.Active, Mask.Touchable) = (Dims || Mask.DimOpacity > 0f, Dims);
        holes.Clear();
        foreach (TutorialHighlight highlight in active)
        {
            highlight.FollowTarget();
            if (!highlight.VisibleThisFrame) continue;
            Rect hole = HoleOf(highlight);
            // The cut is given in pixels, and the ratio of the widths turns it into mask units: 16
            // on a target of 200 pixels that is 100 units wide becomes 8.
            holes.Add(new(hole, highlight.CornerCut * hole.Width / highlight.LastScreenRect.Width, Time.UnscaledNow - highlight.ShownAt));
        }
        Mask.SetHoles(holes);
        Mask.Animate(Time.UnscaledNow, deniedFlash);
        if (gestureShown) PlaceGesture();
        else view.DrivingKeys.Show(TutorialGestureKind.None, 0f);
        // Invisible until taps count, then pulses between 0.1 and 1 about every 1.6 seconds,
        // starting from 0.1.
        view.MessagePrompt.Alpha = TapAnywhereArmed ? 0.55f - 0.45f * MathF.Cos(4f * (Time.UnscaledNow - tapAnywhereArmTime)) : 0f;
        PlaceCaption();
    }

    Rect HoleOf(TutorialHighlight highlight) =>
        Rect.FromMinMax(Mask.Rect.ScreenToLocal(highlight.LastScreenRect.Min), Mask.Rect.ScreenToLocal(highlight.LastScreenRect.Max));

    void DropLostTargets()
    {
        // Dismiss takes the highlight out of the list, so the search starts afresh each time and
        // comes to an end.
        while (active.Find(static highlight => highlight.TargetKind == TutorialHighlight.Kind.Rect && !highlight.Target.IsAlive()) is { } lost)
        {
            Log.Warning("[TutorialHighlight] Highlighted object went away; dismissing.");
            Dismiss(lost);
        }
    }

    void RefreshCaption()
    {
        // The newest caption wins. The same words keep their start time, so the box doesn't open
        // again when another highlight comes or goes.
        string? caption = active.FindLast(static highlight => !string.IsNullOrEmpty(highlight.Caption))?.Caption;
        if (caption == captionText || !view.IsAlive()) return;
        (captionText, captionShownAt) = (caption, Time.UnscaledNow);
        if (caption != null) view.ShowCaption(TutorialWords.Prompt(caption));
    }

    void PlaceCaption()
    {
        var owner = active.FindLast(static highlight => highlight.VisibleThisFrame && !string.IsNullOrEmpty(highlight.Caption));
        // A highlight shown at 10.0 has its caption open from 10.26 on, over 0.2 seconds. New
        // words given to it at 12.0 open at once, as the delay has long passed.
        float opened = owner == null ? 0f
            : Easing.OutQuad((Time.UnscaledNow - Math.Max(captionShownAt, owner.ShownAt + CaptionDelay)) / CaptionOpenSeconds);
        var box = view.CaptionBox;
        box.Node.Active = opened > 0f;
        if (opened <= 0f)
        {
            Mask.ClearCaptionPlate();
            return;
        }
        Rect hole = HoleOf(owner!);
        float gapBelow = CaptionGap + owner!.RoomBelow;
        // Where it nearly fits it moves closer, since what lies above is mostly another button.
        bool below = view.FitsAbove(hole.YMin - owner.RoomBelow - LeastCaptionGap - box.Height);
        // The test above uses the least gap, the placing the full one, and Place pushes the box
        // back. With the lowest allowed edge at -488, a hole ending at -340 and a box 100 high,
        // the test gives -478 and passes; the box wants to end at -504, is stopped at -488 and
        // keeps a gap of 48.
        float reach = hole.Height / 2f + (below ? gapBelow : CaptionGap) + box.Height / 2f;
        Vector2 centre = view.Place(box, hole.Center + Vector2.UnitY * (below ? -reach : reach));
        // Width runs ahead of height: half open, the box is at 0.8 of its width and 0.28 of its
        // height.
        var scale = new Vector2(Lerp(0.6f, 1f, opened), Lerp(0.04f, 1f, opened * opened));
        box.Node.LocalScale = new Vector3(scale, 1f);
        Mask.SetCaptionPlate(Rect.FromCenter(centre, box.Size * scale), hole.Center.X, below ? 1f : -1f, CaptionTailLength * opened * opened);
    }

    void PlaceGesture()
    {
        UISteeringJoystick? stick = gestureStick.OrNull();
        TutorialGestureGraphic hint = view.GestureHint;
        hint.Node.Active = stick == null || !UISteeringJoystick.IsPressed;
        hint.Animate(stick?.DemoTime ?? Time.UnscaledNow);
        view.DrivingKeys.Show(stick == null ? TutorialGestureKind.None : hint.Kind, stick?.DemoTime ?? 0f);
        // The newest visible hole, else a point low in the middle; the stick's thumb overrides
        // both. Its rectangle counts from the top, hence the flip below.
        Vector2 point = holes is [.., var newest] ? newest.Rect.Center : Mask.Rect.Local.PointAt(new Vector2(0.5f, GestureRestHeight));
        if (stick != null && stick.TryGetThumbScreenRect(out Rect thumb))
            point = Mask.Rect.ScreenToLocal(thumb.Center.WithY(Screen.Height - thumb.Center.Y));
        view.Place(hint.Rect, point);
    }

    void PollTouches()
    {
        // Neither the press that brings the player back to his window answers a card, nor one on the wipe that still hides it.
        if (!Input.WasTapped || Time.Held || MenuNavigator.Instance?.Host?.AnyCoverShown == true) return;
        // Decided before the action runs, since that may set or clear the next one.
        // OnOutsideClicked reads it when the click follows.
        pressWasAnswer = AnyTapAnswers;
        // A copy, because the action and the click handlers may change the list. Highlights they
        // add don't get this press, and the Active test below skips those they dismiss.
        TutorialHighlight[] lit = [.. active];
        if (pressWasAnswer)
        {
            UIAudio.PlayFallback(UICue.Click);
            tapAnywhereAction!();
        }
        foreach (PointerInput pointer in Input.Pointers)
        {
            if (pointer.Action != PointerAction.Down) continue;
            foreach (TutorialHighlight highlight in Enumerable.Reverse(lit))
            {
                if (highlight is not { Active: true, VisibleThisFrame: true } || !highlight.LastScreenRect.Contains(pointer.Position)) continue;
                highlight.FireClicked();
                if (highlight.DismissOnClick) Dismiss(highlight);
            }
            // Only the first pointer that went down counts, but it reaches all lit highlights
            // under it, the newest first.
            return;
        }
    }

    // The press that answered one card ends on the next, and is no wrong touch.
    void OnOutsideClicked()
    {
        if (pressWasAnswer || AnyTapAnswers || active.Exists(highlight => highlight.SilentBlock)) return;
        deniedFlash = 1f;
        UIAudio.Play(UICue.Denied);
    }
}

using Vantor.Audio;
using Vantor.Story.Dialogue;
using Vantor.UI.CityMap;
using Vantor.UI.Garage;
using Vantor.UI.Hud;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

/// <summary>The frame around the control that keys or the gamepad would tap, and the ring by which they work on a car.</summary>
public sealed class KeyCursorFrame : Component
{
    const float Margin = 10f, PulseRate = 5f, FaintestPulse = 0.65f, PressedScale = 0.8f, FadeSeconds = 0.1f;

    // A line that far out runs beside a cut corner if its own cut is longer by this share of the way.
    const float CutGrowth = 0.59f, ShortestCut = 10f;

    [Authored] OpacityGroup frame;
    [Authored] Plate line, edge, handRing, handKeys;
    [Authored] UiRect hand;
    [Authored] Text handWords;

    string letters = "";
    bool frames;

    /// <summary>It fades in where it begins, and out with what it stood around, which may grow as its page leaves.</summary>
    float shown;

    UiRect? around;

    /// <summary>The arrows drive, or Enter only means "go on". A popup asks wherever it opens.</summary>
    static bool IsResting => ScreenStates.OverlayGoesOn
        || PopupService.Instance?.IsOpen != true && (IsDriving || ScreenStates.ResultsUnfold || MapShowsNews || ReelsTurn || ScreenHasOwnKeys);

    static bool IsDriving => RacingHudScreenView.Current is { AsksPlayer: false };

    static bool MapShowsNews => MenuNavigator.Instance?.CurrentView is VuviriCityMapScreenView { MapRevealPlaying: true };

    static bool ReelsTurn => MenuNavigator.Instance?.CurrentView is WheelSpinScreenView { IsSpinning: true };

    static bool ScreenHasOwnKeys =>
        MenuNavigator.Instance?.CurrentScreen is { } screen && (screen == MenuNavigator.Replay || screen == MenuNavigator.Splash);

    static bool PageComes => PopupService.Instance?.IsOpen != true
        && (BackButton.AnyTransitionPlaying || MenuNavigator.Instance?.CurrentView is GarageScreenView { PanelComes: true });

    static Vector2? HandBegins => PopupService.Instance?.IsOpen != true && !LetterKeys.IsOpen
        && MenuNavigator.Instance?.CurrentView is GarageScreenView garage ? garage.HandBegins : null;

    protected override void OnEnable()
    {
        Canvases.BeforeDraw += ShowFrame;    // a row of cards and what else slides have taken this frame's step by then
        letters = string.Join(' ', new[] { Key.W, Key.A, Key.S, Key.D }.Select(Input.LabelOf));
        (KeyCursor.Resting, KeyCursor.PageComes, KeyCursor.OpenMenu, KeyCursor.HandBegins) =
            (static () => IsResting, static () => PageComes, static () => PopupService.Instance?.OpenMenu, static () => HandBegins);
        KeyCursor.Moved = static () => UIAudio.PlayDetail(UICue.Focus);
    }

    protected override void OnDisable()
    {
        Canvases.BeforeDraw -= ShowFrame;
        (KeyCursor.Resting, KeyCursor.PageComes, KeyCursor.OpenMenu, KeyCursor.HandBegins) = (null, null, null, null);
        KeyCursor.Moved = null;
    }

    protected override void OnLateFrame()
    {
        hand.Node.Active = KeyCursor.Hand != null;
        if (KeyCursor.Hand is not { } place) return;
        hand.LocalPosition = Node.Rect().ScreenToLocal(place);
        (handRing.Node.Active, handKeys.Node.Active) = (KeyCursor.IsHandOut, !KeyCursor.IsHandOut);
        handRing.Node.LocalScale = new Vector3(KeyCursor.IsHandDown ? PressedScale : 1f);
        handWords.Value = Input.LastDevice == InputDevice.Gamepad ? "RIGHT STICK" : letters;
    }

    void ShowFrame()
    {
        // Who types has not left what opened the field, but it lies below.
        UiRect? framed = Input.WantsText && !LetterKeys.IsOpen ? null : KeyCursor.Framed;

        // What closes keeps it, but is not framed anew, as when the player has typed there.
        if (!frames && !OpacityGroup.AllowsUse(framed?.Node)) framed = null;
        frames = framed != null && SeenOf(framed).Overlaps(new Rect(Vector2.Zero, Screen.Size));
        if (frames) around = framed;

        // A pale control has a frame like any other; one that fades away takes it along. After a talk it comes as that goes.
        float step = Time.UnscaledFrame / FadeSeconds, most = MathF.Min(1f - DialoguePlayer.Opacity, 3f * OpacityGroup.AlphaOf(around?.Node));
        shown = frames ? MathF.Min(shown + step, most) : MathF.Max(0f, shown - step);
        frame.Alpha = shown * Maths.Lerp(FaintestPulse, 1f, 0.5f + 0.5f * MathF.Sin(PulseRate * Time.UnscaledNow));
        frame.Node.Active = shown > 0f && around is { Node.IsActiveInTree: true };
        if (shown > 0f && around.IsAlive()) Place(around, SeenOf(around));
    }

    void Place(UiRect framed, Rect pixels)
    {
        if (pixels.Height <= 0f) return;
        UiRect layer = Node.Rect();
        Rect local = Rect.FromMinMax(layer.ScreenToLocal(pixels.Min), layer.ScreenToLocal(pixels.Max));

        // Over a slider stands the figure that it changes.
        var margin = new Vector2(Margin, framed.Node.Get<Slider>() == null ? Margin : 0f);
        if (framed.Node.Get<LabelSlot>() is { } pin) local = pin.BoundsWithMarks(layer);
        UiRect rect = frame.Node.Rect();
        (rect.LocalPosition, rect.Size) = (local.Center, local.Size + 2f * margin);
        TakeOutline(framed);
    }

    /// <summary>It leans with a slab, and its corners are cut like those of the card that it stands round.</summary>
    void TakeOutline(UiRect framed)
    {
        Plate? body = framed.Node.FindInChildren<Plate>();
        if (body != null && Vector2.Distance(body.Rect.Size, framed.Size) > 3f * Margin) body = null;
        Vector4 cut = (body?.Cut ?? default) * framed.BoundsIn(Node.Rect()).Width / framed.Width;
        line.Shape = edge.Shape = body?.Shape ?? PlateShape.Cut;
        line.Cut = Vector4.Max(cut, new Vector4(ShortestCut)) + new Vector4(Margin * CutGrowth);
        edge.Cut = line.Cut + new Vector4(edge.RimWidth * CutGrowth);
    }

    /// <summary>Of a card that a list shows in part, the rest lies beneath other buttons. None is seen until it has scrolled there.</summary>
    static Rect SeenOf(UiRect framed)
    {
        Rect whole = WithTag(framed);
        RectClip? clip = framed.Node.FindInParents<ScrollView>()?.Viewport.Node.Get<RectClip>();
        return clip != null ? whole.Intersection(clip.ScreenRect) : whole;
    }

    /// <summary>Where a tag lies across the upper or lower edge, the line goes round it, and not through its words.</summary>
    static Rect WithTag(UiRect framed)
    {
        Rect whole = framed.ScreenRect;
        float bottom = whole.Min.Y, top = whole.Max.Y;
        foreach (Node child in framed.Node.Children)
        {
            if (!child.Active || child.Get<ContentFit>() == null) continue;
            Rect tag = child.Rect().ScreenRect;
            if (tag.Min.Y < whole.Max.Y && tag.Max.Y > whole.Min.Y) (bottom, top) = (MathF.Min(bottom, tag.Min.Y), MathF.Max(top, tag.Max.Y));
        }
        return Rect.FromMinMax(whole.Min.WithY(bottom), whole.Max.WithY(top));
    }
}

using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Animation;
using Vantor.UI.Widgets;
using static Vantor.UI.Widgets.MapMarkerGraphic;

namespace Vantor.UI.CityMap;

/// <summary>How a pin stands at the moment.</summary>
/// <param name="StarGate">The stars had and needed, where they are what locks it.</param>
public readonly record struct PinState(bool Locked, string? StarGate, bool OffersStar, bool Cleared = false);

/// <summary>One event's pin: its outline and picture by family, and the chips that say what it gives or needs.</summary>
public sealed class LabelSlot : Component
{
    [Authored] Button button;
    [Authored] OpacityGroup group, marks, locks;
    [Authored] UiRect pointer;
    [Authored] MapMarkerGraphic nextGlow, fill, familyRim, storyRim, lockVeil, tip;
    [Authored] MapMarkerGraphic[] outlines = [];
    [Authored] ShownFade glowFade;
    [Authored] PinFaceImage face;
    [Authored] Image icon;
    [Authored] MapCarPicture car, ghost;
    [Authored] MapChip badge, starChip, lockChip, lockOnlyChip, coinChip;
    [Authored] Node questMark;

    // How far its marks and foot reach beyond it; a long badge goes further.
    static readonly Vector2 MarksReach = new(22f, 12f);

    string? shownId;
    bool story, hasBadge;

    public UiRect Rect => Node.Rect();
    public Button Button => button;
    public OpacityGroup Group => group;
    public UiRect Pointer => pointer;
    public Graphic NextGlow => nextGlow;

    /// <summary>What it is and brings. They go with the star of a won event.</summary>
    public OpacityGroup Marks => marks;

    public OpacityGroup Locks => locks;

    public Node LockChip => lockChip.Node;
    public MapPinFamily Family { get; private set; }

    /// <summary>Where the pin's star lifts off.</summary>
    public UiRect StarPlace => starChip.Node.Active ? starChip.Node.Rect() : Rect;

    public Rect BoundsWithMarks(UiRect layer)
    {
        Rect bounds = Rect.BoundsIn(layer);
        Vector2 reach = MarksReach * bounds.Width / Rect.Width;
        bounds = new Rect(bounds.Min - reach, bounds.Size + 2f * reach);
        return badge.Node.Active ? bounds.Union(badge.Node.Rect().BoundsIn(layer)) : bounds;
    }

    public void ShowGlow(bool shown, Color color)
    {
        glowFade.SetShown(shown);
        if (shown) nextGlow.Color = color;
    }

    public void ApplyArt(int pin)
    {
        if (MapPins.IdOf(pin) != shownId) Dress(pin);
        if (Family is MapPinFamily.Time or MapPinFamily.Goal) ShowCar(null);
    }

    public void Show(PinState state)
    {
        lockVeil.Node.Active = state.Locked;
        questMark.Active = story && !state.Cleared;
        badge.Node.Active = hasBadge && !state.Cleared;
        starChip.Show(MapTexts.OneStar);
        starChip.Node.Active = !state.Locked && state.OffersStar;
        lockChip.ShowIf(state.Locked, state.StarGate);
        lockOnlyChip.Node.Active = state is { Locked: true, StarGate: null };
        coinChip.Node.Active = !story && state is { Locked: false, OffersStar: false };
    }

    /// <summary>The head alone, as a picture in a row.</summary>
    public void ShowAsEmblem(int pin)
    {
        pointer.Node.Active = false;
        ApplyArt(pin);
        Show(new PinState(Locked: false, StarGate: null, OffersStar: false, Cleared: true));
        coinChip.Node.Active = group.BlocksRaycasts = button.Enabled = false;
        lockVeil.Node.Active = MapPins.IsLocked(pin);
    }

    // The car's photo comes late, and fades in over the emblem.
    protected override void OnLateFrame() => icon.Alpha = 1f - car.Opacity;

    void Dress(int pin)
    {
        (shownId, Family, story) = (MapPins.IdOf(pin), MapLook.FamilyOf(pin), pin < MapPins.FirstSidePin);
        CardStyle style = MapLook.StyleOf(Family);

        // The pointer of a bubble is its tail.
        var shape = style.shape == PinShape.Bubble && pointer.Node.Active ? PinShape.TaillessBubble : style.shape;
        foreach (MapMarkerGraphic outline in outlines) outline.Shape = shape;
        face.Shape = shape;
        face.ShowSprite(MapLook.ShowsFace(Family) ? MapLook.FaceOf(pin) : null);

        // Strangers are silhouettes, and need a bright ground.
        (fill.Color, fill.RimColor) = face.Enabled ? (style.rim, style.light) : (style.light, Color.Lerp(style.dark, style.light, 0.4f));
        familyRim.Color = badge.Rim = style.rim;
        storyRim.Node.Active = story;
        tip.Color = story ? storyRim.Color : style.rim;
        icon.Sprite = style.emblem;
        icon.Enabled = !face.Enabled;
        var (badgeIcon, badgeText) = MapLook.BadgeFor(pin);
        badge.Show(badgeIcon, badgeText);
        hasBadge = badge.Node.Active;
        ShowCar(Family == MapPinFamily.Job ? MapCareerEvents.BuildConfig(MapPins.EventAt(pin)) : null);
    }

    void ShowCar(RaceConfig? config)
    {
        var request = MapCarPicture.For(Family, config);
        car.Show(request);
        ghost.Show(Family == MapPinFamily.Time ? request : null);
    }
}

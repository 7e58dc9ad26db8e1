/*
 * Shows one track as a card and hands itself to the tap handler, which can read Track from it.
 * Show sets everything that depends on the chosen and locked states, which are independent: a
 * locked card can be chosen and grows tall, but keeps its dark art and gets no selected tag. Call
 * Bind once, since each call adds a handler, and Show whenever either state changes.
 */
namespace Vantor.UI.Widgets;

/// <summary>One pass in the list of tracks, taller when it is the chosen one.</summary>
public sealed class TrackPassCard : Component
{
    [Authored] Button button;
    [Authored] CutImage art;
    [Authored] ArcadeText title;
    [Authored] Text flatTitle;
    [Authored] Node frame, selectedFrame, selectedTag, lockBadge;
    [Authored] Rect artWindow = new(0f, 0.18f, 1f, 0.4f);    // where the road runs
    [Authored] float chosenHeight = 170f, otherHeight = 120f;
    [Authored] Color otherArt = new(0.62f, 0.68f, 0.76f), lockedArt = new(0.2f, 0.23f, 0.28f), lockedText = new(0.5f, 0.57f, 0.66f);

    public TrackDefinition Track { get; private set; }

    public void Bind(Action<TrackPassCard> tapped) => button.Clicked += () => tapped?.Invoke(this);

    public void Show(TrackDefinition track, bool chosen, bool locked)
    {
        (Track, Node.Active, button.Chosen) = (track, true, chosen);
        if (Node.Get<LayoutSize>() is { } size) size.Minimum = size.Preferred = new Vector2(-1f, chosen ? chosenHeight : otherHeight);
        title.Text = flatTitle.Value = track?.ShortName.ToUpperInvariant() ?? "-";
        (title.Node.Active, flatTitle.Node.Active, flatTitle.Color) = (chosen, !chosen, locked ? lockedText : Color.White);
        // Without key art of its own, the track supplies art for its default conditions.
        art.ShowSprite(track?.KeyArtImage ?? track?.KeyArtFor(TrackConditions.Default(track)), artWindow);
        art.Color = locked ? lockedArt : chosen ? Color.White : otherArt;
        // Only Z and W are written; X and Y stay as the source from which they are restored when
        // the card is no longer chosen.
        art.Cut = new Vector4(art.Cut.X, art.Cut.Y, chosen ? 0f : art.Cut.X, chosen ? 0f : art.Cut.Y);    // its stages stand right below
        (frame.Active, selectedFrame.Active, selectedTag.Active, lockBadge.Active) = (!chosen, chosen, chosen && !locked, locked);
    }
}

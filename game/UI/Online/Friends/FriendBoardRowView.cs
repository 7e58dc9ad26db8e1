/*
 * Fills one reusable row of the friends screen. Bind must run before the first Show, because it
 * notes the authored positions that Show later overwrites. Show lays the row out for an incoming
 * request, a request the player sent, a line with a single button, or a plain line with a rank or
 * an age. ShowCar follows when the row's place on screen is known, and asks for the picture or
 * drops it. Taps pass through Act, which hands the row itself to the callbacks, and these read
 * Entry and Payload from it.
 */
using Vantor.Online;
using Vantor.Rendering;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

/// <summary>A driver on the friends screen, with one line about them and their rank, a thing to do, or how long ago it was.</summary>
public sealed class FriendBoardRowView : Component
{
    const float RatedFill = 0.13f, UnratedFill = 0.05f, ActionPadding = 40f, EmblemBesideButtons = 0.84f, NameClearance = 14f;

    static readonly Color unratedBadge = new(0.55f, 0.65f, 0.75f, 0.28f);

    [Authored] Graphic plate, fill;
    [Authored] Color unratedColor = new(0.29f, 0.38f, 0.47f), navy = new(0.047f, 0.125f, 0.212f), incomingName = MenuStyle.Go;
    [Authored] Button rowButton, actionButton, declineButton;
    [Authored] RawImage carImage;
    [Authored] Rect carCrop = new(0.08f, 0.3043f, 0.84f, 0.3915f);
    [Authored] Text carName, nameLabel, lineLabel, speciesLabel, divisionLabel, actionLabel, agoLabel;
    [Authored] Node rankRoot, rankText, silhouette;
    [Authored] RankBadgeCatalog rankBadges;
    [Authored] Image rankBadge;
    [Authored] Y2KHologramGraphic rankHologram;
    [Authored] float requestRankX = 548f, lineWidthRanked = 360f, lineWidthWide = 440f, actionXWithDecline = -112f;

    RowCarPhoto photo;
    /// <summary>
    /// Keeps ShowCar from asking again for what it has already asked for. Show and OnDisable reset
    /// it, so the next ShowCar(true) makes a new request.
    /// </summary>
    bool carShown;
    /// <summary>
    /// Negative infinity lets a row's first driver be tapped at once, as the time passed since then
    /// exceeds any span.
    /// </summary>
    float rankX, actionX, speciesY, takenOverAt = float.NegativeInfinity;

    /// <summary>What a row says beyond the driver.</summary>
    public readonly record struct Words(string Line, string? Action = null, bool Declinable = false, string? Ago = null);

    public FriendEntry? Entry { get; private set; }

    /// <summary>What it tells of whom, by which it is found again in a newer list.</summary>
    public string? Subject => Entry == null ? null : Entry.id + lineLabel.Value;

    public object? Payload { get; private set; }

    /// <summary>
    /// A second call after Show would take the moved emblem and button for their authored places.
    /// </summary>
    public void Bind(Action<FriendBoardRowView> onTap, Action<FriendBoardRowView> onAction, Action<FriendBoardRowView> onDecline)
    {
        (rankX, actionX) = (rankRoot.Rect().Position.X, actionButton.Node.Rect().Position.X);
        speciesY = speciesLabel.Rect.Position.Y;
        rowButton.BindWithSound(() => Act(onTap));
        actionButton.BindWithSound(() => Act(onAction));
        declineButton.BindWithSound(() => Act(onDecline));
    }

    /// <summary>The car's picture follows with <see cref="ShowCar"/>.</summary>
    public void Show(FriendEntry entry, in Words words, bool interactive, object? payload = null)
    {
        // The picture is cleared only when the driver changes, so a refresh with the same driver
        // doesn't blank it.
        if (Entry?.id != entry.id)
        {
            // After Clear there is no earlier driver whom a tap could have meant, so no waiting
            // starts.
            if (Entry != null) takenOverAt = Time.UnscaledNow;
            photo?.Clear();
        }
        Entry = entry;
        Payload = payload;
        Node.Active = true;
        carShown = false;
        bool hasAction = !string.IsNullOrEmpty(words.Action), showAgo = !hasAction && !string.IsNullOrEmpty(words.Ago);
        // A button or an age takes the emblem's place, except on requests, which keep it beside
        // their buttons.
        bool showRank = words.Declinable || !hasAction && !showAgo;

        bool besideAction = hasAction && words.Declinable;
        float emblemX = besideAction ? requestRankX : rankX;
        rankRoot.Active = showRank;
        rankRoot.Rect().Position = rankRoot.Rect().Position.WithX(emblemX);
        rankRoot.LocalScale = new Vector3(besideAction ? EmblemBesideButtons : 1f);
        rankText.Active = showRank && !words.Declinable;
        // With the emblem at 548 and a name that starts at 100, the name gets 548 - 100 - 14 =
        // 434.
        nameLabel.Rect.Width = showRank ? emblemX - nameLabel.Rect.Position.X - NameClearance : lineWidthWide;
        ShowDriver(entry);
        nameLabel.Color = besideAction ? incomingName : Color.White;
        lineLabel.Value = words.Line ?? "";
        lineLabel.Rect.Width = showRank ? lineWidthRanked : lineWidthWide;

        (actionButton.Node.Active, declineButton.Node.Active, agoLabel.Node.Active) = (hasAction, words.Declinable, showAgo);
        // Must come after the widths above, since ShowAction replaces them when the button stands
        // alone.
        if (hasAction) ShowAction(words);
        agoLabel.Value = words.Ago ?? "";
        actionButton.Interactable = declineButton.Interactable = interactive;
        // Somebody who is no friend yet has no menu.
        rowButton.Interactable = interactive && !words.Declinable;
    }

    public void Clear() => (Entry, Payload, Node.Active) = (null, null, false);

    /// <summary>Takes the picture of the driver's car, or gives it back.</summary>
    public void ShowCar(bool shown, int detail)
    {
        if (Entry == null || shown == carShown) return;
        carShown = shown;
        photo ??= new RowCarPhoto(carImage, carCrop);
        if (!shown)
        {
            photo.Clear();
            return;
        }
        CarDefinition? car = ContentRegistry.GetCarById(Entry.car_id);
        photo.ShowPhoto(RowCarPhoto.RequestFor(Entry.snapshot, car, isOwn: Entry.id == LocalPlayerProfile.SyncedUserId).WithDetail(detail));
    }

    protected override void OnDisable()
    {
        photo?.Release();
        carShown = false;
    }

    /// <summary>
    /// Drops a tap that comes within the double-click time of a change of driver, as it was
    /// probably meant for the one before.
    /// </summary>
    void Act(Action<FriendBoardRowView> act)
    {
        if (Time.UnscaledNow - takenOverAt >= Pointers.DoubleClickSeconds) act(this);
    }

    void ShowDriver(FriendEntry entry)
    {
        // An elo below zero means unrated. Zero is still a rating.
        bool rated = entry.elo >= 0;
        RankedLadder.Tier tier = RankedLadder.ForElo(entry.elo);
        // A tier without a catalogue colour falls back to the unrated one. The fill is only
        // tinted: unrated red is 0.047 + 0.05 * (0.29 - 0.047), about 0.059.
        Color color = rated && rankBadges.TryGetColor(tier, out Color species) ? species : unratedColor;
        (plate.Color, fill.Color) = (color, Color.Lerp(navy, color, rated ? RatedFill : UnratedFill));

        CarDefinition? car = ContentRegistry.GetCarById(entry.car_id);
        carName.Value = car?.DisplayName.ToUpperInvariant() ?? "";
        silhouette.Active = car == null;
        DriverNameText.Show(nameLabel, DriverNameText.Of(entry.handle));

        RankArt.Show(rankBadge, rankHologram, rankBadges, tier);
        // Stands after RankArt.Show so that the unrated look has the last word.
        if (!rated) (rankHologram.Enabled, rankBadge.Color) = (false, unratedBadge);
        speciesLabel.Value = rated ? tier.Species.ToUpperInvariant() : LocalizationService.Get(LocKey.UiDailyBoardUnrated, "UNRATED");
        speciesLabel.Rect.Position = new Vector2(0f, rated ? speciesY : 0f);    // with no division below it, beside the emblem's middle
        divisionLabel.Value = rated ? tier.Division.ToUpperInvariant() : "";
        divisionLabel.Color = color;
    }

    void ShowAction(in Words words)
    {
        actionLabel.Value = words.Action!;
        UiRect button = actionButton.Node.Rect();
        button.Width = actionLabel.PreferredWidth + ActionPadding;
        button.Position = button.Position.WithX(words.Declinable ? actionXWithDecline : actionX);
        if (words.Declinable) return;
        // The button's x counts back from the right edge. In a row 900 wide, with x at -20 and a
        // button of 160, 900 - 20 - 160 - 14 leaves 706, and each label subtracts its own start.
        float room = Node.Rect().Width + button.Position.X - button.Width - NameClearance;
        nameLabel.Rect.Width = room - nameLabel.Rect.Position.X;
        lineLabel.Rect.Width = room - lineLabel.Rect.Position.X;
    }
}

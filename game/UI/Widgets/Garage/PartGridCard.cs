/*
 * Turns a part's state into the tags, shades and frames of its grid card. SetPart rewrites them
 * all on each call, so a reused card keeps no old tag. Optional pieces that a layout lacks are
 * skipped.
 */
namespace Vantor.UI.Widgets;

/// <summary>A part in a grid, with one tag for where it stands.</summary>
public sealed class PartGridCard : SelectionCard
{
    const float NoneAlpha = 0.35f;

    [Authored(Optional = true)] Node pickedHighlight, onCarChip, onCarFrame, ownedChip, inUseChip, countBadge, priceChip, lockChip;
    [Authored(Optional = true)] Node lockShade, unownedShade, noneSlash;
    [Authored(Optional = true)] Text countLabel, priceLabel, lockLabel;
    [Authored(Optional = true)] Image accent;
    [Authored(Optional = true)] OpacityGroup artworkFade;

    public enum State { None, OnCar, Owned, Price, Locked, InUse }

    protected override bool DriveSelectionVisuals => false;

    /// <param name="detail">The price, or the level that unlocks it.</param>
    public void SetPart(State state, string? detail, bool picked, int copies)
    {
        // The car's present part stays marked as chosen even while another one is picked.
        Button?.Chosen = picked || state == State.OnCar;
        inUseChip?.Active = state == State.InUse;
        // One copy needs no badge; two show as ×2.
        countBadge?.Active = copies > 1;
        countLabel?.Value = $"×{copies:N0}";
        onCarChip?.Active = state == State.OnCar;
        onCarFrame?.Active = state == State.OnCar;
        ownedChip?.Active = state == State.Owned;
        priceChip?.Active = state == State.Price;
        // Picking a part that is for sale lifts its shade, though the price stays.
        unownedShade?.Active = state == State.Price && !picked;
        lockChip?.Active = state == State.Locked;
        lockShade?.Active = state == State.Locked;
        pickedHighlight?.Active = picked;
        // The detail has a different meaning in each state, so only the label of the visible chip
        // takes it.
        if (state == State.Price) priceLabel?.Value = detail;
        if (state == State.Locked) lockLabel?.Value = detail;
    }

    public void SetAccent(Sprite? sprite, Color color)
    {
        // Without a sprite the accent is hidden, not left as a plain patch of colour.
        if (accent != null) (accent.Sprite, accent.Color, accent.Node.Active) = (sprite, color, sprite != null);
    }

    /// <summary>For the card that stands for having no such part.</summary>
    public void SetNone(bool none)
    {
        artworkFade?.Alpha = none ? NoneAlpha : 1f;
        noneSlash?.Active = none;
    }
}

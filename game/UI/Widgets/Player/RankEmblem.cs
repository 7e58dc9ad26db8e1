/*
 * Shows the badge, division name and glow for an elo. Show looks up the tier's art, colour and
 * hologram in the catalogue and hands them to SetArt, which can also be called by itself with
 * other art; Hide clears through the same path.
 */
using Vantor.Rendering;

namespace Vantor.UI.Widgets;

/// <summary>The badge and division of a rating.</summary>
public sealed class RankEmblem : Component
{
    [Authored] RankBadgeCatalog rankBadges;
    [Authored] Image art;
    [Authored(Optional = true)] Y2KHologramGraphic artHologram;
    [Authored] Text division;
    [Authored(Optional = true)] Glow divisionShadow;

    public void Show(int elo)
    {
        RankedLadder.Tier tier = RankedLadder.ForElo(elo);
        // White also stands in where there is no catalogue or it has no colour for the tier.
        if (rankBadges == null || !rankBadges.TryGetColor(tier, out Color color)) color = Color.White;

        // The pictures are coloured already: only a hologram of one takes the species' colour.
        Y2KHologramSource? hologram = artHologram == null ? null : rankBadges?.HologramFor(tier);
        SetArt(rankBadges?.ArtFor(tier), hologram, hologram == null ? Color.White : color);
        (division.Value, division.Node.Active) = (tier.Division.ToUpperInvariant(), true);
        // The glow takes the new colour but keeps its own alpha.
        divisionShadow?.Color = color.WithAlpha(divisionShadow.Color.A);
    }

    public void Hide()
    {
        SetArt(null, null, Color.White);
        division.Node.Active = false;
    }

    public void SetArt(Sprite? sprite, Y2KHologramSource? hologram, Color color)
    {
        // Switched off first, so that the early return below leaves no hologram of the previous
        // art.
        artHologram?.Enabled = false;
        (art.Sprite, art.Color, art.Enabled) = (sprite, color, sprite != null);
        if (artHologram == null || sprite == null || hologram == null) return;

        artHologram.Palette = Y2KHologramPalette.Tint;
        artHologram.SetPreparedSource(hologram);
        artHologram.Enabled = true;
    }
}

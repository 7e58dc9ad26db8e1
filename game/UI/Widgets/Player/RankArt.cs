using Vantor.Rendering;

namespace Vantor.UI.Widgets;

/// <summary>Puts a tier's species on an image.</summary>
static class RankArt
{
    /// <summary>
    /// The pictures are coloured already: only a hologram of one takes the species' colour. Without a catalogue the image is hidden.
    /// </summary>
    public static void Show(Image image, Y2KHologramGraphic? hologram, RankBadgeCatalog? catalog, RankedLadder.Tier tier)
    {
        if (image == null) return;
        Sprite? art = catalog?.ArtFor(tier);
        hologram?.Enabled = false;
        (image.Sprite, image.Color, image.Enabled) = (art, Color.White, art != null);
        if (hologram == null || art == null || catalog?.HologramFor(tier) is not { } source) return;

        if (catalog.TryGetColor(tier, out Color color)) image.Color = color;
        hologram.Palette = Y2KHologramPalette.Tint;
        hologram.SetPreparedSource(source);
        hologram.Enabled = true;
    }
}

using Vantor.Rendering;

namespace Vantor.Data;

/// <summary>The emblems of the ranked ladder: one for each tier, and a colour and a picture for each species.</summary>
public sealed class RankBadgeCatalog : Asset
{
    // Pictures are named by their paths, so that they are loaded only when one is shown.
    public string[] badges = new string[RankedLadder.TierCount];
    public Color[] speciesColors = new Color[RankedLadder.SpeciesCount];
    public string[] speciesArt = new string[RankedLadder.SpeciesCount];
    public string[] speciesHolograms = new string[RankedLadder.SpeciesCount];

    public Sprite? For(RankedLadder.Tier tier) => Assets.Load<Sprite>(badges.ElementAtOrDefault(tier.Index));

    public Sprite? ForElo(int elo) => For(RankedLadder.ForElo(elo));

    public Sprite? ArtFor(RankedLadder.Tier tier) => Assets.Load<Sprite>(speciesArt.ElementAtOrDefault(tier.SpeciesIndex));

    public Y2KHologramSource? HologramFor(RankedLadder.Tier tier) =>
        Assets.Load<Y2KHologramSource>(speciesHolograms.ElementAtOrDefault(tier.SpeciesIndex));

    public bool TryGetColor(RankedLadder.Tier tier, out Color color)
    {
        color = speciesColors.ElementAtOrDefault(tier.SpeciesIndex) is { A: > 0 } authored ? authored : Color.Clear;
        return color.A > 0;
    }
}

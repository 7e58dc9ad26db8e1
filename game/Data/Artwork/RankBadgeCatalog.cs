using Vantor.Engine.UI;
using Vantor.Rendering;

namespace Vantor.Data;

/// <summary>The emblems of the ranked ladder: one for each tier, and a colour and a picture for each species.</summary>
public sealed class RankBadgeCatalog : Asset
{
    public Sprite[] badges = new Sprite[RankedLadder.TierCount];
    public Color[] speciesColors = new Color[RankedLadder.SpeciesCount];
    public Sprite[] speciesArt = new Sprite[RankedLadder.SpeciesCount];
    public Y2KHologramSource[] speciesHolograms = new Y2KHologramSource[RankedLadder.SpeciesCount];

    public Sprite For(RankedLadder.Tier tier) => badges.ElementAtOrDefault(tier.Index);

    public Sprite ForElo(int elo) => For(RankedLadder.ForElo(elo));

    public Sprite ArtFor(RankedLadder.Tier tier) => speciesArt.ElementAtOrDefault(tier.SpeciesIndex);

    public Y2KHologramSource HologramFor(RankedLadder.Tier tier) => speciesHolograms.ElementAtOrDefault(tier.SpeciesIndex);

    public bool TryGetColor(RankedLadder.Tier tier, out Color color)
    {
        color = speciesColors.ElementAtOrDefault(tier.SpeciesIndex) is { A: > 0 } authored ? authored : Color.Clear;
        return color.A > 0;
    }
}

namespace Vantor.Economy;

/// <summary>The picture of a booster.</summary>
public sealed class BoosterArtwork : Asset
{
    static readonly KeptAsset<BoosterArtwork> Kept = new("Boosters/BoosterArtwork");

    public string silverIcon;    // a sprite's path, so that the rules load no pictures

    public static Sprite? Icon => Assets.Load<Sprite>(Kept.LoadOnce()?.silverIcon);
}

namespace Vantor.UI.Stores;

/// <summary>The plainest card of an item: its picture, to be tapped.</summary>
public sealed class RetailCatalogItemView : Component
{
    [Authored] Button button;
    [Authored] Image artwork;

    public Button Button => button;
    public Image Artwork => artwork;
}

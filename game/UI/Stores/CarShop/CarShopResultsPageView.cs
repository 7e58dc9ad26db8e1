namespace Vantor.UI.Stores;

/// <summary>A page that lists cars: a count, and below it the copies of its card.</summary>
public sealed class CarShopResultsPageView : Component
{
    [Authored] CarShopCardView cardTemplate;
    [Authored] Text countLabel;

    public UiRect Content => Node.Rect();
    public CarShopCardView CardTemplate => cardTemplate;
    public Text CountLabel => countLabel;
}

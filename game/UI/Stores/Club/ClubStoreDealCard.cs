using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>One of the club's Gold offers. Its button works without the Gold too, so that the store can say what is missing.</summary>
public sealed class ClubStoreDealCard : Component
{
    [Authored] Button buyButton, infoButton;
    [Authored] Text title, eyebrow;
    [Authored] PayButton payButton;
    [Authored] ClubStoreDealShowcase showcase;

    /// <summary>Each lies in a row of its own.</summary>
    [Authored(Optional = true)] Text[] contentLabels = [];

    Action<string>? purchase;
    ClubOffer offer;

    public string? ItemId => offer?.Id;

    public void Bind(ClubOffer shown, Action<string> onBuy)
    {
        (offer, purchase) = (shown, onBuy);
        buyButton.BindWithSound(Buy);
        infoButton.BindWithSound(ShowContents);
        title.Value = (offer.DisplayName?.ToUpperInvariant()).OrIfBlank(ItemId);
        eyebrow.Value = ClubBundleValue.SavingPercent(offer) is > 0 and var saving
            ? $"SAVE {saving}%"
            : offer.MarketingLabel.OrIfBlank(offer.Kind == ClubOfferKind.Bundle ? "CLUB BUNDLE" : "CLUB EXCLUSIVE");
        List<ClubRewardVisual> visuals = ClubRewardVisual.Build(offer);
        showcase.Present(visuals);
        BoxedLabels.Fill(contentLabels, visuals.ConvertAll(visual => Counted(visual) ?? $"{visual.Name} {visual.KindLabel}".TrimEnd()));
        Refresh();
    }

    public void Refresh() => payButton.Set(CurrencyIcons.Gold(offer.GoldPrice), ClubEconomy.CanAfford(offer.GoldPrice));

    public void Unbind()
    {
        buyButton.Clicked -= Buy;
        infoButton.Clicked -= ShowContents;
        purchase = null;
    }

    static string? Counted(ClubRewardVisual visual) => visual.Amount < 2 ? null : $"{visual.Amount:N0} {visual.KindLabel}";

    void Buy() => purchase?.Invoke(ItemId!);

    void ShowContents()
    {
        List<ClubRewardVisual> visuals = ClubRewardVisual.Build(offer);
        // A deal of one thing that is named after it has nothing more to list.
        IEnumerable<string> contents = visuals.Select(visual => Counted(visual) ?? visual.Name)
            .Where(name => !name.Equals(offer.DisplayName, StringComparison.OrdinalIgnoreCase));
        StoreNotices.Show(offer.DisplayName, $"{offer.Description}\n\n{string.Join('\n', contents)}".TrimEnd(), visuals);
    }
}

using Vantor.Car.Preview;

namespace Vantor.UI.Popups;

public enum PurchaseCurrency { Silver, Gold }

/// <summary>
/// A purchase as it is put to the player: what, for how much, and the ways in which it may be paid. It moves no money itself. A
/// way to pay exists only if its callback is given, and Gold is paid in full.
/// </summary>
public sealed partial class PurchaseOffer
{
    public readonly string Heading, ItemName, Category, Detail, Highlight, Note, ShortNote, ConfirmLabel;
    public readonly int Price;
    public readonly PurchaseCurrency Currency;
    public readonly Sprite? Icon;
    public readonly CarDefinition? FitCar;
    public readonly CouponEligibility CouponEligibility;
    public readonly CurrencyFlow CoverFlow;
    public readonly Action? Confirmed, Closed;
    public readonly Action<int>? ConfirmedWithCoupons;

    /// <summary>Each gets the coupons first, then the workshop points or the Gold that was approved.</summary>
    public readonly Action<int, int>? ConfirmedWithWorkshopPoints, ConfirmedWithCover;

    /// <summary>Asked again at the moment of paying.</summary>
    public readonly Func<int>? CurrentPrice;

    public readonly Func<bool>? Revalidate;

    public PurchaseOffer(
        string? heading, string itemName, int price, Action? confirmed, PurchaseCurrency currency, string? category = null,
        string? detail = null, string? highlight = null, string? note = null, string? shortNote = null, Sprite? icon = null,
        string? confirmLabel = null, Action? closed = null, CouponEligibility couponEligibility = default,
        Action<int>? confirmedWithCoupons = null, Func<int>? currentPrice = null, Func<bool>? revalidate = null,
        Action<int, int>? confirmedWithWorkshopPoints = null, CarDefinition? fitCar = null, CurrencyFlow coverFlow = default,
        Action<int, int>? confirmedWithCover = null)
    {
        Heading = heading ?? "";
        Category = category ?? "";
        Detail = detail ?? "";
        Highlight = highlight ?? "";
        Note = note ?? "";
        Price = Math.Max(0, price);
        Currency = currency;
        Icon = icon;
        FitCar = fitCar;
        (Confirmed, Closed, ConfirmedWithCoupons) = (confirmed, closed, confirmedWithCoupons);
        (CurrentPrice, Revalidate) = (currentPrice, revalidate);
        ItemName = itemName.OrIfBlank("-");
        ShortNote = shortNote ?? (IsGold ? GoldShortNote : SilverShortNote);
        ConfirmLabel = confirmLabel.OrIfBlank(LocalizationService.Get(LocKey.UiPopupConfirmDefault, "BUY"));
        if (IsGold) return;

        ConfirmedWithWorkshopPoints = confirmedWithWorkshopPoints;
        if (confirmedWithCover != null && SilverCover.Eligible(coverFlow))
            (ConfirmedWithCover, CoverFlow) = (confirmedWithCover, coverFlow);
        if (confirmedWithCoupons != null || ConfirmedWithCover != null) CouponEligibility = couponEligibility;
    }

    /// <summary>A car to show large: the one that the part goes on, unless another is given.</summary>
    public CarPreviewRequest? Photo
    {
        get => field ?? (FitCar != null ? CarPreviewRequest.ForLocalSetup(FitCar) : null);
        init;
    }

    /// <summary>For a white icon, which takes on the colour of what is sold.</summary>
    public Color IconTint { get; init; } = Color.White;

    public int SelectedCoupons { get; private set; }
    public int SelectedWorkshopPoints { get; private set; }

    /// <summary>The Gold that the player was last shown for covering a shortfall.</summary>
    public int ApprovedGold { get; set; }

    /// <summary>From then on the prompt keeps the sums that the player agreed to, for as long as it takes to go.</summary>
    public bool Paid { get; set; }

    /// <summary>Set by the prompt while it is open.</summary>
    public Action? RefreshAction { get; set; }

    public int PriceAfterCoupons => CouponEligibility.Eligible ? EconomyFormulas.PriceAfterCoupons(Price, SelectedCoupons) : Price;
    public int FinalPrice => EconomyFormulas.SilverAfterWorkshopPoints(PriceAfterCoupons, SelectedWorkshopPoints);
    [MemberNotNullWhen(true, nameof(ConfirmedWithWorkshopPoints))]
    public bool AcceptsWorkshopPoints => ConfirmedWithWorkshopPoints != null;
    public int MaxWorkshopPoints =>
        AcceptsWorkshopPoints ? EconomyFormulas.DefaultWorkshopPoints(PriceAfterCoupons, WorkshopPoints.Balance) : 0;
    public SilverCoverQuote Cover => SilverCover.Quote(IsGold ? 0 : FinalPrice, CoverFlow);
    public bool Affordable => IsGold ? ClubEconomy.CanAfford(FinalPrice) : Cover.Affordable;
    public int Balance => IsGold ? ClubEconomy.Gold : StoryEconomy.Cash;
    public int Shortfall => Math.Max(0, FinalPrice - Balance);

    bool IsGold => Currency == PurchaseCurrency.Gold;

    /// <summary>Also puts in as many workshop points as the new price can take.</summary>
    public void SelectCoupons(int count)
    {
        int owned = CouponEligibility.Eligible && Price > 0 ? CouponWallet.GetCount(CouponEligibility.Category) : 0;
        SelectedCoupons = Math.Clamp(count, 0, Math.Min(EconomyFormulas.MaxCoupons, owned));
        SelectWorkshopPoints(MaxWorkshopPoints);
    }

    public void SelectWorkshopPoints(int points)
    {
        SelectedWorkshopPoints = Math.Clamp(points, 0, MaxWorkshopPoints);
        RefreshAction.Raise();
    }
}

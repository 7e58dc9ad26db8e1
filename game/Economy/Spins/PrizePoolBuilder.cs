/*
 * Builds the weighted prize lists for the regular and the super wheel from tables of outcome rows.
 * BuildWheel and BuildSuper each fill a fresh builder's pool row by row, skipping rows that RowsOf
 * rejects. Content is gathered into families by kind, and AddSlice divides a row's percentage
 * among them. Weights are relative, so a row that yields nothing raises the chances of the others.
 * Cosmetic rows of the regular wheel are handled last and together, because what one row offers
 * depends on its place among them.
 */
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using static Vantor.Economy.EconomySpec;
using Kind = Vantor.Economy.WheelSpinPrizeKind;

namespace Vantor.Economy;

/// <summary>Turns a wheel's table into its prizes. A row's chance is shared by its families, and theirs by their things.</summary>
internal sealed class PrizePoolBuilder
{
    /// <summary>
    /// In Silver: a rim whose category band reaches this sum is top band, which the super wheel's
    /// cosmetic rows are limited to.
    /// </summary>
    const int TopBandSilver = 10_000;
    const int CouponsInPackage = 12;
    const int SilverStep = 500;

    readonly List<WheelSpinPrize> pool = [];

    /// <summary>
    /// Categories held back by the coming-soon notice can't be won as single coupons.
    /// </summary>
    public static List<CouponCategory> DealtCoupons => [.. CouponWallet.Categories.Where(category => !ComingSoonNotice.Holds(category))];

    /// <summary>
    /// Spoilers made for one car only are left out, as the winner may not own that car.
    /// </summary>
    static Family SpoilerFamily =>
        Family.Of(Kind.Spoiler, ContentRegistry.Spoilers.Where(wing => !wing.CarExclusive), wing => wing.DisplayName);

    static Family ExhaustFamily => Family.Of(Kind.Exhaust, ContentRegistry.Exhausts.Where(tip => !tip.IsDefault), tip => tip.DisplayName);

    /// <summary>
    /// One entry for each value of the enum, so a new kit joins the pool by itself.
    /// </summary>
    static Family KitFamily =>
        new(Kind.TuningKit, [.. Enum.GetValues<TuningKit>().Select(kit => (TuningKits.DefinitionIdOf(kit), TuningKits.DisplayName(kit)))]);

    public static List<WheelSpinPrize> BuildWheel(List<SpinOutcome> table)
    {
        var builder = new PrizePoolBuilder();
        foreach (var row in RowsOf(table)) builder.AddWheelRow(row);
        // AddWheelRow ignores cosmetic rows, so they are added here, sorted from cheapest to
        // dearest as AddCosmetics requires.
        builder.AddCosmetics([.. RowsOf(table).Where(row => row.Kind == SpinOutcomeKind.Cosmetic).OrderBy(row => row.Silver)]);
        if (builder.pool.Count == 0) Log.Warning("[WheelSpin] Prize pool is empty: no content resolved from ContentRegistry.");
        return builder.pool;
    }

    public static List<WheelSpinPrize> BuildSuper(List<SpinOutcome> table)
    {
        var builder = new PrizePoolBuilder();
        foreach (var row in RowsOf(table)) builder.AddSuperRow(row);
        return builder.pool;
    }

    /// <summary>
    /// A null table gives no rows. A null row fails the comparison and is dropped along with those
    /// of zero or negative percentage.
    /// </summary>
    static IEnumerable<SpinOutcome> RowsOf(List<SpinOutcome> table) => table?.Where(row => row?.Percent > 0) ?? [];

    static bool IsTopBandRim(WheelDefinition rim) => RimPricing.BandSilver(rim.Category) >= TopBandSilver;

    static Family Rims(Func<WheelDefinition, bool> wanted) =>
        Family.Of(Kind.Rim, ContentRegistry.PurchasableWheels.Where(wanted), rim => rim.DisplayName);

    static Family Cars(Func<CarDefinition, bool> wanted) => Family.Of(Kind.Car, ContentRegistry.Cars.Where(wanted), car => car.DisplayName);

    /// <summary>
    /// A kind without a case adds nothing here; cosmetic rows are left to AddCosmetics.
    /// </summary>
    void AddWheelRow(SpinOutcome row)
    {
        switch (row.Kind)
        {
            case SpinOutcomeKind.Silver: AddCurrency(row, Kind.Silver, row.Silver, row.Percent); break;
            case SpinOutcomeKind.Gold: AddCurrency(row, Kind.Gold, row.Gold, row.Percent); break;
            case SpinOutcomeKind.Coupon: AddCoupons(row); break;
            case SpinOutcomeKind.Car: AddSlice(row, Cars(_ => true)); break;
            case SpinOutcomeKind.SilverBooster: AddBooster(row); break;
        }
    }

    void AddSuperRow(SpinOutcome row)
    {
        switch (row.Kind)
        {
            case SpinOutcomeKind.Silver: AddSilverRange(row); break;
            case SpinOutcomeKind.Gold: AddCurrency(row, Kind.Gold, row.Gold, row.Percent); break;
            case SpinOutcomeKind.Coupon: AddCouponPackage(row); break;
            case SpinOutcomeKind.Cosmetic: AddSlice(row, Rims(IsTopBandRim)); break;
            case SpinOutcomeKind.Car: AddSlice(row, Cars(car => car.MarketBand is MarketBand.Desirable or MarketBand.Collector)); break;
        }
    }

    /// <summary>Rows climb the tiers from the cheapest, passing over empty ones; the dearest row takes all that are left.</summary>
    void AddCosmetics(List<SpinOutcome> rows)
    {
        // The first tier holds no families, so a lone row moves on to the second and takes both
        // filled tiers. With three rows and content in both, the first two offer the second tier
        // and the last offers the top-band rims.
        Family[][] tiers = [[], [Rims(rim => !IsTopBandRim(rim)), SpoilerFamily, ExhaustFamily, KitFamily], [Rims(IsTopBandRim)]];
        int top = tiers.Length - 1;
        for (int index = 0; index < rows.Count; index++)
        {
            int tier = Math.Min(index, top);
            while (tier < top && tiers[tier].All(family => family.Entries.Count == 0)) tier++;
            // Only the last row reaches up to the top tier, so no higher tier goes unoffered when
            // there are few rows.
            int last = index == rows.Count - 1 ? top : tier;
            AddSlice(rows[index], [.. tiers[tier..(last + 1)].SelectMany(families => families)]);
        }
    }

    /// <summary>
    /// Families share the row equally whatever their size. A row of 12 percent with filled families
    /// of 3 and 6 things gives 6 to each family, so 2 to each thing in the first and 1 in the
    /// second.
    /// </summary>
    void AddSlice(SpinOutcome row, params Family[] families)
    {
        // Empty families are removed before dividing, so they take no share and the entry count
        // below is never zero.
        var filled = Array.FindAll(families, family => family.Entries.Count > 0);
        if (filled.Length == 0) Log.Warning($"[WheelSpin] '{row.Label}' has no content: its {row.Percent}% is shared out over the rest.");
        foreach (var (kind, entries) in filled)
        {
            foreach (var (id, name) in entries) Add(row, kind, id, name, row.Percent / filled.Length / entries.Count);
        }
    }

    /// <summary>
    /// Categories share the row evenly: 8 percent over four of them is 2 each. With none dealt the
    /// loop doesn't run, so nothing is divided by zero.
    /// </summary>
    void AddCoupons(SpinOutcome row)
    {
        var dealt = DealtCoupons;
        foreach (var category in dealt)
            Add(row, Kind.Coupon, CouponWallet.DefinitionId(category), CouponTicketView.CategoryName(category), row.Percent / dealt.Count);
    }

    /// <summary>
    /// A booster has no content behind it, hence the empty id; its kind alone decides what is
    /// granted.
    /// </summary>
    void AddBooster(SpinOutcome row) => Add(row, Kind.SilverBooster, "", PrizeTaxonomy.LabelOf(Kind.SilverBooster), row.Percent);

    void AddCouponPackage(SpinOutcome row) =>
        Add(row, Kind.Coupon, CouponWallet.DefinitionId(CouponCategory.Performance), "PERFORMANCE COUPONS", row.Percent, CouponsInPackage);

    /// <summary>
    /// A range becomes three prizes, lowest, middle and highest, with equal shares: 30 percent
    /// gives 10 each. Without a higher maximum there is one fixed amount with the full share.
    /// </summary>
    void AddSilverRange(SpinOutcome row)
    {
        int middle = Amounts.Nearest(row.MeanSilver, SilverStep);
        int[] amounts = row.Silver < row.SilverMax ? [row.Silver, middle, row.SilverMax] : [row.Silver];
        foreach (int amount in amounts) AddCurrency(row, Kind.Silver, amount, row.Percent / amounts.Length);
    }

    void AddCurrency(SpinOutcome row, Kind kind, int amount, float weight)
    {
        // An amount of zero or less makes no prize, and its share falls to the rest of the pool.
        if (amount < 1) return;
        // Money is ranked by its amount, while the prizes made in Add are ranked by kind alone.
        // Gold is converted to Silver for its value, so that both can be compared.
        var rarity = PrizeTaxonomy.RarityOfCurrency(kind, amount);
        pool.Add(new(kind, rarity, "", amount, amount.ToString("N0"), PrizeTaxonomy.LabelOf(kind), weight, row.Rare)
        {
            Slice = row.Label,
            Value = kind == Kind.Gold ? EconomyFormulas.ShadowSilver(amount) : amount,
        });
    }

    /// <summary>
    /// The value is the row's mean, not the thing's own price, so all things from one row count as
    /// equally good when reel fillers are compared.
    /// </summary>
    void Add(SpinOutcome row, Kind kind, string id, string name, float weight, int amount = 1) =>
        pool.Add(new(kind, PrizeTaxonomy.RarityOf(kind), id, amount, name, PrizeTaxonomy.LabelOf(kind), weight, row.Rare)
        {
            Slice = row.Label,
            Value = row.MeanSilver,
        });

    sealed record Family(Kind Kind, List<(string Id, string Name)> Entries)
    {
        /// <summary>
        /// Things with a blank id are skipped, since a prize is later looked up by its id.
        /// </summary>
        public static Family Of<T>(Kind kind, IEnumerable<T> things, Func<T, string> nameOf) where T : IIdentified =>
            new(kind, [.. things.Where(thing => !string.IsNullOrWhiteSpace(thing.Id)).Select(thing => (thing.Id, nameOf(thing)))]);
    }
}

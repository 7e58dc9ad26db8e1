/*
 * Draws the tile's progress as a row of lines, filled for the parts owned, and beside it the next
 * part with its price. ShowProgress takes the counts and has SupplyLines make up missing lines.
 * ShowNextPart chooses the part and stores its price, from which RefreshAffordability colours the
 * plate and the top-up. SetGated redraws from the same stored price, so it can come before or
 * after ShowNextPart.
 */
namespace Vantor.UI.Widgets;

// How far the stage has come, and the part to buy next.
public sealed partial class PerformanceSummaryTile
{
    [Authored(Optional = true)] RowLayout upgradesRoot;
    [Authored(Optional = true)] Template linePrefab;
    [Authored] int fullSizeLineCount = 8;
    [Authored(Optional = true)] Text nextStageLabel, stageCountLabel, nextPartName, priceLabel, topUpWord, topUpValue;
    [Authored(Optional = true)] Node nextUpgradeGroup, fullyBuiltGroup, topUpTag;
    [Authored(Optional = true)] Graphic nextPartIcon, pricePlate;
    [Authored] GraphicSkin affordablePlate, unaffordablePlate;
    [Authored] Color affordableTextColor = new(0.92f, 1f, 0.94f), unaffordableTextColor = new(1f, 0.54f, 0.58f);

    /// <summary>Next parts that the player has seen on their cards, each with its car.</summary>
    static readonly HashSet<string> LookedAt = [];

    string nextPartKey = "";
    /// <summary>
    /// Null when there is no next part; RefreshAffordability then changes nothing.
    /// </summary>
    int? nextPrice;
    bool gated;

    /// <summary>A locked tile names no price.</summary>
    public void SetGated(bool value)
    {
        gated = value;
        RefreshAffordability();
    }

    void ShowProgress(int owned, int total)
    {
        bool more = CompletedStage < CarUpgradePlan.MaxStageIndex;
        nextStageLabel?.Value = more ? $"NEXT <color=#59D9FF>{CarUpgradePlan.StageBadge(CompletedStage + 1)}</color>" : "";
        stageCountLabel?.Value = $"<color=#59D9FF>{owned}</color><size=60%><color=#9FB6C8>/{total}</color></size>";
        if (upgradesRoot == null) return;
        List<UpgradeLine> lines = SupplyLines(total);
        // A service comes before the parts, and counts as none of them.
        bool fills = previewPart != null && !CarUpgradePlan.IsMaintenance(previewPart);
        foreach (var (i, line) in lines.Index())
        {
            line.Node.Active = i < total;
            line.SetFilled(i < owned);
            line.SetNext(i == owned && comparison == null, isNews: !LookedAt.Contains(nextPartKey));
            // A preview that completes the stage pulses the whole row, any other just the next
            // line.
            line.SetPreviewPulse(fills && (previewCompletesStage || i == owned));
        }
        float scale = total > fullSizeLineCount && lines.Count > 0 ? WidthOf(fullSizeLineCount) / WidthOf(total) : 1f;
        upgradesRoot.Node.LocalScale = new Vector3(scale, scale, 1f);

        float WidthOf(int count) => count * lines[0].Node.Rect().Width + (count - 1) * upgradesRoot.Spacing;
    }

    List<UpgradeLine> SupplyLines(int needed)
    {
        var lines = upgradesRoot.Node.FindAllInChildren<UpgradeLine>();
        while (lines.Count < needed)
        {
            // The template comes first, then a copy of a line already in the row. With neither,
            // the loop has to break, as the count could not grow.
            Node? copy = linePrefab?.Instantiate(upgradesRoot.Node) ?? lines.FirstOrDefault()?.Node.Clone(upgradesRoot.Node);
            if (copy == null)
            {
                Log.Error($"[PerformanceSummaryTile] {Node.Name} needs {needed} lines, but its row has no line and no line template.");
                break;
            }
            copy.Name = "RuntimeUpgradeLine_" + lines.Count;
            lines.Add(copy.Get<UpgradeLine>()!);
        }
        return lines;
    }

    void ShowNextPart(CarDefinition car, VehicleUpgradeDefinition? part)
    {
        if (nextUpgradeGroup == null) return;
        CarUpgradePlan plan = CarUpgradePlan.For(car);
        // Maintenance that is due takes the place of whatever part was passed in, even of none.
        if (TuneUpOffer.NeedsMaintenance(car, plan)) part = plan.Maintenance;
        nextUpgradeGroup.Active = part != null;
        fullyBuiltGroup?.Active = part == null;
        // The price has to be stored before RefreshAffordability below reads it.
        nextPrice = part == null ? null : StoryPricing.UpgradeCost(car, part);
        nextPartIcon.ShowSprite(part?.Icon);
        nextPartName?.Value = part?.DisplayName.ToUpperInvariant() ?? "";
        RefreshAffordability();
    }

    void RefreshAffordability()
    {
        if (pricePlate == null || nextPrice is not { } price) return;
        var quote = new WorkshopPoints.PartQuote(price);
        pricePlate.Node.Active = !gated;
        pricePlate.Wear(quote.EnoughPoints ? affordablePlate : unaffordablePlate);
        priceLabel?.Value = CurrencyIcons.WorkshopPoints(quote.Points) + (quote.EnoughPoints ? "  <color=#73FF99>›</color>" : "");
        priceLabel?.Color = InkFor(quote.EnoughPoints);
        // The price and this tag go by the points alone, while the top-up figure goes by
        // Affordable, so an unaffordable price colour can stand beside an affordable top-up.
        topUpTag?.Active = !gated && !quote.EnoughPoints;
        topUpWord?.Value = PriceTag.TopUpWord(quote);
        topUpValue?.Value = LocaleFormatting.Integer(quote.SilverTopUp);
        topUpValue?.Color = InkFor(quote.Affordable);
    }

    Color InkFor(bool affordable) => affordable ? affordableTextColor : unaffordableTextColor;
}

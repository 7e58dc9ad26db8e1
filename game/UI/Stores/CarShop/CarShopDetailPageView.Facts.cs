/*
 * Fills the fact cards of the car page from the car, its look and the shared listing, and hides
 * the condition, wheel and colour cards when they have nothing to show. Picking a dealer colour
 * goes the other way: SelectDealerOption writes the new photo request, price and purchase into the
 * listing and then calls ApplyListing.
 */
using Vantor.Car.Preview;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// The cards below the photos: figures, condition, wheels and the dealer's colours.
public sealed partial class CarShopDetailPageView
{
    static readonly Color WarnColor = new(0.85f, 0.4f, 0.1f), ReadyColor = new(0.13f, 0.64f, 0.35f), DetailColor = new(0.36f, 0.42f, 0.47f);

    [Authored] Text drivetrainValue, powerValue, torqueValue, redlineValue, weightValue, gearsValue, gripValue;
    [Authored] Node conditionCard, wheelCard, optionsCard;
    [Authored] Text conditionTitle, conditionDetail, ownedTag, wheelName;
    [Authored] Image conditionMark, wheelImage, wheelBrandLogo;
    [Authored] Sprite readySign, warnSign;
    [Authored] SwatchGrid optionSwatches;

    Routine? wheelArrival;

    /// <summary>
    /// The limits themselves count as neutral: 0.35 gives FRONT, while 0.4 and 0.6 give NEUTRAL.
    /// </summary>
    public static string BalanceLabel(float gripBalance) => gripBalance switch { < 0.4f => "FRONT", > 0.6f => "REAR", _ => "NEUTRAL" };

    /// <summary>
    /// Figures of zero or less come out as a dash through CarSale.Figure; drivetrain and balance
    /// have no such fallback.
    /// </summary>
    void FillSpecs(CarDefinition car)
    {
        SetText(drivetrainValue, car.Drivetrain.ToString());
        SetText(powerValue, CarSale.Figure("{0:0} HP", car.EnginePowerHp));
        SetText(torqueValue, CarSale.Figure("{0:0} NM", car.PeakTorqueNm));
        SetText(redlineValue, CarSale.Figure("{0:N0} RPM", car.RedlineRpm));
        SetText(weightValue, CarSale.Figure("{0:N0} KG", car.WeightKg));
        SetText(gearsValue, CarSale.Figure("{0}-SPEED", car.GearCount));
        SetText(gripValue, BalanceLabel(car.GripBalance));
    }

    void FillCondition()
    {
        bool hasDetail = !string.IsNullOrEmpty(listing.conditionDetail);
        // Either text is enough to show the card; the warn flag alone is not.
        conditionCard.Active = hasDetail || !string.IsNullOrEmpty(listing.conditionTitle);
        SetText(conditionTitle, listing.conditionTitle);
        SetText(conditionDetail, listing.conditionDetail);
        SetShown(conditionDetail, hasDetail);
        conditionTitle.Color = conditionMark.Color = listing.warn ? WarnColor : ReadyColor;
        conditionMark.Sprite = listing.warn ? warnSign : readySign;
        // Without a warning the detail stays grey, and only the title and mark turn green.
        conditionDetail.Color = listing.warn ? WarnColor : DetailColor;
        SetText(ownedTag, listing.ownedTag);
        SetShown(ownedTag, !string.IsNullOrEmpty(listing.ownedTag));
    }

    void FillWheel(WheelDefinition? wheel, CarVisualCustomization look)
    {
        Sprite? picture = wheel?.PictureIn(look.RimFinish, look.RimColor, look.RimLip);
        // A missing wheel gives no picture either, so past the return below the wheel is known to
        // be there.
        wheelCard.Active = picture != null;
        if (!wheelCard.Active) return;
        wheelImage.Sprite = picture;
        // A fade still running for the previous wheel would work on the same image's alpha as the
        // new one.
        StopRoutine(wheelArrival);
        wheelArrival = StartRoutine(ShowWheelWhenDrawn());
        RimBrands.Split(wheel!.DisplayName.OrIfBlank(wheel.Id).ToUpperInvariant(), out Sprite? logo, out string model);
        RimBrands.Apply(wheelBrandLogo, logo);
        SetText(wheelName, model);
    }

    IEnumerator ShowWheelWhenDrawn()
    {
        try
        {
            // Invisible while part pictures are still being made, so the fade starts only once
            // PartPictures is idle.
            wheelImage.Alpha = 0f;
            while (PartPictures.IsBusy) yield return null;
            yield return MenuMotion.Appear(wheelImage);
        }
        finally
        {
            // Reached when the fade ends, throws or has its enumerator disposed, so the image is
            // not left transparent.
            wheelImage.Alpha = 1f;
        }
    }

    void BuildDealerOptions()
    {
        // A single colour is no choice, so the card needs at least two options and a listing from
        // the dealer tab.
        optionsCard.Active = listing is { sourceTab: ShopTab.Dealer, dealerOptions.Count: > 1 };
        if (!optionsCard.Active) return;
        optionSwatches.Build(listing.dealerOptions.Select(trim => trim.color), SelectDealerOption);

        // After a visit the listing still holds the colour that was picked.
        optionSwatches.SelectById(listing.baseRequest.Customization.PaintColor.Id);
    }

    void SelectDealerOption(PaintColor picked)
    {
        // Matched by colour Id; a colour that is not among the options changes nothing.
        if (listing.dealerOptions.FirstOrDefault(option => option.color.Id == picked.Id) is not { } trim) return;
        optionSwatches.SelectById(picked.Id);
        (listing.baseRequest, listing.price) = (StoryMarket.DealerPhotoRequest(trim), trim.price);
        // The purchase has to change together with the price and photo, or the button would still
        // buy the earlier colour. The argument is ignored here.
        listing.purchase = _ => StoryMarket.TryBuyDealer(trim);
        // Comes last, when request, price and purchase all belong to the same option.
        ApplyListing();
    }
}

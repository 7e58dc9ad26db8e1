/*
 * Fills the card's picture, its condition chips and the footer's record, style and pay.
 * ShowConditions sets picture and chips together, ShowSideWork then recolours the rims of whatever
 * is unusual, and ShowPay totals the reward. FitFooterChips comes last, as it measures what the
 * others have shown. The picture is read through a callback, so pictured remembers which one is
 * wanted and pictureRead tells Fade whether it may be lit.
 */
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.CityMap;

// The hour and the weather, the twists of side work, and what a win brings.
public sealed partial class MapEventCard
{
    const float FooterMargin = 56f;

    /// <summary>So much lower a picture is cut for a card with a car, which then stands on the road and not on the wall beside it.</summary>
    const float RoadBelow = 0.144f;

    [Authored] MapChip timeChip, weatherChip, reverseConditionChip, regularStyleChip, regularRecordChip;
    [Authored]
    MapChip selectionStarChip, selectionLockedStarChip, promptChip, cardLockChip, cardCoinChip, cardHotTimerChip,
        cardHotDoubleChip;
    [Authored] RowLayout regularRow, prizeRow;
    [Authored]
    Sprite dayConditionSprite, sunsetConditionSprite, nightConditionSprite, clearConditionSprite, clearNightConditionSprite,
        rainConditionSprite;
    [Authored] Color twistRim = new(1f, 0.62f, 0.2f), sidePlainRim = new(0.722f, 0.8f, 0.859f);

    static readonly Color Darkness = new(0.12f, 0.16f, 0.22f);

    (TrackDefinition? Track, TrackConditions Conditions, bool HasCar)? pictured;
    /// <summary>
    /// Stays true while the last card's picture waits to be replaced. It is false only when a
    /// default stands in for a track whose art is still to come.
    /// </summary>
    bool pictureRead;

    public void ShowHotClock(string timeLeft)
    {
        // The double chip decides whether there is a clock at all, so ShowPay must have run for
        // this event.
        cardHotTimerChip.ShowIf(cardHotDoubleChip.Node.Active, timeLeft);
        // The clock takes room in the footer, so the fit is tested again.
        FitFooterChips();
    }

    void ShowConditions(TrackDefinition track, TrackConditions conditions)
    {
        ShowPicture(track, conditions);
        var (timeIcon, time) = conditions.TimeOfDay switch
        {
            TrackTimeOfDay.Day => (dayConditionSprite, LocalizationService.Get(LocKey.UiMapDay, "DAY")),
            TrackTimeOfDay.Sunset => (sunsetConditionSprite, LocalizationService.Get(LocKey.UiMapSunset, "SUNSET")),
            _ => (nightConditionSprite, LocalizationService.Get(LocKey.UiMapNight, "NIGHT")),
        };
        timeChip.Show(timeIcon, time);
        // Only a clear sky has an icon of its own for night; rain looks the same at each hour.
        Sprite clearIcon = conditions.TimeOfDay == TrackTimeOfDay.Night ? clearNightConditionSprite : clearConditionSprite;
        if (conditions.IsRaining) weatherChip.Show(rainConditionSprite, LocalizationService.Get(LocKey.UiMapRain, "RAIN"));
        else weatherChip.Show(clearIcon, LocalizationService.Get(LocKey.UiDailyConditionsClear, "CLEAR"));
    }

    // Until it has been read, the last card's stays. The first has none, and is dark rather than of another hour.
    void ShowPicture(TrackDefinition? track, TrackConditions conditions)
    {
        cardSubjectCar.Light = CarPreviewCards.LightIn(conditions);
        // Decides how the picture is cut, so ApplyCardArt must have set the car before this.
        bool hasCar = cardSubjectCar.Node.Active;
        var wanted = (track, conditions, hasCar);
        // The same track, conditions and cut are not read again. ShowGarage empties the field to
        // force a new read.
        if (pictured == wanted) return;
        pictured = wanted;
        var window = new Rect(0f, hasCar ? -RoadBelow : 0f, 1f, 1f);
        if (track == null || cardTrackRender.Picture == null)
        {
            cardTrackRender.ShowSprite(defaultTrackRender, window);
            // With no track the default is the final picture and may be lit. With one it only
            // fills the gap, and stays dark until the art comes.
            pictureRead = track == null;
        }
        track?.FindKeyArt(conditions, art =>
        {
            // The answer may come after the card has gone or turned to another event; it must not
            // replace the newer picture.
            if (!this.IsAlive() || pictured != wanted) return;
            cardTrackRender.ShowSprite(art ?? defaultTrackRender, window);
            pictureRead = true;
        });
    }

    void ShowSideWork(string offerId)
    {
        // For an unknown offer the rims keep the family colour from Begin.
        if (SideWork.Offer(offerId) is not { } offer) return;
        Color RimFor(bool twist) => twist ? twistRim : sidePlainRim;
        // Sunset, night and rain count as twists; any other setting gets the plain rim.
        timeChip.Rim = RimFor((TimeOfDayOverride)offer.time is TimeOfDayOverride.Sunset or TimeOfDayOverride.Night);
        weatherChip.Rim = RimFor((WeatherOverride)offer.weather == WeatherOverride.Rain);
        reverseConditionChip.Rim = twistRim;
        reverseConditionChip.ShowIf(offer.reverse, LocalizationService.Get(LocKey.UiDailyDirectionReverse, "REVERSE"));

        SideHistory history = SideWork.HistoryOf(offerId, out int wins, out int losses);
        // A rematch is marked in the same colour as a twist.
        regularRecordChip.Rim = RimFor(history == SideHistory.Rematch);
        regularRecordChip.Show(MapTexts.History(history, wins, losses));
        if (SideWork.RegularFor(offerId, out _, out int regular)) regularStyleChip.Show(MapTexts.StyleLabel(SideWork.RegularArc(regular)));
    }

    /// <summary>Where a win brings much, how the rival drives makes room for it.</summary>
    void FitFooterChips()
    {
        // The two rows with one gap between them must fit inside both margins: a footer 900 wide
        // leaves 788. The style chip is the one to give way, and only ShowSideWork brings it back.
        float wanted = regularRow.Measure(0).Preferred + prizeRow.Measure(0).Preferred + regularRow.Spacing;
        if (wanted > footer.Width - 2f * FooterMargin) regularStyleChip.Hide();
    }

    // With what the results add to any race's pay, or a loss could bring more than the card promises.
    void ShowPay(string eventId, RaceConfig config)
    {
        int silver = config.IsCareerJob
            ? RaceCycle.JobPayParts(config, true, 1f, 1f, 1f).Total
            : RaceCycle.BestWin(config);
        // An event that pays nothing is not shown as hot, so no double appears without a sum.
        bool hot = silver > 0 && SideWork.IsHot(eventId);
        // Both bonuses are worked out from the single pay and added after the doubling: 500 silver
        // with a bonus of 100 shows 1100 when hot, not 1200.
        int bonus = BoosterService.BonusForFinishedRace(silver, config, BoosterService.IsSilverActive);
        if (AdRewards.Offered(AdPlacement.RaceBonus)) bonus += ClubEconomy.PostRaceAdBonus(silver);
        ShowSilver((hot ? 2 * silver : silver) + bonus);
        cardHotDoubleChip.ShowIf(hot, "x2");
    }

    /// <summary>
    /// Hides the chip for zero, so callers need not test for a reward.
    /// </summary>
    void ShowSilver(int silver) =>
        cardCoinChip.ShowIf(silver > 0, LocalizationService.Format(LocKey.UiMapRewardSilver, "+{silver:N0}", new { silver }));
}

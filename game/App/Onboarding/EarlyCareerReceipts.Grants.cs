namespace Vantor.App;

// The prizes that are paid once in a career. A prize and the note that it was paid are saved together or not at all.
public static partial class EarlyCareerReceipts
{
    public const string PaintTourSilverGrant = "prize.opening.paint_tour.silver";
    public const string Level2XpGrant = "xp.level2.vurov_first_win";
    public const string OpeningRimsGrant = "opening.rims_gift";
    public const string SprintFinalEventId = "s1.sprint.race3";
    public const string SprintPurseGrant = "prize.s1.sprint.race3.purse";
    public const int SprintPurseSilver = 5000;
    public const string CupFinalEventId = "s1.cup.drift_final";
    public const string CupRimsGrant = "prize.s1.cup.drift_final.rims";

    const int OpeningRimChoices = 4;

    /// <summary>The rims that came last and are on no car.</summary>
    public static OwnedItemData? NewestLooseRim => SaveCoordinator.Data.story.ownedItems
        .FindLast(item => item?.kind == ItemKind.Rim && string.IsNullOrEmpty(item.fittedCarInstanceId));

    static IEnumerable<WheelDefinition> PrizeWheels =>
        ContentRegistry.PurchasableWheels.Where(wheel => wheel.Price > 0 && !ClubContentAccess.IsClubItem(wheel.Id));

    static WheelDefinition? CupWheel => PrizeWheels.MaxBy(wheel => wheel.Price);

    public static bool HasGrant(string id) => Data.earlyCareerGrantIds.Contains(id);

    /// <summary>Returns the XP that was missing.</summary>
    public static int GrantXpToLevel(string grantId, int level)
    {
        long missing = PlayerProgression.XpRequiredForLevel(level) - StoryEconomy.Xp;
        int xp = missing is > 0 and < int.MaxValue ? (int)missing : 0;
        bool granted = GrantOnce(grantId, () =>
        {
            if (xp > 0) StoryEconomy.AddXp(xp);
            return true;
        });
        return granted ? xp : 0;
    }

    /// <summary>One of the cheapest sets. Once they have been given, whatever rims lie loose.</summary>
    public static OwnedItemData? GrantOpeningRims()
    {
        WheelDefinition[] cheapest = [.. PrizeWheels.OrderBy(wheel => wheel.Price).Take(OpeningRimChoices)];
        if (cheapest.Length > 0) GrantRimsOnce(OpeningRimsGrant, cheapest[Chance.Source.Next(cheapest.Length)]);
        return NewestLooseRim;
    }

    public static bool GrantEventPrize(string eventId) => eventId switch
    {
        SprintFinalEventId => GrantSilverOnce(SprintPurseGrant, SprintPurseSilver, CurrencyFlow.CareerRace),
        CupFinalEventId => CupWheel is { } wheel && GrantRimsOnce(CupRimsGrant, wheel),
        _ => false,
    };

    /// <summary>The same, to be shown.</summary>
    public static WheelSpinPrize? EventPrize(string eventId)
    {
        const WheelSpinPrizeKind silver = WheelSpinPrizeKind.Silver, rims = WheelSpinPrizeKind.Rim;
        return eventId switch
        {
            SprintFinalEventId => new(silver, PrizeTaxonomy.RarityOfCurrency(silver, SprintPurseSilver), "", SprintPurseSilver,
                SprintPurseSilver.ToString("N0"), PrizeTaxonomy.LabelOf(silver), weight: 0f),
            CupFinalEventId when CupWheel is { } wheel =>
                new(rims, PrizeTaxonomy.RarityOf(rims), wheel.Id, amount: 1, wheel.DisplayName, PrizeTaxonomy.LabelOf(rims), weight: 0f),
            _ => null,
        };
    }

    static void GrantPaintTourSilver() =>
        GrantSilverOnce(PaintTourSilverGrant, EconomyFormulas.Spec.pacing.PaintTourSilver, CurrencyFlow.Onboarding);

    static bool GrantSilverOnce(string grantId, int silver, CurrencyFlow flow) => GrantOnce(grantId, () =>
    {
        if (silver > 0) StoryEconomy.AddCash(silver, flow, grantId);
        return true;
    });

    static bool GrantRimsOnce(string grantId, WheelDefinition wheel) =>
        GrantOnce(grantId, () => RimInventory.Grant(wheel, ItemAcquisitionSource.Reward, 0) != null);

    static bool GrantOnce(string grantId, Func<bool> pay)
    {
        if (string.IsNullOrEmpty(grantId) || HasGrant(grantId)) return false;
        return SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            if (!pay()) return false;
            Data.earlyCareerGrantIds.Add(grantId);
            SaveCoordinator.RequestCommit(SaveReason.MissionReward);
            return true;
        });
    }
}

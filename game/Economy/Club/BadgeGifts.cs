namespace Vantor.Economy;

/// <summary>Hands out the gifts whose badges the server reports. One that could not be saved is tried again with the next answer.</summary>
public static class BadgeGifts
{
    static bool granting;

    public static void Install()
    {
        ProfileBadges.Changed -= Apply;
        ProfileBadges.Changed += Apply;
    }

    public static void Apply()
    {
        // A gift changes the badges too, also when it is rolled back; answering that would retry a full disk without end.
        if (!granting) SaveCoordinator.AfterCommit(GrantDue);
    }

    public static ClubGift? Find(string id) => ClubStoreCatalog.Gifts.FirstOrDefault(gift => gift != null && gift.Id == id);

    static void GrantDue()
    {
        // A gift would make an empty save look played, and so stand against the player's own that a cloud holds.
        if (!SaveCoordinator.Current.IsEstablished) return;
        granting = true;
        try
        {
            foreach (var gift in ClubStoreCatalog.Gifts)
            {
                if (gift != null && ProfileBadges.ServerHolds(gift.ServerBadgeCode)) ClubEconomy.GrantGift(gift);
            }
        }
        finally
        {
            granting = false;
        }
    }
}

/// <summary>The gift for those who registered before the launch.</summary>
public static class FounderGift
{
    public const string Id = "founder_gift";

    public static bool IsFounder => ClubEconomy.HasEntitlement(Id);
}

/*
 * Covers what the club hands out: offers bought with gold and gifts tied to badge codes. Both must
 * be all or nothing, so gold is taken only when each item arrives, and a gift counts only once it
 * is saved. The gift tests install the badge handlers and then feed in codes as a server would,
 * while the offer tests set the gold directly.
 */
namespace Vantor.Tests.Economy;

public class ClubTests : EconomyTest
{
    [Fact]
    public void EveryOfferDeliversWhatItShows()
    {
        Assert.All(ClubStoreCatalog.GoldOffers, offer =>
        {
            // Emptied for each offer, so that what is owned afterwards is exactly what this offer
            // delivered.
            Story.ownedItems.Clear();
            // One gold short must be refused. The same offer then succeeds at the exact price and
            // leaves zero.
            Data.club.gold = offer.GoldPrice - 1;
            Assert.False(ClubEconomy.TryBuyOffer(offer));
            Data.club.gold++;
            Assert.True(ClubEconomy.TryBuyOffer(offer) && ClubEconomy.Gold == 0);
            Assert.Equal(offer.Rewards.Select(tile => tile.ContentId), ItemInventory.All.Select(item => item.definitionId));
        });
        Assert.Equal(30, ClubBundleValue.SavingPercent(Assert.Single(ClubStoreHighlights.MostInteresting(1)).Offer));
    }

    [Fact]
    public void GiftsPayWhatTheyPromiseOnceAndOnlyWhenSaved()
    {
        StartCareer();
        BadgeGifts.Install();
        // Commits a good save first, so the failing write that follows can only lose the gift and
        // not the career.
        Live.Commit(SaveReason.Debug);
        Live.SimulateWriteFailure = true;
        ProfileBadges.SetServerCodes([1]);
        Assert.Contains(TakeErrors(), error => error.Contains("founder_gift was not saved"));
        Assert.Equal((false, 0), (FounderGift.IsFounder, ClubEconomy.Gold));

        ProfileBadges.SetServerCodes([1, 2]);
        Relaunch();
        // The same codes come again after a relaunch, and the gifts are applied once more by hand.
        // Still only 200 gold and one set of rims may result.
        ProfileBadges.SetServerCodes([1, 2]);
        BadgeGifts.Apply();
        Assert.Equal((true, 200), (FounderGift.IsFounder, ClubEconomy.Gold));
        Assert.Equal("wheel_day_one", Assert.Single(RimInventory.Owned).definitionId);
    }

    /// <summary>The cloud save of that account would then stand against a game that nobody has begun.</summary>
    [Fact]
    public void AGiftDoesNotMakeAnEmptySaveLookPlayed()
    {
        ProfileBadges.Install();
        BadgeGifts.Install();
        StartCareer();
        ProfileBadges.SetServerCodes([1]);
        Assert.True(FounderGift.IsFounder);
        // The new account has an empty save. The gift has to wait until a career is started there,
        // and is then given by Apply.
        Assert.True(SaveCoordinator.SwitchAccount(new string('b', 32), out _));
        ProfileBadges.SetServerCodes([1]);
        Assert.False(Live.IsEstablished);

        StartCareer();
        BadgeGifts.Apply();
        Assert.True(FounderGift.IsFounder);
    }

    [Theory]
    [InlineData("wheel_club_crown", "Heart", true)]
    [InlineData("wheel_club_crown", "no_such_thing", false)]
    [InlineData("wheel_cheap", "", false)]
    [InlineData("", "", false)]
    public void GoldIsNeverPaidForSomethingThatDoesNotArrive(string first, string second, bool sold)
    {
        // The hanger is written here so that the first row has two real items. In the second row
        // one unknown id blocks the whole pair: the 100 gold stays and nothing is delivered.
        WriteContent("Hangers/Heart.json", """{ "$type": "HangerDefinition" }""");
        Data.club.gold = 100;
        Assert.Equal(sold, ClubEconomy.TryBuyOffer(new() { id = "pair", goldPrice = 100, contentIds = [first, second] }));
        Assert.Equal(sold ? (0, 2) : (100, 0), (ClubEconomy.Gold, ItemInventory.Count));
    }
}

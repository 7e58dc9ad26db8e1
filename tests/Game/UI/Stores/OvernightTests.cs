/*
 * Keeps a screen open while the test clock jumps ahead, then checks that the screen has caught up
 * by itself. A test opens its screen, notes what is on show, moves the clock with Clock.Wait and
 * gives the game 0.2 seconds to redraw. Game time and played time are separate, so both waits are
 * needed.
 */
using Vantor.UI.FrontEnd;
using Vantor.UI.Garage;
using Vantor.UI.Stores;
using CarSale = Vantor.Economy.CarSale;

namespace Vantor.Tests;

/// <summary>The game is left open in the evening, and looked at again the next day.</summary>
public sealed class OvernightTests : StoreTest
{
    /// <summary>
    /// Builds the teaser pages anew at each call, so the title follows the clock. Yesterday's title
    /// has to be stored before the clock moves.
    /// </summary>
    static string FirstOffer
    {
        get
        {
            List<StoreTeaserPage> pages = [];
            StoreTeasers.Build(pages, maxDeals: 0);
            return pages[0].Title;
        }
    }

    [Fact]
    public void The_main_menu_shows_the_new_days_offers()
    {
        Player.Navigator.GoToMainMenu();
        Player.WaitFor<MainMenuScreenView>();
        string yesterday = FirstOffer;
        Assert.True(Player.Sees(yesterday));
        Clock.Wait(hours: 24);
        Player.Wait(0.2f).CheckScreen();
        Assert.Equal((true, false), (Player.Sees(FirstOffer), Player.Sees(yesterday)));
    }

    [Fact]
    public void The_club_store_shows_the_new_days_rims()
    {
        Player.Navigator.OpenClubStore();
        Player.WaitFor<ClubStoreScreenView>();
        var shelf = Player.View<ClubStoreScreenView>().Node.FindInChildren<ClubStoreRimShelf>();
        // Reads the current stock when called, so after the wait it names the new rim while the
        // stored sprite stays the old one.
        Sprite FirstRim() => RimShopService.CurrentStockDefinitions[0].PreviewImage;
        bool Shows(Sprite rim) => shelf.Node.FindAllInChildren<Image>().Any(image => image.Sprite == rim);
        Sprite yesterday = FirstRim();
        Assert.True(Shows(yesterday));
        Clock.Wait(hours: 24);
        Player.Wait(0.2f);
        Assert.Equal((true, false), (Shows(FirstRim()), Shows(yesterday)));
    }

    [Fact]
    public void The_garage_counts_down_the_hours_in_which_a_car_can_be_bought_back()
    {
        CarSale.Sell(CarInventory.AddCar("Akira", CarAcquisitionSource.Reward), stripped: true);
        Player.Navigator.OpenGarage();
        Player.WaitFor<GarageScreenView>();
        Assert.True(Player.Sees("24H TO BUY BACK"));
        Clock.Wait(hours: 5);
        Assert.True(Player.Wait(0.2f).CheckScreen().Sees("19H TO BUY BACK"));
        // 5 and 19 hours make the full 24, the moment at which the offer has to be gone.
        Clock.Wait(hours: 19);
        Assert.False(Player.Wait(0.2f).CheckScreen().Sees("TO BUY BACK"));
    }
}

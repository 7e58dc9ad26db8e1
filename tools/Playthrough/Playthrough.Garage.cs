/*
 * Plays the garage's part of the season: the paint tour with the naming, and the buying of parts
 * up to a stage. BuildFirstStage comes in by a pin on the map and stays where the last part was
 * bought, while BuildStage goes by the main menu and returns to the map. Both leave the buying to
 * BuyPartsUpTo.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Garage;
using Vantor.UI.Widgets;

namespace Vantor.Tools;

// The steps that are played in the garage.
public sealed partial class Playthrough
{
    const int MostBacks = 6;

    static int CarStage => CarPerformanceStore.CompletedStage(CarInventory.ActiveCarDefinition);

    GarageScreenView Garage => Player.View<GarageScreenView>();

    void PaintTourAndName()
    {
        Newcomer.CarryOn(() => EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.PaintTourCompleted), "the paint");
        for (int backs = 0; backs < MostBacks && Player.Wait(1f).CurrentScreen == MenuNavigator.Garage; backs++) Newcomer.GoBack();
        Newcomer.CarryOn(() => EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.OnlineIntroSeen), "the online card");
        Require(LocalPlayerProfile.DisplayName == SeasonPlayer.DriverName, "The name was not taken");
        OpenTheMapFromTheMenu();
    }

    void BuildFirstStage()
    {
        StartPin(MapCareerEvents.Stage1CompleteId);
        BuyPartsUpTo(1);
    }

    void BuildStage(int stage)
    {
        RestOnTheMap();
        BackToTheMainMenu();
        // The first tap may only bring the card to the middle, so it taps until the garage is
        // open.
        for (int taps = 0; taps < MostMenuTaps && Player.CurrentScreen != MenuNavigator.Garage; taps++) Player.Tap("GARAGE").Wait(0.5f).Settle();
        Newcomer.CarryOnTo(MenuNavigator.Garage).Read("garage").Player.Tap("CUSTOMIZE");
        Newcomer.Read("car").Player.Tap("PERFORMANCE");
        BuyPartsUpTo(stage);
        BackToTheMainMenu();
        OpenTheMapFromTheMenu();
    }

    ScriptedPlayer BackToTheMainMenu()
    {
        for (int backs = 0; backs < MostBacks && Player.Wait(1f).CurrentScreen != MenuNavigator.MainMenu; backs++) Newcomer.GoBack();
        return Newcomer.CarryOnTo(MenuNavigator.MainMenu).Player;
    }

    void BuyPartsUpTo(int stage)
    {
        while (CarStage < stage)
        {
            Newcomer.CarryOnTo(MenuNavigator.Garage).Read("parts");
            // The index is used on the carousel's cards, so items and cards must have the same
            // order. For stage 2, slots at levels 2, 1, 1 give index 1.
            int index = Garage.Items.ToList().FindIndex(item => item is PerfSlotEntry slot && slot.Level < stage);
            Player.Tap(Garage.Node.FindInChildren<HorizontalCarousel>(Search.ActiveOnly).Cards[index].VisualRect.Node).Wait(0.6f);
            // This slot asks for a path before it makes an offer, and the turbo is taken.
            if (Garage.Current == GarageView.InductionPaths)
                Newcomer.Read("engines").Player.Tap(UpgradeSlots.DisplayName(InductionPath.Turbo)).Wait(0.6f).Tap("inductionPanel/pay");
            Require(Player.Settle().Popups.IsOpen, "The part was not offered");
            // A closed popup leads on to the next part. The last part ends the wait by the stage
            // alone, whatever popup is open then.
            Newcomer.CarryOn(() => !Player.Popups.IsOpen || CarStage == stage, "the part");
        }
    }
}

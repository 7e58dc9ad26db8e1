using Vantor.App;
using Vantor.Story;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;
using Vantor.UI.Stores;

namespace Vantor.Tools;

// What the player does in each step, where the game does not lead them by the hand.
public sealed partial class Playthrough
{
    const int MostPins = 40, MostMenuTaps = 4;

    bool MapIsCalm => Player.Navigator.CurrentView is VuviriCityMapScreenView { BeatActive: false, MapRevealPlaying: false } && Newcomer.IsFree;

    /// <summary>Null for a step that the game cannot be played through yet.</summary>
    Action WayThrough(string step) => step switch
    {
        PrologueProgress.FirstDayMissionId => FirstDay,
        PrologueProgress.FirstRunMissionId => FirstRun,
        "garage revealed" => () => Newcomer.CarryOn(() => EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.MaintenanceBriefingSeen), step),
        PrologueProgress.FirstUpgradeMissionId => () => CarryOnToMap(() => PrologueProgress.MissionDone(step)),
        PrologueProgress.VurovMissionId => Vurov,
        "paint tour and name" => PaintTourAndName,
        "stage 1" => BuildFirstStage,
        "stage 2" => () => BuildStage(2),
        "stage 3" => () => BuildStage(3),
        MapCareerEvents.Stage1CompleteId => FiveOfFive,
        MapCareerEvents.NitroPracticeId => NitroPractice,
        _ when step.StartsWith("side work") => SideStars,
        _ when MapCareerEvents.Find(step) != null => () => PlayEvent(step),
        _ => null,
    };

    static bool IsDone(string step) => step switch
    {
        "garage revealed" => EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.MaintenanceBriefingSeen),
        "paint tour and name" => EarlyCareerReceipts.HasReceipt(EarlyCareerReceipts.OnlineIntroSeen),
        MapCareerEvents.LowerTurnoutId => MapCareerEvents.IsDone(MapCareerEvents.TurnoutChaseId),
        _ when step.StartsWith("stage ") => CarStage >= int.Parse(step["stage ".Length..]),
        _ when step.StartsWith("side work to ") => CareerStars.Total >= int.Parse(step["side work to ".Length..]),
        _ => PrologueProgress.MissionDone(step) || MapCareerEvents.IsDone(step),
    };

    void FirstDay()
    {
        if (CarInventory.ActiveCar == null) BuyTheFirstCar();
        Newcomer.CarryOn(() => PrologueProgress.MissionDone(PrologueProgress.FirstDayMissionId), "the first day's end");
    }

    void BuyTheFirstCar()
    {
        Newcomer.CarryOnTo(MenuNavigator.CarShop).Read("marketplace");
        Require(!StorySave.HasProfile && StoryEconomy.Cash == StoryStarterCars.StartingCash, "The first drive paid, or opened a profile");
        int offer = StoryStarterCars.GetStarterCars().FindIndex(car => car.Id == starter);
        Player.Tap(Player.View<CarShopScreenView>().Panels[offer].Node);
        Newcomer.Read("advert").Player.Tap("VISIT").WaitFor(MenuNavigator.CarVisit);
        Newcomer.Read("visit").Player.Tap("buyButton");
        Newcomer.Read("offer").Player.TapNow("confirmBuyButton");
    }

    void FirstRun()
    {
        StartPin(PrologueProgress.FirstRunMissionId);
        Newcomer.CarryOn(() => PrologueProgress.MissionDone(PrologueProgress.FirstRunMissionId), "the first run's end");
        Require(StorySave.Data.firstRunBestSeconds > 0f, "The first run's time was not kept");
    }

    void Vurov()
    {
        StartPin(PrologueProgress.VurovMissionId);
        Newcomer.CarryOn(() => PrologueProgress.Complete && Player.CurrentScreen == MenuNavigator.VuviriCityMap, "the map after Vurov");
    }

    // Its scene follows the fifth part by itself. Only a player who has left in between needs the pin.
    void FiveOfFive()
    {
        if (Player.CurrentScreen != MenuNavigator.Garage) StartPin(MapCareerEvents.Stage1CompleteId);
        Newcomer.CarryOn(() => MapCareerEvents.IsDone(MapCareerEvents.Stage1CompleteId), "the scene's end");
    }

    // So does this, by way of the garage. For a player who left in between it may begin as soon as the map has come to rest.
    void NitroPractice()
    {
        bool isBack = Player.CurrentScreen == MenuNavigator.VuviriCityMap;
        CarryOnToMap(() => isBack || MapCareerEvents.IsDone(MapCareerEvents.NitroPracticeId));
        if (MapCareerEvents.IsDone(MapCareerEvents.NitroPracticeId)) return;
        RestOnTheMap();
        if (!MapCareerEvents.IsDone(MapCareerEvents.NitroPracticeId)) PlayEvent(MapCareerEvents.NitroPracticeId);
    }

    void SideStars()
    {
        while (StarGates.SideWinGivesStar)
        {
            CarryOnToMap(() => true);
            int wins = SideWork.Data.sideWins;
            var offer = SideWork.Data.offers.Where(offer => !offer.hot).OrderBy(offer => offer.IsJob).First();
            PlayEvent(offer.id, until: () => SideWork.Data.sideWins > wins);
        }
    }

    void PlayEvent(string id, Func<bool> until = null)
    {
        string last = id == MapCareerEvents.LowerTurnoutId ? MapCareerEvents.TurnoutChaseId : id;
        until ??= () => MapCareerEvents.IsDone(last) && MapIsCalm;

        // A race in which the game was closed is still to be driven.
        for (int before = -1; before != restarts && !until();)
        {
            before = restarts;
            StartPin(MapCareerEvents.BlockReason(MapCareerEvents.Find(id)) == null ? id : last);
            Newcomer.CarryOn(() => until() || restarts != before, id);
        }
    }

    // The main menu's card and the hub's are both called PLAY. One that is not in the middle opens at the second tap.
    void OpenTheMapFromTheMenu()
    {
        for (int taps = 0; taps < MostMenuTaps && Player.CurrentScreen != MenuNavigator.VuviriCityMap; taps++)
            Newcomer.Read("menu").CarryOn(() => Newcomer.IsFree, "the menu").Player.Tap("PLAY").Wait(1.5f).Settle();
    }

    void CarryOnToMap(Func<bool> done) => Newcomer.CarryOn(() => done() && MapIsCalm, "the map");

    // What the map has to show may begin a moment after it has opened.
    ScriptedPlayer RestOnTheMap()
    {
        CarryOnToMap(() => true);
        Player.Wait(1.5f);
        CarryOnToMap(() => true);
        Newcomer.Meet("map");
        return Player;
    }

    public void StartPin(string id)
    {
        var map = RestOnTheMap().View<VuviriCityMapScreenView>();
        Player.Tap("storyRow").Wait(1f);
        for (int i = 0; i < MostPins && map.SelectedId != id; i++) Player.Tap("nextButton").Wait(0.6f);
        Require(map.SelectedId == id, $"The map has no pin for {id}");
        Newcomer.Meet(id);
        Player.TapNow("startButton");
    }
}

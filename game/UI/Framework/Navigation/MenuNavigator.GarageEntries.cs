/*
 * Leads to the garage and the storage, and hands the garage view its instructions through static
 * Pending fields. These are set in apply callbacks, just before the switch, so the view finds them
 * when it is shown. A garage that is already on screen gets no switch; OpenGarage and
 * OpenStarterCarSelect then call its view directly. The source of a move matters here: a player's
 * move can be queued or wiped, the game's move cannot.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.UI.Garage;
using Vantor.UI.Storage;

namespace Vantor.UI.Framework;

/// <summary>The named ways to the garage and its storage.</summary>
public sealed partial class MenuNavigator
{
    /// <summary>When a mission waits there, the move is the game's, unless the player can have the wipe from the main menu.</summary>
    public void OpenGarage()
    {
        // Read before the Request, which may change CurrentScreen.
        bool wasThere = CurrentScreen == Garage, forMission = StoryStates.AwaitsGarageWork;
        if (!forMission && IsBusy)
        {
            Queue(PendingKind.Garage, Garage, OpenGarage);
            return;
        }
        // With garage work due, a call from an idle main menu still counts as the player's and can
        // have the wipe. From the map, or while busy, it is the game's and does not wait.
        bool byPlayer = !forMission || (CurrentScreen == MainMenu && !IsBusy);
        Request(Garage, SlideDirection.Right, NavHistory.Push, byPlayer ? NavSource.User : NavSource.System);
        // A Request to the screen already shown makes no switch, so the view is refreshed by hand.
        if (!wasThere) return;
        uiManager.GetView<GarageScreenView>()!.RefreshForMissionStage();
    }

    /// <summary>From the garage's landmark on the map.</summary>
    public void EnterGarageLocation()
    {
        if (!CanEnterGarageLocation) return;
        // The guided flag lets this entry pass while the garage handoff is required. Resume runs
        // after the garage has been shown, not before.
        Request(Garage, SlideDirection.Right, NavHistory.Push, NavSource.User, Apply, guidedGarageEntry: true, afterShown: Resume);

        static void Apply()
        {
            GarageScreenView.PendingStarterSelection = GarageScreenView.PendingRetailReturn = false;
            // CanEnterGarageLocation has made sure that there is an active car.
            GarageScreenView.PendingUnlockInstanceId = CarInventory.ActiveCar!.instanceId;
        }

        static void Resume()
        {
            // Starts the pending mission only if maintenance is due and no other mission is
            // active.
            if (!EarlyCareerReceipts.MaintenanceLocationPending || StoryStates.MissionActive) return;
            StoryMissionFlow.Start(PrologueProgress.PendingMission, true);
        }
    }

    public void OpenStarterCarSelect()
    {
        bool wasThere = CurrentScreen == Garage;
        Request(StarterCarSelect, SlideDirection.Right, NavHistory.Push, NavSource.System, () =>
        {
            GarageScreenView.PendingStarterSelection = true;
        });
        if (!wasThere) return;
        uiManager.GetView<GarageScreenView>()!.EnterStarterSelection();
    }

    public void ReturnToIntroGarage(bool immediate = false)
    {
        // Does nothing in the garage; elsewhere the garage gets the main menu as its root.
        if (CurrentScreen != Garage) ResetTo(MainMenu, Garage, SlideDirection.Right, Apply, immediate);

        static void Apply()
        {
            GarageScreenView.PendingStarterSelection = StoryStarterCars.IsFirstRun;
        }
    }

    public void RevealCarInGarage(string instanceId)
    {
        // The screen being left is not pushed, so a back does not return to it.
        Request(Garage, SlideDirection.Right, NavHistory.None, NavSource.System, Apply, HistoryOp.DropShopAndGarage);

        void Apply()
        {
            (GarageScreenView.PendingUnlockInstanceId, GarageScreenView.PendingUnlockIsNew) = (instanceId, true);
        }
    }

    public bool OpenStorage(string? carInstanceId = null, bool fromGarage = false)
    {
        var request = new StorageOpenRequest(fromGarage ? StorageTab.Parts : StorageScreenView.DefaultTab, carInstanceId, fromGarage);
        // A disabled storage returns false without a Request. The open request is stored only when
        // the move is made.
        return StorageScreenView.Enabled && Open(Storage, () => StorageScreenView.OpenRequest = request);
    }

    /// <summary>A player who came to the storage from the garage goes back to the page that they left.</summary>
    public void OpenStoragePartInGarage(ItemKind kind, string? carInstanceId, string? looseCopyId = null, CouponCategory? coupon = null)
    {
        // With the main menu and garage behind the storage, the garage entry is popped and shown,
        // leaving just the main menu behind. Otherwise the storage is pushed and the garage opens
        // on top of it.
        bool returning = history.Top.Screen == Garage;
        Request(
            Garage, SlideDirection.Left, returning ? NavHistory.None : NavHistory.Push, NavSource.User, Apply,
            returning ? HistoryOp.PopTop : HistoryOp.None);

        void Apply()
        {
            GarageScreenView.PendingRetailReturn = returning;
            (GarageScreenView.PendingStoragePart, GarageScreenView.PendingStorageCoupon) = (kind, coupon);
            (GarageScreenView.PendingStorageCarId, GarageScreenView.PendingStorageCopyId) = (carInstanceId, looseCopyId);
        }
    }

    /// <summary>
    /// The coupon's category travels beside a fixed item kind, and no loose copy is named.
    /// </summary>
    public void OpenStorageCouponInGarage(CouponCategory category, string? carInstanceId) =>
        OpenStoragePartInGarage(ItemKind.SuspensionKit, carInstanceId, null, category);
}

using Vantor.App;
using Vantor.Story;

namespace Vantor.Save;

/// <summary>The one list of everything that keeps something of the save tree, and must let go when the tree is replaced.</summary>
public static class SaveFacades
{
    public static void OnDataReplaced()
    {
        SaveCoordinator.ChangeSerial++;
        CarLoadoutKey.ForgetActive();
        SelectionState.ForgetSavedCar();
        OnboardingStateMachine.InvalidateCache();
        StorySave.NotifyReplaced();
        StoryEconomy.NotifyTransactionCommitted();
        ClubEconomy.NotifyReplaced();
        WorkshopPoints.NotifyReplaced();
        LocalPlayerProfile.InvalidateCache();
    }
}

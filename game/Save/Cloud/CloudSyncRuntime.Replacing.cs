using Vantor.Race;

namespace Vantor.Save;

// Brings the running game in line when another save takes the place of its own.
public sealed partial class CloudSyncRuntime
{
    bool replacedByCloud, cloudLoadedNoticePending, switchedAccount, accountNoticePending;

    /// <summary>Nothing that the player is doing would be lost.</summary>
    bool SafeToReplaceSave() =>
        !IsRacing && !SaveCoordinator.Current.InMutation && (mainMenuVisible || !SaveCoordinator.Current.IsEstablished);

    void OpenSignedInAccountSave()
    {
        if (!SaveCoordinator.SwitchAccount(coordinator.RequiredAccount, out string error))
        {
            switchFailed = true;
            Log.Error("[CloudSync] Could not open the signed-in account's save: " + error);
            return;
        }
        Bind(coordinator.Provider);
        switchedAccount = true;
        _ = Request(CloudSyncTrigger.Authenticated);
    }

    void ReloadAfterReplace()
    {
        (accountNoticePending, cloudLoadedNoticePending) = (switchedAccount, !switchedAccount);
        replacedByCloud = switchedAccount = mainMenuVisible = false;
        conflictPopup = null;
        SaveStateManager.FlushRuntimeCaches();
        SaveStateManager.ReloadGame();
    }
}

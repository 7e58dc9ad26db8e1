using Vantor.App;

namespace Vantor.Save;

// Brings the running game in line when another save takes the place of its own.
public sealed partial class CloudSyncRuntime
{
    bool replacedByCloud, cloudLoadedNoticePending, switchedAccount, accountNoticePending;

    /// <summary>Nothing that the player is doing would be lost. During the start nothing has been built from the old save yet.</summary>
    bool SafeToReplaceSave() => !IsRacing && !SaveCoordinator.Current.InMutation
        && (mainMenuVisible || StartupSceneGate.IsBooting || !SaveCoordinator.Current.IsEstablished);

    /// <summary>Nobody has said yet whether the career here, which has had no folder, is that player's.</summary>
    public static bool MayBeFriends(string player) =>
        player != CloudFolder.PlayerId && SaveCoordinator.Current is { Owner: "", IsEstablished: true };

    /// <summary>The career that has had no folder yet stays its player's, and the friend goes on with their own.</summary>
    public static bool UseFriendsFolder(string folder, string friend)
    {
        if (!SaveCoordinator.Current.TryClaim(CloudFolder.Account, out string? error))
        {
            Log.Error("[CloudSync] The career here could not be kept apart: " + error);
            return false;
        }
        UseFolder(folder, friend);
        return true;
    }

    /// <summary>Goes on with another career of this computer, which no folder has to ask for.</summary>
    public static bool ChangePlayer(string account)
    {
        instance.switchedAccount = true;
        if (!SaveCoordinator.SwitchAccount(account, out string? error))
        {
            instance.switchedAccount = false;
            Log.Error("[CloudSync] Could not open the other player's save: " + error);
            return false;
        }
        CloudFolder.Forget();
        ChooseProviderAgain();
        // Earlier versions did not note who they are, and the folder would be the last player's.
        if (GooglePlayCloudSaveProvider.AccountOf(CloudFolder.PlayerId) == account) ReturnToFolder(CloudFolder.PlayerId);
        return true;
    }

    // Their progress would else no longer reach their other computers, and they could only keep one of two careers there.
    static async void ReturnToFolder(string player)
    {
        string folder = CloudFolder.FormerOf(player);
        if (folder.Length == 0) return;
        // One that is away now is waited for, as any folder is.
        string found = (await CloudFolder.LookIntoAsync(folder)).Player;
        if ((found.Length == 0 || found == player) && (CloudFolder.Path, CloudFolder.PlayerId) == ("", player)) UseFolder(folder, player);
    }

    void OpenSignedInAccountSave()
    {
        if (!SaveCoordinator.SwitchAccount(coordinator.RequiredAccount, out string? error))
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
        PlatformSignInChanged.Raise();
        SaveStateManager.FlushRuntimeCaches();
        if (!StartupSceneGate.IsBooting) SaveStateManager.ReloadGame();
    }
}

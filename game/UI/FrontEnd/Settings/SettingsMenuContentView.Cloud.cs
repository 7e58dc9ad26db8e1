/*
 * Shows the cloud save's state in a word, writes it again at each status change until OnDisable
 * unsubscribes, and opens the cloud save popup on a tap.
 */
namespace Vantor.UI.FrontEnd;

public sealed partial class SettingsMenuContentView
{
    [Authored] SettingsRow cloudRow;

    void BindCloud()
    {
        cloudRow.OnTap(CloudSavePopup.Show);
        CloudSyncRuntime.StatusChanged += RefreshCloud;
        RefreshCloud();
    }

    void RefreshCloud() => cloudRow.ShowValue(Text("ui.settings.row_cloud", "CLOUD SAVE"), CloudSavePopup.State.Word);
}

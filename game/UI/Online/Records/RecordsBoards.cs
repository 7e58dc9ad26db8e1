/*
 * Supplies the notice a records board shows in place of rows, for a missing choice, a failed
 * request or an empty result; Missing is asked before a fetch, Failure and Empty after it.
 */
using Vantor.Online;

namespace Vantor.UI.Online;

/// <summary>What a records board says instead of rows.</summary>
static class RecordsBoards
{
    /// <summary>What is missing before the board can be asked for.</summary>
    public static (NoticeKind Kind, string Text)? Missing(bool byCountry)
    {
        // The checks run from the most basic need to the least, and the first unmet one is
        // reported.
        if (SupabaseBootstrap.Instance is not { } backend || OnlineStatus.IsLocked) return (NoticeKind.Account, "ACCOUNT REQUIRED");
        bool byCar = LeaderboardFilterState.FilterByCar;
        // A car counts as missing only when the boards are filtered by car. With a track but no
        // car, the text still names both.
        if (SelectionState.SelectedTrack == null || byCar && SelectionState.SelectedCar == null)
            return (NoticeKind.Choice, byCar ? "SELECT A TRACK AND CAR" : "SELECT A TRACK");
        return byCountry && string.IsNullOrEmpty(backend.CountryCode) ? (NoticeKind.Choice, "SELECT YOUR COUNTRY") : null;
    }

    /// <summary>
    /// Specific causes come before the plain connection check: during maintenance the text is
    /// "MAINTENANCE", whether or not there is a connection. Only a failure while online invites
    /// another try.
    /// </summary>
    public static (NoticeKind Kind, string Text) Failure =>
        OnlineStatus.Maintenance ? (NoticeKind.Offline, LocalizationService.Get(LocKey.UiPlayOnlineMaintenance, "MAINTENANCE"))
        : OnlineStatus.UpdateRequired ? (NoticeKind.Offline, LocalizationService.Get(LocKey.UiUpdateBand, "UPDATE GAME"))
        : OnlineStatus.IsClosed(OnlineFeature.Records)
            ? (NoticeKind.Offline, LocalizationService.Get(LocKey.UiPopupFeatureOffTitle, "Unavailable"))
        : OnlineStatus.IsOnline ? (NoticeKind.Failed, "COULD NOT LOAD: TRY AGAIN")
        : (NoticeKind.Offline, "OFFLINE");

    public static (NoticeKind Kind, string Text) Empty(bool drift) => (NoticeKind.Empty, drift ? "NO SCORES YET" : "NO TIMES YET");
}

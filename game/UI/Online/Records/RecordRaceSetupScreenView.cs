/*
 * Sets up a run for the records boards and shows a short board for the chosen track, mode, scope
 * and car filter. Each change of filter or scope goes through Changed, which updates the chips and
 * calls RefreshLeaderboard. That clears the rows, checks with RecordsBoards whether anything is
 * missing, and otherwise fetches; TakeBoard then fills the rows or shows a notice.
 * leaderboardRequestVersion lets only the newest answer through. The row marked as the one to beat
 * is a display matter: OnStartRace uses the local best ghost whichever row is marked.
 */
using Vantor.Online;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Race;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

/// <summary>
/// The pre-race screen of a run for the boards, with the top three, the player's own place, and the pickers for car and track. The run
/// is against the player's own best.
/// </summary>
public sealed class RecordRaceSetupScreenView : PreRaceScreenView
{
    const int CompactTopCount = 3;

    [Authored] Button selectCarButton, selectTrackButton, countrySelectButton;
    [Authored] ChoiceChip carFilterButton, globalButton, countryLeaderboardButton;
    [Authored] DailyBoardRowView[] recordRows = [];
    [Authored] StateNotice notice;
    [Authored(Optional = true)] Sprite profileIcon, raceIcon;
    [Authored(Optional = true)] Y2KHologramSource profileIconHologram, raceIconHologram;

    /// <summary>
    /// Entry i is what recordRows[i] displays, so a row button's index can be looked up here. It
    /// never holds more entries than there are row views.
    /// </summary>
    readonly List<LeaderboardRow> shownRows = [];
    LeaderboardRow? targetRow;
    bool byCountry;
    int leaderboardRequestVersion;
    PopupHandle rowMenu;

    static RecordRaceSetupScreenView() => GameLoop.Resetting += () => ActivePick = Pick.None;

    /// <summary>What a picker chooses for this screen.</summary>
    public enum Pick { None, Car, Track }

    public static Pick ActivePick { get; set; }

    protected override bool PreviewDragEnabled => true;

    static bool IsDriftRun => SelectionState.SelectedGameMode == GameMode.Drift;

    public override void PrepareDirectOpen(Arguments arguments)
    {
        // When the screen is opened directly no picker has run, so the track selection is begun
        // and committed in one go.
        RecordsRaceContext.BeginTrackSelection();
        RecordsRaceContext.CommitTrack();
    }

    protected override void OnBind()
    {
        base.OnBind();
        BindButton(selectCarButton, () => MenuNavigator.Instance.OpenRecordCarPicker());
        BindButton(selectTrackButton, () => MenuNavigator.Instance.OpenRecordTrackPicker());
        BindButton(countrySelectButton, OpenLocationPicker);
        notice.BindTaps(OpenLocationPicker, RefreshLeaderboard);
        carFilterButton.BindWithSound(_ =>
        {
            LeaderboardFilterState.ToggleCarFilter();
            Changed();
        });
        globalButton.BindWithSound(_ => SetScope(country: false));
        countryLeaderboardButton.BindWithSound(_ => SetScope(country: true));
        for (int i = 0; i < recordRows.Length; i++)
        {
            // The lambda needs its own copy. Capturing i would give each button the loop's final
            // value, which is past the last row.
            int index = i;
            BindButton(recordRows[i].Button, () => OpenLeaderboardRow(index));
        }
        // These events are static and would hold on to the screen, so OnUnbind has to remove both
        // handlers.
        OnlineStatus.Changed += OnOnlineStatusChanged;
        SupabaseBootstrap.BoardsChanged += OnBoardsChanged;
    }

    protected override void OnUnbind()
    {
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        SupabaseBootstrap.BoardsChanged -= OnBoardsChanged;
        base.OnUnbind();
    }

    protected override void OnShow()
    {
        // Comes before Changed, because the board request checks the selected track. If none is
        // found, RecordsBoards.Missing answers with a prompt to choose one.
        SelectionState.SelectedTrack = RecordsSelection.ResolveInitialTrack(ContentRegistry.Tracks)!;
        base.OnShow();
        Changed();
    }

    protected override void OnHide()
    {
        // An answer that arrives after this no longer matches, even if the screen has been shown
        // again by then.
        leaderboardRequestVersion++;
        RecordsSelection.CommitSelectedTrack();
        base.OnHide();
    }

    // Not by way of RecordsRaceLaunch, which sends every ghost away but that of a board's row.
    protected override void OnStartRace()
    {
        // The ghost has to be chosen before StartRace is called.
        GhostCar.UseLocalBestGhost();
        MenuNavigator.Instance.StartRace(LaunchTicket());
    }

    void SetScope(bool country)
    {
        // Tapping the scope that is already on would otherwise clear the board and fetch it again.
        if (byCountry == country) return;
        byCountry = country;
        Changed();
    }

    void OpenLocationPicker() => LocationPickerPopup.Show(OnBoardsChanged);

    void OnBoardsChanged()
    {
        if (Visible) RefreshLeaderboard();
    }

    void OnOnlineStatusChanged()
    {
        // Only an empty board is asked for again, so a reconnect does not wipe rows that are
        // already on view.
        if (Visible && OnlineStatus.IsOnline && shownRows.Count == 0) RefreshLeaderboard();
    }

    void Changed()
    {
        carFilterButton.SetLabel(LeaderboardFilterState.FilterLabel);
        carFilterButton.SetOn(LeaderboardFilterState.FilterByCar);
        globalButton.SetLabel("GLOBAL");
        countryLeaderboardButton.SetLabel("COUNTRY");
        globalButton.SetOn(!byCountry);
        countryLeaderboardButton.SetOn(byCountry);
        // The country picker is offered only while the country board is chosen.
        countrySelectButton.Node.Active = byCountry;
        RefreshLeaderboard();
    }

    void RefreshLeaderboard()
    {
        // Raised before the check for missing choices too, so an older request cannot put rows
        // over the notice shown there.
        int version = ++leaderboardRequestVersion;
        rowMenu?.Close();
        // Besides showing the notice this empties shownRows, which TakeBoard relies on when it
        // appends.
        SetLeaderboardStatus((NoticeKind.Loading, "LOADING..."));
        if (RecordsBoards.Missing(byCountry) is { } missing)
        {
            SetLeaderboardStatus(missing);
            return;
        }
        SupabaseBootstrap.Instance.FetchBoardTop(IsDriftRun, RecordKey.Current(),
            LeaderboardFilterState.CarIdOrNull(SelectionState.SelectedCar), byCountry ? "country" : "global", page =>
            {
                // Two quick taps on the filter send two requests, and only the second one's answer
                // matches the version and is taken.
                if (Visible && version == leaderboardRequestVersion) TakeBoard(page);
            }, CompactTopCount, window: 1);
    }

    void TakeBoard(BoardPage? page)
    {
        if (page == null)
        {
            SetLeaderboardStatus(RecordsBoards.Failure);
            return;
        }
        // Keeps places 1 to 3 and the player's own row. For a player in place 57 that gives 1, 2,
        // 3 and 57, if the page holds them and there are four row views; with only three views the
        // player's row is cut off.
        shownRows.AddRange(page.Rows.Where(row => row.pos <= CompactTopCount || row.is_me).Take(recordRows.Length));
        if (shownRows.Count == 0)
        {
            SetLeaderboardStatus(RecordsBoards.Empty(IsDriftRun));
            return;
        }
        notice.Hide();
        for (int i = 0; i < shownRows.Count; i++)
        {
            LeaderboardRow row = shownRows[i];
            recordRows[i].Node.Active = true;
            recordRows[i].BindEntry(DailyBoardRowView.Entry.Of(
                row, IsDriftRun, LeaderboardFilterState.CarIdOrNull(SelectionState.SelectedCar)));
        }
        // The player's own row starts out marked. If it is not on the board, Find gives null and
        // no row is marked.
        SelectTarget(shownRows.Find(row => row.is_me));
    }

    void SelectTarget(LeaderboardRow? row)
    {
        targetRow = row;
        for (int i = 0; i < shownRows.Count; i++) recordRows[i].SetToBeat(row != null && shownRows[i] == targetRow);
    }

    void SetLeaderboardStatus((NoticeKind Kind, string Text) status)
    {
        // List, target and row views are cleared together, so no hidden row can still be opened or
        // marked.
        shownRows.Clear();
        targetRow = null;
        foreach (DailyBoardRowView row in recordRows) row.Node.Active = false;
        notice.Show(status.Kind, status.Text);
    }

    void OpenLeaderboardRow(int index)
    {
        // An index beyond the rows shown gives null and opens no menu.
        if (shownRows.ElementAtOrDefault(index) is not { } row || PopupService.Instance is not { } popups) return;
        rowMenu?.Close();
        rowMenu = popups.ShowContextMenu(
            recordRows[index].Node.Rect(),
            new PopupButtonDefinition(
                "PROFILE", _ => LicenseCardPopup.ShowOther(row, driverActions: false), icon: profileIcon,
                iconHologram: profileIconHologram),
            new PopupButtonDefinition("RACE", _ =>
            {
                // The menu keeps the row it was opened for. If the board has been replaced since,
                // that row is gone from the list and the press does nothing.
                if (shownRows.Contains(row)) SelectTarget(row);
            }, icon: raceIcon, iconHologram: raceIconHologram));
    }
}

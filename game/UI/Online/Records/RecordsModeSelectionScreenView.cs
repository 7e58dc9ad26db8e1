/*
 * Shows the record boards of the selected track and lets the player set which board is read: game
 * mode, record rule, car filter and scope. A tap writes the choice to shared state
 * (SelectionState, RecordsRaceContext, LeaderboardFilterState) or to leaderboardScope, then
 * Changed redraws the controls and reads the board again. OnShow brings the screen in line with
 * that shared state, which other screens write too. Boards, friends and connection events can also
 * cause a new read between OnBind and OnUnbind. Race hands over to RecordsRaceLaunch, which takes
 * the ghost from RecordsRaceContext.TargetRow.
 */
using Vantor.Online;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

/// <summary>The boards of one pass, and the last stop before a run for them: the chosen row is the ghost to beat.</summary>
public sealed partial class RecordsModeSelectionScreenView : ScreenController, IOpensDirectly
{
    /// <summary>
    /// The order is tied to the tabs: 0 is the timed tab and 1 the drift tab, in OnBind,
    /// UpdateControls and Race alike.
    /// </summary>
    static readonly GameMode[] Modes = [GameMode.Timed, GameMode.Drift];

    [Authored] ArcadeText passName;
    [Authored] RawImage passKeyArt;
    [Authored] Button changePassButton, raceButton, countrySelectButton;
    [Authored] CatalogTab timedTab, driftTab;
    [Authored] ChoiceChip yourBuildButton, equalPerformanceButton, allCarsButton, myCarButton;
    [Authored] ChoiceChip globalButton, countryLeaderboardButton, friendsLeaderboardButton;

    LeaderboardScope leaderboardScope;
    /// <summary>
    /// Index into Modes. It is -1 until the first OnShow, which sets it to 0 or 1.
    /// </summary>
    int lastCardIndex = -1;

    enum LeaderboardScope { Global, Country, Friends }

    static bool IsDrift => SelectionState.SelectedGameMode == GameMode.Drift;
    static string FriendsLabel => LocalizationService.Get(LocKey.UiFriendsTabFriends, "FRIENDS");

    /// <summary>
    /// Opening this screen directly skips the track selection, so the context is set up here.
    /// Unless it is Active, RecordsRaceLaunch.Start refuses to start a run.
    /// </summary>
    public void PrepareDirectOpen(Arguments arguments) => RecordsRaceContext.BeginTrackSelection();

    /// <summary>
    /// Only marks the context as picking a track again and does not navigate itself, unlike
    /// ChangePass.
    /// </summary>
    public override bool OnBackRequested()
    {
        RecordsRaceContext.ReturnToTrackSelection();
        return false;
    }

    protected override void OnBind()
    {
        BindButton(changePassButton, ChangePass);
        BindButton(raceButton, Race);
        BindButton(countrySelectButton, OpenLocationPicker);
        boardList.Notice.BindTaps(OpenLocationPicker, () => RefreshLeaderboard());
        BindButton(timedTab.Button, () => SelectMode(0));
        BindButton(driftTab.Button, () => SelectMode(1));
        yourBuildButton.BindWithSound(_ => SetRule(RecordRule.YourBuild));
        equalPerformanceButton.BindWithSound(_ => SetRule(RecordRule.EqualPerformance));
        allCarsButton.BindWithSound(_ => SetCarFilter(false));
        myCarButton.BindWithSound(_ => SetCarFilter(true));
        globalButton.BindWithSound(_ => ChooseScope(LeaderboardScope.Global));
        countryLeaderboardButton.BindWithSound(_ => ChooseScope(LeaderboardScope.Country));
        friendsLeaderboardButton.BindWithSound(_ => ChooseScope(LeaderboardScope.Friends));
        boardList.RowTapped += OpenLeaderboardRow;
        // These three events are static and would keep a closed screen alive and called, so
        // OnUnbind must remove each handler added here.
        OnlineStatus.Changed += OnOnlineStatusChanged;
        SupabaseBootstrap.BoardsChanged += OnBoardsChanged;
        SupabaseBootstrap.FriendsChanged += OnFriendsChanged;
    }

    protected override void OnUnbind()
    {
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        SupabaseBootstrap.BoardsChanged -= OnBoardsChanged;
        SupabaseBootstrap.FriendsChanged -= OnFriendsChanged;
    }

    protected override void OnShow()
    {
        // IndexOf gives -1 for a mode that has no board here; Max turns that into 0, the timed
        // mode. The next line writes the result back, so that the selection and the lit tab agree.
        lastCardIndex = Math.Max(Array.IndexOf(Modes, SelectionState.SelectedGameMode), 0);
        SelectionState.SelectedGameMode = Modes[lastCardIndex];
        passName.Text = SelectionState.SelectedTrack == null ? "" : RecordKey.CourseTitle(RecordKey.Current());
        passKeyArt.ShowSprite(SelectionState.SelectedTrack?.KeyArtImage);
        ChooseOpeningScope();
        UpdateControls();
        boardList.Clear();    // of another course, perhaps
        RefreshLeaderboard();
    }

    protected override void OnHide()
    {
        leaderboardRequestVersion++;
        previousTarget = null;
    }

    static void ChangePass()
    {
        RecordsRaceContext.ReturnToTrackSelection();
        MenuNavigator.Instance.ReturnToRecordsTrackSelect();
    }

    void Race()
    {
        // The mode is written again from the tab just before the start, because the launch reads
        // SelectedGameMode to choose between score and time. The clamp turns an index of -1 into
        // 0.
        SelectionState.SelectedGameMode = Modes[Math.Clamp(lastCardIndex, 0, 1)];
        RecordsRaceLaunch.Start();
    }

    void SelectMode(int index)
    {
        // A tap on the tab that is already open must not read the board again.
        if (index == lastCardIndex) return;
        lastCardIndex = index;
        SelectionState.SelectedGameMode = Modes[index];
        Changed();
    }

    void SetRule(RecordRule rule)
    {
        // RecordsRaceContext.SetRule also drops the target row, which belongs to the board of the
        // old rule.
        if (rule == RecordKey.ActiveRule) return;
        RecordsRaceContext.SetRule(rule);
        Changed();
    }

    void SetCarFilter(bool mine)
    {
        // The filter can only be toggled here, so this check turns the toggle into a set. With the
        // filter on, a second tap on "my car" would otherwise switch it off.
        if (mine == LeaderboardFilterState.FilterByCar) return;
        LeaderboardFilterState.ToggleCarFilter();
        Changed();
    }

    /// <summary>
    /// The two flags are set before the early return, so a tap on the scope already shown still
    /// counts as the player's own choice.
    /// </summary>
    void ChooseScope(LeaderboardScope scope)
    {
        (scopeChosenByPlayer, friendsScopeAutomatic) = (true, false);
        if (scope == leaderboardScope) return;
        leaderboardScope = scope;
        Changed();
    }

    // Another country's board is read from its top.
    void OpenLocationPicker() => LocationPickerPopup.Show(() => RefreshLeaderboard());

    void OnBoardsChanged()
    {
        // A hidden screen can ignore the event, since OnShow clears the list and reads it anew.
        // Rows already loaded are asked to be kept, so that news from the server does not empty
        // the list under the player.
        if (Visible) RefreshLeaderboard(keepsRows: boardList.LoadedCount > 0);
    }

    void OnOnlineStatusChanged()
    {
        // Coming online is no reason to read again by itself: a filled list is left alone unless
        // readOffline is set.
        if (OnlineStatus.IsOnline && (readOffline || boardList.LoadedCount == 0)) OnBoardsChanged();
    }

    /// <summary>
    /// Call this only after the new choice is stored, because the controls are drawn from the
    /// stored state.
    /// </summary>
    void Changed()
    {
        UpdateControls();
        RefreshLeaderboard();
    }

    void UpdateControls()
    {
        // Tested against 1 on both lines, so exactly one tab is lit, and an index of -1 still
        // lights the timed one.
        timedTab.SetSelected(lastCardIndex != 1);
        driftTab.SetSelected(lastCardIndex == 1);
        yourBuildButton.SetOn(RecordKey.ActiveRule == RecordRule.YourBuild);
        // Every rule other than YourBuild lights this chip, so one of the two is on whatever the
        // rule.
        equalPerformanceButton.SetOn(RecordKey.ActiveRule != RecordRule.YourBuild);
        allCarsButton.SetOn(!LeaderboardFilterState.FilterByCar);
        myCarButton.SetOn(LeaderboardFilterState.FilterByCar);
        globalButton.SetLabel("GLOBAL");
        countryLeaderboardButton.SetLabel("COUNTRY");
        globalButton.SetOn(leaderboardScope == LeaderboardScope.Global);
        countryLeaderboardButton.SetOn(leaderboardScope == LeaderboardScope.Country);
        friendsLeaderboardButton.SetOn(leaderboardScope == LeaderboardScope.Friends);
        // The country picker is offered only while the country board is shown.
        countrySelectButton.Node.Active = leaderboardScope == LeaderboardScope.Country;
        friendsLeaderboardButton.SetLabel(FriendsLabel);
    }
}

using Vantor.Online;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

// Asks for the board of the present choices, and picks who is to be beaten.
public sealed partial class RecordsModeSelectionScreenView
{
    static readonly Color FriendNameColor = new(0.42f, 1f, 0.96f);

    [Authored] RecordsBoardList boardList;
    [Authored(Optional = true)] Sprite profileIcon, raceIcon;
    [Authored(Optional = true)] Y2KHologramSource profileIconHologram, raceIconHologram;

    int leaderboardRequestVersion;
    PopupHandle rowMenu;

    /// <summary>Who was to be beaten, until the board that is on its way has come. It may change again before.</summary>
    LeaderboardRow? previousTarget;

    /// <summary>Who is to be beaten was ahead of the player when chosen.</summary>
    bool targetLed;

    FriendsSnapshot? friendIds;
    bool scopeChosenByPlayer, friendsScopeAutomatic, readOffline;

    /// <summary>Whoever has friends sees them first, until a choice is made or the board has nobody else.</summary>
    void ChooseOpeningScope()
    {
        bool challenged = RecordsRaceContext.ConsumePreferFriends();
        scopeChosenByPlayer &= !challenged;
        (friendIds, bool asking) = (null, true);
        SupabaseBootstrap.Instance?.FetchFriends(cached =>
        {
            if (asking) friendIds = cached;
        });
        asking = false;
        // Whatever they have beaten meanwhile renews the boards.
        SupabaseBootstrap.Instance?.FetchFriends(known => friendIds = known, forceRefresh: true);
        if (scopeChosenByPlayer || !challenged && friendIds is not { friends.Length: > 0 }) return;
        (leaderboardScope, friendsScopeAutomatic) = (LeaderboardScope.Friends, !challenged);
    }

    void OnFriendsChanged()
    {
        if (Visible) SupabaseBootstrap.Instance.FetchFriends(known => friendIds = known);
    }

    /// <param name="keepsRows">It is the same board: its rows stay until the answer comes, and so do the chosen one and the place in the list.</param>
    void RefreshLeaderboard(bool keepsRows = false)
    {
        int version = ++leaderboardRequestVersion;
        previousTarget = RecordsRaceContext.TargetRow ?? previousTarget;
        if (!keepsRows) SetLeaderboardStatus((NoticeKind.Loading, "LOADING..."));
        if (RecordsBoards.Missing(leaderboardScope == LeaderboardScope.Country) is { } missing)
        {
            SetLeaderboardStatus(missing);
            return;
        }
        (bool drift, string key, string? car) =
            (IsDrift, RecordKey.Current(), LeaderboardFilterState.CarIdOrNull(SelectionState.SelectedCar));
        string scope = $"{leaderboardScope}".ToLowerInvariant();
        int depth = boardList.Depth;
        SupabaseBootstrap.Instance.FetchBoardTop(drift, key, car, scope, page =>
        {
            // Under a race's cover it is too late to choose somebody to beat: their ghost would be missing.
            if (!Visible || version != leaderboardRequestVersion || MenuNavigator.Instance.IsRaceLoading()) return;
            // Whoever has scrolled further down meanwhile needs more of it to stay there.
            if (keepsRows && boardList.Depth > depth) RefreshLeaderboard(keepsRows);
            else TakeBoard(page, drift, key, car, scope, keepsRows);
        }, depth);
    }

    void TakeBoard(BoardPage? page, bool drift, string key, string? car, string scope, bool staysInPlace)
    {
        readOffline = !OnlineStatus.IsOnline;
        if (page == null)
        {
            SetLeaderboardStatus(RecordsBoards.Failure);
            return;
        }
        if (friendsScopeAutomatic && leaderboardScope == LeaderboardScope.Friends && page.Rows.TrueForAll(row => row.is_me))
        {
            (friendsScopeAutomatic, leaderboardScope) = (false, LeaderboardScope.Global);
            Changed();
            return;
        }
        if (page.Rows.Count == 0)
        {
            SetLeaderboardStatus(RecordsBoards.Empty(drift));
            return;
        }
        boardList.Open(page, drift, key, car, scope, FriendColor, staysInPlace);
        if (leaderboardScope == LeaderboardScope.Friends)
        {
            friendsLeaderboardButton.SetLabel(page.Mine is { } mine
                ? LocalizationService.Format(LocKey.UiFriendsTabBoardRank, "FRIENDS #{rank}", new { mine.rank })
                : FriendsLabel);
        }
        LeaderboardRow? same = FindSameRow(previousTarget);
        if (targetLed && IsBehindPlayer(same))
        {
            // Whoever has been beaten makes way for the next.
            same = null;
            RecordsRaceContext.Challenged = null;
        }
        SelectTarget(same ?? ChooseTargetRow(drift));
        previousTarget = null;
    }

    bool IsBehindPlayer(LeaderboardRow? row) => boardList.Mine?.rank < row?.rank;

    LeaderboardRow? FindSameRow(LeaderboardRow? previous)
    {
        // Whoever led had only their own best to beat, and no longer does.
        bool overtaken = previous is { is_me: true, rank: 1 } && boardList.Mine?.rank > 1;
        if (previous == null || overtaken) return null;
        for (int i = 0; i < boardList.LoadedCount; i++)
        {
            LeaderboardRow row = boardList.LoadedAt(i);
            bool sameGhost = RecordsRaceContext.HasGhost(row) && row.ghost_path == previous.ghost_path;
            if (sameGhost || (row.rank, row.username, row.car_id) == (previous.rank, previous.username, previous.car_id)) return row;
        }
        return null;
    }

    /// <summary>The challenged friend, or whoever stands one place better, or else the nearest row with a ghost.</summary>
    LeaderboardRow? ChooseTargetRow(bool drift)
    {
        LeaderboardRow[] loaded = [.. Enumerable.Range(0, boardList.LoadedCount).Select(boardList.LoadedAt)];
        if (loaded.Length == 0) return null;
        if (Array.Find(loaded, row => row.profile_id == RecordsRaceContext.Challenged && !row.is_me) is { } challenged) return challenged;
        int candidate = Math.Max(Array.FindIndex(loaded, row => row.is_me) - 1, 0);
        return loaded[..(candidate + 1)].LastOrDefault(RecordsRaceContext.HasGhost)
            ?? loaded[candidate..].FirstOrDefault(RecordsRaceContext.HasGhost) ?? (drift ? loaded[candidate] : null);
    }

    Color? FriendColor(LeaderboardRow row) =>
        leaderboardScope != LeaderboardScope.Friends && !row.is_me && IsFriend(row) ? FriendNameColor : null;

    bool IsFriend(LeaderboardRow row) => friendIds?.IsFriend(row.profile_id) == true;

    void SelectTarget(LeaderboardRow? row)
    {
        targetLed = !IsBehindPlayer(row);
        RecordsRaceContext.SelectTarget(row);
        boardList.SetTarget(row);
    }

    void SetLeaderboardStatus((NoticeKind Kind, string Text) status)
    {
        rowMenu?.Close();
        RecordsRaceContext.SelectTarget(null);
        boardList.ShowStatus(status.Kind, status.Text);
    }

    void OpenLeaderboardRow(DailyBoardRowView view, LeaderboardRow row)
    {
        if (PopupService.Instance is not { } popups) return;
        rowMenu?.Close();
        rowMenu = popups.ShowContextMenu(
            view.Node.Rect(),
            new PopupButtonDefinition(
                "PROFILE", _ => LicenseCardPopup.ShowOther(row, driverActions: !row.is_me, IsFriend(row)), icon: profileIcon,
                iconHologram: profileIconHologram),
            new PopupButtonDefinition("RACE", _ => SelectLeaderboardTarget(row), icon: raceIcon, iconHologram: raceIconHologram));
    }

    void SelectLeaderboardTarget(LeaderboardRow row)
    {
        // The board may have been read anew while the menu was open, or be on its way.
        if (FindSameRow(row) is not { } present) return;
        SelectTarget(previousTarget = present);
        // The arrows would first go through the whole board.
        KeyCursor.LeadOn(raceButton.Node);
    }
}

/*
 * Fills the hub's card row, ranked figures, records card and friends tile from cached or fetched
 * online data. OnBind subscribes to four static events and OnUnbind drops the same four; their
 * handlers redraw only while the screen is visible, and OnShow redraws everything, so news that
 * came while it was hidden is picked up then. Data is read through ReaderOf, which gives no
 * backend when the account is locked or the feature closed, and the tiles then draw their empty
 * state. Fetches answer through callbacks, which test Visible again because the player may have
 * left meanwhile.
 */
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

/// <summary>The online hub: ranked play, the record boards, the player's best places on them, friends and races between two.</summary>
public sealed class OnlineScreenView : ScreenController
{
    /// <summary>
    /// The two card indices are positions in menuRow.Cards and must follow the order in which the
    /// cards are laid out, since artwork, locks and clicks all go by them.
    /// </summary>
    const int RankedCardIndex = 0, RecordsCardIndex = 1, MostRequestsCounted = 99;

    [Authored] HorizontalCarousel menuRow;
    [Authored] Text winsValue, lossesValue, racesValue, friendsCount, friendsBadgeCount, rankedComingSoonLabel, serverLabel;
    [Authored] OnlineRecordsCard recordsCard;
    [Authored] StateNotice recordsNotice;
    [Authored] Button friendsButton;
    [Authored] Node friendsBadge, friendsLock, rankedComingSoonTag, rankedComingSoonRows;
    [Authored] Node[] rankedHeldStats = [];

    /// <summary>The boards are those of the chosen server, and a private one has no other drivers.</summary>
    static string ServerName => InviteLinks.Host is { } host ? host.ToUpperInvariant() : "ON THIS COMPUTER";

    protected override void OnBind()
    {
        OnlineStatus.Changed += OnOnlineStatusChanged;
        SupabaseBootstrap.FriendsChanged += OnFriendsChanged;
        SupabaseBootstrap.BoardsChanged += OnBoardsChanged;
        RankedContext.Changed += OnRatingChanged;
        BindButton(friendsButton, OnFriendsClicked);
        // The notice is given RefreshRecordsCard, so a reload started from it takes the same path
        // as a first load.
        recordsNotice.BindTaps(choose: null, RefreshRecordsCard);
        menuRow.Confirmed += OnCardConfirmed;
        menuRow.RefreshCards();
    }

    protected override void OnUnbind()
    {
        // These events are static, so a handler left on one would keep this view alive and go on
        // calling it. An event added in OnBind needs its counterpart here.
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        SupabaseBootstrap.FriendsChanged -= OnFriendsChanged;
        SupabaseBootstrap.BoardsChanged -= OnBoardsChanged;
        RankedContext.Changed -= OnRatingChanged;
    }

    protected override void OnShow()
    {
        foreach (ScreenSection section in Sections) section.SetActive(true, immediate: false);
        menuRow.Select(RecordsCardIndex, immediate: true);
        menuRow.Cards[RankedCardIndex].SetArtwork(PreviewArtworkCatalog.Get(PreviewArtworkId.VantorBattle));
        menuRow.Cards[RecordsCardIndex].SetArtwork(PreviewArtworkCatalog.Get(PreviewArtworkId.Records));
        RefreshAll(immediate: true);
    }

    protected override void OnHide()
    {
        foreach (ScreenSection section in Sections) section.SetActive(false, immediate: false);
    }

    static void OnFriendsClicked()
    {
        // Unlike entry to the lobbies, this asks for no connection, so being offline is not by
        // itself a reason to be turned away.
        if (OnlineAccess.TryEnter("Friends", requiresConnection: false, OnlineFeature.Friends)) MenuNavigator.Instance.OpenFriends();
    }

    /// <summary>
    /// Null has three causes: a locked account, a closed feature, or no backend instance. Callers
    /// treat them alike, and ShowRecords works out the wording for itself.
    /// </summary>
    static SupabaseBootstrap? ReaderOf(OnlineFeature feature) =>
        OnlineAccess.IsLocked || OnlineStatus.IsClosed(feature) ? null : SupabaseBootstrap.Instance;

    void OnOnlineStatusChanged()
    {
        if (Visible) RefreshAll(immediate: false);
    }

    void OnFriendsChanged()
    {
        if (Visible) RefreshFriendsTile();
    }

    void OnBoardsChanged()
    {
        if (Visible) RefreshRecordsCard();
    }

    void OnRatingChanged()
    {
        // Takes the status already cached and starts no fetch. Without a reader the status is null
        // and the figures fall to zero.
        if (Visible) ShowRankedRecord(ReaderOf(OnlineFeature.Ranked)?.CachedRankedStatus);
    }

    void OnCardConfirmed(int index)
    {
        if (index == RecordsCardIndex)
        {
            if (OnlineAccess.TryEnter("Records", requiresConnection: false, OnlineFeature.Records))
                ConfirmWithCardTransition(menuRow, () => MenuNavigator.Instance.OpenRecordsTrackSelect());
        }
        else if (index == RankedCardIndex)
        {
            // The coming-soon test comes before the access check, so a held ranked mode gives that
            // answer even to a player whose account is locked.
            if (ComingSoonNotice.Ranked) RankedEntryFlow.ShowComingSoon();
            else if (OnlineAccess.TryEnter("Ranked", requiresConnection: false, OnlineFeature.Ranked))
                ConfirmWithCardTransition(menuRow, () => MenuNavigator.Instance.OpenRanked());
        }
    }

    void RefreshAll(bool immediate)
    {
        // Online gives the server's name, or ON THIS COMPUTER when no host is set. Offline gives a
        // label only when there is a host to name, and other states, such as connecting, leave it
        // blank.
        serverLabel.Value = OnlineStatus.IsOnline ? ServerName
            : OnlineStatus.State == OnlineState.Offline && InviteLinks.Host != null ? $"OFFLINE · {ServerName}" : "";
        RefreshAccountAvailability(immediate);
        RefreshRankedRecord();
        RefreshRecordsCard();
        RefreshFriendsTile();
    }

    void RefreshAccountAvailability(bool immediate)
    {
        bool locked = OnlineAccess.IsLocked;
        menuRow.Cards[RankedCardIndex].SetLocked(
            ComingSoonNotice.Ranked || locked || OnlineStatus.IsClosed(OnlineFeature.Ranked), immediate);
        menuRow.Cards[RecordsCardIndex].SetLocked(locked || OnlineStatus.IsClosed(OnlineFeature.Records), immediate);
        friendsLock.Active = locked || OnlineStatus.IsClosed(OnlineFeature.Friends);
        ShowRankedHold(ComingSoonNotice.Ranked);
    }

    /// <summary>
    /// The tag and its rows take the place of the figures, so exactly one of the two sets is
    /// active.
    /// </summary>
    void ShowRankedHold(bool held)
    {
        ComingSoonNotice.ShowTag(rankedComingSoonTag, rankedComingSoonLabel, held);
        rankedComingSoonRows.Active = held;
        foreach (Node figure in rankedHeldStats) figure.Active = !held;
    }

    void RefreshRankedRecord()
    {
        // Cleared before anything is asked, so old figures do not stand while the fetch runs, or
        // for good when there is no reader or ranked play is held.
        ShowRankedRecord(null);
        if (ComingSoonNotice.Ranked) return;
        const long freshSeconds = 120;
        ReaderOf(OnlineFeature.Ranked)?.FetchRankedStatus(status =>
        {
            if (Visible) ShowRankedRecord(status);
        }, freshSeconds);
    }

    /// <summary>
    /// A null status draws zeros, so an unknown record looks the same as one with no races.
    /// </summary>
    void ShowRankedRecord(RankedStatus? status)
    {
        SetText(winsValue, LocaleFormatting.Integer(status?.wins ?? 0));
        SetText(lossesValue, LocaleFormatting.Integer(status?.losses ?? 0));
        SetText(racesValue, LocaleFormatting.Integer(status?.matches_played ?? 0));
    }

    void RefreshRecordsCard()
    {
        if (ReaderOf(OnlineFeature.Records) is not { } backend)
        {
            ShowRecords(null);
            return;
        }
        // Tells whether the callback ran before FetchMyBestRecords returned. If it did, the
        // loading text must not be laid over the result.
        bool answered = false;
        backend.Records.FetchMyBestRecords(best =>
        {
            answered = true;
            if (Visible) ShowRecords(best);
        });
        // Only a notice already in sight turns to loading. Records on display stay there while
        // newer ones are fetched.
        if (!answered && recordsNotice.Node.Active) recordsNotice.Show(NoticeKind.Loading, "LOADING...");
    }

    /// <summary>
    /// Null means that no answer was had, while an empty array means an answer with no records in
    /// it. The first matching case wins: a locked account, then an empty answer while online, then
    /// connecting, then failure. An empty array that arrives offline therefore reads as a failure
    /// or as loading, not as an empty board.
    /// </summary>
    void ShowRecords(BestRecord[]? best)
    {
        recordsCard.Show(best);
        if (best is { Length: > 0 })
        {
            recordsNotice.Hide();
            return;
        }
        (NoticeKind kind, string text) = OnlineAccess.IsLocked ? (NoticeKind.Account, "ACCOUNT REQUIRED")
            : best != null && OnlineStatus.IsOnline ? RecordsBoards.Empty(drift: false)
            : OnlineStatus.State == OnlineState.Connecting ? (NoticeKind.Loading, "LOADING...") : RecordsBoards.Failure;
        recordsNotice.Show(kind, text);
    }

    void RefreshFriendsTile()
    {
        if (ReaderOf(OnlineFeature.Friends) is not { } backend)
        {
            ShowFriendsTile(null);
            return;
        }
        backend.FetchFriends(snapshot =>
        {
            if (Visible) ShowFriendsTile(snapshot);
        });
    }

    void ShowFriendsTile(FriendsSnapshot? snapshot)
    {
        // A missing snapshot counts as no friends and no requests, which hides the badge. The
        // count text still tells the two apart: null gives a blank, an empty list "0 FRIENDS", and
        // one friend has a string of its own.
        int friends = snapshot?.friends?.Length ?? 0, requests = snapshot?.incoming?.Length ?? 0;
        SetText(friendsCount, snapshot == null ? "" : friends == 1
            ? LocalizationService.Get(LocKey.UiFriendsCardOne, "1 FRIEND")
            : LocalizationService.Format(LocKey.UiFriendsCardCount, "{count} FRIENDS", new { count = friends }));
        friendsBadge.Active = requests > 0;
        // 99 requests show as a number, 100 as "99+".
        SetText(friendsBadgeCount, requests > MostRequestsCounted ? "99+" : LocaleFormatting.Integer(requests));
    }
}

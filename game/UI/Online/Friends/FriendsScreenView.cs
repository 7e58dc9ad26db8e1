/*
 * Runs the friends screen: it fetches the lists, keeps the latest answers in fields and redraws
 * its three tabs from them. Showing the screen, tapping it and coming back online lead to
 * RefreshAll, while FriendsChanged reloads only the friends list. Answers don't draw at once but
 * set renderPending, and Tick calls Render when no finger is down. Render builds FeedItems for the
 * open tab, fits the rows to them, and then loads car pictures only near the visible part. A null
 * snapshot means that there is no list, and ShowStatus says why.
 */
using Vantor.Car.Preview;
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

/// <summary>The player's friends: what they have been up to, who they are, and who would like to be one.</summary>
public sealed partial class FriendsScreenView : ScreenController
{
    const float TapRefreshSeconds = 15f, PhotoMargin = 200f;
    const int MostCounted = 9, MostInSight = 12;

    [Authored] RawImage myCar;
    [Authored] Rect carCrop = new(0.08f, 0.3043f, 0.84f, 0.3915f);
    [Authored] ArcadeText myName;
    [Authored] Text myTag, addFriendLabel, requestsBadgeText;
    [Authored] Button addFriendButton, shareButton;
    [Authored] CatalogTab[] tabButtons = [];
    [Authored] Node requestsBadge, listContent;
    [Authored] Template rowTemplate;
    [Authored] ScrollView scroll;
    [Authored] StateNotice statusText;
    [Authored(Optional = true)] Sprite profileIcon, respectIcon;

    /// <summary>
    /// Reused from one Render to the next, and possibly longer than the list shown. Surplus rows
    /// are cleared and have no Entry.
    /// </summary>
    readonly List<FriendBoardRowView> rows = [];
    FriendsSnapshot snapshot;
    DailyFriendsSnapshot daily;
    FriendLobby[] lobbies = [];
    Tab tab;
    /// <summary>
    /// While loading is true, a null snapshot means "not yet" and not "failed". HasFailed and
    /// ShowStatus rely on that.
    /// </summary>
    bool loading, renderPending;
    /// <summary>
    /// Counts the friends requests, so that an answer overtaken by a newer request can be
    /// recognised and dropped.
    /// </summary>
    int requestVersion;
    float lastRefreshAt;
    PopupHandle rowMenu;
    RowCarPhoto myPhoto;

    enum Tab { Feed, Friends, Requests }

    static bool MayAct => OnlineStatus.MayAsk && !OnlineStatus.UpdateRequired && !OnlineStatus.IsClosed(OnlineFeature.Friends);

    /// <summary>The screen asks for another try, and any tap is one.</summary>
    bool HasFailed => snapshot == null && !loading && MayAct;

    /// <summary>
    /// A redraw also waits through the frame of the release, since the tap is acted on then and the
    /// rows must not have changed beneath it.
    /// </summary>
    public override void Tick()
    {
        // Whoever stands under the finger is the one that it means.
        if (renderPending && !Input.IsPointerHeld && !Input.WasPointerReleased) Render();
        // Runs on each tick because scrolling moves rows in and out of view without a Render.
        ShowCarsInSight();
        if (!Input.WasTapped) return;
        // After a failure any tap retries at once and shows the loading notice. Otherwise a tap
        // refreshes quietly, at most every 15 seconds.
        if (HasFailed) RefreshAll(quiet: false);
        else if (Time.UnscaledNow - lastRefreshAt >= TapRefreshSeconds) RefreshAll(quiet: true);
    }

    protected override void OnBind()
    {
        for (int i = 0; i < tabButtons.Length; i++)
        {
            // The authored order of the tabs must match the enum: 0 Feed, 1 Friends, 2 Requests.
            // The local gives each handler its own value, where i would be shared by all.
            var shown = (Tab)i;
            BindButton(tabButtons[i].Button, () => ShowTab(shown));
        }
        BindButton(addFriendButton, OpenAddFriend);
        BindButton(shareButton, ShareLink);
        SupabaseBootstrap.FriendsChanged += OnFriendsChanged;
        OnlineStatus.Changed += OnOnlineStatusChanged;
        LocalPlayerProfile.Changed += OnProfileChanged;
    }

    /// <summary>
    /// The events are static and would keep calling a view that is gone, so each subscription in
    /// OnBind needs its counterpart here.
    /// </summary>
    protected override void OnUnbind()
    {
        SupabaseBootstrap.FriendsChanged -= OnFriendsChanged;
        OnlineStatus.Changed -= OnOnlineStatusChanged;
        LocalPlayerProfile.Changed -= OnProfileChanged;
    }

    protected override void OnShow()
    {
        tab = Tab.Feed;
        ShowMe();
        RefreshAll(quiet: false);
    }

    protected override void OnHide()
    {
        myPhoto?.Release();
        // The feed has told them.
        if (snapshot?.FreshNews.Length > 0) SupabaseBootstrap.Instance?.MarkFriendNewsSeen(null);
    }

    /// <summary>
    /// A hidden screen does nothing, as OnShow fetches everything anyway.
    /// </summary>
    void OnFriendsChanged()
    {
        if (Visible) Refresh(force: false, quiet: false);
    }

    void OnOnlineStatusChanged()
    {
        if (!Visible) return;
        // The buttons depend on the status, so a redraw is due even when nothing is fetched.
        renderPending = true;
        if (OnlineStatus.IsOnline && !loading) RefreshAll(quiet: snapshot != null);
    }

    /// <summary>A new name has its tag, and can be shared, once the server knows it.</summary>
    void OnProfileChanged()
    {
        if (!Visible) return;
        ShowMe();
        renderPending = true;
    }

    void ShowTab(Tab shown)
    {
        tab = shown;
        // Cleared rows have no earlier driver, so the first tap on the new tab isn't held back,
        // and keys don't follow somebody from the old tab.
        foreach (FriendBoardRowView row in rows) row.Clear();
        scroll.NormalizedPosition = Vector2.One;
        Render();
    }

    /// <summary>
    /// The car that friends see comes first. Until the server has named one, the active car stands
    /// in.
    /// </summary>
    void ShowMe()
    {
        CarDefinition? car = ContentRegistry.GetCarById(snapshot?.my_showcase_car) ?? CarInventory.ActiveCarDefinition;
        myPhoto ??= new RowCarPhoto(myCar, carCrop);
        if (car == null) myPhoto.Clear();
        else myPhoto.ShowPhoto(CarPreviewRequest.ForPlayersBuild(car));
        string handle = LocalPlayerProfile.Handle, name = DriverHandle.NameOf(handle);
        myName.Text = name.ToUpperInvariant();
        // Relies on the name being the start of the handle: with "Vurov" cut from "Vurov#0042",
        // "#0042" remains.
        myTag.Value = handle[name.Length..];
    }

    void RefreshAll(bool quiet)
    {
        // Set before the answers come, so that slow or failing calls don't shorten the wait.
        lastRefreshAt = Time.UnscaledNow;
        Refresh(force: true, quiet);
        if (SupabaseBootstrap.Instance is not { } backend) return;
        if (!ComingSoonNotice.DailyRace)
        {
            backend.FetchDailyFriends(answer =>
            {
                // A failed fetch keeps the last results, whereas failed lobbies are emptied below,
                // so that no outdated one can be joined.
                daily = answer ?? daily;
                renderPending = true;
            });
        }
        if (!ComingSoonNotice.FriendLobbies)
        {
            backend.FetchLobbies(answer =>
            {
                lobbies = answer ?? [];
                renderPending = true;
            });
        }
    }

    void Refresh(bool force, bool quiet)
    {
        if (SupabaseBootstrap.Instance is not { } backend)
        {
            snapshot = null!;
            Render();
            return;
        }
        int version = ++requestVersion;
        // A quiet refresh doesn't end the loading state of a louder one that is still running.
        loading |= !quiet;
        // Draws now to show the loading notice, unless a redraw is due in Tick anyway.
        if (!quiet && !renderPending) Render();
        backend.FetchFriends(answer =>
        {
            // The newest request resets loading, so an older answer may be ignored entirely. A
            // null answer to the newest one replaces the list and counts as a failure.
            if (version != requestVersion) return;
            (loading, snapshot, renderPending) = (false, answer!, true);
            // The new list already reflects the answers given, so every row may be acted on again.
            answered.Clear();
            if (Visible) ShowMe();
        }, force);
    }

    void Render()
    {
        renderPending = false;
        int friends = snapshot?.friends?.Length ?? 0, requests = snapshot?.incoming?.Length ?? 0;
        tabButtons[0].SetLabel(LocalizationService.Get(LocKey.UiFriendsTabFeed, "FEED"));
        tabButtons[1].SetLabel(friends == 0
            ? LocalizationService.Get(LocKey.UiFriendsTabFriends, "FRIENDS")
            : LocalizationService.Format(LocKey.UiFriendsTabFriendsCount, "FRIENDS {count}", new { count = friends }));
        tabButtons[2].SetLabel(LocalizationService.Get(LocKey.UiFriendsTabRequests, "REQUESTS"));
        for (int i = 0; i < tabButtons.Length; i++) tabButtons[i].SetSelected(i == (int)tab);
        requestsBadge.Active = requests > 0;
        // Nine requests show "9", ten show "9+".
        requestsBadgeText.Value = requests > MostCounted ? "9+" : $"{requests}";

        addFriendButton.Interactable = MayAct;
        // The order decides which reason is named when several apply: maintenance, then an update,
        // then offline.
        addFriendLabel.Value = MayAct
            ? LocalizationService.Get(LocKey.UiFriendsAddFriend, "ADD FRIEND")
            : OnlineStatus.Maintenance ? LocalizationService.Get(LocKey.UiPlayOnlineMaintenance, "MAINTENANCE")
            : OnlineStatus.UpdateRequired ? LocalizationService.Get(LocKey.UiUpdateBand, "UPDATE GAME")
            : LocalizationService.Get(LocKey.UiFriendsOffline, "OFFLINE");
        shareButton.Interactable = LocalPlayerProfile.Tag > 0;

        List<FeedItem> lines = snapshot == null ? [] : tab switch
        {
            Tab.Feed => FeedLines(),
            Tab.Friends => [.. (snapshot.friends ?? []).Select(friend => new FeedItem(friend, new(FriendLine(friend))))],
            _ => RequestLines(),
        };
        listContent.Active = lines.Count > 0;
        // Must be read before Show reuses the rows. If somebody moves from row 2 to row 3, the old
        // subject of row 2 is found in row 3, and the key focus moves there.
        List<string?> before = rows.ConvertAll(row => row.Subject);
        rows.Fit(lines.Count, rowTemplate, listContent, row => row.Bind(OnRowTapped, OnRowAction, OnRowDeclined));
        for (int i = 0; i < lines.Count; i++) rows[i].Show(lines[i].Entry, lines[i].Words, MayAct, lines[i].Payload);
        for (int i = lines.Count; i < rows.Count; i++) rows[i].Clear();
        // Keys stay with whom they stood on, though others have come above.
        KeyCursor.Follow(node => before.ElementAtOrDefault(rows.FindIndex(row => row.Node == node.Parent)) is { } subject
            && rows.Find(row => row.Subject == subject)?.Node.FindDescendant(node.Name) is { } moved ? moved : node);
        // The new places must be settled before ShowCarsInSight compares them with the viewport.
        Layouts.Flush();
        ShowCarsInSight();
        ShowStatus(lines.Count);
    }

    /// <summary>
    /// Rows within 200 units of the viewport count as in sight, so pictures are asked for before
    /// they scroll in. The detail is chosen for at most 12 cars: 40 rows count as 12, 5 as 5.
    /// Repeated calls are cheap, as ShowCar returns when nothing has changed.
    /// </summary>
    void ShowCarsInSight()
    {
        Rect band = scroll.Viewport.ScreenRect.Grown(PhotoMargin);
        int detail = RuntimeCarPreviewService.DetailForMany(Math.Min(rows.Count, MostInSight));
        foreach (FriendBoardRowView row in rows)
            if (row.Entry != null) row.ShowCar(row.Node.Rect().ScreenRect.Overlaps(band), detail);
    }

    /// <summary>
    /// Rows that exist are shown even when offline. Otherwise the first arm that fits wins: a
    /// closed feature comes before all else, and "failed" must follow "loading", because its
    /// condition covers that case too.
    /// </summary>
    void ShowStatus(int count)
    {
        if (snapshot != null && count > 0)
        {
            statusText.Hide();
            return;
        }
        (NoticeKind kind, string text) = snapshot switch
        {
            _ when OnlineStatus.IsClosed(OnlineFeature.Friends) => (NoticeKind.Offline, OnlineAccess.ClosedMessage("Friends")),
            null when OnlineStatus.UpdateRequired => (NoticeKind.Offline, LocalizationService.Get(LocKey.UiUpdateBand, "UPDATE GAME")),
            null when loading && MayAct => (NoticeKind.Loading, LocalizationService.Get(LocKey.UiFriendsLoading, "Loading friends...")),
            null when MayAct => (NoticeKind.Failed, LocalizationService.Get(LocKey.UiFriendsFailed, "Something went wrong. Try again.")),
            null => (NoticeKind.Offline, LocalizationService.Get(
                LocKey.UiFriendsOfflineEmpty, "You're offline. Your friends show up when you're back online.")),
            _ => (NoticeKind.Empty, EmptyText()),
        };
        statusText.Show(kind, text);
    }

    /// <summary>
    /// Only reached with a list that has arrived but gives no rows for this tab. The private
    /// server's arm must precede the general one for friends.
    /// </summary>
    string EmptyText() => tab switch
    {
        Tab.Feed => LocalizationService.Get(LocKey.UiFriendsFeedEmpty, "Nothing new yet. Race, and add friends to see what they do."),
        Tab.Friends when ServerScope.IsPrivate => AloneMessage,
        Tab.Friends => LocalizationService.Get(
            LocKey.UiFriendsEmpty, "No friends yet. Add a friend with their tag, or tap a driver on a Records board."),
        _ => LocalizationService.Get(LocKey.UiFriendsNoRequests, "No requests right now."),
    };
}

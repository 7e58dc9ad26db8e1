using Vantor.Online;
using Vantor.UI.Framework;

namespace Vantor.UI.Online;

/// <summary>
/// A board of any length in a few row views. Its top grows as the player scrolls; the places around the player's own stand apart
/// below a gap until the two meet. The player's row clings to the bottom edge while it is out of sight.
/// </summary>
public sealed partial class RecordsBoardList : Component, IResizeHandler
{
    const int FirstPage = 10, LargestPage = 100;

    [Authored] ScrollView scroll;
    [Authored] UiRect content, gapMarker, openPlaces;
    [Authored] DailyBoardRowView[] rows = [];
    [Authored] DailyBoardRowView pinnedRow;
    [Authored] RectClip viewportMask;
    [Authored] StateNotice notice;
    [Authored] float pinnedClearance = 150f, rowStep = 152f, gapStep = 72f, topPadding = 8f, bottomPadding = 160f;
    [Authored] float scrollToSeconds = 0.3f, pageRetrySeconds = 4f;
    [Authored] int loadAhead = 6;

    readonly List<Item> run = new(64), window = new(8);
    Item? mine;
    LeaderboardRow? target;
    Func<LeaderboardRow, Color?> nameColor;
    bool open, drift, pageInFlight;
    string trackId, scope;
    string? carId;
    int version;

    /// <summary>Down to here the board is read from its top. A blocked driver may stand on any of these places.</summary>
    long lastRunPosition;

    float pageRetryAt;
    Routine? scrolling;

    /// <summary>Gives the row's view, to open a menu beside.</summary>
    public event Action<DailyBoardRowView, LeaderboardRow> RowTapped;

    sealed record Item(LeaderboardRow Row, DailyBoardRowView.Entry Entry);

    public StateNotice Notice => notice;
    public int LoadedCount => open ? run.Count + window.Count : 0;
    public LeaderboardRow? Mine => mine?.Row;
    public long Total { get; private set; }

    /// <summary>How many places to ask for from the top. Whoever has scrolled down needs as many as there are, to stay where they are.</summary>
    public int Depth => !open || content.Position.Y <= 0f ? FirstPage : (int)Math.Clamp(lastRunPosition, FirstPage, LargestPage);

    public LeaderboardRow LoadedAt(int index) => ItemAt(index).Row;

    /// <param name="staysInPlace">It is the same board, read anew.</param>
    public void Open(
        BoardPage page, bool isDrift, string trackKey, string? boardCarId, string boardScope, Func<LeaderboardRow, Color?> colorOf,
        bool staysInPlace = false)
    {
        Reset(staysInPlace ? content.Position.Y : 0f);
        open = true;
        drift = isDrift;
        trackId = trackKey;
        carId = boardCarId;
        scope = boardScope;
        nameColor = colorOf;
        (Total, lastRunPosition) = (page?.Total ?? 0, page?.LastRunPosition ?? 0);
        for (int i = 0; i < page?.Rows.Count; i++) (i < page.RunCount ? run : window).Add(Prepare(page.Rows[i]));
        MergeWindowIfReached();
        notice.Hide();
        Relayout();
    }

    /// <summary>Says something in place of the rows, which stay in sight until it comes but count no more.</summary>
    public void ShowStatus(NoticeKind kind, string text)
    {
        open = false;
        notice.Show(kind, text, Empty);
    }

    public void Clear()
    {
        notice.Hide();
        Empty();
    }

    public void SetTarget(LeaderboardRow? row)
    {
        target = row;
        for (int slot = 0; slot < rows.Length; slot++) rows[slot].SetToBeat(slotBound[slot] >= 0 && IsTarget(slotBound[slot]));
    }

    protected override void OnCreate()
    {
        slotBound = new int[rows.Length];
        Array.Fill(slotBound, Free);
        for (int i = 0; i < rows.Length; i++)
        {
            int slot = i;
            rows[i].Node.Active = false;
            ScreenBehaviour.BindButton(rows[i].Button, () => OnSlotTapped(slot));
        }
        ScreenBehaviour.BindButton(pinnedRow.Button, ScrollToMine);
        scroll.Scrolled += OnScrolled;
    }

    void Empty()
    {
        Reset();
        Relayout();
    }

    Item ItemAt(int index) => index < run.Count ? run[index] : window[index - run.Count];

    bool IsTarget(int index) => target != null && LoadedAt(index) == target;

    void Reset(float top = 0f)
    {
        version++;
        open = false;
        pageInFlight = false;
        pageRetryAt = 0f;
        mine = null;
        target = null;
        Total = 0;
        lastRunPosition = 0;
        run.Clear();
        window.Clear();
        StopScrollTo();
        scroll.Stop();
        content.Position = content.Position.WithY(top);
        lastTop = top;
    }

    Item Prepare(LeaderboardRow row)
    {
        var item = new Item(row, DailyBoardRowView.Entry.Of(row, drift, carId, nameColor?.Invoke(row)));
        if (row.is_me) mine = item;
        return item;
    }

    void MergeWindowIfReached()
    {
        if (window.Count == 0 || lastRunPosition + 1 < window[0].Row.pos) return;
        run.AddRange(window);
        lastRunPosition = Math.Max(lastRunPosition, window[^1].Row.pos);
        window.Clear();
    }

    void RequestNextPage()
    {
        if (!open || pageInFlight || lastRunPosition >= Total || scrolling is { IsDone: false } || Time.UnscaledNow < pageRetryAt) return;
        if (SupabaseBootstrap.Instance is not { } backend) return;
        pageInFlight = true;
        int asked = version;
        backend.FetchBoardPage(drift, trackId, carId, scope, (int)lastRunPosition, page =>
        {
            if (asked == version && this.IsAlive()) TakePage(page);
        });
    }

    void TakePage(BoardPage? page)
    {
        pageInFlight = false;
        if (!(page?.LastRunPosition > lastRunPosition))
        {
            pageRetryAt = Time.UnscaledNow + pageRetrySeconds;
            return;
        }
        if (page.Total > 0) Total = page.Total;

        // Rows in sight stay where they are while others are put in above them.
        Item? anchor = LooksBelowGap ? window[0] : null;
        float before = anchor == null ? 0f : BoardRowY(run.Count);
        long below = window.Count > 0 ? window[0].Row.pos : long.MaxValue;
        run.AddRange(page.Rows.Where(row => row.pos > lastRunPosition && row.pos < below).Select(Prepare));
        lastRunPosition = Math.Min(page.LastRunPosition, below - 1);
        MergeWindowIfReached();
        if (anchor != null)
            scroll.Shift(new Vector2(0f, BoardRowY(window.Count > 0 ? run.Count : run.IndexOf(anchor)) - before));
        Relayout();
    }

    void OnSlotTapped(int slot)
    {
        if (slotBound[slot] >= 0) RowTapped?.Invoke(rows[slot], LoadedAt(slotBound[slot]));
    }

    void ScrollToMine()
    {
        if (mineIndex < 0) return;
        scroll.Stop();
        StopScrollTo();
        scrolling = StartRoutine(ScrollOver(content.Position.Y));
    }

    // No page is asked for on the way, so the rows around the player's are only missed at its end. One that was asked for before may
    // still put rows in above the player's.
    IEnumerator ScrollOver(float from)
    {
        yield return MenuMotion.Over(scrollToSeconds,
            share => content.Position = content.Position.WithY(Maths.Lerp(from, TopWithMineCentred, 1f - (1f - share) * (1f - share))));
        scrolling = null;
        Refresh();
    }

    float TopWithMineCentred
    {
        get
        {
            float view = scroll.Viewport.Height;
            return Math.Clamp(BoardRowY(mineIndex) - (view - rowStep) / 2f, 0f, Math.Max(0f, content.Height - view));
        }
    }

    void StopScrollTo()
    {
        StopRoutine(scrolling);
        scrolling = null;
    }
}

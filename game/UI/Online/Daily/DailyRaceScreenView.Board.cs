/*
 * Draws today's board and keeps the player's own row in reach. PresentBoard binds the tier cards,
 * then shows either a message or the rows, with one separator at a gap in the ranks. Tick calls
 * PinOwnRow, which compares the own row with the viewport and shows or hides its pinned copy. Both
 * rely on own and on loadedBoard, which has to be set before PresentBoard runs.
 */
using Vantor.Online;
using Vantor.UI.Widgets;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Online;

// Today's times, with the prize that lies just ahead of the player between the leaders and their own place.
public sealed partial class DailyRaceScreenView
{
    [Authored] DailyTierCardView[] tierCards = [];
    [Authored] Node separator;
    [Authored] LayoutGroup boardContent;
    [Authored] Template boardRowTemplate;
    [Authored] Text separatorLabel;
    [Authored] Graphic separatorRim, separatorBar;
    [Authored] StateNotice boardMessage;
    [Authored] ScrollView boardScroll;
    [Authored] RectClip boardClip;
    [Authored] DailyBoardRowView pinnedRow;
    [Authored] float pinnedClearance = 150f;

    readonly List<DailyBoardRowView> rows = [];
    /// <summary>
    /// Index of the player's row, the same in rows and in the board's rows, or -1 when there is
    /// none to pin.
    /// </summary>
    int own = -1;

    static DailyCutoff? CutoffFor(DailyBoard? board, string bracket) => board?.cutoffs?.FirstOrDefault(cutoff => cutoff.bracket == bracket);

    void PresentBoard(DailyBoard? board)
    {
        BindTiers(board);
        if (board == null)
        {
            if (OnlineStatus.IsOnline) PresentBoardMessage(NoticeKind.Loading, Get(LocKey.UiDailyBoardLoading, "LOADING TODAY'S BOARD..."));
            else PresentBoardMessage(NoticeKind.Offline, Get(LocKey.UiDailyBoardOffline, "CONNECT TO SEE TODAY'S BOARD"));
            return;
        }
        if (board.rows is not { Length: > 0 } shown)
        {
            PresentBoardMessage(NoticeKind.Empty, Get(LocKey.UiDailyBoardEmpty, "NO TIMES YET. SET THE FIRST ONE!"));
            return;
        }
        boardMessage.Hide();
        rows.Fit(shown.Length, boardRowTemplate, boardContent.Node, row => row.Button.Interactable = false);
        // A time of 0 stands for no own row and keeps the separator away. place counts siblings
        // and not rows, because the separator takes a position too.
        int myTime = shown.LastOrDefault(row => row.is_me)?.time_ms ?? 0, place = 0;
        separator.Active = false;
        for (int i = 0; i < shown.Length; i++)
        {
            // Ranks 1, 2, 3, 47, 48 have their gap before 47: the separator takes position 3 and
            // the last two rows take 4 and 5. Equal ranks make no gap, and a separator already
            // shown rules out a second.
            bool gap = i > 0 && shown[i - 1].rank + 1 < shown[i].rank;
            if (gap && !separator.Active && PresentSeparator(board, myTime)) separator.SiblingIndex = place++;
            rows[i].Node.SiblingIndex = place++;
            rows[i].Bind(shown[i]);
        }
        own = Array.FindIndex(shown, row => row.is_me);
        // PinOwnRow binds the pinned row only when it appears; one already in view needs the new
        // figures here.
        if (own >= 0 && pinnedRow.Node.Active) pinnedRow.Bind(shown[own]);
    }

    /// <summary>As on the records' boards, the player's row clings to the lower edge while it is out of sight.</summary>
    void PinOwnRow()
    {
        // Without an own row the view stands in for it, which counts as in sight and releases the
        // pin.
        Rect view = boardScroll.Viewport.Local, row = own < 0 ? view : rows[own].Node.Rect().BoundsIn(boardScroll.Viewport);
        // Below, the pin starts once the row's lower edge is more than half a unit out of view;
        // above, the row must have left entirely.
        bool isAbove = row.YMin > view.YMax, pinned = isAbove || row.YMin < view.YMin - 0.5f;
        // The last of the others can still be scrolled clear of a leader's row.
        boardContent.Padding = boardContent.Padding with { Y = isAbove ? pinnedClearance : 0f };
        // The rest runs only on a change, so the clip and the binding are not redone each frame.
        if (pinned == pinnedRow.Node.Active) return;
        pinnedRow.Node.Active = pinned;
        boardClip.Padding = boardClip.Padding with { Y = pinned ? pinnedClearance : 0f };
        if (pinned) pinnedRow.Bind(loadedBoard!.rows![own]);
    }

    void ScrollToOwnRow() =>
        boardScroll.Reveal(rows[own].Node.Rect(), room: new Vector2(0f, boardScroll.Viewport.Height), glides: true);

    bool PresentSeparator(DailyBoard board, int myTime)
    {
        // The nearest cutoff ahead is the one with the highest rank number still under the
        // player's: of ranks 1, 10 and 50, a player on 47 gets 10. The order of the cutoffs does
        // not matter here.
        DailyCutoff? target = board.cutoffs?.Where(cutoff => cutoff.rank > 0 && cutoff.rank < board.my_rank && cutoff.time_ms > 0)
            .MaxBy(cutoff => cutoff.rank);
        if (myTime < 1 || target == null) return false;

        Color color = Array.Find(tierCards, card => card.Bracket == target.bracket)?.LineColor ?? Color.White;
        // Own time 92340 ms against a cutoff of 91100 ms gives 1.24 seconds. A cutoff slower than
        // the own time shows zero, not a negative gap.
        string seconds = LocaleFormatting.Number(Math.Max(myTime - target.time_ms, 0) / 1000.0, "0.00");
        string gap = Format(LocKey.UiDailyBoardGap, "-{seconds} S", new { seconds });
        separatorLabel.Value = $"<color=#{color.ToHexRgb()}>{DailyRaceEntryFlow.Bracket(target.bracket)}</color>  ·  <color=#59FFBF>{gap}</color>";
        separatorRim.Color = color;
        separatorBar.Color = color.WithAlpha(separatorBar.Color.A);
        return separator.Active = true;
    }

    void BindTiers(DailyBoard? board)
    {
        DailyRaceEntryFlow.Payout[] payouts = DailyRaceEntryFlow.Payouts;
        // The player's tier is the first cutoff at or behind their rank, so the cutoffs must come
        // in rising order: with 1, 10 and 50, rank 7 falls under 10. A rank beyond them all marks
        // no card.
        string? mine = board is { my_rank: > 0 } ? board.cutoffs?.FirstOrDefault(cutoff => cutoff.rank >= board.my_rank)?.bracket : null;
        for (int i = 0; i < tierCards.Length; i++)
        {
            DailyTierCardView card = tierCards[i];
            DailyRaceEntryFlow.Payout payout = payouts.ElementAtOrDefault(i);
            card.Bind(payout.Bracket ?? "", payout.PrizeRich, CutoffFor(board, card.Bracket)?.time_ms ?? 0, mine != null && card.Bracket == mine);
        }
    }

    void PresentBoardMessage(NoticeKind kind, string text)
    {
        foreach (DailyBoardRowView row in rows) row.Node.Active = false;
        separator.Active = false;
        // The index goes first, so that PinOwnRow sees no own row and takes the pinned one away.
        own = -1;
        PinOwnRow();
        boardMessage.Show(kind, text);
    }
}

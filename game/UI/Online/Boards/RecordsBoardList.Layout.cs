namespace Vantor.UI.Online;

// Which rows are in sight, and which view shows each. Heights are measured down from the top of the content.
public sealed partial class RecordsBoardList
{
    const int Free = -1;

    /// <summary>A wider gap is only closed from above: otherwise a look at one's own place would read the whole board.</summary>
    const long WidestGapFromBelow = 200;

    /// <summary>From this speed on, nobody could tell one car from another, and taking their pictures would make the list jerk.</summary>
    const float HurriedRowsPerSecond = 8f;

    int[] slotBound = [];
    int mineIndex = Free, pinnedBoundTo = Free;
    bool pinnedShown;
    float lastTop;
    Routine calmingDown;

    bool Hurried => calmingDown is { IsDone: false };

    /// <summary>What stands in the middle of the list belongs to the rows around the player's.</summary>
    bool LooksBelowGap => window.Count > 0 && content.Position.Y + scroll.Viewport.Height / 2f > RunBottom;

    bool GapIsWide => window[0].Row.pos - lastRunPosition > WidestGapFromBelow;

    float RunBottom => topPadding + rowStep * run.Count;

    float BoardRowY(int index) => topPadding + rowStep * index + (index < run.Count ? 0f : gapStep);

    /// <summary>May lie outside the rows that are loaded.</summary>
    int BoardRowAt(float y)
    {
        if (window.Count == 0 || y < RunBottom) return (int)MathF.Floor((y - topPadding) / rowStep);
        return y < RunBottom + gapStep ? run.Count : run.Count + (int)MathF.Floor((y - RunBottom - gapStep) / rowStep);
    }

    void Relayout()
    {
        for (int slot = 0; slot < rows.Length; slot++) Release(slot);
        content.Node.Active = LoadedCount > 0;
        mineIndex = mine == null ? Free : run.Contains(mine) ? run.IndexOf(mine) : run.Count + window.IndexOf(mine);
        pinnedBoundTo = Free;
        content.Height = RunBottom + bottomPadding + (window.Count > 0 ? rowStep * window.Count + gapStep : 0f);
        gapMarker.Node.Active = window.Count > 0;
        gapMarker.Position = gapMarker.Position.WithY(-RunBottom);

        // A board that few have driven goes on in empty places.
        openPlaces.Node.Active = content.Height < scroll.Viewport.Height;
        openPlaces.Position = openPlaces.Position.WithY(-RunBottom);
        Refresh();
    }

    void IResizeHandler.OnResized()
    {
        if (open) Relayout();
    }

    void OnScrolled(Vector2 position)
    {
        if (!open) return;
        if (!Hurried && IsFastFrom(lastTop)) calmingDown = StartRoutine(ShowPhotosOnceCalm());
        lastTop = content.Position.Y;
        Refresh();
    }

    bool IsFastFrom(float top) => Math.Abs(content.Position.Y - top) > HurriedRowsPerSecond * rowStep * Time.UnscaledFrame;

    IEnumerator ShowPhotosOnceCalm()
    {
        float top;
        do
        {
            top = content.Position.Y;
            yield return null;
        }
        while (IsFastFrom(top));
        for (int slot = 0; slot < rows.Length; slot++)
        {
            if (slotBound[slot] >= 0) rows[slot].ShowPhoto(ItemAt(slotBound[slot]).Entry);
        }
    }

    void Refresh()
    {
        float top = content.Position.Y, bottom = top + scroll.Viewport.Height;
        // The list's own row gives way to the pinned one where the two lie upon each other, so that the player never stands there twice.
        bool pinned = mineIndex >= 0 && (BoardRowY(mineIndex) + rowStep < top || BoardRowY(mineIndex) + rowStep > bottom);
        if (pinned) bottom -= pinnedClearance + 0.5f;
        int first = Math.Max(BoardRowAt(top), 0), last = Math.Min(Math.Min(BoardRowAt(bottom), LoadedCount - 1), first + rows.Length - 1);

        for (int slot = 0; slot < rows.Length; slot++)
        {
            if (slotBound[slot] >= 0 && (slotBound[slot] < first || slotBound[slot] > last)) Release(slot);
        }
        for (int index = first; index <= last; index++)
        {
            if (slotBound[index % rows.Length] != index) Bind(index % rows.Length, index);
        }
        ShowPinned(pinned);
        if (last >= run.Count - loadAhead && first <= run.Count + loadAhead && !(LooksBelowGap && GapIsWide)) RequestNextPage();
    }

    void Bind(int slot, int index)
    {
        slotBound[slot] = index;
        DailyBoardRowView row = rows[slot];
        row.Node.Rect().Position = new Vector2(0f, -BoardRowY(index));
        row.Node.Active = true;
        row.BindEntry(ItemAt(index).Entry, hurried: Hurried);
        row.SetToBeat(IsTarget(index));
    }

    void Release(int slot)
    {
        slotBound[slot] = Free;
        rows[slot].Node.Active = false;
    }

    void ShowPinned(bool shown)
    {
        if (shown != pinnedShown) viewportMask.Padding = viewportMask.Padding with { Y = shown ? pinnedClearance : 0f };
        pinnedShown = pinnedRow.Node.Active = shown;
        if (!shown || pinnedBoundTo == mineIndex) return;
        pinnedBoundTo = mineIndex;
        pinnedRow.BindEntry(mine!.Entry);
    }
}

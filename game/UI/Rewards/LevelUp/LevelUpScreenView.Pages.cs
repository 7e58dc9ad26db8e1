/*
 * Lays out and animates the unlock pages that follow a level's flip. Celebrate calls PreparePhotos
 * before the badge plays and ShowPages after it; ShowPages fades the header out, then shows each
 * page and waits for a tap. It leaves the header faded, so the caller brings it back if another
 * level follows. Tiles and pips come from pools that only grow, with ShowFirst switching off the
 * surplus.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// What a level unlocks, a page at a time, in the place of the badge.
public sealed partial class LevelUpScreenView
{
    const float FadedHeaderScale = 0.92f, TileStartScale = 0.55f;
    const float TitleDrop = 62f, DividerDrop = 104f, PipRise = 40f, GridDrop = 30f, LargestRowStep = 1.15f;

    static readonly Color PipDim = new(0.12f, 0.25f, 0.38f, 0.9f), PipDimBottom = new(0.06f, 0.13f, 0.22f, 0.9f);
    static readonly Color PipDimEdge = new(0.22f, 0.5f, 0.7f, 0.8f), PipLit = new(0.55f, 0.95f, 1f), PipLitBottom = new(0.16f, 0.62f, 0.9f);

    [Authored] OpacityGroup headerGroup, unlockGroup, pageGroup;
    [Authored] UiRect frameRect, dividerRect;
    [Authored] Text categoryLabel;
    [Authored] Template tileTemplate, pipTemplate;
    [Authored] float headerSeconds = 0.3f, pageFadeSeconds = 0.14f, pageInSeconds = 0.26f, pageSlide = 110f;
    [Authored] float tilePopSeconds = 0.32f, tileStaggerSeconds = 0.06f, tileStaggerBudget = 0.3f, tileFill = 0.92f;
    [Authored] Vector2 tileCell = new(210f, 230f), pipSize = new(16f, 8f);
    [Authored] float frameChrome = 250f, frameMinHeight = 540f, pipActiveWidth = 56f, pipSpacing = 10f;

    readonly List<LevelUnlockTile> tiles = [];
    readonly List<HologramPlate> pips = [];
    readonly List<CarPreviewHandle> photos = [];
    float tileBaseScale = 1f;

    /// <summary>
    /// Few tiles are drawn larger: one gets 1.5 times the cell, eight fill four columns at full
    /// size, and nine go to five columns at 0.8.
    /// </summary>
    static (int Columns, float Step) GridFor(int count) => count switch
    {
        <= 1 => (1, 1.5f),
        2 => (2, 1.35f),
        3 => (3, 1.15f),
        <= 8 => (4, 1f),
        _ => (5, 0.8f),
    };

    static void ShowFirst<T>(List<T> pool, int count, Template template, Node parent) where T : Component
    {
        while (pool.Count < count) pool.Add(template.Instantiate<T>(parent)!);
        for (int i = 0; i < pool.Count; i++) pool[i].Node.Active = i < count;
    }

    void ResetPages()
    {
        unlockGroup.Node.Active = false;
        CarPreviewCards.ReleaseAll(photos);
        SetHeader(1f);
    }

    /// <summary>Has the cars of the pages drawn while the badge still plays.</summary>
    void PreparePhotos(List<UnlockPage> pages)
    {
        CarPreviewCards.ReleaseAll(photos);
        foreach (UnlockEntry entry in pages.SelectMany(page => page.Entries))
        {
            if (entry.Finish is { } finish) photos.Add(RuntimeCarPreviewService.Acquire(LevelUnlocks.PhotoIn(finish), null)!);
        }
    }

    IEnumerator ShowPages(List<UnlockPage> pages)
    {
        yield return FadeHeader(0f);
        (unlockGroup.Node.Active, unlockGroup.Alpha) = (true, 0f);
        // A single page needs no pips, and asking for 0 also switches off those left from an
        // earlier level.
        ShowFirst(pips, pages.Count > 1 ? pages.Count : 0, pipTemplate, unlockGroup.Node);
        for (int i = 0; i < pages.Count; i++)
        {
            // The old page leaves to the left, and ShowPage brings the next one in from the right.
            if (i > 0) yield return Over(pageFadeSeconds, t => SetPage(-pageSlide * t, 1f - t));
            yield return ShowPage(pages[i], i, pages.Count);
            yield return WaitForTap();
        }
        yield return Over(pageFadeSeconds, t => unlockGroup.Alpha = 1f - t);
        unlockGroup.Node.Active = false;
    }

    IEnumerator FadeHeader(float to)
    {
        // Read at the call and not in the first frame, since this method only builds the routine
        // that Over runs.
        float from = headerGroup.Alpha;
        return Over(headerSeconds, t => SetHeader(Maths.Lerp(from, to, Easing.OutCubic(t))));
    }

    void SetHeader(float alpha)
    {
        headerGroup.Alpha = alpha;
        headerGroup.Node.SetFlatScale(Maths.Lerp(FadedHeaderScale, 1f, alpha));
    }

    IEnumerator ShowPage(UnlockPage page, int index, int count)
    {
        categoryLabel.Value = page.Category;
        if (index == 0) UIAudio.Play(UICue.Confirm);    // later ones come with a tap, which has sounded

        int shown = page.Entries.Count;
        // The frame moves from the height that the page before left to the one this page needs.
        float frameFrom = frameRect.Height, frameTo = LayoutTiles(page);
        // The budget caps the whole stagger: by default 4 tiles start 0.06 seconds apart, but 11
        // only 0.3 / 10 = 0.03.
        float tileStagger = shown < 2 ? 0f : MathF.Min(tileStaggerSeconds, tileStaggerBudget / (shown - 1));
        // Long enough for the last tile to finish its pop: 4 tiles take 0.06 * 3 + 0.32 = 0.5
        // seconds by default.
        float seconds = MathF.Max(pageInSeconds, tileStagger * (shown - 1) + tilePopSeconds);
        return Over(seconds, t =>
        {
            float elapsed = t * seconds, arrived = Easing.OutCubic(elapsed / pageInSeconds);
            // Only the first page fades the whole group in; for later ones it is already opaque
            // and the maximum keeps it so.
            unlockGroup.Alpha = MathF.Max(unlockGroup.Alpha, arrived);
            SetPage(pageSlide * (1f - arrived), arrived);
            SetFrameHeight(Maths.Lerp(frameFrom, frameTo, arrived));
            // Must follow SetFrameHeight, as the pips hang on the frame's lower edge. The first
            // page has no earlier pip to narrow, so its own is lit at once.
            if (count > 1) SetPips(count, index, index == 0 ? 1f : arrived);
            for (int i = 0; i < shown; i++) ApplyTilePop(tiles[i], Maths.Clamp01((elapsed - tileStagger * i) / tilePopSeconds));
        });
    }

    void SetPage(float x, float alpha) => (pageGroup.Node.Rect().Position, pageGroup.Alpha) = (new Vector2(x, 0f), alpha);

    /// <returns>The height that the frame needs.</returns>
    float LayoutTiles(UnlockPage page)
    {
        int count = page.Entries.Count;
        (int columns, float step) = GridFor(count);
        // Rounds up, so 7 tiles in 4 columns make 2 rows.
        int rows = (count + columns - 1) / columns;
        // Rows grow less than columns do: a lone tile at 1.5 gets a row of 1.15 * 230 = 264.5 and
        // not 345, which keeps the frame low.
        float rowHeight = MathF.Min(step, LargestRowStep) * tileCell.Y;
        tileBaseScale = step * tileFill;

        ShowFirst(tiles, count, tileTemplate, pageGroup.Node);
        for (int i = 0; i < count; i++)
        {
            (int row, int column) = Math.DivRem(i, columns);
            // A short last row is centred by its own count: with 7 tiles the second row holds 3,
            // at x = -210, 0 and 210.
            int inRow = Math.Min(columns, count - columns * row);
            float x = step * tileCell.X * (column - (inRow - 1) / 2f), y = rowHeight * ((rows - 1) / 2f - row) - GridDrop;
            tiles[i].Root.Position = new Vector2(x, y);
            tiles[i].Show(page.Entries[i]);
        }
        // With the defaults one row of four needs 230 + 250 = 480 and is raised to 540, while two
        // rows take 710.
        return MathF.Max(frameMinHeight, rowHeight * rows + frameChrome);
    }

    void SetFrameHeight(float height)
    {
        frameRect.Height = height;
        // Title and divider keep their distance from the upper edge while the height changes.
        categoryLabel.Rect.Position = new Vector2(0f, height / 2f - TitleDrop);
        dividerRect.Position = new Vector2(0f, height / 2f - DividerDrop);
    }

    // The current pip widens as the one before it narrows, so the row stays centred.
    void SetPips(int count, int current, float t)
    {
        // The total width is constant, as the lit shares add up to 1: three pips take 56 + 2 * 26
        // = 108, so the row starts at -54.
        float x = -(pipActiveWidth + (pipSize.X + pipSpacing) * (count - 1)) / 2f;
        for (int i = 0; i < count; i++)
        {
            float lit = i == current ? t : i == current - 1 ? 1f - t : 0f, width = Maths.Lerp(pipSize.X, pipActiveWidth, lit);
            pips[i].Rect.Size = pipSize.WithX(width);
            pips[i].Rect.Position = new Vector2(x + width / 2f, PipRise - frameRect.Height / 2f);
            pips[i].SetGradient(Color.Lerp(PipDim, PipLit, lit), Color.Lerp(PipDimBottom, PipLitBottom, lit), 0f);
            pips[i].SetEdge(Color.Lerp(PipDimEdge, glowFlashColor, lit), 0.3f * lit);
            x += width + pipSpacing;
        }
    }

    void ApplyTilePop(LevelUnlockTile tile, float t)
    {
        // Full opacity is reached after a third of the pop, while the scale goes on to the size
        // that LayoutTiles has set for this page.
        tile.Group.Alpha = 3f * t;
        tile.Node.SetFlatScale(Maths.LerpUnclamped(TileStartScale, 1f, Easing.OutBack(t)) * tileBaseScale);
    }
}

/*
 * Builds one chip per finish and lays the chips out by the width of the viewport. Build replaces
 * the chips and then calls Arrange, which runs again on each resize and picks between a centred
 * row, a scrolling row and a grid. New chips start unselected, so SetSelected must follow Build to
 * show the choice. The chosen id is kept, so that a new layout can scroll back to its chip.
 */
namespace Vantor.UI.Widgets;

/// <summary>The finishes of a colour picker in the order of their levels: a row that scrolls if it must, or a grid.</summary>
public sealed class FinishRow : Component, IResizeHandler
{
    [Authored] Template chipTemplate;
    [Authored(Optional = true)] ScrollView scroll;
    [Authored] float minChipWidth = 144f, scrollChipWidth = 200f, maxChipWidth = 300f, chipHeight = 144f, gap = 12f, rowGap = 16f;
    [Authored] int columns;    // 0: one row

    readonly List<FinishChip> chips = [];
    float lastWidth = -1f;
    string selectedId;

    public bool Scrolls { get; private set; }
    public int Count => chips.Count;
    public UiRect Rect => Node.Rect();
    public UiRect Content => scroll?.Content ?? Rect;
    public UiRect Viewport => scroll?.Viewport ?? Rect;

    /// <summary>
    /// Without finishes or a template the old chips stay as they are.
    /// </summary>
    public void Build(
        IEnumerable<ColorPicker.FinishOption> finishes, Action<ColorPicker.FinishOption> onPick, Func<string, int> requiredLevelOf)
    {
        if (finishes == null || chipTemplate == null) return;
        foreach (var child in Content.Node.Children.ToArray())
        {
            child.Active = false;
            child.Destroy();
        }

        chips.Clear();
        requiredLevelOf ??= _ => 1;
        // The sort is stable, so finishes of equal level keep the order in which they came.
        foreach (var finish in finishes.OrderBy(finish => requiredLevelOf(finish.Id)))
        {
            var chip = chipTemplate.Instantiate<FinishChip>(Content.Node);
            chip.Node.Name = "Chip-" + finish.Id;
            chip.Bind(finish, onPick);
            chip.SetRequiredLevel(requiredLevelOf(finish.Id));
            chip.SetSelected(false);
            chips.Add(chip);
        }

        // Forgets the last width, or Arrange would skip the new chips when the width has not
        // changed.
        lastWidth = -1f;
        Arrange();
    }

    public void SetSelected(string finishId)
    {
        selectedId = finishId;
        chips.ForEach(chip => chip.SetSelected(chip.FinishId == finishId));
        ScrollToSelected(glides: true);
    }

    /// <summary>The finish so many chips further, round the ends.</summary>
    public string? Neighbour(string finishId, int step) =>
        chips.FindIndex(chip => chip.FinishId == finishId) is >= 0 and var index ? chips[Maths.Wrap(index + step, Count)].FinishId : null;

    public void SetDetails(Func<string, string?>? detailFor, string onCarId)
    {
        foreach (var chip in chips)
        {
            chip.SetDetail(detailFor?.Invoke(chip.FinishId));
            chip.SetOnCar(chip.FinishId == onCarId);
        }
    }

    public void SetTint(Func<string, Color> tintFor)
    {
        if (tintFor != null) chips.ForEach(chip => chip.SetTint(tintFor(chip.FinishId)));
    }

    void IResizeHandler.OnResized() => Arrange();

    void Arrange()
    {
        float width = Viewport.Width;
        if (Count == 0 || width <= 0f || Maths.Approximately(width, lastWidth)) return;
        lastWidth = width;

        // Rows are rounded up: 7 chips in 3 columns give (7 + 2) / 3 = 3 rows.
        int perRow = columns > 0 ? Math.Min(columns, Count) : Count, rows = (Count + perRow - 1) / perRow;
        float fitted = (width - gap * (perRow - 1)) / perRow;
        // Only a single row scrolls. Five chips in a width of 700 would get (700 - 48) / 5 = 130.4
        // each, under 144, so they take 200 each and scroll over 1048.
        Scrolls = columns <= 0 && fitted < minChipWidth;
        var size = new Vector2(Scrolls ? scrollChipWidth : Math.Min(maxChipWidth, fitted), chipHeight);
        var whole = new Vector2(Scrolls ? Count * (size.X + gap) - gap : width, rows * (chipHeight + rowGap) - rowGap);
        for (int i = 0; i < Count; i++)
        {
            var (row, column) = Math.DivRem(i, perRow);
            // Centres each row by its own number of chips. With 7 chips of 200 in 3 columns and a
            // width of 624, full rows start at 0 and the last chip at 212.
            float start = (whole.X - Math.Min(perRow, Count - perRow * row) * (size.X + gap) + gap) / 2f;
            var middle = new Vector2(start + column * (size.X + gap), row * (chipHeight + rowGap)) + size / 2f;
            chips[i].RectTransform.Set(Vector2.UnitY, Vector2.UnitY, middle.WithY(-middle.Y), size);
        }

        // A height stretched between anchors belongs to the parent, so only a fixed one follows
        // the rows.
        if (Rect.AnchorMin.Y == Rect.AnchorMax.Y) Rect.Height = whole.Y;
        if (Content == Rect) return;
        Content.Pivot = Vector2.UnitY;
        Content.Set(Vector2.UnitY, Vector2.UnitY, Vector2.Zero, whole);
        (scroll.Horizontal, scroll.Vertical) = (Scrolls, false);
        ScrollToSelected(glides: false);
    }

    void ScrollToSelected(bool glides)
    {
        if (!Scrolls || Content == Rect || chips.FindLast(chip => chip.FinishId == selectedId)?.RectTransform is not { } chosen) return;
        scroll.RevealSideways(chosen.Position.X - chosen.Width / 2f, chosen.Position.X + chosen.Width / 2f, glides: glides);
    }
}

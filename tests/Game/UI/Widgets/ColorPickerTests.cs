/*
 * Taps cells, chips and arrows of a ColorPicker and compares the events and selection that follow;
 * one more test looks at the paint samples drawn for the finishes. Picker sets the locks, then the
 * finishes and colours, and hooks the events last, so setting up leaves told empty.
 */
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

public sealed class ColorPickerTests : WidgetTest
{
    /// <summary>
    /// A level above the one the picker is given to work with; it returns in the caption as LVL 40.
    /// </summary>
    const int OutOfReach = 40;

    readonly List<string> told = [];

    [Theory]
    [InlineData(false, "colour pc-2-0, colour pc-2-3, locked colour, locked gloss")]
    [InlineData(true, "colour pc-2-0, colour pc-2-3, colour pc-2-9, colour pc-2-9, finish gloss")]
    public void LockedPicksAreRefusedUnlessTheyMayBeTriedOn(bool preview, string expected)
    {
        var picker = Picker("pearl", "gloss");
        picker.PreviewLocked = preview;

        foreach (string cell in (string[])["Colour-2", "Shade-3", "Shade-9", "Chip-pearl", "Chip-gloss"])
            Tap(picker.Node.FindDescendant(cell));

        Assert.Equal(expected, string.Join(", ", told));
        // This holds in both rows: without preview a locked finish is reported as locked instead
        // of changed, yet it still becomes the selected one.
        Assert.Equal(("gloss", true), (picker.SelectedFinishId, picker.SelectionLocked));
    }

    [Fact]
    public void ArrowsGoRoundTheFinishesInTheOrderOfTheirLevels()
    {
        var picker = Picker("gloss", "pearl", "matte");
        var seen = new List<string>();
        for (int i = 0; i < 3; i++)
        {
            Tap(picker.Node.FindDescendant("nextFinishButton"));
            seen.Add(picker.SelectedFinishId);
        }

        // Pearl and matte have level 1 and gloss 40, so the round is pearl, matte, gloss. From
        // pearl, three steps lead to matte, to gloss and back to pearl.
        Assert.Equal(["matte", "gloss", "pearl"], seen);
    }

    [Fact]
    public void AnotherPaletteKeepsTheNearestColourAndOneFinishIsACaption()
    {
        var picker = Picker("gloss");
        picker.SetSelectedColor(Color.Red);
        picker.SetColors([Color.Blue, Color.Red, Color.Green]);

        // The new palette has ids of its own, so a catalogue id is refused and red, second of
        // three, stays selected.
        Assert.False(picker.SetSelectedId("pc-0-0"));
        Assert.Equal(("custom-1-FF0000", "2/3"), (picker.SelectedColorId, TextOf(picker, "counterLabel")));
        Assert.Equal("GLOSS  LVL 40", TextOf(picker, "finishLabel"));
        Assert.False(picker.Node.FindDescendant("finishRow").Active || picker.Node.FindDescendant("shadeRow").Active);
    }

    [Fact]
    public void EveryFinishDrawsASampleOfItsOwnThatStaysInItsRect()
    {
        var sample = Show("""<PaintSampleGraphic size="160 80"/>""").Get<PaintSampleGraphic>();
        var pictures = PaintPresetCatalog.All.Select(preset =>
        {
            // The colour is the same each time, so a difference between two pictures can come from
            // the preset alone.
            sample.SetSample(Color.Red, preset);
            AssertNear(sample.Rect.Local, sample.Mesh.Bounds);
            return string.Join(' ', sample.Mesh.Vertices.ToArray().Select(vertex => vertex.Color));
        });

        Assert.Distinct(pictures.ToList());
    }

    ColorPicker Picker(params string[] finishes)
    {
        var picker = Kit<ColorPicker>("ColorPicker");
        picker.SetLockSource(color => color.Id.EndsWith("-9") ? OutOfReach : 1, finish => finish == "gloss" ? OutOfReach : 1);
        picker.SetFinishSource(
            finishes.Select(id => ColorPicker.FinishOptionFor(PaintPresetCatalog.GetById(id))), _ => PaintColorCatalog.All, "pearl");
        picker.ColorChanged += _ => told.Add("colour " + picker.SelectedColorId);
        picker.FinishChanged += id => told.Add("finish " + id);
        picker.LockedColorPicked += _ => told.Add("locked colour");
        picker.LockedFinishSelected += (id, _) => told.Add("locked " + id);
        GameLoop.Advance();
        return picker;
    }
}

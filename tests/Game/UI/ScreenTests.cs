/*
 * Loads the game's UI templates and styles onto a test canvas and checks that they load, lay out
 * and draw without faults. Tests put markup there with Show or Instantiate, step GameLoop by hand
 * so that layout and meshes are built, and then read the nodes. Some set Screen.Size first, since
 * layout depends on it.
 */
using System.Xml.Linq;
using Vantor.UI.Widgets;

namespace Vantor.Tests.UI;

public sealed class ScreenTests : CanvasTest
{
    [Fact]
    public void EveryTemplateLoadsWithoutAFault()
    {
        Assets.Unmount(ScratchContent);    // forgets what other tests have loaded, whose faults would not be logged again
        Assert.All(Assets.PathsIn("", ".xml"), path => Assert.NotNull(Assets.Load<Template>(path)));
    }

    [Fact]
    public void EveryWidgetAndScreenRunsAndBuildsItsMeshesWithoutAComplaint()
    {
        var templates = Assets.PathsIn("UI", ".xml").Select(Assets.Load<Template>);

        // A card without a canvas of its own lives only in a grid, and is seen with its screen.
        static bool NeedsAGrid(Node root) => root.Get<SelectionCard>() != null && root.Get<Canvas>() == null;
        // Each template is alone on the canvas: it is instantiated, run for one frame, checked for
        // NaN or infinite vertices and destroyed before the next.
        foreach (var template in templates.Where(template => template.Root.Get<UiRect>() != null && !NeedsAGrid(template.Root)))
        {
            var root = template.Instantiate(Canvas.Node);
            GameLoop.Advance();
            Assert.All(root.FindAllInChildren<Graphic>(Search.ActiveOnly), graphic =>
                Assert.True(graphic.Mesh.Vertices.ToArray().All(vertex => vertex.Position.IsFinite()), graphic.ToString()));
            root.DestroyNow();
        }
        Assert.Empty(Warnings);
    }

    /// <summary>
    /// Turns each entry of the style sheet into an element of the same class that wears it: a Text
    /// entry named x becomes a Text element with style x. There is no assertion, so a misfit has to
    /// surface while Show loads the markup.
    /// </summary>
    [Fact]
    public void EveryStyleFitsItsClass() => Show(new XElement("Node", new XAttribute("fill", 0),
        XElement.Load(Assets.Locate("UI/Shared.styles")).Elements()
            .Select(style => new XElement(style.Name, new XAttribute("style", style.Attribute("name").Value)))).ToString());

    [Fact]
    public void ASkeletonLoadsWithEveryReferenceFilled()
    {
        string skeleton = SkeletonCommand.Print(typeof(CardLook)).ToString();
        Assert.Contains("footHeight=\"118 168\"", skeleton);
        // Pins the number of children printed for CardLook, so a change to that class may need a
        // new count here.
        Assert.Equal(8, Show(skeleton).ChildCount);
    }

    [Theory]
    [InlineData(1920)]
    [InlineData(2160)]
    [InlineData(2337)]
    public void TheSheetFitsEveryShapeOfScreen(int height)
    {
        Screen.Size = new Int2(1080, height);
        var sheet = Show("""<Use src="UI/Samples/Sheet"/>""");
        var screen = new Rect(Vector2.Zero, Screen.Size);
        // The union of screen and label equals the screen only when the label lies wholly inside
        // it.
        Assert.All(sheet.FindAllInChildren<Text>(Search.ActiveOnly), label => AssertNear(screen, screen.Union(label.Rect.ScreenRect)));
    }

    [Fact]
    public void ACrowdedScreenDrawsInFewCallsAndRestsWithoutAllocating()
    {
        var crowd = CanvasBench.CrowdedScreen(600).Instantiate(Canvas.Node);
        // Lets the first layout and mesh building pass, as their allocations would otherwise count
        // in the measurement below.
        GameLoop.AdvanceFor(0.1f);
        // Keeps the limit on draw calls meaningful, since a crowd that failed to appear would meet
        // it easily.
        Assert.True(crowd.FindAllInChildren<Graphic>(Search.ActiveOnly).Count > 300);
        Assert.InRange(Canvases.DrawCalls, 1, 30);
        Assert.Equal(0, AllocatedBy(static () => GameLoop.AdvanceFor(0.1f)));
    }

    [Fact]
    public void ASafeAreaPanelCoversTheSafeAreaOnceThereIsAScreen()
    {
        // Without a screen size there is no safe area to cover, so the panel must keep its own 10
        // by 10 until a size is set and a frame has run.
        Screen.Size = Int2.Zero;
        var panel = Show("""<SafeAreaPanel size="10 10"/>""").Rect();
        Assert.Equal(new Vector2(10f), panel.Size);
        Screen.Size = new Int2(540, 1200);
        GameLoop.Advance();
        AssertNear(Screen.SafeArea, panel.ScreenRect);
    }
}

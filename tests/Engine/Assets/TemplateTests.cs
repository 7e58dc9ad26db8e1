/*
 * Checks how XML templates become trees of nodes, with references, records, lists and included
 * templates, and how a live tree is cloned. The constructor writes Button.xml, which the panels
 * include or name, and Load writes the tested text to Panel.xml. Mistakes are collected with file
 * and line while the template still gives a tree.
 */
namespace Vantor.Engine.Tests;

public sealed class TemplateTests : SceneTest
{
    public TemplateTests() => WriteContent("Button.xml", """<Node><SampleLabel id="label" text="OK"/></Node>""");

    Template Load(string xml)
    {
        WriteContent("Panel.xml", xml);
        return Assets.Load<Template>("Panel");
    }

    [Fact]
    public void ReferencesRecordsAndIncludesPointIntoEachCopy()
    {
        // The heading is not named on the panel and is found by the id that equals its field name.
        // "#go/label" goes through the included Button to the label inside it, and nodes with
        // item="lamps" are gathered into the array in file order.
        Template template = Load("""
            <SamplePanel inner="#go/label" row="Button">
              <tuning grip="3" marker="#go"/>
              <zones><item power="8"/><item/></zones>
              <Node at="0 2 0"><With is="SampleLabel" id="heading" text="PICK"/></Node>
              <Use src="Button" id="go" active="false"><Set on="label" text="GO"/></Use>
              <Node item="lamps" name="Left"/>
              <Node item="lamps" name="Right"/>
            </SamplePanel>
            """);
        // Changing the first copy to 99 must leave the second at 3, so the copies may not share
        // their records.
        SamplePanel first = template.Instantiate<SamplePanel>(), panel = template.Instantiate<SamplePanel>();
        first.tuning.grip = 99;
        Assert.Equal(("PICK", "GO", 3f, 8f, 2),
            (panel.heading.text, panel.inner.text, panel.tuning.grip, panel.zones[0].power, panel.zones.Count));
        Assert.Equal(["Left", "Right"], panel.lamps.Select(lamp => lamp.Name));
        // Each reference must lead into the tree of this copy, not into that of the first or of
        // the template.
        Assert.All(new[] { panel.heading.Node, panel.inner.Node, panel.tuning.marker, panel.lamps[0] },
            node => Assert.Same(panel.Node, node.Root));
        Assert.Equal((2f, false), (panel.heading.Node.Position.Y, panel.inner.Node.IsActiveInTree));
        // The Set changed the text of the included copy only; the Button template itself still
        // says OK.
        Assert.Equal("OK", panel.row.Root.FindInChildren<SampleLabel>().text);
    }

    [Fact]
    public void ALiveCloneTakesAuthoredStateAndLeavesTheRest()
    {
        SampleLabel outside = new Node("Outside").Add<SampleLabel>();
        SamplePanel panel = new Node("Panel").Add(new SamplePanel { inner = outside });
        // The heading lies below the panel, so the clone gets its own. The label in inner lies
        // outside the cloned tree, so the copy goes on pointing to the same object.
        panel.heading = new Node("Made later", panel.Node).Add(new SampleLabel { text = "A", runTimeState = 7, Enabled = false });
        SamplePanel copy = panel.Node.Clone().Get<SamplePanel>();
        Assert.NotSame(panel.heading, copy.heading);
        Assert.Equal(("A", 0, false), (copy.heading.text, copy.heading.runTimeState, copy.heading.Enabled));
        Assert.Same(outside, copy.inner);
    }

    [Theory]
    [InlineData("""<SamplePanel/>""", "SamplePanel.heading: no SampleLabel with id=\"heading\"; add one or write heading=\"none\"", false)]
    [InlineData("""<SamplePanel heading="none" row="Buton"/>""", "SamplePanel.row: no template \"Buton\"", false)]
    [InlineData("""<SamplePanel heading="#label"/><Use src="Button"/>""", "no SampleLabel at \"#label\"", false)]
    [InlineData("""<Node at="1 2 x"/>""", "at: expected a Vector3", false)]
    [InlineData("""<Node id="a"/><Node id="a"/>""", "used twice", false)]
    [InlineData("""<SampleLable/>""", "expected the name of a component class", true)]
    [InlineData("""<Use src="Panel"/>""", "includes itself", true)]
    [InlineData("""<Node></Nod>""", "does not match", true)]
    public void AMistakeNamesFileAndLineAndTheTemplateStillLoads(string line, string expected, bool showsStandIn)
    {
        Node node = Load($"<Node>\n{line}\n</Node>").Instantiate();
        string error = Assert.Single(TakeErrors());
        Assert.StartsWith("Panel.xml(2): ", error);
        Assert.Contains(expected, error);
        // No text here names a MeshRenderer. If one is found, the loader put something visible in
        // the tree, as it does for an unknown class, a template that includes itself and XML that
        // cannot be parsed. A wrong value or reference leaves the tree without it.
        Assert.Equal(showsStandIn, node.FindInChildren<MeshRenderer>() != null);
    }
}

using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Tests.Environment;

/// <summary>What scenes and levels can be authored with, beyond what the game's own ones use.</summary>
public sealed class MakersRecordTests : SceneTest
{
    [Fact]
    public void ATownsDressingAndAStudioAreReadFromATemplate()
    {
        WriteContent("Town.xml", """
            <Node>
              <TownDressing seed="9">
                <keepOut><item centre="4 5" u="1 0" v="0 1" halfU="3" halfV="2" group="1"/></keepOut>
                <poles><item model="Pole" position="1 0 2" station="120" side="-1"/></poles>
              </TownDressing>
              <VisibilityCameraVolume size="10 4 6"/>
              <PreviewStudioRig artworkId="Sprint" width="1090" height="100">
                <cars><item label="Hero" presentationYaw="30" headlights="false"/></cars>
              </PreviewStudioRig>
            </Node>
            """);
        Node town = Assets.Load<Template>("Town").Instantiate();

        var dressing = town.FindInChildren<TownDressing>();
        Assert.True(VillageGroundGeometry.InsideAny(dressing.keepOut, new Vector2(6.9f, 6.9f), margin: 0f));
        Assert.Equal(("Pole", 120f, -1), (dressing.poles[0].model, dressing.poles[0].station, dressing.poles[0].side));
        Assert.Equal(new Vector3(10f, 4f, 6f), town.FindInChildren<VisibilityCameraVolume>().Size);

        var studio = town.FindInChildren<PreviewStudioRig>();
        Assert.Equal((1088, 256), (studio.width, studio.height));
        Assert.Equal(("Hero", 30f, false, true), (studio.cars[0].label, studio.cars[0].presentationYaw, studio.cars[0].headlights, studio.cars[0].randomize));
    }

    [Fact]
    public void AFarViewAndAnHoursLampsAreReadFromTheirFiles()
    {
        WriteContent("View.json", """
            {
              "$type": "VistaBubbleRecipe", "hazeEnd": 700, "shellOutline": ["0 1", "2 3"],
              "layers": [{ "name": "Lake", "kind": "Lake", "azimuth": "-20 30" }, {}]
            }
            """);
        var view = Assets.Load<VistaBubbleRecipe>("View");
        Assert.Equal((700f, 150f, new Vector2(2f, 3f)), (view.hazeEnd, view.hazeStart, view.shellOutline[1]));
        Assert.Equal((VistaBubbleRecipe.LayerKind.Lake, new Vector2(-20f, 30f)), (view.layers[0].kind, view.layers[0].azimuth));
        Assert.Equal(("Layer", true, 48), (view.layers[1].name, view.layers[1].enabled, view.layers[1].count));

        WriteContent("Hour.json", """{ "$type": "TimeOfDayLook", "environment": "Lamps", "poolMaterial": "Materials/World/Painted" }""");
        WriteContent("Lamps.xml", "<Node/>");
        var hour = Assets.Load<TimeOfDayLook>("Hour");
        Assert.True(hour.lampsLit && hour.environment != null && hour.poolMaterial != null);
    }

    [Theory]
    [InlineData(15f, null)]
    [InlineData(20f, "Bend")]
    [InlineData(60f, "Bend")]
    [InlineData(61f, "Hairpin")]
    [InlineData(500f, "Hairpin")]
    public void TheFirstSignThatFitsTheBendIsPicked(float turn, string sign)
    {
        WriteContent("Signs/Bend.xml", """<Node name="Bend"/>""");
        WriteContent("Signs/Hairpin.xml", """<Node name="Hairpin"/>""");
        WriteContent("Bends.json", """
            {
              "$type": "CurveSignSet",
              "rules": [
                { "minTurnDegrees": 0 },
                { "prefab": "Signs/Bend", "minTurnDegrees": 20, "maxTurnDegrees": 60 },
                { "prefab": "Signs/Hairpin", "minTurnDegrees": 50 }
              ]
            }
            """);
        Assert.Equal(sign != null, Assets.Load<CurveSignSet>("Bends").TryPick(turn, out var rule));
        Assert.Equal(sign, rule.prefab?.Instantiate().Name);
    }
}

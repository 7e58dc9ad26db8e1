/*
 * Compares two pictures of a slope, one without and one with a tree card 2 m in front of it, to
 * show that the slope does not swallow the card. The test adds the slope, captures, adds the tree
 * and captures again, so the pixels that differ belong to the tree. Picture does both captures.
 */
using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Tests.Environment;

public sealed class TreeCardTests : SceneTest
{
    [Theory]
    [InlineData(0f)]
    [InlineData(28f)]
    public void ATreeStandsBeforeTheSlopeBehindItAlsoAtThePicturesSide(float degreesAside)
    {
        Screen.Size = new Int2(90, 160);
        LightingGlobals.Install();
        // Turning the camera away by 28 degrees moves the tree towards the edge of the picture,
        // where distance along the view and distance from the eye differ most.
        new Node("Camera") { Rotation = Turn.AboutUp(-degreesAside) }.Add(new Camera { fieldOfView = 95f });
        var slope = new MeshBuilder();
        foreach (Vector2 corner in (Vector2[])[new(-40f, -40f), new(-40f, 40f), new(40f, 40f), new(40f, -40f)])
            slope.AddVertex(new Vector3(corner, 32f), -Vector3.UnitZ, color: new Color32(90, 60, 40, 0));
        slope.AddQuad(0, 1, 2, 3);
        new Node("Slope").Add(new MeshRenderer { Mesh = slope.ToMesh(), Material = new Material(Assets.Load<Shader>("Shaders/World/Building")) });
        // Must be taken before the tree is added, as it is the reference for the count below.
        Color32[] bare = Picture();

        var model = new TreeField.Variant { width = 5f, height = 12f, impostorUv = new Rect(0f, 0f, 1f, 1f) };
        var material = new Material(Assets.Load<Shader>("Shaders/Foliage/TreeCard"));
        material.Properties.Set("_Atlas", Texture.White);
        var tree = new TreeField.Placement { position = new Vector3(0f, -4f, 30f), scale = 1f };
        new Node("Tree").Add(new MeshRenderer { Mesh = TreeCards.Write(new Mesh(), [tree], [model]), Material = material });

        // Out of 90 * 160 = 14400 pixels. Too few means that the slope covers part of the card,
        // too many that the card is drawn too large.
        Assert.InRange(Picture().Zip(bare).Count(pixels => pixels.First != pixels.Second), 250, 600);
    }

    static Color32[] Picture() => Pictures.Capture().Pixels<Color32>().ToArray();
}

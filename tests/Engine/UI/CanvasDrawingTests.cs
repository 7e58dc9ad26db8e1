/*
 * Draws small canvases written as markup and judges them by the pixels that come out, the number
 * of draw calls or the state of a mesh. Show builds the markup, Pictures.Capture draws the screen,
 * and At reads a pixel by its share of the width and height, counted from the lower left. The
 * constructor fixes the screen size before a test shows anything, which makes ten units one pixel
 * throughout. A few tests stop before the screen and look at DrawOrder, at vertices or at logged
 * errors.
 */
using Vantor.Engine.UI;

namespace Vantor.Tests.UI;

/// <summary>Really draws a canvas of 1080 by 2160 units at a tenth of its size, and reads pixels back.</summary>
public sealed class CanvasDrawingTests : CanvasTest
{
    public CanvasDrawingTests() => Screen.Size = new Int2(108, 216);

    [Theory]
    [InlineData("""<Image color="#F00"/><Image color="#00F"/>""", "0000FF")]
    [InlineData("""<Canvas ownSorting="true" sortingOrder="1"><Image color="#F00"/></Canvas><Image color="#00F"/>""", "FF0000")]
    [InlineData("""<OpacityGroup alpha="0.5"><OpacityGroup alpha="0.4"><Image/></OpacityGroup></OpacityGroup>""", "333333")]
    [InlineData("""<OpacityGroup alpha="0"><OpacityGroup ignoreParents="true"><Image/></OpacityGroup></OpacityGroup>""", "FFFFFF")]
    [InlineData("""<RectClip size="400 400" padding="250 0 0 0"><Image fill="0"/></RectClip>""", "000000")]
    [InlineData("""<Image at="500 0"/><Image size="400 400" sprite="UI/Icons/star"/><Image color="#00F"/>""", "0000FF")]
    [InlineData("""<Image size="900 900" sprite="UI/Icons/gear"><With is="ShapeClip"/><Image fill="0" color="#F00"/></Image>""", "000000")]
    [InlineData("""<Image size="900 900" sprite="UI/Icons/star"><With is="ShapeClip"/><Image fill="0" color="#F00"/></Image>""", "FF0000")]
    [InlineData("""<ShapeClip shape="#hole" inverted="true"><Image/></ShapeClip><Image id="hole" color="#0000"/>""", "000000")]
    [InlineData("""<ShapeClip shape="#hole" inverted="true"><Image/></ShapeClip><Image id="hole" at="300 0" color="#0000"/>""", "FFFFFF")]
    [InlineData("""
        <ShapeClip shape="#hole" inverted="true"><Image color="#0000"><With is="ShapeClip"/><Image color="#F00"/></Image></ShapeClip>
        <Image id="hole" color="#0000"/>
        """, "000000")]
    [InlineData("""<Image at="150 150" size="600 600" type="Filled" fillMethod="Radial" fillAmount="0.6"/>""", "000000")]
    [InlineData("""<Image at="150 150" size="600 600" type="Filled" fillMethod="Radial" fillAmount="0.7"/>""", "FFFFFF")]
    [InlineData("""<Image at="0 400" size="400 400"><With is="Glow" color="#0F0" size="40" offsetDistance="400"/></Image>""", "00FF00")]
    [InlineData("""<Text font="Fonts/Oxanium-ExtraBold SDF" fontSize="900" color="#FF0" text="I"/>""", "FFFF00")]
    public void TheMiddleOfTheScreenShows(string content, string rgb)
    {
        // Pieces without a place sit in the middle, where the pixel is read, and an empty screen
        // is black. Opacities multiply: 0.5 * 0.4 = 0.2 of white is 333333. The padding of 250
        // takes more than half of the 400 wide clip, so the middle falls outside. From the radial
        // image the middle lies on a diagonal, five eighths of the way round, which 0.6 misses and
        // 0.7 covers.
        Show($"""<Node fill="0">{content}</Node>""");
        Assert.Equal(rgb, ((Color)Pictures.Capture().At(0.5f, 0.5f)).ToHexRgb());
    }

    [Theory]
    [InlineData(8)]
    [InlineData(13)]
    public void ALineIsOnePixelThickWhereverItLies(int width)
    {
        // The bars are 0.8 or 1.3 pixels wide and 10.3 pixels apart, so each falls on a different
        // fraction of a pixel. Without snapping, some would blur or cover two columns.
        Show($"<Node fill=\"0\">{string.Concat(Enumerable.Range(-4, 9).Select(i => $"<Image at=\"{i * 103} 0\" size=\"{width} 900\"/>"))}</Node>");
        var picture = Pictures.Capture();
        // Adding 0.5 samples the centre of each column. Nine bars must give nine columns of pure
        // white.
        Assert.Equal(9, Enumerable.Range(0, Screen.Width).Count(x => picture.At((x + 0.5f) / Screen.Width, 0.5f) == Color32.White));
    }

    [Fact]
    public void EveryKindOfChangeReachesTheScreenButOnlySomeRebuildTheMesh()
    {
        var image = Show("<Image/>").Get<Image>()!;
        Assert.Equal(Color32.White, Pictures.Capture().At(0.5f, 0.5f));
        // Taken after the first capture, when the mesh has been built, so that any later rebuild
        // shows as a new version.
        int version = image.Mesh.Version;

        image.Tint = Color.Red;
        Assert.Equal(new Color32(255, 0, 0), Pictures.Capture().At(0.5f, 0.5f));
        image.Rect.Position = new Vector2(300, 0);
        Assert.Equal(Color32.Black, Pictures.Capture().At(0.5f, 0.5f));
        // Tint and position have both reached the screen by now, and neither may have caused a
        // rebuild.
        Assert.Equal(version, image.Mesh.Version);

        // Centred at 300 and 900 wide, the image reaches from -150 to 750 and covers the middle
        // again.
        image.Rect.Width = 900;
        Assert.Equal(new Color32(255, 0, 0), Pictures.Capture().At(0.5f, 0.5f));
        image.Node.DestroyNow();
        Assert.Equal(Color32.Black, Pictures.Capture().At(0.5f, 0.5f));
    }

    [Fact]
    public void GlowsShareACallAndOneThatComesLaterLeavesNothingOfTheLast()
    {
        // The offset of 400 throws the glow clear of its image: the one at height 400 glows in the
        // middle of the screen, the one at -400 glows at -800.
        const string Glowing = """<With is="Glow" color="#0F0" size="40" offsetDistance="400"/>""";
        var screen = Show($"""
            <Node fill="0">
              <Image at="0 400" size="400 400">{Glowing}</Image><Image at="0 -400" size="200 200">{Glowing}</Image>
              <Image id="frame" at="0 400" size="400 400" type="Filled" fillAmount="0.2" active="false">{Glowing}</Image>
            </Node>
            """);
        // Two images and two glows make four pieces, which must fit into two calls; the inactive
        // frame adds none.
        Assert.Equal((new Color32(0, 255, 0), 2), (Pictures.Capture().At(0.5f, 0.5f), Canvases.DrawCalls));

        screen.Child(0).DestroyNow();
        screen.Find("frame")!.Active = true;
        var picture = Pictures.Capture();
        Assert.Equal(Color32.Black, picture.At(0.5f, 0.5f));
        // The frame is filled to 0.2 of 400 units, a strip from -200 to -120, and 0.35 across lies
        // at -162, inside its glow. 0.13 up is at about -799, in the glow of the second image,
        // which must outlive the first. The black middle shows that the larger old glow is gone.
        Assert.All([picture.At(0.35f, 0.5f), picture.At(0.5f, 0.13f)], pixel => Assert.InRange(pixel.G, 200, 255));
    }

    [Fact]
    public void PiecesThatOverlapKeepTheirOrderHoweverTheyAreJoined()
    {
        // The fixed seed gives the same boxes in every run, so a failure can be repeated.
        var random = new Random(1);
        Rect[] boxes = [.. Enumerable.Range(0, 200).Select(_ => new Rect(random.Next(99), random.Next(99), random.Next(1, 30), 12))];
        var order = new DrawOrder();
        // Neighbours get different keys, so pieces can be joined by key just by moving them past
        // others.
        for (int i = 0; i < boxes.Length; i++) order.Add(i % 5, boxes[i]);
        int[] sorted = [.. order.Sort()];

        // Sorting may reorder the pieces but must not drop or double one.
        Assert.Equal(Enumerable.Range(0, boxes.Length), sorted.Order());
        // No piece may be followed by an overlapping one that was added before it, since that
        // would change which of them is on top. Pieces that do not touch may swap freely.
        for (int i = 0; i < sorted.Length; i++)
            Assert.DoesNotContain(sorted[i..], later => later < sorted[i] && boxes[later].Overlaps(boxes[sorted[i]]));
    }

    [Fact]
    public void ABrokenStyleFileIsReportedAndTheScreenStillLoads()
    {
        // The file breaks off inside an attribute on its second line, which is the line the error
        // must name. The text below asks for a style, so the broken file is really needed.
        WriteContent("UI/Shared.styles", "<Styles>\n<Text name=");
        Assert.NotNull(Show("""<Text style="title"/>""").Get<Text>());
        Assert.StartsWith("UI/Shared.styles(2)", TakeErrors()[0]);
    }

    [Fact]
    public void AShaderGetsEveryVertexChannel()
    {
        WriteContent("Tests/Channels.shader", """
            cull off
            #common
            varying vec3 sum;
            #vertex
            void main() { sum = aUv1.xyz + aUv2.xyz + aUv3.wzy + aNormal + aTangent.xyz; gl_Position = clipPoint(aPosition); }
            #fragment
            void main() { outColor = vec4(sum, 1.); }
            """);
        var image = Show("<Image/>").Get<Image>()!;
        image.Node.Add<FillChannels>();
        image.Material = new Material(Assets.Load<Shader>("Tests/Channels"));
        // The channels add up to 0.6, 0.4, 0.2, which is 153, 102, 51. Red is 0.2 from Uv1 and 0.4
        // from the w of Uv3, green 0.2 each from Uv2 and the normal, blue 0.2 from the tangent, so
        // a channel that is lost darkens its colour.
        Assert.Equal(new Color32(153, 102, 51), Pictures.Capture().At(0.5f, 0.5f));
    }

    [Fact]
    public void SlicedBordersKeepTheirSizeUntilTheyMeet()
    {
        var image = Show("""<Image size="200 10" type="Sliced"/>""").Get<Image>()!;
        image.Sprite = new Sprite(new Texture(32, 32), new Rect(0, 0, 32, 32), border: new Vector4(10f));
        var corners = image.Mesh.Vertices.ToArray().Select(vertex => vertex.Position).ToList();
        // Across the width of 200 the borders keep their 10 units, which puts the inner lines at
        // -90 and 90.
        Assert.Equal([-100f, -90f, 90f, 100f], corners.Select(corner => corner.X).Distinct().Order());
        // Two borders of 10 do not fit into a height of 10, so both shrink to 5 and their inner
        // lines meet at 0, leaving three distinct heights instead of four.
        Assert.Equal([-5f, 0f, 5f], corners.Select(corner => corner.Y).Distinct().Order());
    }

    [Fact]
    public void ALabelStandsInTheWorld()
    {
        new Node("Camera").Add<Camera>();
        var sign = new Node("Sign") { LocalPosition = new Vector3(0, 0, 100) };
        sign.Add(new Text { Font = Assets.Load<Font>("Fonts/Oxanium-ExtraBold SDF"), Value = "I", Color = Color.Green });
        sign.Add<WorldText>();
        Assert.Equal(new Color32(0, 255, 0), Pictures.Capture().At(0.5f, 0.5f));
    }

    sealed class FillChannels : Component, IMeshEffect
    {
        public void Modify(UiMesh mesh)
        {
            for (int i = 0; i < mesh.VertexCount; i++)
            {
                // Copies the vertex, changes the extra channels and stores it back, which leaves
                // the position as it was and the image in its place.
                mesh[i] = mesh[i] with
                {
                    Uv1 = new(0.2f, 0, 0, 0),
                    Uv2 = new(0, 0.2f, 0, 0),
                    Uv3 = new(0, 0, 0, 0.4f),
                    Normal = new(0, 0.2f, 0),
                    Tangent = new(0, 0, 0.2f, 0),
                };
            }
        }
    }
}

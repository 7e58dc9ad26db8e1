/*
 * Draws small scenes and checks the colours read back, along with counts of triangles, uploads and
 * allocated bytes. The constructor gives each test a screen of 64 by 64 pixels, a flat red
 * material, and an orthographic camera that sees from -1 to 1 both ways, so that one unit is 32
 * pixels. Tests place squares with Square, give them colours with Tinted and read the result
 * through Pictures.Capture or Centre. Positions in a picture run from 0 to 1, with y upwards.
 */
namespace Vantor.Engine.Tests;

public sealed class DrawingTests : SceneTest
{
    /// <summary>
    /// _Extra[1] is added to the colour and aUv7 to the position. Both leave the picture as it is
    /// until a test supplies values, and INVERT turns the final colour round.
    /// </summary>
    const string FlatShader = """
        keywords INVERT
        color _Tint #FF0000
        #common
        uniform vec4 _Extra[2];
        #vertex
        void main() { gl_Position = clipPoint(worldPoint(aPosition) + aUv7.xyz); }
        #fragment
        void main()
        {
            outColor = _Tint + _Extra[1];
        #ifdef INVERT
            outColor.rgb = 1. - outColor.rgb;
        #endif
        }
        """;

    static readonly Color32 Red = Color.Red, Green = Color.Green, Blue = Color.Blue, Black = Color.Black;

    readonly Camera camera;
    readonly Material flat;

    public DrawingTests()
    {
        Screen.Size = new Int2(64, 64);
        camera = new Node("Camera").Add(new Camera { orthographic = true, orthographicSize = 1 });
        WriteContent("Flat.shader", FlatShader);
        flat = new Material(Assets.Load<Shader>("Flat"));
    }

    static MeshRenderer Square(Material material, Vector3 position, float size = 0.8f) =>
        new Node("Square") { Position = position }.Add(new MeshRenderer { Mesh = Shapes.Quad(new Vector2(size)), Material = material });

    Material Tinted(Color color, int queue = RenderQueue.Opaque)
    {
        // Works on a copy, so that tint and queue of one square do not reach others that use the
        // shared material.
        Material material = flat.Copy();
        material.Properties.Set("_Tint", color);
        material.Queue = queue;
        return material;
    }

    static Color32 Centre() => Pictures.Capture().At(0.5f, 0.5f);

    [Fact]
    public void RightIsRightUpIsUpAndOnlyFrontFacesShow()
    {
        // One square per quarter: the plain one shows, the one turned by 180 degrees has its back
        // to the camera and does not, and the one mirrored by a scale of -1 must still show
        // although mirroring reverses its winding. The lower left stays empty for comparison.
        Square(flat, new Vector3(0.5f, 0.5f, 5));
        Square(flat, new Vector3(-0.5f, 0.5f, 5)).Node.Rotation = Turn.AboutUp(180);
        Square(flat, new Vector3(0.5f, -0.5f, 5)).Node.LocalScale = new Vector3(-1, 1, 1);
        Texture picture = Pictures.Capture();
        Assert.Equal([Red, Black, Red, Black],
            new[] { picture.At(.75f, .75f), picture.At(.25f, .75f), picture.At(.75f, .25f), picture.At(.25f, .25f) });
    }

    [Theory]
    [InlineData("")]
    [InlineData("tag Broad always\n")]
    public void TheNearestSourceOfAValueWins(string tag)
    {
        WriteContent("Tagged.shader", tag + FlatShader);
        var flat = new Material(Assets.Load<Shader>("Tagged"));
        MeshRenderer square = Square(flat, new Vector3(0, 0, 5));
        // The sources are set from weakest to strongest. The white global loses to the red default
        // that the shader declares, then material, renderer block and slot block each win over the
        // one before.
        Shader.Globals.Set("_Tint", Color.White);
        Assert.Equal(Red, Centre());
        flat.Properties.Set("_Tint", Color.Green);
        Assert.Equal(Green, Centre());
        square.Block.Set("_Tint", Color.Blue);
        Assert.Equal(Blue, Centre());
        square.SlotBlock(0).Set("_Tint", Color.Black);
        // _Extra is a plain uniform without a declared default, so the global value reaches it.
        // Black plus (1, 0, 0, 0) gives red, and INVERT then turns red into cyan.
        Shader.Globals.Set("_Extra", [Vector4.One, new Vector4(1, 0, 0, 0)]);
        Assert.Equal(Red, Centre());
        Shader.SetGlobalKeyword("INVERT", true);
        Assert.Equal((Color32)Color.Cyan, Centre());
    }

    [Fact]
    public void WhatTheDriverLetGoOfIsDrawnAsBefore()
    {
        var picture = new Texture(128, 128);
        picture.Edit<Color32>().Fill(Color.Blue);
        string file = WriteContent("Blue.asset", "");
        AssetFile.Write(file, picture);
        WriteContent("Pictured.shader", """
            texture _Picture white
            color _Tint #FF0000
            #vertex
            void main() { gl_Position = clipPoint(worldPoint(aPosition)); }
            #fragment
            void main() { outColor = texture(_Picture, vec2(.5)) + _Tint; }
            """);
        var material = new Material(Assets.Load<Shader>("Pictured"));
        // Uses the texture read from the file, not the one filled above. Blue plus the red tint
        // gives magenta, so losing the picture would change the colour.
        material.Properties.Set("_Picture", (Texture)AssetFile.Read(file));
        MeshRenderer square = Square(material, new Vector3(0, 0, 5));
        Assert.Equal((Color32)Color.Magenta, Centre());

        // While the square is off nothing draws the texture, so it can be let go. The check of
        // HeldTextures makes sure that this has happened; without it, the last capture could pass
        // with a texture that never left.
        square.Enabled = false;
        Pictures.Capture(seconds: 1f);
        Assets.UnloadUnused();
        Assert.DoesNotContain(Graphics.HeldTextures(), held => held.Texture == material.Properties.GetTexture("_Picture"));
        square.Enabled = true;
        Assert.Equal((Color32)Color.Magenta, Centre());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APictureThatIsHandedOverInPartsIsWhole(bool drawnEarly)
    {
        WriteContent("Shown.shader", """
            texture _MainTex white
            #vertex
            void main() { gl_Position = clipPoint(worldPoint(aPosition)); }
            #fragment
            void main() { outColor = texture(_MainTex, gl_FragCoord.xy * uScreen.zw); }
            """);
        var picture = new Texture(1024, 1024);
        Span<Color32> pixels = picture.Edit<Color32>();
        pixels[..(pixels.Length / 2)].Fill(Green);
        pixels[(pixels.Length / 2)..].Fill(Blue);
        // Counts the calls to UploadPart, including the last one. The whole picture has to take 4
        // to 8 calls; the early case stops after the third, which must still have answered false.
        int parts = 1;
        while (!Graphics.UploadPart(picture) && !(drawnEarly && parts == 3)) parts++;
        Assert.InRange(parts, drawnEarly ? 3 : 4, 8);
        // In the early case the picture is not yet complete on the graphics side, so drawing it
        // below has to bring over the rest.
        Assert.Equal(!drawnEarly, Graphics.Holds(picture));

        var shown = new Material(Assets.Load<Shader>("Shown"));
        shown.Properties.Set("_MainTex", picture);
        // At a size of 4 the square fills the view of 2 by 2, and the shader picks texels by
        // screen position. The four heights sampled lie in different quarters of the picture, so a
        // part that is missing or misplaced shows up.
        Square(shown, new Vector3(0, 0, 5), size: 4f);
        Texture seen = Pictures.Capture();
        Assert.Equal([Green, Green, Blue, Blue], new[] { seen.At(.5f, .1f), seen.At(.5f, .4f), seen.At(.5f, .6f), seen.At(.5f, .9f) });
    }

    [Fact]
    public void TransparentThingsDrawBySortingOrderThenQueueThenFarToNear()
    {
        // Without depth writes only the order of drawing decides which colour stays. This has to
        // come before the calls to Tinted, which copy the material.
        flat.State = flat.State with { DepthWrite = false };
        MeshRenderer near = Square(Tinted(Color.Red, 3000), new Vector3(0, 0, 2));
        MeshRenderer far = Square(Tinted(Color.Green, 3000), new Vector3(0, 0, 4));
        // In the same queue the far one is drawn first and the near red one over it. Queue 3001
        // then puts green last, and a sorting order of 1 puts red last again, since it counts
        // before the queue.
        Assert.Equal(Red, Centre());
        far.Material.Queue = 3001;
        Assert.Equal(Green, Centre());
        near.SortingOrder = 1;
        Assert.Equal(Red, Centre());
    }

    [Fact]
    public void EdgesAreSmoothWhileNothingMoves()
    {
        Graphics.JoinsStills = true;
        // Its upright edges run through the middles of pixels.
        MeshRenderer square = Square(flat, new Vector3(0, 0, 5), size: 31f / 32);
        // Gives the renderer a run of unchanged frames to join before the picture is read.
        for (int i = 0; i < 6; i++) Pictures.DrawFrame();
        Texture picture = Pictures.Capture();
        // Half of 31/32 is 31/64 units, or 15.5 pixels, so the left edge lies at 32 - 15.5 = 16.5,
        // the middle of column 16. That column must come out as a mixture, while columns 15 and 17
        // keep their pure colours.
        Color32 edge = picture.At(16.5f / 64, 0.5f);
        Assert.True(edge.R is > 60 and < 195, $"{edge}");
        Assert.Equal((Black, Red), (picture.At(15.5f / 64, 0.5f), picture.At(17.5f / 64, 0.5f)));
        // One unit moves the left edge to pixel 48.5. The sample at 0.4, about pixel 25, was red
        // before and must be black at once, with nothing left over from the joined frames.
        square.Node.Position += Vector3.Right;
        Assert.Equal(Black, Pictures.Capture().At(0.4f, 0.5f));
    }

    [Fact]
    public void ASoftSceneKeepsItsColoursAndLosesItsEdges()
    {
        Graphics.IsSceneSoft = true;
        // The two squares, each 4 wide, meet at x = 0. Far from the seam the colours must be
        // exact; on it both red and blue have to be present.
        Square(Tinted(Color.Red), new Vector3(-2, 0, 5), size: 4);
        Square(Tinted(Color.Blue), new Vector3(2, 0, 5), size: 4);
        Texture picture = Pictures.Capture();
        Assert.Equal((Red, Blue), (picture.At(0.1f, 0.5f), picture.At(0.9f, 0.5f)));
        Color32 edge = picture.At(0.5f, 0.5f);
        Assert.True(edge.R is > 50 and < 205 && edge.B is > 50 and < 205, $"{edge}");
    }

    [Theory]
    [InlineData(Smoothing.None, 1f)]
    [InlineData(Smoothing.EdgePass, 0.5f)]
    [InlineData(Smoothing.Multisample, 1f)]
    [InlineData(Smoothing.Multisample, 0.7f)]
    public void TheOverlayLiesOverThePictureInPixels(Smoothing smoothing, float scale)
    {
        (Graphics.Smoothing, Graphics.RenderScale, camera.keepsDepth) = (smoothing, scale, true);
        Square(Tinted(Color.Red, 3000), new Vector3(0, 0, 5), size: 4);
        // Moved by (32, 32), the quad of 64 pixels covers the whole screen, and the scissor leaves
        // its left half. Overlay coordinates are screen pixels, so this must hold at render scales
        // of 0.5 and 0.7 too.
        var item = new DrawItem(Shapes.Quad(new Vector2(64)), Tinted(Color.Blue), Matrix4x4.CreateTranslation(32, 32, 0));
        void DrawLeftHalf()
        {
            Graphics.SetScissor(new Rect(0, 0, 32, 64));
            Graphics.DrawNow(item);
        }
        Graphics.Overlay += DrawLeftHalf;
        Texture picture = Pictures.Capture();
        // The handler would otherwise go on drawing after this test.
        Graphics.Overlay -= DrawLeftHalf;
        Assert.Equal((Blue, Red), (picture.At(0.25f, 0.5f), picture.At(0.75f, 0.5f)));
    }

    sealed class Cover(Camera camera) : Component
    {
        /// <summary>
        /// Sets the hidden part anew in each frame, and nothing here takes it back. The test
        /// therefore also shows that the camera forgets it once the component is off.
        /// </summary>
        protected override void OnLateFrame() => camera.HiddenPart = Rect.FromMinMax(0.25f, 0.25f, 0.75f, 0.75f);
    }

    [Fact]
    public void WhatACoverHidesIsSeenAgainWithoutIt()
    {
        Square(flat, new Vector3(0, 0, 5), size: 4);
        Component cover = new Node("Cover").Add(new Cover(camera));
        Texture covered = Pictures.Capture();
        cover.Enabled = false;
        Assert.Equal((Black, Red, Red), (covered.At(0.5f, 0.5f), covered.At(0.1f, 0.5f), Centre()));
    }

    [Fact]
    public void ACameraDrawsItsLayersIntoATargetOnDemand()
    {
        Square(flat, new Vector3(0, 0, 5)).Node.Layer = 6;
        // Nearer and larger than the red square, so it would cover the target if the layer mask
        // did not leave it out.
        Square(Tinted(Color.Green), new Vector3(0, 0, 2), size: 4);
        // With the camera off, only the explicit call to Render can fill the target. The corner
        // lies outside the square of 0.8 and shows the clear background.
        camera.Enabled = false;
        camera.layerMask = 1 << 6;
        camera.background = Color.Clear;
        camera.Target = new RenderTexture(32, 32);
        Graphics.Render(camera);
        Texture picture = Pictures.Read(camera.Target);
        Assert.Equal((Red, Color32.Clear), (picture.At(0.5f, 0.5f), picture.At(0f, 0f)));
    }

    [Fact]
    public void EditedVerticesAndInstancesReachThePicture()
    {
        MeshRenderer square = Square(flat, new Vector3(0, 0, 5));
        Mesh mesh = square.Mesh;
        // Feeds aUv7 from the instance stream, so each instance shifts the whole square. The two
        // copies reach from -0.9 to -0.1 and from 0.1 to 0.9, which leaves the middle black.
        mesh.SetVertices<Vector3>(new VertexLayout(new(VertexChannel.Position, VertexFormat.Float, 3),
            new(VertexChannel.Uv7, VertexFormat.Float, 2, VertexLayout.InstanceStream)), mesh.ReadPositions());
        mesh.SetInstances<Vector2>([new(-0.5f, 0), new(0.5f, 0)]);
        Texture picture = Pictures.Capture();
        Assert.Equal([Red, Black, Red], new[] { picture.At(0.25f, 0.5f), picture.At(0.5f, 0.5f), picture.At(0.75f, 0.5f) });
        // Moves two corners to the right by 0.4. The left copy ended at -0.1 and now reaches over
        // the middle.
        foreach (ref Vector3 corner in mesh.EditVertices<Vector3>(2, 2)) corner.X += 0.4f;
        Assert.Equal(Red, Centre());
    }

    [Fact]
    public void WhatAControlPullsIntoSightIsDrawnAndWhatItLeavesTurnedAwayIsNotSent()
    {
        camera.orthographic = false;
        WriteContent("Pulled.shader", """
            keywords PULLED
            tag KeepsShape "except PULLED"
            vector _Controls[2]
            #vertex
            void main() { gl_Position = clipPoint(worldPoint(aPosition + _Controls[int(aUv4.x * 255. + .5)].xyz * aUv5.x)); }
            #fragment
            void main() { outColor = vec4(1., 0., 0., 1.); }
            """);
        var material = new Material(Assets.Load<Shader>("Pulled"));
        material.SetKeyword("PULLED", true);
        // Both must be given the same offsets: the shader moves the vertices by _Controls, while
        // the engine has only Pull to judge by where they end up.
        void Pull(float by)
        {
            material.Properties.Set("_Controls", [Vector4.Zero, new Vector4(by, 0, 0, 0)]);
            material.Pull = new VertexPull([Vector3.Zero, new Vector3(by, 0, 0)]);
        }

        // Seen from behind until its right edge is past the left one.
        Mesh mesh = Square(material, new Vector3(0, 0, 5)).Mesh = new Mesh();
        // The index of the control is stored as a fraction of 255: 1/255 becomes 1.5 in the shader
        // and is cut to 1. The held corners have control 0 and weight 0 and stay put; the pulled
        // ones follow control 1 at full weight.
        Vector4 held = default, pulled = new(1 / 255f, 0, 0, 0), whole = Vector4.UnitX;
        mesh.SetVertices<(Vector3, Vector4, Vector4)>(new VertexLayout(new(VertexChannel.Position, VertexFormat.Float, 3),
            new(VertexChannel.Uv4, VertexFormat.Float, 4), new(VertexChannel.Uv5, VertexFormat.Float, 4)),
            [(new(0, -1, 0), held, held), (new(0, 1, 0), held, held), (new(1, 1, 0), pulled, whole), (new(1, -1, 0), pulled, whole)]);
        // The same two triangles twice, so the mesh has four, the number that must disappear from
        // the count below.
        mesh.SetIndices((ReadOnlySpan<ushort>)[0, 2, 1, 0, 3, 2, 0, 2, 1, 0, 3, 2]);
        mesh.RecalculateBounds();

        Pull(0f);
        Pictures.DrawFrame();
        int all = Graphics.Triangles;
        // The triangles may be left out some frames after the first, so this goes on drawing until
        // the count changes, for at most 20 seconds.
        for (var patience = new Patience(TimeSpan.FromSeconds(20)); Graphics.Triangles == all && !patience.IsOver; Thread.Sleep(1)) Pictures.DrawFrame();
        Assert.Equal(all - 4, Graphics.Triangles);
        // The right corners go from x = 1 to x = -1, which turns the front to the camera. The quad
        // now lies left of the middle, where 0.42 samples it, and it must show from the first
        // frame on. The 60 captures with pauses would catch a late result that still belongs to
        // the old pose.
        Pull(-2f);
        for (int i = 0; i < 60; i++, Thread.Sleep(1)) Assert.Equal(Red, Pictures.Capture().At(0.42f, 0.5f));
    }

    [Fact]
    public void ABrokenShaderNamesFileAndLineOnceAndDrawsMagenta()
    {
        WriteContent("Bad.glsl", "// fine\nfloat broken() { return missing; }");
        WriteContent("Bad.shader", FlatShader.Replace("#fragment", "#fragment\n#include \"Bad.glsl\""));
        Square(new Material(Shader.Find("Bad")), new Vector3(0, 0, 5));
        Assert.Equal((Color32)Color.Magenta, Centre());
        Assert.Matches(@"^Bad\.glsl\(2\): .*missing", TakeErrors()[0]);
        // Draws again after the errors were taken, so a fault reported in every frame would be
        // reported anew here.
        Centre();
    }

    [Fact]
    public void ScreenRaysAndProjectionAgree()
    {
        camera.orthographic = false;
        // The viewport begins at pixel 32, and the camera is moved and turned about all axes, so
        // an offset or rotation that only one of the two directions applies would show. The pixel
        // (40, 50) lies inside it.
        camera.viewport = new Rect(0.5f, 0, 0.5f, 1);
        camera.Node.SetPose(new Vector3(3, 4, 5), Turn.Euler(20, 70, 10));
        Vector3 pixel = camera.WorldToScreen(camera.ScreenToRay(new Vector2(40, 50)).PointAt(30));
        Assert.True(Vector2.Distance(pixel.XY, new Vector2(40, 50)) < 0.01f);
    }

    [Fact]
    public void ASteadyFrameAllocatesNothing()
    {
        // Each square has its own material, queue and block, so that sorting and setting values
        // have real work to do. The second camera adds another pass.
        for (int i = 0; i < 20; i++) Square(Tinted(Color.Red, 2990 + i), new Vector3(0, 0, 5 + i)).Block.Set("_Tint", Color.Blue);
        new Node("Second").Add(new Camera { depth = 1 });
        // What is made once and then kept may be allocated in these frames; only the frame after
        // them is measured.
        for (int i = 0; i < 3; i++) Pictures.DrawFrame();
        Assert.Equal(0, AllocatedBy(static () => Pictures.DrawFrame()));
    }

    sealed class FaultyRenderer : Renderer
    {
        /// <summary>
        /// Bounds that are never culled make sure that Submit is called, and throws.
        /// </summary>
        public override Bounds WorldBounds => Mesh.NeverCulled;

        protected internal override void Submit(DrawList list) => throw new InvalidOperationException("out of order");
    }

    [Fact]
    public void ARendererThatThrowsSparesTheFrame()
    {
        new Node("Faulty").Add<FaultyRenderer>();
        Square(flat, new Vector3(0, 0, 5));
        Assert.Equal(Red, Centre());
        Assert.Contains("out of order", Assert.Single(TakeErrors()));
    }

    /// <summary>Making it anew for each portrait before a race would hold up a frame, however many small pictures came before.</summary>
    [Fact]
    public void TheMemoryForLargePicturesIsKept()
    {
        Square(flat, new Vector3(0, 0, 5));
        // Collects all that was uploaded before and, in the loop, each target. What remains at 256
        // pixels or wider was made by the renderer for its own use.
        HashSet<Texture> others = [.. GpuTexture.Uploaded], grounds = [];
        // Five small sizes lie between the two pictures of 256, and the second one must find the
        // memory of the first still there.
        foreach (int side in new[] { 8, 16, 24, 32, 40, 256, 8, 16, 24, 32, 40, 256 })
        {
            others.Add(camera.Target = new RenderTexture(side, side));
            Graphics.RenderSmoothly(camera);
            grounds.UnionWith(GpuTexture.Uploaded.Except(others).Where(static texture => texture.Width >= 256));
        }
        Assert.Single(grounds);
    }

    /// <summary>On a busy machine any draw may last long. What is taken for new machine code leaves a second later and has to be read again.</summary>
    [Fact]
    public void ADrawThatOnlyWaitsIsNotTakenForNewMachineCode()
    {
        Square(flat, new Vector3(0, 0, 5));
        // Lets the first draws with this shader pass, so that only the pause below could cause
        // another fetch.
        for (int i = 0; i < 3; i++) Pictures.Capture();
        int fetches = Gpu.Fetches;
        Graphics.Drawn += Wait;
        Pictures.Capture();
        Graphics.Drawn -= Wait;
        Assert.Equal(fetches, Gpu.Fetches);

        // Holds up each draw by 40 ms, which a check by elapsed time alone would take for work of
        // the driver.
        static void Wait(DrawItem item, int triangles) => Thread.Sleep(40);
    }
}

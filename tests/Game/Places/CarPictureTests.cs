/*
 * Checks the service that photographs cars off screen, from the key of a request to the pixels of
 * the finished picture. A request goes to Acquire or AcquireGroup, which hands back a handle at
 * once; the drawing takes later frames, so the tests pass frames with DrawAll or DrawNext before
 * they read a handle's texture. Pictures, staged cars and pooled surfaces are static state shared
 * between holders, which is why some tests release their handles and then count what is left.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Places;
using Vantor.Rendering;
using static Vantor.Car.Preview.RuntimeCarPreviewService;

namespace Vantor.Tests.Places;

public sealed class CarPictureTests : StageTest
{
    const int Small = 128;

    [Fact]
    public void EverythingThatChangesAPictureChangesItsKey()
    {
        CarPreviewRequest stock = Stock();
        CarVisualCustomization look = stock.Customization;
        CarPreviewRequest With(CarVisualCustomization other) => new(stock.Car, stock.Wheel, other);
        // The list is changed after the stickered request is built. That request must keep "a"
        // while the later one made from the same list carries "b", or the two would share a key.
        List<DecalPlacement> decals = [new() { StickerId = "a" }];
        CarPreviewRequest stickered = new(stock.Car, stock.Wheel, look, CarPreviewAngle.Default, decals);
        decals[0].StickerId = "b";
        // With(look) repeats the look of stock and must still get a key of its own. The request
        // with a stage has to stay last, because its key is read through all[^1].
        CarPreviewRequest[] all =
        [
            stock, With(look), Stock("Akira"), stock.Mirrored(true), stock.WithDetail(300), stock.WithAngle(ShopPhotoAngles.Dealer[1]),
            With(look with { Stance = look.Stance with { FrontCamber = -0.001f } }),
            With(look with { Wear = VehicleWearSettings.CompletelyDirty }),
            With(look with { PaintElements = look.PaintElements.WithBodyColour(PaintElement.Roof) }),
            With(look.WithRimLip(RimLip.MatchFace)), With(look.WithLicensePlate(look.LicensePlate.WithText("12-34"))),
            stickered, new(stock.Car, stock.Wheel, look, CarPreviewAngle.Default, decals),
            new(stock.Car, stock.Wheel, look, CarPreviewAngle.Default, bodyState: "x"),
            new(stock.Car, stock.Wheel, look, CarPreviewAngle.Default, showroom: true),
            new(stock.Car, stock.Wheel, look, CarPreviewAngle.Default, stage: new UsedStageLook(5, -1, -90)),
        ];

        Assert.Distinct(all.Select(request => request.CacheKey));
        // The stage's numbers are wrapped before they enter the key: 5 becomes 1, -1 becomes 3 and
        // -90 degrees becomes 270.
        Assert.EndsWith("|stgg1b3y270|rv1", all[^1].CacheKey);
        // Mirroring twice cancels out and a negative detail counts as none, so neither may split
        // one picture into two keys.
        Assert.Equal(stock.CacheKey, Stock().Mirrored(true).Mirrored(false).WithDetail(-3).CacheKey);
        Assert.Equal("a", stickered.Decals[0].StickerId);
    }

    /// <summary>
    /// No members means a single square picture: 0 gives 512, while 64 is raised to 128 and 4096
    /// cut to 1024. A row is half as high as its detail and 3.75 times as wide for three cars, so
    /// 300 gives 150 by 562, with 562.5 rounded down.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 512, 512)]
    [InlineData(64, 0, 128, 128)]
    [InlineData(4096, 0, 1024, 1024)]
    [InlineData(0, 3, 960, 256)]
    [InlineData(300, 3, 562, 150)]
    public void PicturesHaveTheirSizes(int detail, int members, int width, int height) =>
        Assert.Equal(new Int2(width, height), PictureSize(detail, members));

    [Fact]
    public void ALongListHasRoomForEveryPicture()
    {
        Assert.Equal((0, 0), (DetailForMany(0), DetailForMany(8)));
        for (int pictures = 1; pictures <= 150; pictures++)
        {
            Int2 size = PictureSize(DetailForMany(pictures), 0);
            // The lower bound of 1 also catches a size without bytes or a product that has turned
            // negative.
            Assert.InRange(pictures * CarPreviewSurfacePool.EstimateBytes(size.X, size.Y), 1, CarPreviewSurfacePool.BudgetBytes);
        }
    }

    [Fact]
    public void HoldersShareOnePictureAndNoFrameDrawsTwo()
    {
        var calls = new List<(int Frame, Texture Picture)>();
        void Note(Texture picture) => calls.Add((Time.FrameCount, picture));
        CarPreviewRequest request = Stock().WithDetail(Small);
        var first = Acquire(request, Note);
        Acquire(request, Note);
        // This holder leaves before anything is drawn. Its callback must stay silent, and the two
        // holders before it must still get their picture.
        Acquire(request, _ => Assert.Fail("It was released.")).Release();
        Acquire(request.Mirrored(true), Note);
        DrawAll();

        Assert.Equal(3, calls.Count);
        // The pairs hold frame and texture, so both holders must be served in the same frame with
        // the same texture.
        Assert.Equal(calls[0], calls[1]);
        Assert.True(calls[2].Frame > calls[0].Frame);
        Texture seen = Pictures.Read((RenderTexture)first.Texture);
        // The middle of the crop is solid car, while the middle of its upper edge is still clear.
        Assert.Equal((255, 0), (seen.At(first.CropUV.Center.X, first.CropUV.Center.Y).A, seen.At(0.5f, first.CropUV.YMax).A));
        // The picture is ready by now, so the callback has to run inside Acquire; no frame passes
        // before calls[3] is read.
        Acquire(request, Note);
        Assert.Same(first.Texture, calls[3].Picture);
    }

    [Fact]
    public void WhatNobodyWaitsForLeavesNothingBehind()
    {
        Assert.Null(Acquire(CarPreviewRequest.ForStockCar(ContentRegistry.GetCarById("NoSuchCar")), null));
        // One empty request is enough to have the whole row refused.
        Assert.Null(AcquireGroup([Stock(), default], null));
        Acquire(Stock(), null).Release();
        var row = AcquireGroup([Stock(), Stock("Akira"), Stock("RTI")], _ => Assert.Fail("It was released."));
        // One frame lets work on the row start, so the release has to undo a picture that is under
        // way and not just one in the queue.
        GameLoop.Advance();
        row.Release();
        DrawAll();

        Assert.Equal((0, 0, 0L), (LeasedPhotoCount, StagedCarCount, CarPreviewSurfacePool.EstimatedAllocatedBytes));
    }

    [Fact]
    public void AReusedCarShowsNothingOfItsLastPictureAndTheSceneShowsInNeither()
    {
        CarPreviewRequest stock = Stock().WithDetail(Small);
        // Only a run's first picture finds out what draws, on which a car's detail depends.
        Take(stock);
        HandleLowMemory();
        byte[] fresh = Take(stock);
        // Without this a picture kept from the last Take could be handed back, and comparing it
        // with a later one would prove nothing.
        HandleLowMemory();

        var menu = Open<MainMenuArea>("MainMenu");
        Shader.Globals.Set("_VantorLookKind", Vector4.One);    // as a rainy sunset leaves it
        LampsComingOn.Show(0f);
        Texture reflection = StageReflections.Capture().Sky;
        // The values are copied into an array, so that a later change to the globals can't alter
        // what they are compared with.
        Vector4[] sky = [.. Shader.Globals.GetVectors("_VantorSky")];
        var chrome = PaintPresetCatalog.GetById("chrome");
        // This look differs from stock in paint, tyres, stance, dirt and rims at once, so whatever
        // the reused car fails to put back shows up in the next stock picture.
        var loud = stock.Customization with
        {
            PaintPreset = chrome,
            PaintColor = PaintColorCatalog.DefaultFor(chrome.Id),
            Tires = TireSettings.Default with { FrontAspectRatioPercent = 30f },
            Stance = StanceSettings.Default with { FrontCamber = -8f, BodyDrop = 0.04f },
            Wear = VehicleWearSettings.CompletelyDirty,
            RimLip = RimLip.Custom(chrome, "pc-5-5"),
        };
        byte[] other = Take(new(
            stock.Car, ContentRegistry.GetWheelById("wheel_deep_five"), loud, ShopPhotoAngles.Dealer[2],
            exhaust: ContentRegistry.Exhausts[^1], spoiler: ContentRegistry.SpoilersFor(stock.Car)[0], overrideSpoiler: true,
            detail: Small, stage: UsedStageLook.FromSeed(3)));
        byte[] again = Take(stock);

        Assert.Equal(1, StagedCarCount);
        Assert.NotEqual(fresh, other);
        // Up to 20 bytes may differ by more than 24. The subtraction is done in int, so it can't
        // wrap around as bytes would.
        Assert.InRange(fresh.Zip(again).Count(pair => Math.Abs(pair.First - pair.Second) > 24), 0, 20);
        Assert.Same(reflection, StageReflections.Capture().Sky);
        Assert.Equal(sky, Shader.Globals.GetVectors("_VantorSky").ToArray());
        menu.Deactivate();
        Assert.False(StageReflections.Active);
    }

    [Fact]
    public void TheHeadlightsOfACarInTheStudioChangeNoShaderOfTheSceneInSight()
    {
        Acquire(Stock(), null);
        do
        {
            // Publishing before each frame, the first one included, catches headlights that are
            // switched on only while the picture is in the making.
            VantorHeadlightManager.PublishFrame();
            Assert.False(VantorHeadlightManager.CustomActive);
        }
        while (!DrawNext());
    }

    [Fact]
    public void NorDoThoseOfACarThatIsUnveiled()
    {
        for (CarTurntable won = CarTurntable.Unveil(Stock(), new Int2(Small, Small)); won.Picture == null; GameLoop.Advance())
        {
            VantorHeadlightManager.PublishFrame();
            Assert.False(VantorHeadlightManager.CustomActive);
        }
    }

    [Fact]
    public void AnUnveiledCarSoundsAsItsPlayerHasBuiltIt()
    {
        CarPreviewRequest own = Stock();
        // Path and parts go into the store before the unveiling, which with asBuilt takes the
        // car's sound from them: stage 2 of the turbo path.
        CarPerformanceStore.ChoosePath(own.Car, InductionPath.Turbo);
        CarPerformanceStore.SetPurchased(own.Car, CarUpgradePlan.For(own.Car).InstalledAt(2, InductionPath.Turbo).Select(part => part.Id));
        CarTurntable unveiled = CarTurntable.Unveil(own, new Int2(Small, Small), asBuilt: true);
        while (unveiled.Picture == null) GameLoop.Advance();
        var parts = unveiled.Node.FindInChildren<ProceduralEngineAudio>().Parts;
        Assert.Equal((SoundCoreNative.PartTurboBov, 2), (parts.induction, parts.stage));
    }

    [Fact]
    public void APictureWaitsForRoomInThePool()
    {
        // Thirteen surfaces of 512 by 512 leave no room for a stock picture of the same size, so
        // the handle has to wait without a texture.
        var hogs = Enumerable.Range(0, 13).Select(i => CarPreviewSurfacePool.Acquire($"hog {i}", 512, 512)).ToList();
        var handle = Acquire(Stock(), null);
        GameLoop.AdvanceFor(0.2f);
        Assert.Null(handle.Texture);

        // The texture is noted before its lease is disposed of, as ReleaseOwnership needs it
        // afterwards and the waiting picture is expected to get this very one.
        RenderTexture freed = hogs[4].Texture;
        hogs[4].Dispose();
        CarPreviewSurfacePool.ReleaseOwnership(freed);
        DrawAll();

        Assert.Same(freed, handle.Texture);
        Assert.True(CarPreviewSurfacePool.EstimatedAllocatedBytes <= CarPreviewSurfacePool.BudgetBytes);
        Assert.Null(CarPreviewSurfacePool.Acquire("huge", 2048, 2048));
    }

    [Fact]
    public void ARowKnowsWhereEachCarLiesAndComesBackAfterAResize()
    {
        CarPreviewRequest[] cars = [Stock().WithDetail(Small), Stock("Akira"), Stock()];
        var row = AcquireGroup(cars, null);
        DrawAll();
        Texture picture = row.Texture;
        Screen.Size = new Int2(120, 240);
        GameLoop.Advance();
        DrawAll();

        Assert.Same(picture, row.Texture);
        // Each car owns an equal share of the row's width, and its centre must lie in the middle
        // part of that share. For car 1 of 3 that is 1.3 / 3 to 1.7 / 3, or about 0.43 to 0.57.
        for (int i = 0; i < cars.Length; i++) Assert.InRange(GetMemberCropUV(row.Key, i).Center.X * cars.Length, i + 0.3f, i + 0.7f);
    }

    static void DrawAll()
    {
        // Cars are read on another thread, however fast the frames pass.
        Assert.True(SpinWait.SpinUntil(DrawNext, TimeSpan.FromMinutes(2)));
    }

    static bool DrawNext()
    {
        // The frame comes before the question, so a request made just now has had a frame in which
        // to be taken up.
        GameLoop.Advance();
        return !IsBusy;
    }

    static byte[] Take(CarPreviewRequest request)
    {
        var handle = Acquire(request, null);
        DrawAll();
        // The pixels are copied out before the release, after which the surface may be drawn over
        // by another picture.
        byte[] pixels = [.. Pictures.Read((RenderTexture)handle.Texture).Pixels<byte>()];
        handle.Release();
        return pixels;
    }
}

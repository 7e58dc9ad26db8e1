using Vantor.App;
using Vantor.Rendering;
using static Vantor.App.DevicePerformanceTier;

namespace Vantor.Tests.App;

public sealed class DeviceTests : SceneTest
{
    static DeviceFacts Phone(int memoryMb = 8000, int cores = 8, string gpu = "Other") =>
        DeviceFacts.Collect() with { Platform = DeviceFacts.Android, MemoryMb = memoryMb, CpuCount = cores, Gpu = gpu };

    static string Rules(string rule) => $$"""{ "version": 1, "rules": [{ "id": "r", "reason": "hot", {{rule}} }] }""";

    [Theory]
    [InlineData(2048, 8, "Mali-G52 MC2", 5, SuperLow)]
    [InlineData(3300, 4, "Other", 3, Low)]
    [InlineData(3301, 8, "Adreno (TM) 308", 3, Low)]
    [InlineData(0, 0, "Other", 0, Normal)]
    public void APhoneIsJudgedByItsRisks(int memoryMb, int cores, string gpu, int risk, DevicePerformanceTier tier)
    {
        DeviceCapabilityService.Initialize(Phone(memoryMb, cores, gpu));
        Assert.Equal((risk, tier), (DeviceCapabilityService.Current.Risk, DeviceCapabilityService.Tier));
    }

    [Fact]
    public void AWeakDeviceGetsTheLeanProfileWhateverWasStored()
    {
        Preferences.SetInt(GraphicsProfileController.ModeKey, (int)GraphicsMode.Quality);
        Preferences.SetInt(VhsEffect.EnabledKey, 1);
        DeviceCapabilityService.Initialize(Phone(memoryMb: 2000));
        GraphicsProfileController.Initialize();
        Assert.Equal((0.6f, 2, 30, false), (Graphics.RenderScale, Graphics.MipLimit, Application.TargetFrameRate, VhsEffect.IsActive));
        Assert.False(GraphicsProfileController.Current.World.GroundCover);
    }

    [Fact]
    public void TheServersLimitHoldsFromTheNextLaunch()
    {
        DeviceCapabilityService.Initialize(Phone());
        DeviceGraphicsOverrides.CacheForNextLaunch(new Dictionary<string, string> { [DeviceGraphicsOverrides.RemoteKey] = Rules("\"maxFps\": 45") });
        Assert.Equal(60, PerformanceController.EffectiveFrameRate);

        DeviceCapabilityService.Initialize(Phone());
        Assert.Equal((45, "heuristic+cached_remote"), (PerformanceController.EffectiveFrameRate, DeviceCapabilityService.Current.RuleId));
    }

    [Theory]
    [InlineData("\"maxFps\": 60", "Rule attempts to raise")]
    [InlineData("\"maxFps\": 10", "Invalid rule")]
    [InlineData("\"platform\": 5", "Invalid rule")]
    [InlineData("\"maxFps\": \"fast\"", "The JSON value")]
    public void ABadRuleChangesNothing(string rule, string reason)
    {
        DeviceCapabilityResult weak = DeviceCapabilityClassifier.ForTier(SuperLow, "", "", 0);
        Assert.False(DeviceGraphicsOverrides.TryApply(Rules(rule), Phone(), weak, out DeviceCapabilityResult result, out string error));
        Assert.Same(weak, result);
        Assert.StartsWith(reason, error);
    }

    [Theory]
    [InlineData(null, 0.9f)]
    [InlineData(0.73f, 0.75f)]
    [InlineData(0.3f, 0.5f)]
    public void TheRenderScaleIsTheChosenOneOrSuitsTheDevice(float? chosen, float scale)
    {
        GraphicsProfileController.Initialize();
        if (chosen != null) GraphicsProfileController.SetRenderScale(chosen.Value);
        Assert.Equal(scale, Graphics.RenderScale, 0.001f);
    }

    [Fact]
    public void TheTapeFilterChangesThePicture()
    {
        Screen.Size = new Int2(32, 64);
        new Node("Camera").Add(new Camera { isMain = true, background = Color.White });
        VhsEffect.Enabled = true;
        Assert.InRange(Pictures.Capture().At(0f, 0f).G, 80, 220);
        VhsEffect.Enabled = false;
        Assert.Equal(255, Pictures.Capture().At(0f, 0f).G);
    }

    // Else the map's pins would hang beside their roads.
    [Fact]
    public void WhatMarksAPlaceIsWhereTheTapesCurvedGlassShowsIt()
    {
        Screen.Size = new Int2(200, 400);
        Camera camera = new Node("Camera").Add(new Camera { isMain = true });
        new Node("Patch").Add(new Camera { background = Color.White, viewport = new Rect(0.8f, 0.8f, 0.05f, 0.05f), depth = 1 });
        Vector3 place = camera.ViewportToWorld(new Vector3(0.825f, 0.825f, 10f));
        foreach (bool taped in new[] { false, true })
        {
            VhsEffect.Enabled = taped;
            Vector2 pixel = camera.WorldToScreen(place).XY;
            Assert.InRange(Pictures.Capture().At(pixel.X / 200f, pixel.Y / 400f).G, 128, 255);
            Ray sight = camera.ScreenToRay(pixel);
            Assert.Equal(0f, Vector3.Cross(Vector3.Normalize(place - sight.Origin), Vector3.Normalize(sight.Direction)).Length(), 0.001f);
        }
    }

    // Else the edge of what a panel hides would show beside it.
    [Fact]
    public void BehindTheTapesCurvedGlassAPanelHidesOnlyWhatItCovers()
    {
        Screen.Size = new Int2(200, 400);
        Camera camera = new Node("Camera").Add(new Camera { isMain = true });
        var panel = Rect.FromMinMax(0.04f, 0.1f, 0.96f, 0.4f);
        VhsEffect.Enabled = true;
        camera.HiddenPart = panel;
        Rect hidden = camera.HiddenPart.Value;
        foreach (Vector2 corner in new Vector2[] { new(0f, 0f), new(1f, 0f), new(0f, 1f), new(1f, 1f), new(0.5f, 0f), new(0.5f, 1f) })
        {
            Vector2 seen = camera.WorldToScreen(camera.ViewportToWorld(new Vector3(hidden.PointAt(corner), 10f))).XY / (Vector2)Screen.Size;
            Assert.True(panel.Grown(0.001f).Contains(seen), $"{corner}: {seen}");
        }
    }

    [Fact]
    public void EveryVariantOfTheWarmUpStillExists()
    {
        PipelineState[] states = ShaderWarmupSet.Recorded;
        Assert.NotEmpty(states);
        Assert.All(states.Select(state => state.Shader.Split(' ')),
            words => Assert.Empty(words[1..].Except(Assets.Load<Shader>(words[0]).Keywords.Select(keyword => keyword.Name))));
    }

    [Fact]
    public void ARaceStartsWithoutHelpersThatEndTooEarly()
    {
        Pictures.DrawFrame();
        WarmupHelpers.CanStart = true;
        try
        {
            // The copies of a test don't understand what they are asked, and more is written to each than a pipe holds.
            var state = new PipelineState(new string('x', 1000), "", "", "", "");
            WarmupHelpers.Start(Enumerable.Repeat(state, 1000), about: 1000);
        }
        finally
        {
            WarmupHelpers.CanStart = false;
        }
        Assert.All(Warnings, warning => Assert.Contains("No help with it", warning));
    }
}

/*
 * Checks the menu's areas as the player meets them: opened, furnished with cars, looked at through
 * their cameras and left again. An open area puts its reflections, atmosphere and ambience into
 * static state, so leaving it must clear that state or the next area would inherit it. The tests
 * therefore read those statics after Deactivate, after a switch by MenuAreaManager and after an
 * area is destroyed outright.
 */
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Places;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Stores;

namespace Vantor.Tests.Places;

public sealed class MenuAreaTests : StageTest
{
    /// <summary>
    /// The number is how many cars show right after opening. Areas with 0 get theirs only when a
    /// caller puts one in.
    /// </summary>
    [Theory]
    [InlineData("Splash", 1)]
    [InlineData("MainMenu", 1)]
    [InlineData("PreRace", 1)]
    [InlineData("RecordPreRace", 1)]
    [InlineData("TrackSelect", 0)]
    [InlineData("CarSelect", 0)]
    [InlineData("Garage", 0)]
    [InlineData("PaintBooth", 0)]
    [InlineData("CarVisit", 0)]
    [InlineData("Empty", 0)]
    public void AnAreaDrawsWithItsCarsAndLeavesNoLightBehind(string name, int cars)
    {
        var area = Open<MenuArea>(name);
        Texture seen = Pictures.Capture();

        // More than 20 different colours rule out a blank or evenly filled picture.
        Assert.True(seen.Pixels<Color32>().ToArray().Distinct().Count() > 20);
        Assert.Equal(cars, CarsIn(area).Length);
        Assert.All(CarsIn(area), car => Assert.Equal(CarDetailLevel.Race, car.Node.Get<CarDetail>().Level));
        area.Deactivate();
        // Leaving twice must do no more than leaving once.
        area.Deactivate();
        Assert.False(StageReflections.Active);
        Assert.Null(EnvironmentAtmosphereSettings.Active);
        Assert.Empty(Camera.Running);
    }

    /// <summary>
    /// Two rivals are entered for both a battle and a chase, but only the chase shows the second
    /// one. The names stand in alphabetical order because the cars found are sorted before they are
    /// compared.
    /// </summary>
    [Theory]
    [InlineData(StoryRaceMode.TimeTrial, 0, new[] { "Lissa" })]
    [InlineData(StoryRaceMode.Battle, 2, new[] { "Akira", "Lissa" })]
    [InlineData(StoryRaceMode.Chase, 2, new[] { "Akira", "Lissa", "RTI" })]
    public void TheStartLineShowsWhoIsAboutToRace(StoryRaceMode mode, int rivals, string[] shown)
    {
        var opponents = ((string[])["Akira", "RTI"]).Take(rivals).Select(id => new RaceOpponent { Car = Stock(id).Car });
        // The race must be set before the area opens, as the area chooses its cars from it. It is
        // static, so the test clears it at the end.
        StoryRaceContext.Active = new RaceConfig { IsChase = mode == StoryRaceMode.Chase, Mode = mode, Opponents = [.. opponents] };
        var area = Open<PreRaceArea>("PreRace");
        area.Node.FindInChildren<MenuCarStage>().SetCarOverride(Stock("Lissa").Car, null);

        Assert.Equal(shown, CarsIn(area).Select(car => car.AppliedDefinition.Id).Order());
        StoryRaceContext.Clear();
    }

    [Fact]
    public void LeavingForARaceFreesTheAreasAndTheirCars()
    {
        var areas = new Node("Areas").Add<MenuAreaManager>();
        areas.SwitchToArea<GarageArea>();
        areas.SwitchToArea<PaintBoothArea>();
        // The booth counts as part of the garage for the ambience, which therefore goes on after
        // the switch.
        Assert.True(AmbienceController.GarageActive);
        areas.SwitchToArea<MainMenuArea>();
        Assert.Single(DisplayCar.Running);

        areas.StartRoutine(areas.ReclaimInactiveAreasForRace());
        // The reclaiming is a routine and needs frames to get through its steps.
        GameLoop.AdvanceFor(0.1f);
        // The search includes inactive nodes, so a place that is only hidden would be found as
        // well.
        Assert.Empty(Scenes.FindAll<Place>(Search.All));
        Assert.False(StageReflections.Active || DisplayCar.Running.Count > 0);

        // The manager has to be able to build an area anew after its places were freed.
        areas.SwitchToArea<MainMenuArea>();
        Pictures.Capture();
        Assert.Single(CarsIn(areas));

        // A save from the cloud takes the menu down with whatever stands in it.
        areas.SwitchToArea<GarageArea>();
        areas.Node.DestroyNow();
        Assert.False(AmbienceController.GarageActive);
    }

    [Fact]
    public void ASlotKeepsItsLastThreeCars()
    {
        var area = Open<MainMenuArea>("MainMenu");
        var stage = area.Node.Get<MenuCarStage>();
        // The second showing of Akira makes it recent again. When Falcon arrives as the fourth
        // car, RTI is thus the one longest unseen and has to go; counted by first arrival it would
        // have been Akira.
        foreach (string id in (string[])["Akira", "RTI", "Lissa", "Akira", "Falcon"]) stage.SetCarOverride(Stock(id).Car, null);
        GameLoop.Advance();

        Assert.Equal("Falcon", Assert.Single(CarsIn(area)).AppliedDefinition.Id);
        Assert.Equal(["Akira", "Falcon", "Lissa"], CarsIn(area, Search.All).Select(car => car.AppliedDefinition.Id).Order());
    }

    [Fact]
    public void AThemeTintsTheSkyAndLeavesItAgain()
    {
        var backdrop = Open<MainMenuArea>("MainMenu").AreaCamera.Node.Get<MainMenuBackdrop>();
        bool SkyIsRed()
        {
            // The tint needs time to come and go, so half a second passes before the sky is read.
            GameLoop.AdvanceFor(0.5f);
            return Pictures.Capture().At(0.6f, 0.66f) is var sky && sky.R > sky.B;
        }

        backdrop.SetThemeTint(Color.Red);
        Assert.True(SkyIsRed());
        backdrop.ClearThemeTint();
        Assert.False(SkyIsRed());
    }

    [Fact]
    public void TheBoothChangesItsLookUnderCoverAndHonoursALateWish()
    {
        var booth = Open<PaintBoothArea>("PaintBooth");
        var (looks, indoors) = (PaintBoothLookPreview.Active, EnvironmentAtmosphereSettings.Active);
        int walls = booth.Node.FindAllInChildren<Renderer>().Count(renderer => renderer.IsRunning);

        Assert.True(looks.Show(BoothLook.Day));
        // The look must not change at once: at 0.06 seconds the old atmosphere still holds, and by
        // 0.2 seconds the new one is in place.
        GameLoop.AdvanceFor(0.06f);
        Assert.Same(indoors, EnvironmentAtmosphereSettings.Active);
        GameLoop.AdvanceFor(0.14f);
        Assert.Same(looks.LookFor(BoothLook.Day), EnvironmentAtmosphereSettings.Active);
        // Night is asked for right after the change to day, and must not get lost even if that
        // change is still finishing.
        looks.Show(BoothLook.Night);
        GameLoop.AdvanceFor(0.4f);
        Assert.Same(looks.LookFor(BoothLook.Night), EnvironmentAtmosphereSettings.Active);
        // A value outside the enum is refused.
        Assert.False(looks.Show((BoothLook)9));

        booth.Deactivate();
        Assert.False(StageReflections.Active);
        booth.Activate();
        // A booth that is opened again starts with its first look and not with the last one shown,
        // and has as many walls running as before.
        Assert.Same(indoors, EnvironmentAtmosphereSettings.Active);
        Assert.Equal(walls, booth.Node.FindAllInChildren<Renderer>().Count(renderer => renderer.IsRunning));
    }

    [Fact]
    public void AVisitShowsOneCarInOneSetWholeOnTheScreen()
    {
        var visit = Open<CarVisitArea>("CarVisit");
        for (int i = 0; i < 6; i++)
        {
            // Visits 0 and 5 are at the dealer and those between at the marketplace, so the area
            // goes from one kind of set to the other and back.
            var source = i % 5 == 0 ? CarVisitSource.Dealer : CarVisitSource.Marketplace;
            Assert.True(visit.Stage(new CarVisitContext { Source = source, Appearance = Stock(), Stage = new(i, i, 70 * i) }));
            GameLoop.Advance();

            Place set = Assert.Single(visit.Node.FindAllInChildren<Place>(Search.ActiveOnly));
            Assert.Same(set.reflection, StageReflections.Capture().Sky);
            Assert.Same(set.atmosphere, EnvironmentAtmosphereSettings.Active);
            // Hidden cars are searched too, so the car of the last visit must be gone and not just
            // out of sight.
            Node car = Assert.Single(CarsIn(visit, Search.All)).Node;
            // Sizes are shares of the screen. In a high window the car's width is what limits the
            // view, and in a wide one its height is checked instead.
            Assert.InRange(PreviewBoundsUtility.Measure(visit.AreaCamera, car, 0f).Width, 0.7f, 1f);

            // The window is made wide, and high again.
            Screen.Size = new Int2(216, 108);
            GameLoop.Advance();
            Assert.InRange(PreviewBoundsUtility.Measure(visit.AreaCamera, car, 0f).Height, 0.45f, 0.75f);
            Screen.Size = new Int2(108, 216);
        }
        // A visit without a car is refused, and also takes away the car of the visit before.
        Assert.False(visit.Stage(new CarVisitContext()) || visit.HasCar);
    }

    [Fact]
    public void AVisitedCarIsWholeInTheNarrowestWindow()
    {
        var visit = Open<CarVisitArea>("CarVisit");
        Screen.Size = new Int2(108, 252);
        visit.Stage(new CarVisitContext { Source = CarVisitSource.Dealer, Appearance = Stock("2500G") });
        GameLoop.Advance();
        Rect seen = PreviewBoundsUtility.Measure(visit.AreaCamera, Assert.Single(CarsIn(visit)).Node, 0f);
        // Both edges are checked because a width below 1 could still belong to a car that hangs
        // out on one side.
        Assert.True(seen is { XMin: > 0f, XMax: < 1f }, seen.ToString());
    }

    [Theory]
    [InlineData(0.5f, 0.7f)]
    [InlineData(0.35f, 0.2f)]
    public void TheClubsCarTurnsInsideItsCardAndStaysOnItsStand(float x, float y)
    {
        var club = Open<ClubStoreArea>("ClubStore");
        var listing = new UsedCarListing { carId = "Falcon", paintPresetId = "metallic", paintColorId = "pc-5-5" };
        var card = new Node("Card", Canvas.Create("Store").Node).Add<UiRect>();
        (card.Size, card.ScreenPosition) = (new Vector2(700f, 500f), new Vector2(x, y) * Screen.Size);
        club.ShowDailyDeal(listing);
        club.TrackUiSlot(card);
        var car = Assert.Single(CarsIn(club));
        float heading = Turn.Heading(car.Node.Forward);

        GameLoop.AdvanceFor(2f);
        // Showing the same listing again must keep the car and its turn. A fresh start would lose
        // the 7 degrees it has gained in two seconds.
        club.ShowDailyDeal(listing);

        Assert.Equal(7f, Maths.DeltaAngle(heading, Turn.Heading(car.Node.Forward)), 0.2f);
        Assert.Equal(0.44f, PreviewCarStaging.MeasureWheelContactY(car, visibleOnly: true), 0.02f);
        // The stage is drawn by the area's camera and the card by the canvas, so the wheels are
        // projected to the screen before they are compared with the card.
        Assert.All(car.Wheels, wheel =>
            Assert.True(card.Contains(club.AreaCamera.WorldToScreen(wheel.Anchor.Position).XY), club.DescribeStage()));
    }
}

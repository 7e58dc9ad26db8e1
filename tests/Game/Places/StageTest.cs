/*
 * Sets up a small portrait screen and the global lighting in its constructor, so both stand before
 * a derived test's body runs, and lends such tests helpers that open a menu area, find the cars in
 * it and measure them.
 */
using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Tests.Places;

/// <summary>A small screen under the game's lighting, with the real areas and cars at hand.</summary>
public abstract class StageTest : SceneTest
{
    protected StageTest()
    {
        Screen.Size = new Int2(108, 216);
        LightingGlobals.Install();
    }

    protected static CarPreviewRequest Stock(string id = "Citizen") => CarPreviewRequest.ForStockCar(ContentRegistry.GetCarById(id));

    protected static T Open<T>(string name) where T : MenuArea
    {
        var area = Assets.Load<Template>("UI/Menu/Areas/Area_" + name).Instantiate<T>();
        area.Activate();
        return area;
    }

    /// <summary>
    /// Inactive cars are left out unless the caller passes another search.
    /// </summary>
    protected static CarController_V2[] CarsIn(Component area, Search search = Search.ActiveOnly) =>
        [.. area.Node.FindAllInChildren<CarController_V2>(search)];

    protected static Bounds BoxOf(Component car) => PreviewBoundsUtility.VisibleBounds(car.Node).Value;
}

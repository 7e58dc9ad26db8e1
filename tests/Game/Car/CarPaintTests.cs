using Vantor.Car.Look;
using Vantor.Rendering;
using Vantor.Vehicle;
using static Vantor.Car.Look.CarVisualCustomizationApplicator;

namespace Vantor.Tests.Car;

public class CarPaintTests : SceneTest
{
    static readonly PaintPreset Gloss = PaintPresetCatalog.All.First(preset => preset.Type == AnimeCarPaintType.Gloss);
    static readonly PaintPreset Matte = PaintPresetCatalog.All.First(preset => preset.Type == AnimeCarPaintType.Matte);
    static readonly PaintColor Other = PaintColorCatalog.Resolve(Matte.Id, "");

    static CarController_V2 Spawn(string id) => Assets.Load<Template>("CarModels/" + id).Instantiate<CarController_V2>();

    static Material MaterialOf(CarController_V2 car, string node) => car.Node.FindDescendant(node).Get<Renderer>().Material;

    static Vector4 Slot(Material paint, PaintElement element) => paint.Properties.GetVectors("_ElementColor")[(int)element];

    [Fact]
    public void PaintReachesOneCarAndItsSpoilerTakesItsOwnElement()
    {
        var (painted, untouched) = (Spawn("GT4R"), Spawn("GT4R"));
        painted.Node.Name = "Spoiler lover";
        ApplyPaint(painted, Gloss, Color.Green, PaintElementSet.None.With(PaintElement.Spoiler, Matte, Other));

        Assert.Equal(Color.Green, MaterialOf(painted, "Shell").Properties.GetColor("_BaseColor"));
        Assert.Equal(Other.Color, MaterialOf(painted, SpoilerVisualApplicator.StockName).Properties.GetColor("_BaseColor"));
        Assert.True(MaterialOf(painted, SpoilerVisualApplicator.StockName).IsKeywordOn("_PAINTTYPE_MATTE"));
        Assert.NotEqual(Color.Green, MaterialOf(untouched, "Shell").Properties.GetColor("_BaseColor"));
    }

    [Fact]
    public void StockPanelsShowUntilTheyArePaintedOrToldToFollowTheBody()
    {
        var car = Spawn("Pacifico");
        ApplyPaint(car, Gloss, Color.Red);
        var paint = MaterialOf(car, "Shell");
        Assert.Equal(1, paint.Properties.GetFloat("_PaintElements"));
        Assert.Equal((2, 0), (Slot(paint, PaintElement.Sill).W, Slot(paint, PaintElement.Roof).W));

        ApplyPaint(car, Gloss, Color.Red, PaintElementSet.None.WithBodyColour(PaintElement.Sill).With(PaintElement.Roof, Matte, Other));
        Assert.Equal(Vector4.Zero, Slot(paint, PaintElement.Sill));
        Assert.Equal(Other.Color.WithAlpha(1), (Color)Slot(paint, PaintElement.Roof));
        Assert.True(paint.IsKeywordOn("_PAINT_MIXED"));

        ApplyPaint(car, Gloss, Color.Red);
        Assert.False(paint.IsKeywordOn("_PAINT_MIXED"));
    }

    [Fact]
    public void RimsShareOneCopyThatKeepsItsLipAndDiesWithTheCar()
    {
        var car = Spawn("Citizen");
        var stock = MaterialOf(car, "Rim");
        ApplyRimFinish(car.Node, Gloss, Color.Red, Color.Blue, Matte);
        ApplyRimFinish(car.Node, Matte, Color.Green, RimLip.Factory);

        var materials = car.Node.FindAllInChildren<Renderer>().Select(renderer => renderer.Material);
        var rim = Assert.Single(materials.Where(IsRimMaterial).Distinct());
        Assert.Same(rim, MaterialOf(car, "DistantTire"));
        Assert.Equal([rim], car.Node.Get<RimInstanceOwner>().clones);
        Assert.Equal((Color.Green, Color.Blue), (rim.Properties.GetColor("_BaseColor"), rim.Properties.GetColor("_AccentColor")));
        Assert.Equal((float)AnimeCarPaintType.Matte, rim.Properties.GetVector("_RimFinishA").X);
        Assert.NotEqual(Color.Green, stock.Properties.GetColor("_BaseColor"));

        car.Node.Destroy();
        GameLoop.Advance();
        GameLoop.Advance();
        Assert.False(rim.IsAlive());
    }
}

using Vantor.Car.Generator;
using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>What the cars alone add to a night frame, and how long one takes to generate.</summary>
public sealed class CarsBench : IBench
{
    static readonly string[] Field = ["Citizen", "GT4R", "Falcon", "Akira", "RTI", "Lissa", "TR86", "TRI-7"];

    public string Name => "cars";

    public void Run(Arguments arguments)
    {
        Screen.Size = new Int2(540, 1080);
        LightingGlobals.Install();
        Assets.Load<EnvironmentAtmosphereSettings>("Environment/Atmospheres/NightClear").Apply();
        new Node("Camera") { LocalPosition = new(0, 2.4f, -6.5f), LocalRotation = Turn.AboutRight(10) }.Add(new Camera { fieldOfView = 70 });

        double empty = FrameTime();
        Place(0, CarDetailLevel.Race);
        Bench.Report("cars: the player's car in a frame", FrameTime() - empty, "ms");
        for (int i = 1; i < Field.Length; i++) Place(i, i <= 2 ? CarDetailLevel.Middle : CarDetailLevel.Far);
        Bench.Report("cars: eight cars in a frame", FrameTime() - empty, "ms");

        string text = File.ReadAllText(Path.Combine(Folders.Content, "CarModels", "Citizen.car"));
        Bench.Report("cars: generating one, all versions", Bench.Milliseconds(() => CarAssembler.Build("Citizen", text)), "ms");
    }

    static double FrameTime() => Bench.Measure(150, () => Pictures.DrawFrame()).Median;

    static void Place(int place, CarDetailLevel level)
    {
        var car = CarSubject.Park(Assets.Load<Template>("CarModels/" + Field[place]), level);
        car.LocalPosition = new Vector3(place == 0 ? 0 : place % 2 * 4 - 2, 0, place * 6);
    }
}

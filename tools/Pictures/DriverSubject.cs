using Vantor.AI;
using Vantor.Car.Preview;

namespace Vantor.Tools;

/// <summary>
/// The cars of all drivers of the story, or of one, as they come to a race; or those of locals of a tier from 1 to 10. Options: --time.
/// </summary>
public sealed class DriverSubject : IPictureSubject
{
    const string Tier = "tier";
    const int TierCount = 10, LocalsShown = 12;

    public string Name => "driver";
    public string Example => "all, Vurov, tier10";
    public Int2 Size => new(640, 360);

    public Texture Draw(string what, Arguments arguments)
    {
        BotDriverDefinition[] drivers = what == "all" ? [.. Assets.PathsIn("BotDrivers").Select(Path.GetFileName).Select(Named)]
            : what.StartsWith(Tier) ? Locals(int.Parse(what[Tier.Length..]))
            : [Named(what)];
        var time = arguments.Get("time", TrackTimeOfDay.Day);
        CarSubject.LightAs(time);
        CarSubject.AddBackdrop(new Bounds(Vector3.Zero, new Vector3(1.2f, 1, 3f)));
        var camera = new Node("Camera").Add(new Camera { isMain = true });
        return Pictures.Sheet([.. drivers.SelectMany(driver => Photograph(driver, camera, time))], columns: Math.Min(4, 2 * drivers.Length));
    }

    static BotDriverDefinition Named(string id) =>
        Assets.Load<BotDriverDefinition>("BotDrivers/" + id) ?? throw new UsageException($"There is no driver \"{id}\".");

    static BotDriverDefinition[] Locals(int tier) => [.. Enumerable.Range(1, LocalsShown).Select(seed =>
    {
        var driver = new BotDriverDefinition();
        driver.ConfigureGeneratedRuntime(RivalGenerator.CreateFromSeed(seed, RivalGenerator.CareerDifficulty01(tier, TierCount)));
        return driver;
    })];

    static IEnumerable<Texture> Photograph(BotDriverDefinition driver, Camera camera, TrackTimeOfDay time)
    {
        var car = PreviewCarStaging.Spawn(driver.PreferredCar, null);
        BotCarDress.ApplyAuthoredLook(car, driver, driver.PreferredCar);
        PreviewCarStaging.InitializePhotoLights(car, time != TrackTimeOfDay.Day, 1);
        foreach (float round in (float[])[35, -145])
        {
            var aim = Turn.Euler(11, 180 + round, 0);
            camera.Node.SetPose(new Vector3(0, .5f, 0) - aim.Forward * 8, aim);
            camera.fieldOfView = 19;
            yield return Pictures.Capture();
        }
        car.Node.DestroyNow();
        GameLoop.Advance();
    }
}

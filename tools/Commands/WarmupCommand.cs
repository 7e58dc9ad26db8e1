using System.Text.Json;
using Vantor.AI;
using Vantor.Car.Preview;
using Vantor.Data;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>
/// Records the shader variants that the title's warm-up compiles: those of the garage and of the first drive, in which a rival's car
/// with stickers and body work comes into view.
/// </summary>
public sealed class WarmupCommand : ICommand
{
    public string Name => "warmup";
    public string Usage => "";

    public int Run(Arguments arguments)
    {
        if (!ContentCommand.BuildStale()) return 1;
        new AreaSubject().Draw("Garage", arguments);
        GameLoop.Reset();
        new DriveSubject().Draw("vuzezad-s1+20s", new Arguments("--time", "sunset", "--drift", "--nitro", "--wall", "--rivals", "1"));
        ShowRival("Vurov");

        string[] variants = [.. Graphics.CompiledVariants.Select(words => string.Join(' ', words)).Order(StringComparer.Ordinal)];
        File.WriteAllText(Path.Combine(Folders.Content, ShaderWarmupSet.Path + ".json"),
            JsonSerializer.Serialize(new { variants }, new JsonSerializerOptions { WriteIndented = true }) + "\n");
        Console.WriteLine($"{variants.Length} variants");
        return 0;
    }

    static void ShowRival(string id)
    {
        var driver = Assets.Load<BotDriverDefinition>("BotDrivers/" + id);
        var car = PreviewCarStaging.Spawn(driver.PreferredCar, null);
        BotCarDress.ApplyAuthoredLook(car, driver, driver.PreferredCar);
        Node eye = Camera.Main.Node;
        car.Node.SetPose(eye.Position + eye.Forward * 9, eye.Rotation);
        Pictures.Capture();
    }
}

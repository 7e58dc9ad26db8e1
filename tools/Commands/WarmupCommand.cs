using System.Text.Json;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>Records the shader variants that the title's warm-up compiles: those of the garage and of the first drive.</summary>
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

        string[] variants = [.. Graphics.CompiledVariants.Select(words => string.Join(' ', words)).Order(StringComparer.Ordinal)];
        File.WriteAllText(Path.Combine(Folders.Content, ShaderWarmupSet.Path + ".json"),
            JsonSerializer.Serialize(new { variants }, new JsonSerializerOptions { WriteIndented = true }) + "\n");
        Console.WriteLine($"{variants.Length} variants");
        return 0;
    }
}

using System.Runtime.InteropServices;

namespace Vantor.App;

/// <summary>What is known of the machine. A figure that it does not tell is 0.</summary>
public readonly record struct DeviceFacts
{
    public const int Mac = 1, Windows = 2, Ios = 8, Android = 11, Linux = 13;

    public int Platform { get; init; }
    public string Model { get; init; }
    public string OperatingSystem { get; init; }
    public string Gpu { get; init; }
    public string Api { get; init; }
    public string ApiVersion { get; init; }
    public int MemoryMb { get; init; }
    public int CpuCount { get; init; }
    public int ShaderLevel { get; init; }
    public int MaxTextureSize { get; init; }
    public bool RenderTextures { get; init; }
    public bool? AndroidLowRam { get; init; }

    public bool IsPhone => Platform is Android or Ios;

    // The window does not open without OpenGL 4.1, which promises all of the graphics figures.
    public static DeviceFacts Collect() => new()
    {
        Platform = System.OperatingSystem.IsWindows() ? Windows : System.OperatingSystem.IsMacOS() ? Mac : Linux,
        Model = RuntimeInformation.RuntimeIdentifier,
        OperatingSystem = RuntimeInformation.OSDescription,
        Gpu = Graphics.DeviceName,
        Api = "OpenGLCore",
        ApiVersion = "4.1",
        MemoryMb = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20),
        CpuCount = System.Environment.ProcessorCount,
        ShaderLevel = 41,
        MaxTextureSize = 16384,
        RenderTextures = true,
    };
}

using System.Diagnostics;

namespace Vantor.Tools;

/// <summary>Makes the folder that players get: the game with its runtime, its content and the private server. It starts with a double click.</summary>
public sealed class PackageCommand : ICommand
{
    // What the programs themselves ask for.
    const string OldestMacOS = "12.0";

    static readonly string[] systems = ["linux-x64", "win-x64", "osx-arm64"];

    public string Name => "package";
    public string Purpose => "Makes the folder that players get, which needs no SDK.";
    public string Usage => $"{string.Join('|', systems)} [--to FOLDER]";

    public int Run(Arguments arguments)
    {
        if (arguments.Words is not [var system] || !systems.Contains(system)) throw new UsageException($"./tool package {Usage}");
        if (!ContentCommand.BuildStale()) return 1;

        string package = Path.Combine(Path.GetFullPath(arguments.Get("to", Path.Combine(Folders.Root, "artifacts", "packages"))), $"Vantor-{system}");
        if (Directory.Exists(package)) Directory.Delete(package, recursive: true);
        byte[] icon = AppIcon.Png();
        var (program, data) = system.StartsWith("osx") ? MacBundle(package) : (package, package);
        string windowsIcon = Path.Combine(Folders.Persistent, "Vantor.ico");
        File.WriteAllBytes(windowsIcon, AppIcon.Ico());

        string[] game = system.StartsWith("win") ? [$"-p:ApplicationIcon={Escaped(windowsIcon)}"] : [];
        if (!Publish("desktop", system, program, game) || !Publish("server", system, Path.Combine(program, "server"), "-p:UseAppHost=true"))
            return 1;

        Copy(Folders.Content, Path.Combine(data, "content"));
        Copy(Folders.Built, Path.Combine(data, "built"));
        Licences.Write(data, PublishingFolder(system));
        if (system.StartsWith("linux")) File.WriteAllBytes(Path.Combine(package, "Vantor.png"), icon);
        Console.WriteLine($"{package} ({Files(package).Sum(file => file.Length) >> 20} MB)");
        return 0;
    }

    static string PublishingFolder(string system) => Path.Combine(Folders.Root, "artifacts", "packaging", system);

    /// <summary>As a property's value, which a comma or a quote would end.</summary>
    static string Escaped(string path) => path.Replace(",", "%2C").Replace("'", "%27");

    static bool Publish(string project, string system, string folder, params string[] settings)
    {
        Console.WriteLine($"Building {project} for {system}");
        string[] line =
        [
            "publish", Path.Combine(Folders.Root, project), "-r", system, "--self-contained", "-v", "quiet", "-o", Escaped(folder),
            "-p:PublishReadyToRun=true", "-p:PublishSingleFile=true", "-p:DebugType=none",
            // Wine can load the runtime out of a single file only if it is packed.
            $"-p:EnableCompressionInSingleFile={system.StartsWith("win")}",
            $"-p:ArtifactsPath={Escaped(PublishingFolder(system))}", .. settings,
        ];
        using Process publishing = Process.Start("dotnet", line);
        publishing.WaitForExit();
        foreach (string symbols in Directory.GetFiles(folder, "*.pdb")) File.Delete(symbols);
        return publishing.ExitCode == 0;
    }

    /// <summary>What macOS shows as one program. Only what runs may lie beside the program, or the whole could never be signed.</summary>
    static (string Program, string Data) MacBundle(string package)
    {
        string contents = Path.Combine(package, "Vantor.app", "Contents"), resources = Path.Combine(contents, "Resources");
        Directory.CreateDirectory(resources);
        File.WriteAllBytes(Path.Combine(resources, "Vantor.icns"), AppIcon.Icns());
        string version = typeof(PackageCommand).Assembly.GetName().Version!.ToString(3);
        File.WriteAllText(Path.Combine(contents, "Info.plist"), $"""
            <?xml version="1.0" encoding="UTF-8"?>
            <!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
            <plist version="1.0"><dict>
              <key>CFBundleInfoDictionaryVersion</key><string>6.0</string>
              <key>CFBundleDevelopmentRegion</key><string>en</string>
              <key>CFBundleName</key><string>Vantor</string>
              <key>CFBundleIdentifier</key><string>game.vantor</string>
              <key>CFBundleExecutable</key><string>Vantor</string>
              <key>CFBundleIconFile</key><string>Vantor</string>
              <key>CFBundlePackageType</key><string>APPL</string>
              <key>CFBundleShortVersionString</key><string>{version}</string>
              <key>CFBundleVersion</key><string>{version}</string>
              <key>LSApplicationCategoryType</key><string>public.app-category.racing-games</string>
              <key>LSMinimumSystemVersion</key><string>{OldestMacOS}</string>
              <key>NSHighResolutionCapable</key><true/>
            </dict></plist>

            """);
        return (Path.Combine(contents, "MacOS"), resources);
    }

    // Dotted names are the builder's notes, which no game reads.
    static void Copy(string from, string to)
    {
        List<string> copied = [];
        foreach (FileInfo file in Files(from))
        {
            string relative = Path.GetRelativePath(from, file.FullName);
            if (relative.Split(Path.DirectorySeparatorChar).Any(part => part.StartsWith('.'))) continue;
            string target = Path.Combine(to, relative);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            file.CopyTo(target);
            copied.Add(relative.Replace('\\', '/'));
        }
        File.WriteAllLines(Path.Combine(to, Assets.ListOfFiles), copied);
    }

    static IEnumerable<FileInfo> Files(string folder) => new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories);
}

using System.Diagnostics;

namespace Vantor.Tools;

/// <summary>Makes the folder that players get: the game with its runtime, its content and the private server. It starts with a double click.</summary>
public sealed class PackageCommand : ICommand
{
    static readonly string[] systems = ["linux-x64", "win-x64", "osx-arm64"];

    public string Name => "package";
    public string Usage => $"{string.Join('|', systems)} [--to FOLDER]";

    public int Run(Arguments arguments)
    {
        if (arguments.Words is not [var system] || !systems.Contains(system)) throw new UsageException($"./tool package {Usage}");
        if (!ContentCommand.BuildStale()) return 1;

        string package = Path.Combine(Path.GetFullPath(arguments.Get("to", Path.Combine(Folders.Root, "artifacts", "packages"))), $"Vantor-{system}");
        if (Directory.Exists(package)) Directory.Delete(package, recursive: true);
        byte[] icon = AppIcon.Png();
        string program = system.StartsWith("osx") ? MacBundle(package, icon) : package;
        string windowsIcon = Path.Combine(Folders.Persistent, "Vantor.ico");
        File.WriteAllBytes(windowsIcon, AppIcon.Ico(icon));

        string[] game = system.StartsWith("win") ? [$"-p:ApplicationIcon={windowsIcon}"] : [];
        if (!Publish("desktop", system, program, game) || !Publish("server", system, Path.Combine(program, "server"), "-p:UseAppHost=true"))
            return 1;

        Copy(Folders.Content, Path.Combine(program, "content"));
        Copy(Folders.Built, Path.Combine(program, "built"));
        File.Copy(Path.Combine(Folders.Content, "Legal", "ThirdPartyNotices.txt"), Path.Combine(package, "Licences.txt"));
        if (system.StartsWith("linux")) File.WriteAllBytes(Path.Combine(package, "Vantor.png"), icon);
        Console.WriteLine($"{package} ({Files(package).Sum(file => file.Length) >> 20} MB)");
        return 0;
    }

    static bool Publish(string project, string system, string folder, params string[] settings)
    {
        Console.WriteLine($"Building {project} for {system}");
        string[] line =
        [
            "publish", Path.Combine(Folders.Root, project), "-r", system, "--self-contained", "-v", "quiet", "-o", folder,
            // Wine cannot load the runtime out of a single file.
            "-p:PublishReadyToRun=true", $"-p:PublishSingleFile={!system.StartsWith("win")}", "-p:DebugType=none",
            $"-p:ArtifactsPath={Path.Combine(Folders.Root, "artifacts", "packaging", system)}", .. settings,
        ];
        using Process publishing = Process.Start("dotnet", line);
        publishing.WaitForExit();
        foreach (string symbols in Directory.GetFiles(folder, "*.pdb")) File.Delete(symbols);
        return publishing.ExitCode == 0;
    }

    /// <summary>What macOS shows as one program; gives the folder for its files.</summary>
    static string MacBundle(string package, byte[] icon)
    {
        string contents = Path.Combine(package, "Vantor.app", "Contents");
        Directory.CreateDirectory(Path.Combine(contents, "Resources"));
        File.WriteAllBytes(Path.Combine(contents, "Resources", "Vantor.icns"), AppIcon.Icns(icon));
        string version = typeof(PackageCommand).Assembly.GetName().Version!.ToString(3);
        File.WriteAllText(Path.Combine(contents, "Info.plist"), $"""
            <?xml version="1.0" encoding="UTF-8"?>
            <plist version="1.0"><dict>
              <key>CFBundleName</key><string>Vantor</string>
              <key>CFBundleIdentifier</key><string>game.vantor</string>
              <key>CFBundleExecutable</key><string>Vantor</string>
              <key>CFBundleIconFile</key><string>Vantor</string>
              <key>CFBundlePackageType</key><string>APPL</string>
              <key>CFBundleShortVersionString</key><string>{version}</string>
              <key>NSHighResolutionCapable</key><true/>
            </dict></plist>

            """);
        return Path.Combine(contents, "MacOS");
    }

    // Dotted names are the builder's notes, which no game reads.
    static void Copy(string from, string to)
    {
        foreach (FileInfo file in Files(from))
        {
            string relative = Path.GetRelativePath(from, file.FullName);
            if (relative.Split(Path.DirectorySeparatorChar).Any(part => part.StartsWith('.'))) continue;
            string target = Path.Combine(to, relative);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            file.CopyTo(target);
        }
    }

    static IEnumerable<FileInfo> Files(string folder) => new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories);
}

namespace Vantor.Engine;

/// <summary>Where things lie on the disk.</summary>
public static class Folders
{
    /// <summary>The nearest folder above the program that holds "content", or the resources of a macOS bundle.</summary>
    public static string Root { get; } = FindRoot();

    /// <summary>Authored text.</summary>
    public static string Content => Path.Combine(Root, "content");

    /// <summary>What the content builder makes of it.</summary>
    public static string Built => Path.Combine(Root, "built");

    /// <summary>The player's saves and settings. It exists once it has been asked for.</summary>
    public static string Persistent
    {
        get => field ??= Directory.CreateDirectory(UsualPersistent).FullName;
        set
        {
            field = Directory.CreateDirectory(value).FullName;
            Preferences.Unload();
        }
    }

    internal static string UsualPersistent => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Vantor");

    static string FindRoot()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            foreach (string place in new[] { folder.FullName, Path.Combine(folder.FullName, "Resources") })
                if (Directory.Exists(Path.Combine(place, "content"))) return place;
        }
        return AppContext.BaseDirectory;
    }
}

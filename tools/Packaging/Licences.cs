using System.Text.Json;
using Vantor.UI.FrontEnd;

namespace Vantor.Tools;

/// <summary>What the makers of the game's libraries ask to be passed on with it.</summary>
public static class Licences
{
    static readonly string[] Notices = ["LICENSE", "THIRD-PARTY-NOTICES"];

    /// <summary>The game's own list as plain text, and beside it each text that a library brings.</summary>
    /// <param name="publishing">Where the package's programs were built.</param>
    public static void Write(string package, string publishing)
    {
        string list = File.ReadAllText(Path.Combine(Folders.Content, "Legal", "ThirdPartyNotices.txt")).Replace("<b>", "").Replace("</b>", "");
        var pages = MainMenuScreenView.SplitNotices(list).Select(page => $"{page.Title.ToUpperInvariant()}\n\n{page.Body}\n");
        File.WriteAllText(Path.Combine(package, "Licences.txt"), string.Join("\n\n", pages));

        string folder = Directory.CreateDirectory(Path.Combine(package, "Licences")).FullName;
        var texts = from library in Directory.GetFiles(publishing, "project.assets.json", SearchOption.AllDirectories).SelectMany(LibrariesOf).Distinct()
                    from file in Directory.GetFiles(library)
                    let name = Path.GetFileNameWithoutExtension(file).ToUpperInvariant()
                    where Notices.Contains(name)
                    select (File: file, Name: $"{Directory.GetParent(library).Name} {name}.txt");
        foreach (var text in texts.DistinctBy(text => File.ReadAllText(text.File))) File.Copy(text.File, Path.Combine(folder, text.Name));
    }

    /// <summary>The folders of the packages that a project was built with, and of the runtime that goes with it.</summary>
    static string[] LibrariesOf(string assetsFile)
    {
        using var assets = JsonDocument.Parse(File.ReadAllText(assetsFile));
        string store = assets.RootElement.GetProperty("packageFolders").EnumerateObject().First().Name;
        var packages = from library in assets.RootElement.GetProperty("libraries").EnumerateObject()
                       where library.Value.GetProperty("type").ValueEquals("package")
                       select library.Value.GetProperty("path").GetString();
        var runtimes = from framework in assets.RootElement.GetProperty("project").GetProperty("frameworks").EnumerateObject()
                       from download in framework.Value.GetProperty("downloadDependencies").EnumerateArray()
                       let name = download.GetProperty("name").GetString()
                       where name.Contains(".App.Runtime.")
                       select $"{name.ToLowerInvariant()}/{download.GetProperty("version").GetString().Split('[', ',')[1]}";
        return [.. packages.Concat(runtimes).Select(path => Path.Combine(store, path))];
    }
}

using System.Text.Json;
using System.Xml.Linq;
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
        void Add(string library, string text) => File.WriteAllText(Path.Combine(folder, $"{library}.txt"), text);
        Add("Inter", $"Copyright 2016 The Inter Project Authors\n\n{WordsOf("OFL-1.1")}");
        HashSet<string> known = [];
        foreach (string library in Directory.GetFiles(publishing, "project.assets.json", SearchOption.AllDirectories).SelectMany(LibrariesOf).Distinct())
        {
            string name = Directory.GetParent(library).Name;
            string[] brought = [.. Directory.GetFiles(library).Where(file => Notices.Contains(Path.GetFileNameWithoutExtension(file).ToUpperInvariant()))];
            if (brought.Length == 0) Add(name, NamedBy(library));
            foreach (string file in brought)
                if (File.ReadAllText(file) is var text && known.Add(text)) Add($"{name} {Path.GetFileNameWithoutExtension(file)}", text);
        }
    }

    /// <summary>The licence of a library that does not bring its words.</summary>
    static string NamedBy(string library)
    {
        var facts = XDocument.Load(Directory.GetFiles(library, "*.nuspec")[0]).Descendants().ToLookup(fact => fact.Name.LocalName, fact => fact.Value);
        string holder = facts["copyright"].FirstOrDefault() ?? $"Copyright {facts["authors"].First()}";
        return string.Join("\n\n", facts["license"].SelectMany(names => names.Split(" OR ")).Select(WordsOf).Prepend(holder));
    }

    /// <summary>Without the lines that stand for its holder.</summary>
    static string WordsOf(string licence)
    {
        string home = System.Environment.GetFolderPath(System.Environment.SpecialFolder.UserProfile);
        using var document = JsonDocument.Parse(File.ReadAllText(Path.Combine(home, ".cache", "vantor", "licences", $"{licence}.json")));
        string text = document.RootElement.GetProperty("licenseText").GetString();
        return string.Join('\n', text.Split('\n').Where(line => !line.StartsWith("Copyright (c) <") && !line.StartsWith("Portions Copyright")));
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

namespace Vantor.Tools;

/// <summary>The other git worktrees of this checkout's repository.</summary>
public static class Worktrees
{
    const string Pointer = "gitdir: ";

    public static string[] BuiltFolders => [.. Roots().Where(root => root != Folders.Root).Select(root => Path.Combine(root, "built"))];

    static IEnumerable<string> Roots()
    {
        // In a linked worktree ".git" is a file that names its folder below "worktrees" in the main one's.
        string git = Path.Combine(Folders.Root, ".git");
        if (File.Exists(git)) git = Path.GetFullPath(Path.Combine(Folders.Root, File.ReadAllText(git).Replace(Pointer, "").Trim(), "..", ".."));
        string linked = Path.Combine(git, "worktrees");
        if (!Directory.Exists(linked)) return [];
        return Directory.GetDirectories(linked).Select(folder => Path.Combine(folder, "gitdir")).Where(File.Exists)
            .Select(file => File.ReadAllText(file).Trim()).Append(git).Select(Path.GetDirectoryName);
    }
}

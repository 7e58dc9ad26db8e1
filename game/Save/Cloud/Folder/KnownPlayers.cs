namespace Vantor.Save;

/// <summary>
/// The players of this computer. Each stays that player, online too, when their folder is gone or another is chosen.
/// </summary>
static class KnownPlayers
{
    const string Ending = ".json";

    static string Folder => Path.Combine(Folders.Persistent, "Cloud");

    public static void Keep(CloudFolder.Owner player)
    {
        string path = Path.Combine(Folder, player.id + Ending);
        if (File.Exists(path)) return;
        Directory.CreateDirectory(Folder);
        CloudFolder.WriteOwner(path, player);
    }

    public static CloudFolder.Owner? Find(string player) => CloudFolder.ReadOwner(Folder, player + Ending);

    public static string? OfAccount(string account) => !Directory.Exists(Folder)
        ? null
        : Directory.GetFiles(Folder, "*" + Ending).Select(Path.GetFileNameWithoutExtension)
            .FirstOrDefault(player => GooglePlayCloudSaveProvider.AccountOf(player) == account);
}

namespace Vantor.Race;

/// <summary>Says where local files live. The game has no separate test session, so they are always the player's own.</summary>
public static class ExplorerTestSession
{
    public static bool Active => false;
    public static bool OnlineDisabled => false;

    /// <summary>The ghosts of the first account lie beside its save's folder, and those of any other within its own.</summary>
    public static string LocalDirectory => SaveCoordinator.Current.Directory is var save && SaveCoordinator.RootOf(save) == save
        ? Folders.Persistent
        : save;
}

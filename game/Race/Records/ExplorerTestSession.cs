namespace Vantor.Race;

/// <summary>Says where local files live. The game has no separate test session, so they are always the player's own.</summary>
public static class ExplorerTestSession
{
    public static bool Active => false;
    public static bool OnlineDisabled => false;
    public static string LocalDirectory => Folders.Persistent;
}

namespace Vantor.Story;

/// <summary>The story's door to its section of the save. Read <see cref="Data"/> afresh each time: the tree can be replaced.</summary>
public static class StorySave
{
    public static event Action Changed;

    public static StorySaveData Data => SaveCoordinator.Data.story;
    public static bool HasProfile => Data.initialized;

    public static void Save()
    {
        SaveCoordinator.RequestCommit(SaveReason.Story);
        Changed?.Invoke();
    }

    /// <summary>Ends the story profile. The other sections of the save stay as they are.</summary>
    public static void ResetProfile()
    {
        SaveCoordinator.Data.story = new();
        Save();
    }

    public static void NotifyReplaced() => Changed?.Invoke();

    public static void NotifyReplacedFromTools() => NotifyReplaced();
}

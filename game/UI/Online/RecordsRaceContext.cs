namespace Vantor.UI.Online;

/// <summary>Says that the coming run was started from the record boards.</summary>
public static class RecordsRaceContext
{
    public static bool Active { get; set; }

    public static void Clear() => Active = false;
}

namespace Vantor.Economy;

/// <summary>The ids of rewards that have been paid, so that one which is claimed again pays nothing.</summary>
internal static class GrantHistory
{
    public const int Capacity = 512;

    /// <summary>False for a blank id and for one that is on the list already.</summary>
    public static bool TryRecord(List<string> paid, string? id)
    {
        if (string.IsNullOrWhiteSpace(id) || paid.Contains(id)) return false;
        paid.Add(id);
        if (paid.Count > Capacity) paid.RemoveRange(0, paid.Count - Capacity);
        return true;
    }
}

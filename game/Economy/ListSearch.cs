namespace Vantor.Economy;

/// <summary>Searches that screens may run in every frame: what is wanted goes in as a value, so that no closure is made.</summary>
internal static class ListSearch
{
    public static T? FirstWhere<T, TWanted>(this IReadOnlyList<T> list, TWanted wanted, Func<T, TWanted, bool> matches) where T : class
    {
        for (int index = 0; index < list.Count; index++)
        {
            if (list[index] is { } entry && matches(entry, wanted)) return entry;
        }
        return null;
    }

    public static int CountWhere<T, TWanted>(this IReadOnlyList<T> list, TWanted wanted, Func<T, TWanted, bool> matches) where T : class
    {
        int count = 0;
        for (int index = 0; index < list.Count; index++)
        {
            if (list[index] is { } entry && matches(entry, wanted)) count++;
        }
        return count;
    }

    /// <summary>Takes an id off a list that holds it, else adds it. True when it is on the list afterwards.</summary>
    public static bool Toggle(this List<string> ids, string id)
    {
        if (ids.Remove(id)) return false;
        ids.Add(id);
        return true;
    }
}

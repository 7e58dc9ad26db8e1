namespace Vantor.Bakery.Levels;

/// <summary>Every kind of roadside object; shared by all levels.</summary>
public sealed class PlacementCatalog : Asset
{
    public List<PlacementKind> kinds = [];
    public Material glow;    // draws the kinds' glow cards, and only under headlights

    Dictionary<string, int> index;

    /// <summary>The position of a kind in <see cref="kinds"/>, or -1; of two kinds with one id the later counts.</summary>
    public int IndexOf(string id)
    {
        if (string.IsNullOrEmpty(id)) return -1;

        // Levels bake side by side, so a finished index is swapped in and never filled in place.
        var known = index;
        if (known == null || known.Count != kinds.Count) index = known = MakeIndex();
        return known.GetValueOrDefault(id, -1);
    }

    public PlacementKind Find(string id) => IndexOf(id) is >= 0 and int found ? kinds[found] : null;

    /// <summary>To be called after <see cref="kinds"/> was edited.</summary>
    public void Changed() => index = null;

    Dictionary<string, int> MakeIndex()
    {
        var made = new Dictionary<string, int>(kinds.Count, StringComparer.Ordinal);
        for (int i = 0; i < kinds.Count; i++)
        {
            if (!string.IsNullOrEmpty(kinds[i]?.id)) made[kinds[i].id] = i;
        }
        return made;
    }
}

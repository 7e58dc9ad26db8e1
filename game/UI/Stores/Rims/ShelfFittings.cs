namespace Vantor.UI.Stores;

/// <summary>What the shelves for rims and those for other goods have in common.</summary>
static class ShelfFittings
{
    /// <summary>The points next to a shelf that are called by a name and a number from 0.</summary>
    public static List<Node> SlotsBeside(Node shelf, string name)
    {
        var slots = new List<Node>();
        while (shelf.Parent?.FindDescendant(name + slots.Count) is { } slot) slots.Add(slot);
        return slots;
    }

    public static Vector3 CentreOf(IReadOnlyList<Node> slots) =>
        slots.Aggregate(Vector3.Zero, static (sum, slot) => sum + slot.Position) / slots.Count;

    /// <summary>One for each slot, hidden until it has an item. A slot that is missing has none.</summary>
    public static List<RimPriceTag?> HangPriceTags(
        Template template, Node parent, IReadOnlyList<Node> slots, Vector3 offset, Vector3 degrees)
    {
        return [.. slots.Select(Hang)];

        RimPriceTag? Hang(Node slot)
        {
            if (slot == null || template?.Instantiate<RimPriceTag>(parent) is not { } tag) return null;
            Pose(tag.Node, slot, offset, degrees);
            tag.Bind(null);
            return tag;
        }
    }

    public static void Pose(Node placed, Node slot, Vector3 offset, Vector3 degrees) =>
        placed.SetPose(slot.Position + slot.VectorToWorld(offset), slot.Rotation * Turn.Euler(degrees));

    public static void Discard(Node placed)
    {
        placed.Active = false;
        placed.Destroy();
    }

    /// <summary>From 0 to 1, and always the same for one item, so that a shelf looks alike on every visit.</summary>
    public static float Chance(int seed, int itemIndex, int draw = -1)
    {
        uint hash = ((uint)seed * 73856093u) ^ ((uint)(itemIndex + 1) * 19349663u) ^ ((uint)(draw + 1) * 83492791u);
        hash = (hash ^ (hash >> 13)) * 0x85EBCA77u;
        hash ^= hash >> 16;
        return (float)(hash / 4294967296.0);
    }
}

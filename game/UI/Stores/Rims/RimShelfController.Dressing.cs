/*
 * Fills every slot with a random rim, and some with a second one, as decoration. The choices come
 * from the seed, so the same templates and slots give the same shelf. Rebuild takes its own ways
 * to create and destroy nodes, and PopulateRuntime supplies those used in play.
 */
namespace Vantor.UI.Stores;

// Rims that only fill the shelf, and are not for sale.
public sealed partial class RimShelfController
{
    [Authored] Vector3 positionJitter, rotationJitter;

    public void PopulateRuntime() => Rebuild(Copy, ShelfFittings.Discard);

    public void Rebuild(Func<Template, Node, Node> instantiate, Action<Node> destroy)
    {
        ArgumentNullException.ThrowIfNull(instantiate);
        Clear(destroy);
        List<Template> usable = wheelTemplates.FindAll(template => template != null);
        if (usable.Count == 0)
        {
            Log.Warning($"[RimShelfController] {Node.Path} has no wheel templates assigned.");
            return;
        }

        // One generator serves template, pairing and jitter in turn. An added, removed or moved
        // draw changes every rim after it.
        var random = new Random(seed);
        foreach (Node anchor in SpawnPositions.Where(anchor => anchor != null))
        {
            Template template = usable[random.Next(usable.Count)];
            Spawn(template, anchor, "", default, default);
            if (random.NextDouble() < secondWheelChance) Spawn(template, anchor, " (Pair)", secondWheelOffset, secondWheelRotationOffset);
        }

        void Spawn(Template template, Node anchor, string suffix, Vector3 offset, Vector3 degrees)
        {
            // If nothing is created, the slot stays bare and no jitter is drawn.
            if (instantiate(template, Holder) is not { } rim) return;
            rim.Name = $"Shelf Rim - {template.Root.Name}{suffix}";
            Mount(rim, anchor, offset + RandomVector(random, positionJitter), degrees + RandomVector(random, rotationJitter), instantiate);
        }
    }

    static Vector3 RandomVector(Random random, Vector3 max) =>
        Vector3.Abs(max) * new Vector3(random.Range(-1f, 1f), random.Range(-1f, 1f), random.Range(-1f, 1f));
}

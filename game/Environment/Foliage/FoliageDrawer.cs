/*
 * Create checks that there is something to draw, then the constructor builds a root node, a tree
 * window, up to two cover windows and one card renderer for each group of consecutive sectors.
 * From then on the owner calls Tick to move the windows with the eye, SetGroupSeen to hide card
 * groups, and SectorsChanged or CoverChanged after editing the build, which is shared and not
 * copied. Cards are either baked meshes handed in, which are shown as they are, or meshes written
 * here from the build's trees. Dispose ends the windows and removes the root.
 */
namespace Vantor.Environment;

/// <summary>Draws a level's plants: cards for each group of sectors, and windows that stream tree meshes and cover round the eye.</summary>
public sealed class FoliageDrawer : IDisposable
{
    public static readonly ShaderId FadeRangeId = "_FadeRange";

    readonly FoliageBuild build;
    readonly TreeField.Variant[] variants;
    readonly int sectorsPerGroup;
    /// <summary>
    /// Null means that the card meshes are written, and later destroyed, by this drawer.
    /// </summary>
    readonly Mesh[]? bakedCards;
    /// <summary>
    /// The place in the list is the group number, so renderers are only ever appended in order.
    /// </summary>
    readonly List<MeshRenderer> cardRenderers = [];
    /// <summary>
    /// Starts as true, so that a first Tick without cover counts as a switch and clears the
    /// windows.
    /// </summary>
    bool coverShown = true;

    FoliageDrawer(Node parent, FoliageBuild build, TreeField.Variant[] trees, GroundPlantField.Variant[]? cover, int sectorsPerGroup,
        Mesh[]? bakedCards, FoliageCapacity? capacity)
    {
        this.build = build;
        variants = trees;
        // At least 1, because group numbers come from dividing by it.
        this.sectorsPerGroup = Math.Max(1, sectorsPerGroup);
        this.bakedCards = bakedCards;
        Root = new Node("Foliage", parent);
        Window = new FoliageWindow(Root, build, trees, capacity);
        if (cover != null)
        {
            CoverNear = new CoverWindow(Root, build, cover, far: false, capacity);
            CoverFar = new CoverWindow(Root, build, cover, far: true, capacity);
        }
        // Null marks everything as changed, which also creates the card renderers. The windows
        // have to exist by now.
        SectorsChanged(null);
        CoverChanged(null);
    }

    public Node Root { get; }
    public FoliageWindow Window { get; }
    public CoverWindow CoverNear { get; }
    public CoverWindow CoverFar { get; }
    /// <summary>
    /// Rounds up, so that a last, partly filled group counts: 10 sectors in fours make 3 groups.
    /// </summary>
    public int GroupCount => (build.sectors.Length + sectorsPerGroup - 1) / sectorsPerGroup;
    public int CardVertices => cardRenderers.Sum(renderer => renderer.Mesh!.VertexCount);

    /// <summary>Without stored models it takes the build's own.</summary>
    public static FoliageDrawer? Create(Node parent, FoliageBuild? build, int sectorsPerGroup, Mesh[]? bakedCards = null,
        FoliageCapacity? capacity = null, FoliageModels? models = null)
    {
        // Stored models take precedence even when they hold no trees; the build's own are not
        // tried after them, and the result is null.
        if (build?.style is not { LookUsable: true } || (models != null ? models.Trees() : build.models) is not { Length: > 0 } trees)
            return null;
        // Null here means that no cover windows are made, which is why they are called with a null
        // check throughout.
        var cover = !build.style.CoverLookUsable ? null : models != null ? models.Cover() : build.coverModels;
        return new FoliageDrawer(parent, build, trees, cover, sectorsPerGroup, bakedCards, capacity);
    }

    public static string CardName(int group) => $"G{group:000} Tree Cards";

    /// <param name="sectors">None for all.</param>
    public void SectorsChanged(IReadOnlyCollection<int>? sectors)
    {
        // The window is told even when the cards are baked, since it draws from the build and not
        // from the cards.
        Window.MarkChanged(sectors);
        while (cardRenderers.Count < GroupCount) AddCards(cardRenderers.Count);
        if (bakedCards != null) return;

        // Negative sectors go first, because integer division would turn -1 into group 0. Sectors
        // 4, 5 and 7 in fours all give group 1, which is then rewritten once.
        var groups = sectors?.Where(sector => sector >= 0).Select(sector => sector / sectorsPerGroup) ?? Enumerable.Range(0, GroupCount);
        foreach (int group in groups.Distinct().Where(group => group < GroupCount))
        {
            // A group shares one mesh, so a change in one sector means gathering the trees of all
            // its sectors again.
            var trees = build.sectors.Skip(group * sectorsPerGroup).Take(sectorsPerGroup).SelectMany(sector => sector ?? []);
            TreeCards.Write(cardRenderers[group].Mesh!, trees, variants);
            cardRenderers[group].Enabled = cardRenderers[group].Mesh!.VertexCount > 0;
        }
    }

    public void CoverChanged(IReadOnlyCollection<int>? sectors)
    {
        CoverNear?.MarkChanged(sectors);
        CoverFar?.MarkChanged(sectors);
    }

    /// <param name="cover">Whether ground cover is to be drawn at all.</param>
    public void Tick(Vector3 eye, Func<int, bool> seen, bool cellChanged, bool cover)
    {
        Window.Tick(eye, seen, cellChanged);
        // Switching cover on passes for a change of cell, so that windows emptied by Clear are
        // told to refill even if the eye has not moved. Switching it off clears them once, not on
        // every tick.
        bool switched = cover != coverShown;
        coverShown = cover;
        if (cover)
        {
            CoverNear?.Tick(eye, seen, cellChanged || switched);
            CoverFar?.Tick(eye, seen, cellChanged || switched);
        }
        else if (switched)
        {
            CoverNear?.Clear();
            CoverFar?.Clear();
        }
    }

    /// <summary>
    /// Uses ForcedOff and leaves Enabled alone, which records whether the group has any cards; an
    /// empty group stays off when it comes into view.
    /// </summary>
    public void SetGroupSeen(int group, bool seen)
    {
        if (group >= 0 && group < cardRenderers.Count) cardRenderers[group].ForcedOff = !seen;
    }

    public int DrawCalls() => Window.DrawCalls + (CoverNear?.DrawCalls ?? 0) + (CoverFar?.DrawCalls ?? 0)
        + cardRenderers.Count(renderer => renderer.Enabled && !renderer.ForcedOff);

    public void Dispose()
    {
        Window.Dispose();
        CoverNear?.Dispose();
        CoverFar?.Dispose();
        // Baked meshes belong to the caller and are left alone.
        if (bakedCards == null) cardRenderers.ForEach(renderer => renderer.Mesh!.Destroy());
        Root.Destroy();
    }

    void AddCards(int group)
    {
        // A group for which no baked mesh is found gets an empty one, whose renderer starts
        // disabled.
        var mesh = bakedCards?.ElementAtOrDefault(group) ?? new Mesh { Name = CardName(group) };
        var renderer = new MeshRenderer { Mesh = mesh, Material = build.style.impostor, Enabled = mesh.VertexCount > 0 };
        renderer.Block.Set(FadeRangeId, build.style.ImpostorRange);
        cardRenderers.Add(new Node(CardName(group), Root).Add(renderer));
    }
}

namespace Vantor.Car.Look;

/// <summary>From the finest version of a car, for the garage, to the coarsest.</summary>
public enum CarDetailLevel { Show, Race, Middle, Far }

/// <summary>
/// Switches a car between its versions by giving its renderers other meshes, so that paint and lamps stay as they are.
/// </summary>
public sealed class CarDetail : Component
{
    sealed class Part
    {
        public MeshRenderer? renderer;

        /// <summary>One for each level; null where that version does without the part.</summary>
        public Mesh?[] meshes;
    }

    [Authored] List<Part> parts = [];
    [Authored(Optional = true)] List<MeshRenderer> closeUps = [];
    [Authored] CarDetailLevel level = CarDetailLevel.Race;

    public CarDetailLevel Level
    {
        get => level;
        set
        {
            if (value == level) return;
            level = value;
            Refresh();
        }
    }

    /// <summary>The coarsest version on which plates can still be read.</summary>
    public CarDetailLevel CoarsestLettered
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            Refresh();
        }
    } = CarDetailLevel.Race;

    /// <summary>A wheel that is looked at closely: it is drawn in the Show version when its car is in the Race one.</summary>
    public Node? CloseWheel
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            Refresh();
        }
    }

    /// <summary>Has a renderer follow the level, with a mesh (or null) for each, in place of any that it had.</summary>
    public void Add(MeshRenderer? renderer, Mesh?[] meshes)
    {
        parts.RemoveAll(part => part.renderer == renderer || !part.renderer.IsAlive());
        parts.Add(new Part { renderer = renderer, meshes = meshes });
        Show(parts[^1]);
    }

    /// <summary>Has a renderer with a mesh of its own making drawn only on the versions that are seen from close by.</summary>
    public void AddCloseUp(MeshRenderer renderer) => closeUps.Add(renderer);

    /// <summary>A renderer's mesh for each level, if it follows them.</summary>
    public Mesh?[]? VersionsOf(MeshRenderer? renderer) => parts.Find(part => part.renderer == renderer)?.meshes;

    /// <summary>A renderer's mesh in one version of its car, whichever is shown; null where that version does without it.</summary>
    public static Mesh? MeshOf(MeshRenderer renderer, CarDetailLevel level) =>
        renderer.Node.FindInParents<CarDetail>()?.VersionsOf(renderer) is { } versions ? versions[(int)level] : renderer.Mesh;

    public void Refresh()
    {
        foreach (var part in parts) Show(part);
        foreach (var renderer in closeUps) renderer.ForcedOff = level > CoarsestLettered;
    }

    protected override void OnCreate() => Refresh();

    void Show(Part part)
    {
        if (!part.renderer.IsAlive()) return;
        bool closer = level == CarDetailLevel.Race && CloseWheel != null && part.renderer.Node.IsWithin(CloseWheel);
        var mesh = part.meshes[(int)(closer ? CarDetailLevel.Show : level)];
        part.renderer.ForcedOff = mesh == null;
        if (mesh != null) part.renderer.Mesh = mesh;
    }
}

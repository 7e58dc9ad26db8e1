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
        public MeshRenderer renderer;

        /// <summary>One for each level; null where that version does without the part.</summary>
        public Mesh[] meshes;
    }

    [Authored] List<Part> parts = [];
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

    /// <summary>Has a renderer follow the level, with a mesh (or null) for each, in place of any that it had.</summary>
    public void Add(MeshRenderer renderer, Mesh[] meshes)
    {
        parts.RemoveAll(part => part.renderer == renderer || !part.renderer.IsAlive());
        parts.Add(new Part { renderer = renderer, meshes = meshes });
        Show(parts[^1]);
    }

    public void Refresh()
    {
        foreach (var part in parts) Show(part);
    }

    protected override void OnCreate() => Refresh();

    void Show(Part part)
    {
        if (!part.renderer.IsAlive()) return;
        var mesh = part.meshes[(int)level];
        part.renderer.ForcedOff = mesh == null;
        if (mesh != null) part.renderer.Mesh = mesh;
    }
}

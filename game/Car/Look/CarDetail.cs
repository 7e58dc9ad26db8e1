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
            foreach (var part in parts) Show(part);
        }
    }

    /// <summary>Has a renderer follow the level, with a mesh (or null) for each.</summary>
    public void Add(MeshRenderer renderer, Mesh[] meshes)
    {
        parts.Add(new Part { renderer = renderer, meshes = meshes });
        renderer.Mesh = meshes[(int)level];
    }

    protected override void OnCreate() => parts.ForEach(Show);

    void Show(Part part)
    {
        if (!part.renderer.IsAlive()) return;
        var mesh = part.meshes[(int)level];
        part.renderer.ForcedOff = mesh == null;

        // A rim or tyre from the shop stays on.
        if (mesh != null && Array.IndexOf(part.meshes, part.renderer.Mesh) >= 0) part.renderer.Mesh = mesh;
    }
}

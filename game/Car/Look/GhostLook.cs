using Vantor.Car.Effects;

namespace Vantor.Car.Look;

/// <summary>Dissolves a car into a shell that the road and the player's own car show through.</summary>
public sealed class GhostLook : Component
{
    const string ShaderPath = "Shaders/GhostSingleBlend";

    /// <summary>The fade at which what cannot dissolve, such as lettering, is hidden.</summary>
    const float HalfGone = 0.5f;

    static readonly Color ShellColor = new(0.65f, 0.65f, 0.75f);

    Renderer[] realRenderers, solidRenderers;
    (MeshRenderer Source, MeshRenderer Shell)[] shells;
    LampGlowController[] lampGlows;
    Material shellMaterial;
    (float Fade, float Coverage, float Ground) applied = (-1f, -1f, -1f);

    public float Fade => applied.Fade;

    protected override int Order => HookOrder.AfterCameras;

    /// <summary>What a shell of this car would draw.</summary>
    public static IEnumerable<DrawItem> ShellOf(Node car)
    {
        var material = new Material(Assets.Load<Shader>(ShaderPath));
        return from renderer in car.FindAllInChildren<MeshRenderer>()
               where renderer.Mesh.IsAlive() && CarDitherFade.BelongsToShell(renderer)
               select new DrawItem(renderer.Mesh!, material, Matrix4x4.Identity);
    }

    /// <param name="fade">0 is the real car, 1 the shell.</param>
    /// <param name="coverage">How much of the shell is there.</param>
    /// <param name="groundOpacity">Of the shadow and the glows on the road.</param>
    public void Apply(float fade, float coverage, float groundOpacity)
    {
        if (applied == (fade, coverage, groundOpacity)) return;
        applied = (fade, coverage, groundOpacity);

        Node.Get<CarGroundShadowController>()?.SetOpacityScale(groundOpacity);
        Node.Get<RearLightGroundGlowController>()?.SetOpacityScale(groundOpacity);
        Node.Get<CarUnderglowController>()?.SetOpacityScale(groundOpacity);
        foreach (LampGlowController glow in lampGlows) glow.SetFadeMultiplier(1f - fade);

        CarDitherFade.Set(realRenderers, fade);
        foreach (Renderer real in realRenderers) real.Enabled = fade < 0.999f;
        foreach (Renderer solid in solidRenderers) solid.Enabled = fade < HalfGone;
        foreach ((_, MeshRenderer shell) in shells) shell.Enabled = fade * coverage > 0.001f;
        shellMaterial.Properties.Set(CarDitherFade.GhostFadeId, fade * coverage);
    }

    protected override void OnCreate()
    {
        shellMaterial = new Material(Assets.Load<Shader>(ShaderPath));
        shellMaterial.Properties.Set("_BaseColor", ShellColor);
        lampGlows = [.. Node.FindAllInChildren<LampGlowController>()];

        var shown = Node.FindAllInChildren<Renderer>()
            .Where(renderer => renderer.Enabled && renderer.Node.Name != CarUnderglowController.VisualName)
            .ToLookup(renderer => renderer.Material?.Has(CarDitherFade.GhostFadeId) == true);
        (realRenderers, solidRenderers) = ([.. shown[true]], [.. shown[false]]);
        shells = [.. realRenderers.OfType<MeshRenderer>().Where(CarDitherFade.BelongsToShell).Select(source => (source, CreateShell(source)))];
    }

    // The car changes its meshes with its distance.
    protected override void OnLateFrame()
    {
        foreach ((MeshRenderer source, MeshRenderer shell) in shells) (shell.Mesh, shell.ForcedOff) = (source.Mesh, source.ForcedOff);
    }

    protected override void OnDestroy() => shellMaterial.Destroy();

    MeshRenderer CreateShell(MeshRenderer source) => new Node("GhostShell", source.Node) { Layer = source.Node.Layer }
        .Add(new MeshRenderer { Mesh = source.Mesh, Materials = Array.ConvertAll(source.Materials, _ => shellMaterial) });
}

/*
 * Instantiates a template by path and photographs it. A root with a UiRect goes to the screen
 * stage with sample content, and anything else is instantiated as it is. Frame then adds a camera
 * fitted to the visible renderers, but only if none is running after the first frame.
 */
namespace Vantor.Tools;

/// <summary>
/// Any template. A screen or widget stands on a canvas; a solid one is framed from the front left, or from "@degrees" round it.
/// </summary>
public sealed class TemplateSubject : IPictureSubject
{
    public string Name => "template";
    public string Example => "Samples/Solids[@30]";
    public Int2 Size => new(1080, 2160);

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('@');
        Template template = Assets.Load<Template>(parts[0]) ?? throw new UsageException($"There is no template \"{parts[0]}\".");
        Node root = template.Root.Get<UiRect>() != null ? ScreenStage.ShowWithSamples(template) : template.Instantiate();
        GameLoop.Advance();
        if (Camera.Running.Count == 0) Frame(root, parts is [_, var text] && float.TryParse(text, out float degrees) ? degrees : 30f);
        return Pictures.Capture();
    }

    static void Frame(Node root, float degrees)
    {
        List<Renderer> renderers = root.FindAllInChildren<Renderer>(Search.ActiveOnly);
        if (renderers.Count == 0) return;
        // Starts from a real renderer, since empty bounds would draw the origin into the frame.
        Bounds bounds = renderers[0].WorldBounds;
        foreach (Renderer renderer in renderers) bounds.Encapsulate(renderer.WorldBounds);
        Camera camera = new Node("Camera").Add(new Camera { fieldOfView = 25f, background = Color.Parse("#8FA9C0"), isMain = true });
        // Fits the sphere round the bounds, with a tenth to spare. In a picture narrower than high
        // the width is the tighter limit, hence the aspect. With a half diagonal of 1 and an
        // aspect of 0.5: 1.1 / (tan 12.5° * 0.5) is about 9.9. The clip planes below follow this
        // distance, so tiny and huge templates both stay between them.
        float distance = 1.1f * bounds.Extents.Length() / (MathF.Tan(camera.fieldOfView / 2 * Maths.Deg2Rad) * Math.Min(camera.Aspect, 1f));
        Quaternion look = Turn.Euler(15f, 180f - degrees, 0f);
        camera.Node.SetPose(bounds.Center - look.Forward * distance, look);
        (camera.near, camera.far) = (distance / 10f, distance * 10f);
    }
}

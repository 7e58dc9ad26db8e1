using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>How the edges of the 3D picture are smoothed.</summary>
public enum Smoothing
{
    /// <summary>Multisampling on a graphics card, the edge pass in software, where four samples would double the frame.</summary>
    Automatic,
    None,
    EdgePass,
    Multisample,
}

/// <summary>Draws a frame: cameras with targets, the screen's cameras, one pass that smooths and scales, then the overlay.</summary>
public static partial class Graphics
{
    /// <summary>The longest side that every supported device allows.</summary>
    public const int MaxTextureSize = 16384;

    public const int TimesDrawnAgain = 3;

    static readonly List<(DrawItem Item, int Layer, Camera? Only)> submitted = [];

    // A graphics card's driver takes long to compile them, so they stay, whether or not anything in the next scene needs them.
    static Shader[] compiled = [];

    /// <summary>Once a drawn frame, before any camera.</summary>
    public static event Action? BeforeFrame;

    /// <summary>Before each camera culls; what is submitted here with that camera named is drawn by it.</summary>
    public static event Action<Camera>? BeforeCamera;

    /// <summary>Over the finished 3D picture: draw with <see cref="DrawNow"/> in pixels from the lower left, without depth.</summary>
    public static event Action? Overlay;

    /// <summary>The 3D picture's share of the screen's width and height; the overlay always has all pixels.</summary>
    public static float RenderScale { get; set => field = Math.Clamp(value, 0.25f, 1f); } = 1f;

    /// <summary>
    /// While a cover hides a scene that is not complete yet, the screen's cameras draw nothing: the driver would make machine code for
    /// a look that nobody will see. Right afterwards they draw once behind the cover, so that the first picture in sight is not the slowest.
    /// </summary>
    public static bool IsSceneHeld { get; set; }

    /// <summary>The next frame draws the scene although a cover hides it: just before one lifts, for the same reason.</summary>
    public static void DrawUnseen() => wasSceneHeld = true;

    /// <summary>Shows the 3D picture out of focus, for a scene that only stands behind menus.</summary>
    public static bool IsSceneSoft { get; set; }

    /// <summary>How many of its finest levels a picture can do without that was painted for a screen 1080 pixels wide.</summary>
    public static int SparedLevels => Math.Max(0, Maths.FloorToInt(MathF.Log2(1080f / Math.Max(Screen.Size.X, 1f))));

    /// <summary>How many of the finest mip levels go unused.</summary>
    public static int MipLimit { get; set => field = Math.Clamp(value, 0, 4); }

    public static Smoothing Smoothing { get; set; }

    /// <summary>
    /// Without samples, what stands still gets smooth edges from several frames. Tests that change something want the next picture to show it.
    /// </summary>
    public static bool JoinsStills { get; set; } = true;

    /// <summary>
    /// Set for a frame in which something that can be seen through moves swiftly: joined with those before, it would be seen several times.
    /// </summary>
    public static bool MovesSwiftly { get; set; }

    /// <summary>How much darker the corners of the 3D picture are than its middle, from 0 to 1.</summary>
    public static float Vignette { get; set; }

    /// <summary>Takes the place of the last pass. It is drawn over the screen with the 3D picture as _MainTex.</summary>
    public static Material? ScreenEffect { get; set; }

    /// <summary>For measuring: whatever this shader draws is at once drawn <see cref="TimesDrawnAgain"/> more times.</summary>
    public static Shader? DrawnAgain { get; set; }

    /// <summary>For measuring: told of every draw with its number of triangles.</summary>
    public static Action<DrawItem, int>? Drawn { get; set; }

    /// <summary>For measuring: told of every picture that is handed to the driver whole.</summary>
    public static Action<Texture>? TextureSent { get; set; }

    /// <summary>Of the frame that was drawn last.</summary>
    public static int DrawCalls { get; private set; }
    public static int Triangles { get; private set; }

    /// <summary>What draws; empty until the first window or picture.</summary>
    public static string DeviceName => Gpu.DeviceName;

    /// <summary>The processor does the drawing, so every triangle counts.</summary>
    public static bool IsSoftware => Gpu.IsSoftware;

    /// <summary>
    /// For makers without a graphics card: a software driver is used like one, and logs what it finds wrong with that. It holds from the first
    /// drawing on.
    /// </summary>
    public static bool ActsAsCard { get; set; }

    /// <summary>For makers: how long a driver holds up the thread that has a shader compiled, besides what this one takes.</summary>
    public static int LinkMilliseconds { get; set; }

    /// <summary>Draws a mesh without a node, in this frame only, culled and sorted like any other.</summary>
    public static void Draw(in DrawItem item, int layer = 0, Camera? only = null) => submitted.Add((item, layer, only));

    /// <summary>Compiles a variant ahead of its first use. False when it does not compile, which is logged.</summary>
    public static bool Compile(Material material)
    {
        using Display.Hold hold = Display.Take();
        return GpuProgram.Of(material.Shader, material.Variant()) != null;
    }

    /// <summary>Hands a texture to the graphics card ahead of its first use.</summary>
    public static void Upload(Texture texture)
    {
        using Display.Hold hold = Display.Take();
        GpuTexture.Bind(texture, unit: 0);
    }

    /// <summary>
    /// The same in parts, one a frame, so that no frame is late for a large picture. Answers whether all of it is there; it then stays for a
    /// while, drawn or not.
    /// </summary>
    public static bool UploadPart(Texture texture)
    {
        const int PartBytes = 1 << 20;
        using Display.Hold hold = Display.Take();
        return GpuTexture.BindPart(texture, PartBytes);
    }

    /// <summary>Whether the graphics card has the texture as it is now. If so, it stays for a while, drawn or not.</summary>
    public static bool Holds(Texture texture) => GpuTexture.Holds(texture);

    /// <summary>The same for one that is needed again and again: it stays for as long as the game runs.</summary>
    public static void UploadForGood(Texture texture)
    {
        texture.IsKept = true;
        Upload(texture);
    }

    /// <summary>Whatever is uploaded from now on stays on the graphics card until the scene changes, drawn or not.</summary>
    public static void KeepPictures() => GpuTexture.KeepWhatIsDrawn();

    /// <summary>
    /// The same for shaders, which take more room. It is for a scene whose view changes all at once, since a software driver would need
    /// many of them back from the shelf in one frame.
    /// </summary>
    public static void KeepShaders() => GpuProgram.KeepWhatIsUsed();

    /// <summary>The textures that the graphics card holds, with their sizes in bytes, the largest first.</summary>
    public static List<(Texture Texture, long Bytes)> HeldTextures() =>
        [.. GpuTexture.Uploaded.Select(texture => (texture, texture.BytesHeld)).OrderByDescending(entry => entry.BytesHeld)];

    /// <summary>Without waiting for the next frame, by when the next level would be loaded on top of it.</summary>
    internal static void FreeWhatWasCollected()
    {
        if (DeviceName == "") return;
        using Display.Hold hold = Display.Take();
        Gpu.DeleteWhatIsDue();
        Gpu.Gl.Finish();
    }

    /// <summary>Before a change of scene: frees what can be had again soon, should the next scene need it.</summary>
    internal static void LetGo(IEnumerable<Shader> shaders)
    {
        if (DeviceName == "") return;
        using Display.Hold hold = Display.Take();
        GpuTexture.FreeUnseen();
        if (IsSoftware) GpuProgram.ShelveAll();
        else compiled = [.. shaders];
    }

    internal static void EndFrame() => submitted.Clear();

    internal static void Reset()
    {
        submitted.Clear();
        soonSeen.Clear();
        rehearsal?.Stop();
        rehearsal = null;
        MayStay = null;
        ForgetShown();
        IsSceneHeld = IsSceneSoft = wasSceneHeld = false;
        Shader.Globals.Clear();
        ShaderId.ClearGlobalKeywords();
        RenderScale = 1f;
        MipLimit = 0;
        Smoothing = Smoothing.Automatic;
        ScreenEffect = null;
        Vignette = 0f;
    }

    static void Gather(Camera camera, DrawList list)
    {
        list.Begin(camera);
        Frustum frustum = camera.Frustum;
        List<Renderer> renderers = Renderer.Running;
        for (int i = 0; i < renderers.Count; i++)
        {
            Renderer renderer = renderers[i];
            if (renderer.ForcedOff || !camera.Draws(renderer.Node.Layer) || !frustum.Intersects(renderer.WorldBounds)) continue;
            renderer.DrawnInFrame = Time.FrameCount;
            Submit(renderer, list);
        }
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(submitted))
        {
            if (!camera.Draws(entry.Layer) || (entry.Only ?? camera) != camera || !entry.Item.Mesh.IsAlive()) continue;
            Bounds bounds = entry.Item.Mesh.Bounds.Transformed(entry.Item.ToWorld);
            if (frustum.Intersects(bounds)) list.Add(entry.Item, bounds);
        }
        list.Sort();
    }

    static void Submit(Renderer renderer, DrawList list)
    {
        try
        {
            renderer.Submit(list);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{renderer}, {nameof(Submit)}");
        }
    }
}

using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>The OpenGL context, and the state that it is known to be in, so that only changes are sent.</summary>
internal static unsafe class Gpu
{
    // Counted in triangles; a draw call costs about as much as a hundred of them.
    const int LeastBatch = 1000, LastBatch = 3000, WorkOfADraw = 100;

    static readonly BlendingFactor[] factors =
    [
        BlendingFactor.Zero, BlendingFactor.One, BlendingFactor.DstColor, BlendingFactor.SrcColor, BlendingFactor.OneMinusDstColor,
        BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcColor, BlendingFactor.DstAlpha, BlendingFactor.OneMinusDstAlpha,
        BlendingFactor.OneMinusSrcAlpha,
    ];

    static readonly GLEnum[] comparisons =
        [GLEnum.Always, GLEnum.Never, GLEnum.Less, GLEnum.Lequal, GLEnum.Equal, GLEnum.Notequal, GLEnum.Gequal, GLEnum.Greater];

    // The third is what Windows falls back to.
    static readonly string[] softwareDrivers = ["llvmpipe", "softpipe", "Microsoft Basic Render", "Software"];

    static readonly StencilOp[] stencilActions = [StencilOp.Keep, StencilOp.Zero, StencilOp.Replace, StencilOp.Incr, StencilOp.Decr];
    static readonly ConcurrentQueue<Action> deletions = new();
    static RenderState? current;
    static bool mirrored;
    static int waitingWork, sceneWork, lastSceneWork;
    static nint handedOver;

    public static GL Gl { get; private set; } = null!;
    public static string DeviceName { get; private set; } = "";

    public static bool IsSoftware { get; private set; }

    /// <summary>
    /// A buffer with what a shader reads of a channel that its mesh lacks: 0, then white. Those that a driver itself has for this are lost with
    /// each draw.
    /// </summary>
    public static uint AbsentValues { get; private set; }

    public static void Start(Func<string, nint> findFunction)
    {
        Gl = GL.GetApi(findFunction);
        DeviceName = Gl.GetStringS(StringName.Renderer);
        IsSoftware = !Graphics.ActsAsCard && Array.Exists(softwareDrivers, DeviceName.Contains);
        if (Graphics.ActsAsCard) DriverRemarks.Listen(Gl);
        Gl.FrontFace(FrontFaceDirection.CW);
        Gl.Enable(EnableCap.ProgramPointSize);
        Gl.Enable(EnableCap.TextureCubeMapSeamless);
        Gl.Enable(EnableCap.ScissorTest);
        Gl.Disable(EnableCap.Dither);
        Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, AbsentValues = Gl.GenBuffer());
        Gl.BufferData<float>(BufferTargetARB.ArrayBuffer, [0, 0, 0, 0, 1, 1, 1, 1], BufferUsageARB.StaticDraw);
    }

    /// <summary>Any thread may ask, finalisers too; it is done when the next frame begins.</summary>
    public static void DeleteLater(Action delete) => deletions.Enqueue(delete);

    public static void DeleteWhatIsDue()
    {
        while (deletions.TryDequeue(out Action? delete)) delete();
    }

    /// <summary>Grows with each picture and shader that the driver has to be given.</summary>
    public static int Fetches { get; private set; }

    public static void NoteFetch() => Fetches++;

    public static void BeginFrame() => waitingWork = sceneWork = 0;

    /// <summary>What follows goes over the 3D picture.</summary>
    public static void EndScene() => lastSceneWork = sceneWork;

    /// <summary>
    /// A software driver sets triangles up on this thread and shades them on the others, but only once they are flushed. Each time the
    /// others have run dry they are handed what is ready. The last of a scene goes in one piece, since every piece waits for its slowest part.
    /// </summary>
    public static void NoteDrawn(int triangles)
    {
        if (!IsSoftware) return;
        int work = triangles + WorkOfADraw;
        (waitingWork, sceneWork) = (waitingWork + work, sceneWork + work);
        if (waitingWork < LeastBatch || lastSceneWork - sceneWork is > 0 and < LastBatch || IsShading) return;
        HandOver();
    }

    /// <summary>Has a software driver begin with what was drawn so far.</summary>
    public static void HandOver()
    {
        if (!IsSoftware) return;
        if (handedOver != 0) Gl.DeleteSync(handedOver);
        handedOver = Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        Gl.Flush();
        KeptFences.Add();
        waitingWork = 0;
    }

    public static void Apply(in RenderState state)
    {
        RenderState old = current.GetValueOrDefault();
        bool all = current == null;
        current = state;
        if (all || old.Blend != state.Blend) ApplyBlend(state.Blend);
        if ((all || old.Cull != state.Cull) && Switch(EnableCap.CullFace, state.Cull != CullMode.Off))
            Gl.CullFace(state.Cull == CullMode.Back ? TriangleFace.Back : TriangleFace.Front);
        if (all || old.DepthTest != state.DepthTest || old.DepthWrite != state.DepthWrite)
        {
            Switch(EnableCap.DepthTest, state.DepthTest != Compare.Always || state.DepthWrite);
            Gl.DepthFunc(comparisons[(int)state.DepthTest]);
            Gl.DepthMask(state.DepthWrite);
        }
        if (all || old.ColorWrite != state.ColorWrite) Gl.ColorMask(state.ColorWrite, state.ColorWrite, state.ColorWrite, state.ColorWrite);
        if (all || old.AlphaToCoverage != state.AlphaToCoverage) Switch(EnableCap.SampleAlphaToCoverage, state.AlphaToCoverage);
        if ((all || old.DepthOffset != state.DepthOffset) && Switch(EnableCap.PolygonOffsetFill, state.DepthOffset != Vector2.Zero))
            Gl.PolygonOffset(state.DepthOffset.X, state.DepthOffset.Y);
        if (all || old.Stencil.IgnoredBits != state.Stencil.IgnoredBits) Gl.StencilMask((byte)~state.Stencil.IgnoredBits);
        if ((all || old.Stencil != state.Stencil) && Switch(EnableCap.StencilTest, state.Stencil != default))
        {
            Gl.StencilFunc(comparisons[(int)state.Stencil.Test], state.Stencil.Reference, (byte)~state.Stencil.IgnoredBits);
            Gl.StencilOp(StencilOp.Keep, StencilOp.Keep, stencilActions[(int)state.Stencil.Pass]);
        }
    }

    /// <summary>A mirroring scale turns the winding round.</summary>
    public static void SetMirrored(bool isMirrored)
    {
        if (mirrored != isMirrored) Gl.FrontFace(isMirrored ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        mirrored = isMirrored;
    }

    public static void SetViewport(Rect pixels)
    {
        (Int2 corner, Int2 size) = Whole(pixels);
        Gl.Viewport(corner.X, corner.Y, (uint)size.X, (uint)size.Y);
        SetScissor(pixels);
    }

    public static void SetScissor(Rect pixels)
    {
        (Int2 corner, Int2 size) = Whole(pixels);
        Gl.Scissor(corner.X, corner.Y, (uint)size.X, (uint)size.Y);
    }

    /// <summary>Clears depth and stencil inside the scissor, and the colour if one is given.</summary>
    /// <param name="depth">0 is so near that nothing more is drawn there.</param>
    public static void Clear(Color? color, float depth = 1f)
    {
        Apply(new RenderState());
        Gl.ClearDepth(depth);
        if (color is { } c) Gl.ClearColor(c.R, c.G, c.B, c.A);
        Gl.Clear(ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit | (color == null ? 0 : ClearBufferMask.ColorBufferBit));
    }

    public static Texture ReadPixels(Int2 size)
    {
        var picture = new Texture(size.X, size.Y);
        fixed (byte* pixels = picture.Edit<byte>())
            Gl.ReadPixels(0, 0, (uint)size.X, (uint)size.Y, PixelFormat.Rgba, PixelType.UnsignedByte, pixels);
        return picture;
    }

    static bool IsShading =>
        handedOver != 0 && Gl.GetSync(handedOver, SyncParameterName.SyncStatus, 1, out _) != (int)GLEnum.Signaled;

    static (Int2 Corner, Int2 Size) Whole(Rect pixels)
    {
        Int2 corner = Int2.Round(pixels.Min);
        return (corner, Int2.Round(Vector2.Max(pixels.Max, pixels.Min)) - corner);
    }

    // Only what covers the picture adds to its alpha; glows and shades leave it.
    static void ApplyBlend(Blend blend)
    {
        if (!Switch(EnableCap.Blend, blend != Blend.Off)) return;
        bool covers = blend.Destination == BlendFactor.OneMinusSrcAlpha;
        Gl.BlendFuncSeparate(factors[(int)blend.Source], factors[(int)blend.Destination],
            covers ? BlendingFactor.One : BlendingFactor.Zero, covers ? BlendingFactor.OneMinusSrcAlpha : BlendingFactor.One);
    }

    static bool Switch(EnableCap capability, bool on)
    {
        if (on) Gl.Enable(capability);
        else Gl.Disable(capability);
        return on;
    }
}

/// <summary>Memory on the graphics card, given back when its asset is destroyed or collected.</summary>
internal abstract class GpuResource : IDisposable
{
    ~GpuResource() => Gpu.DeleteLater(Delete);

    protected static GL Gl => Gpu.Gl;

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        Gpu.DeleteLater(Delete);
    }

    protected abstract void Delete();
}

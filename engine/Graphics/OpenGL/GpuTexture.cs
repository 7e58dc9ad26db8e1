using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>A texture on the graphics card; for a render texture also its framebuffer.</summary>
internal sealed unsafe class GpuTexture : GpuResource
{
    static readonly (InternalFormat Stored, PixelFormat Channels, PixelType Type)[] formats =
    [
        (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte), (InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte),
        (InternalFormat.RG8, PixelFormat.RG, PixelType.UnsignedByte), (InternalFormat.R16, PixelFormat.Red, PixelType.UnsignedShort),
        (InternalFormat.RG16, PixelFormat.RG, PixelType.UnsignedShort), (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
    ];

    static readonly GLEnum[] wraps = [GLEnum.ClampToEdge, GLEnum.Repeat, GLEnum.MirroredRepeat];
    static readonly uint[] boundAtUnit = new uint[32];
    static uint drawnInto;
    static readonly IdleSweep<Texture> all = new();

    const double JustDrawnSeconds = 0.5, AwaitedSeconds = 60;

    // Making a target must not disturb the textures that a draw has bound.
    const int SpareUnit = 15;

    readonly uint handle = Gl.GenTexture();
    readonly uint[] renderbuffers = new uint[2];
    uint framebuffer;
    int version = -1, skippedLevels;
    (int Level, int Row)? handedOver;
    double lastUse;
    (TextureFilter, TextureWrap, TextureWrap, int)? sampling;

    // Since then a scene is being played, in which a picture that had to come back would hold up a frame.
    static double playedSince = double.PositiveInfinity;

    /// <summary>Those that have a copy here.</summary>
    public static IEnumerable<Texture> Uploaded => all.Living.Where(texture => texture.IsAlive() && texture.Uploaded != null).Distinct();

    /// <summary>Frees those that have not been drawn for a while. Their files have them, should they be needed again.</summary>
    public static void FreeIdle() => all.Step(static texture => FreeIfIdle(texture, IdleSweep<Texture>.Patience, playedSince));

    /// <summary>Whatever is drawn from now on stays until the scene changes.</summary>
    public static void KeepWhatIsDrawn() => playedSince = Math.Min(playedSince, Time.UnscaledNowExact);

    /// <summary>At a change of scene: all that have just not been drawn.</summary>
    public static void FreeUnseen()
    {
        playedSince = double.PositiveInfinity;
        all.All(static texture => FreeIfIdle(texture, JustDrawnSeconds, playedSince));
    }

    /// <summary>Grows whenever a texture unit may have changed.</summary>
    public static long Binds { get; private set; }

    public static void Bind(Texture texture, int unit)
    {
        GpuTexture uploaded = Of(texture);
        uploaded.lastUse = Time.UnscaledNowExact;
        var sampling = (texture.Filter, texture.WrapU, texture.WrapV, Graphics.MipLimit);
        bool stale = uploaded.version != texture.Version || uploaded.skippedLevels > texture.SkippedLevels;
        if (boundAtUnit[unit] == uploaded.handle && !stale && uploaded.sampling == sampling) return;
        TextureTarget target = texture.IsCube ? TextureTarget.TextureCubeMap : TextureTarget.Texture2D;
        Binds++;
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        Gl.BindTexture(target, boundAtUnit[unit] = uploaded.handle);
        bool inPart = uploaded.version >= 0 && texture.Mips == Mips.None;
        // A driver that still draws with the old picture ends the piece here, and so does one that has yet to finish the target that is read.
        if (stale || texture is RenderTexture) Gpu.HandOver();
        bool isBegun = uploaded is { version: < 0, handedOver: not null } && uploaded.skippedLevels == texture.SkippedLevels;
        if (stale && inPart) UploadRows(texture, texture.TakeStaleRows());
        else if (isBegun) uploaded.Finish(texture);
        else if (stale) Upload(texture, target, uploaded.skippedLevels = texture.SkippedLevels);
        if (stale || uploaded.sampling != sampling) SetSampling(texture, target, uploaded.skippedLevels);
        (uploaded.version, uploaded.sampling) = (texture.Version, sampling);
    }

    /// <summary>Only so that the driver has it.</summary>
    public static void BindAside(Texture texture) => Bind(texture, SpareUnit);

    /// <summary>Goes on handing over a picture that nothing is drawn with yet, by so many bytes. Answers whether all of it is there.</summary>
    public static bool BindPart(Texture texture, int bytes)
    {
        GpuTexture uploaded = Of(texture);
        if (uploaded.version >= 0 || texture is RenderTexture or { IsCube: true } or { Mips: Mips.Automatic })
        {
            BindAside(texture);
            return true;
        }
        uploaded.lastUse = Time.UnscaledNowExact;
        Binds++;
        Gl.ActiveTexture(TextureUnit.Texture0 + SpareUnit);
        Gl.BindTexture(TextureTarget.Texture2D, boundAtUnit[SpareUnit] = uploaded.handle);
        if (uploaded.handedOver == null) uploaded.MakeRoom(texture);
        else if (uploaded.GoOn(texture, bytes)) return true;
        return false;
    }

    /// <summary>Whether all of it is there as it is now. If so, it waits for whoever will draw it.</summary>
    public static bool Holds(Texture texture)
    {
        if (texture.Uploaded is not GpuTexture uploaded || uploaded.version != texture.Version || uploaded.skippedLevels > texture.SkippedLevels) return false;
        uploaded.Await();
        return true;
    }

    /// <summary>The framebuffer that draws into the target; 0, the window's, for null.</summary>
    public static uint FramebufferOf(RenderTexture? target)
    {
        if (target == null) return 0;
        GpuTexture uploaded = Of(target);
        if (uploaded.framebuffer == 0) uploaded.MakeFramebuffer(target);
        return uploaded.framebuffer;
    }

    public static void DrawInto(RenderTexture? target)
    {
        uint framebuffer = FramebufferOf(target);
        // A software driver ends the piece here by itself, but then no fence keeps it.
        if (framebuffer != drawnInto) Gpu.HandOver();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, drawnInto = framebuffer);
    }

    /// <summary>Copies between targets of one size, which also resolves samples, or to a smaller one. It leaves the source bound.</summary>
    public static void Copy(RenderTexture from, RenderTexture to)
    {
        Gpu.HandOver();
        (uint source, uint destination) = (FramebufferOf(from), FramebufferOf(to));
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, source);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, drawnInto = destination);
        Gl.BlitFramebuffer(0, 0, from.Width, from.Height, 0, 0, to.Width, to.Height,
            to.HoldsDepth ? ClearBufferMask.DepthBufferBit : ClearBufferMask.ColorBufferBit,
            from.Width == to.Width ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear);
        DrawInto(from);
    }

    /// <summary>Fills the window with a colour and puts the picture on it.</summary>
    public static void ShowInWindow(RenderTexture picture, Int2 corner, Int2 window, Color ground)
    {
        DrawInto(null);
        Gpu.SetViewport(new Rect(Vector2.Zero, window));
        Gpu.Clear(ground);
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, FramebufferOf(picture));
        Gl.BlitFramebuffer(0, 0, picture.Width, picture.Height, corner.X, corner.Y, corner.X + picture.Width, corner.Y + picture.Height,
            ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
    }

    protected override void Delete()
    {
        Binds++;
        boundAtUnit.AsSpan().Replace(handle, 0u);
        Gl.DeleteTexture(handle);
        Gl.DeleteFramebuffer(framebuffer);
        Gl.DeleteRenderbuffers(renderbuffers);
    }

    static GpuTexture Of(Texture texture)
    {
        if (texture.Uploaded is GpuTexture known) return known;
        var made = new GpuTexture();
        texture.Uploaded = made;
        all.Watch(texture);
        return made;
    }

    // What exists only here has to stay.
    static bool FreeIfIdle(Texture texture, double seconds, double keptSince)
    {
        if (texture.Uploaded is not GpuTexture uploaded) return true;
        if (texture.IsKept || !texture.CanBeReadAgain || uploaded.lastUse >= Math.Min(Time.UnscaledNowExact - seconds, keptSince)) return false;
        uploaded.Dispose();
        texture.Uploaded = null;
        return true;
    }

    static void UploadRows(Texture texture, (int First, int Count) rows)
    {
        (_, PixelFormat channels, PixelType type) = formats[(int)texture.Format];
        Gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, rows.First, (uint)texture.Width, (uint)rows.Count, channels, type,
            texture.Pixels<byte>()[(rows.First * texture.Width * texture.BytesPerPixel)..]);
        if (texture.DrawnOnly) texture.NoteUploaded();
    }

    static void Upload(Texture texture, TextureTarget target, int finest)
    {
        Gpu.NoteFetch();
        Graphics.TextureSent?.Invoke(texture);
        texture.TakeStaleRows();
        (InternalFormat stored, PixelFormat channels, PixelType type) = texture is RenderTexture { HoldsDepth: true }
            ? (InternalFormat.Depth24Stencil8, PixelFormat.DepthStencil, PixelType.UnsignedInt248)
            : formats[(int)texture.Format];
        if (texture is RenderTexture)
        {
            // A graphics card hands out its memory as it was left, and a target may be shown before all of it is drawn.
            void* clear = Gpu.IsSoftware ? null : NativeMemory.AllocZeroed((nuint)(texture.Width * texture.Height), (nuint)texture.BytesPerPixel);
            Gl.TexImage2D(target, 0, stored, (uint)texture.Width, (uint)texture.Height, 0, channels, type, clear);
            NativeMemory.Free(clear);
        }
        bool makesLevels = texture is { Mips: Mips.Automatic, Format: TextureFormat.Rgba8 };

        // Told how many levels will come, a driver makes room for all of them at once.
        if (texture.Mips != Mips.None)
            Gl.TexParameter(target, TextureParameterName.TextureMaxLevel, CoarsestOf(texture, finest));
        for (int level = finest; level < texture.LevelCount; level++)
        {
            (int width, int height) = texture.SizeOf(level);
            int faceLength = width * height * texture.BytesPerPixel;
            using StoredBytes.Lease lent = texture.Lend(level);
            ReadOnlySpan<byte> pixels = lent.Span;
            for (int face = 0; face * faceLength < pixels.Length; face++)
            {
                TextureTarget side = texture.IsCube ? TextureTarget.TextureCubeMapPositiveX + face : target;
                ReadOnlySpan<byte> shown = pixels.Slice(face * faceLength, faceLength);
                Gl.TexImage2D(side, level - finest, stored, (uint)width, (uint)height, 0, channels, type, shown);
                if (makesLevels) MipLevels.Upload(Gl, side, MemoryMarshal.Cast<byte, uint>(shown), new Int2(width, height));
            }
        }
        texture.NoteUploaded();
        if (texture.Mips != Mips.Automatic || makesLevels) return;
        Gl.TexParameter(target, TextureParameterName.TextureBaseLevel, 0);
        Gl.GenerateMipmap(target);
    }

    void MakeRoom(Texture texture)
    {
        skippedLevels = texture.SkippedLevels;
        handedOver = (skippedLevels, 0);
        (InternalFormat stored, PixelFormat channels, PixelType type) = formats[(int)texture.Format];
        if (texture.Mips != Mips.None)
            Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, CoarsestOf(texture, skippedLevels));
        for (int level = skippedLevels; level < texture.LevelCount; level++)
        {
            (int width, int height) = texture.SizeOf(level);
            Gl.TexImage2D(TextureTarget.Texture2D, level - skippedLevels, stored, (uint)width, (uint)height, 0, channels, type, null);
        }
    }

    void Finish(Texture texture)
    {
        Gpu.NoteFetch();
        GoOn(texture, int.MaxValue);
    }

    bool GoOn(Texture texture, int bytes)
    {
        (_, PixelFormat channels, PixelType type) = formats[(int)texture.Format];
        (int level, int row) = handedOver!.Value;
        while (bytes > 0 && level < texture.LevelCount)
        {
            (int width, int height) = texture.SizeOf(level);
            int rowBytes = width * texture.BytesPerPixel, rows = Math.Min(height - row, Math.Max(bytes / rowBytes, 1));
            using StoredBytes.Lease lent = texture.Lend(level);
            Gl.TexSubImage2D(TextureTarget.Texture2D, level - skippedLevels, 0, row, (uint)width, (uint)rows, channels, type,
                lent.Span.Slice(row * rowBytes, rows * rowBytes));
            (bytes, row) = (bytes - rows * rowBytes, row + rows);
            if (row == height) (level, row) = (level + 1, 0);
        }
        handedOver = (level, row);
        if (level < texture.LevelCount) return false;
        Graphics.TextureSent?.Invoke(texture);
        SetSampling(texture, TextureTarget.Texture2D, skippedLevels);
        sampling = (texture.Filter, texture.WrapU, texture.WrapV, Graphics.MipLimit);
        version = texture.Version;
        texture.TakeStaleRows();
        texture.NoteUploaded();
        Await();
        return true;
    }

    void Await() => lastUse = Time.UnscaledNowExact + AwaitedSeconds;

    static int CoarsestOf(Texture texture, int finest) => BitOperations.Log2((uint)Math.Max(texture.Width, texture.Height)) - finest;

    static void SetSampling(Texture texture, TextureTarget target, int finest)
    {
        GLEnum magnify = texture.Filter == TextureFilter.Point ? GLEnum.Nearest : GLEnum.Linear;
        GLEnum minify = texture.Mips == Mips.None ? magnify : texture.Filter switch
        {
            TextureFilter.Point => GLEnum.NearestMipmapNearest,
            // Mixing two levels costs a card nothing, and nobody sees where one gives way to the next.
            TextureFilter.Bilinear when Gpu.IsSoftware => GLEnum.LinearMipmapNearest,
            _ => GLEnum.LinearMipmapLinear,
        };
        int coarsest = texture.Mips == Mips.None ? 0 : CoarsestOf(texture, finest);
        Gl.TexParameter(target, TextureParameterName.TextureMagFilter, (int)magnify);
        Gl.TexParameter(target, TextureParameterName.TextureMinFilter, (int)minify);
        Gl.TexParameter(target, TextureParameterName.TextureWrapS, (int)wraps[(int)texture.WrapU]);
        Gl.TexParameter(target, TextureParameterName.TextureWrapT, (int)wraps[(int)texture.WrapV]);
        Gl.TexParameter(target, TextureParameterName.TextureBaseLevel, Math.Clamp(Graphics.MipLimit - finest, 0, coarsest));
    }

    void MakeFramebuffer(RenderTexture target)
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer = Gl.GenFramebuffer());
        if (target.Samples > 1) AttachRenderbuffer(0, FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8, target);
        else
        {
            Bind(target, SpareUnit);
            Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer,
                target.HoldsDepth ? FramebufferAttachment.DepthStencilAttachment : FramebufferAttachment.ColorAttachment0,
                TextureTarget.Texture2D, handle, 0);
        }
        if (target.HoldsDepth)
        {
            Gl.DrawBuffer(DrawBufferMode.None);
            Gl.ReadBuffer(ReadBufferMode.None);
        }
        else AttachRenderbuffer(1, FramebufferAttachment.DepthStencilAttachment, InternalFormat.Depth24Stencil8, target);
    }

    void AttachRenderbuffer(int slot, FramebufferAttachment attachment, InternalFormat format, RenderTexture target)
    {
        Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, renderbuffers[slot] = Gl.GenRenderbuffer());
        uint samples = target.Samples > 1 ? (uint)target.Samples : 0;
        Gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples, format, (uint)target.Width, (uint)target.Height);
        Gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, attachment, RenderbufferTarget.Renderbuffer, renderbuffers[slot]);
    }
}

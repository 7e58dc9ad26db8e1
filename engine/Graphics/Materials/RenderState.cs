namespace Vantor.Engine;

public enum BlendFactor : byte
{
    Zero, One, DstColor, SrcColor, OneMinusDstColor, SrcAlpha, OneMinusSrcColor, DstAlpha, OneMinusDstAlpha, OneMinusSrcAlpha,
}

public enum CullMode : byte { Back, Front, Off }

public enum Compare : byte { Always, Never, Less, LessEqual, Equal, NotEqual, GreaterEqual, Greater }

public enum StencilAction : byte { Keep, Zero, Replace, Increment, Decrement }

/// <summary>
/// How a drawn colour joins what is there. Alpha adds up as coverage, so pictures on a clear ground come out premultiplied.
/// </summary>
public readonly record struct Blend(BlendFactor Source, BlendFactor Destination)
{
    public static Blend Off => new(BlendFactor.One, BlendFactor.Zero);
    public static Blend Alpha => new(BlendFactor.SrcAlpha, BlendFactor.OneMinusSrcAlpha);
    public static Blend Premultiplied => new(BlendFactor.One, BlendFactor.OneMinusSrcAlpha);
    public static Blend Add => new(BlendFactor.One, BlendFactor.One);
    public static Blend AddAlpha => new(BlendFactor.SrcAlpha, BlendFactor.One);
    public static Blend Multiply => new(BlendFactor.DstColor, BlendFactor.Zero);
    public static Blend Screen => new(BlendFactor.One, BlendFactor.OneMinusSrcColor);
}

/// <summary>
/// A pixel is drawn where <c>Reference Test stored</c> holds, and <c>Pass</c> is then done to the stored value. The default is off.
/// </summary>
/// <param name="IgnoredBits">Neither tested nor written.</param>
public readonly record struct Stencil(Compare Test, byte Reference, StencilAction Pass, byte IgnoredBits = 0);

/// <summary>Everything about drawing that is not in the shader's code.</summary>
public record struct RenderState()
{
    public Blend Blend = Blend.Off;
    public CullMode Cull = CullMode.Back;
    public Compare DepthTest = Compare.LessEqual;
    public bool DepthWrite = true;
    public bool ColorWrite = true;

    /// <summary>Only has an effect with multisampling, when the keyword MULTISAMPLED is on.</summary>
    public bool AlphaToCoverage;

    /// <summary>Depth offset by slope (x) and in steps of the depth buffer (y); negative is nearer.</summary>
    public Vector2 DepthOffset;

    public Stencil Stencil;
}

/// <summary>The usual places in the drawing order.</summary>
public static class RenderQueue
{
    public const int Background = 1000;
    public const int Opaque = 2000;
    public const int Cutout = 2450;

    /// <summary>Up to here near things draw first; beyond it far things do.</summary>
    public const int LastOpaque = 2500;

    public const int Transparent = 3000;
    public const int Overlay = 4000;
}

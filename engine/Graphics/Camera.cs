namespace Vantor.Engine;

public enum CameraClear { Color, DepthOnly }

/// <summary>Looks along its node's forward. Every running camera draws each frame; a disabled one only when told to.</summary>
public sealed class Camera : Component
{
    const float UsualFieldOfView = 60f;

    static readonly List<Camera> running = [];

    int hiddenInFrame;

    /// <summary>Vertical, in degrees.</summary>
    [Authored] public float fieldOfView = UsualFieldOfView;
    [Authored] public float near = 0.3f, far = 1000f;
    [Authored] public bool orthographic;

    /// <summary>The share of the view's height by which the picture lies lower, as with a shifted lens: nothing is turned or stretched.</summary>
    [Authored] public float drop;

    /// <summary>Half the height of an orthographic view, in metres.</summary>
    [Authored] public float orthographicSize = 5f;

    /// <summary>One bit for each node layer that it draws.</summary>
    [Authored] public int layerMask = ~0;
    [Authored] public CameraClear clear;
    [Authored] public Color background = Color.Black;

    /// <summary>The share of the screen or target that it fills, from the lower left.</summary>
    [Authored] public Rect viewport = new(0, 0, 1, 1);

    /// <summary>Lower ones draw first.</summary>
    [Authored] public int depth;

    /// <summary>May be answered as <see cref="Main"/>.</summary>
    [Authored] public bool isMain;

    /// <summary>Keeps the depth of the opaque things for the transparent ones, as the global uDepthTexture.</summary>
    [Authored] public bool keepsDepth;

    public static Camera? Main => running.FindLast(static camera => camera.isMain);
    public static IReadOnlyList<Camera> Running => running;

    /// <summary>The last one to draw on the screen itself.</summary>
    internal static Camera? OnScreen => running.Where(static camera => !camera.Target.IsAlive()).MaxBy(static camera => camera.depth);

    /// <summary>How many times nearer things seem than through the usual lens; 1 for a wider one.</summary>
    public float Zoom => MathF.Max(1f, MathF.Tan(UsualFieldOfView / 2f * Maths.Deg2Rad) / MathF.Tan(fieldOfView / 2f * Maths.Deg2Rad));

    /// <summary>Drawn into instead of the screen.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>Its target is seen only in the 3D picture, as a mirror's, so that both may wait for the next frame.</summary>
    public bool ServesScene { get; set; }

    /// <summary>The last frame came to its end before such a target was whole.</summary>
    public bool WasLeft { get; internal set; }

    /// <summary>When only this share of the viewport can be seen, the rest is cleared and not drawn. The view stays the same.</summary>
    public Rect? SeenPart { get; set; }

    /// <summary>
    /// This share of the viewport lies behind something opaque on the screen, so that nothing is drawn there.
    /// Told anew each frame: whoever stops telling, or is gone, leaves no hole in the picture.
    /// </summary>
    public Rect? HiddenPart
    {
        get => hiddenInFrame == Time.FrameCount && field is { } part ? CurvedGlass.Behind(part) : null;
        set => (field, hiddenInFrame) = (value, Time.FrameCount);
    }

    /// <summary>The viewport in pixels of the screen or target.</summary>
    public Rect PixelRect
    {
        get
        {
            Vector2 size = Target.IsAlive() ? new Vector2(Target.Width, Target.Height) : Screen.Size;
            return new Rect(viewport.Min * size, viewport.Size * size);
        }
    }

    public float Aspect => PixelRect.Width / Math.Max(PixelRect.Height, 1f);

    public Matrix4x4 WorldToView =>
        Matrix4x4.CreateTranslation(-Node.Position) * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(Node.Rotation));

    /// <summary>Depth runs from -1 at the near plane to 1 at the far.</summary>
    public Matrix4x4 ViewToClip
    {
        get
        {
            float y = 1f / HalfHeightAt(1f), x = y / Aspect, range = far - near;
            return orthographic
                ? new Matrix4x4(x, 0, 0, 0, 0, y, 0, 0, 0, 0, 2 / range, 0, 0, 0, -(far + near) / range, 1)
                : new Matrix4x4(x, 0, 0, 0, 0, y, 0, 0, 0, -2 * drop, (far + near) / range, 1, 0, 0, -2 * far * near / range, 0);
        }
    }

    float Drop => orthographic ? 0 : drop;

    public Matrix4x4 WorldToClip => WorldToView * ViewToClip;
    public Frustum Frustum => new(WorldToClip);

    /// <summary>For what stands round the eye at any distance: seen from the origin, and without an end.</summary>
    internal Frustum FrustumRoundEye
    {
        get
        {
            Matrix4x4 endless = ViewToClip;
            (endless.M33, endless.M43) = (1f, -2f * near);
            return new(Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(Node.Rotation)) * endless);
        }
    }

    public bool Draws(int layer) => (layerMask & (1 << layer)) != 0;

    /// <summary>x and y from 0 to 1 across the view, from the lower left; z is metres ahead, negative behind.</summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        Vector3 local = Node.DirectionToLocal(point - Node.Position);
        float halfHeight = HalfHeightAt(local.Z);
        if (halfHeight == 0) return new Vector3(0.5f, 0.5f, 0);
        return new Vector3(0.5f + local.X / (2 * halfHeight * Aspect), 0.5f - Drop + local.Y / (2 * halfHeight), local.Z);
    }

    public Vector3 ViewportToWorld(Vector3 point)
    {
        Vector2 across = ((point.XY + Vector2.UnitY * Drop) * 2 - Vector2.One) * new Vector2(Aspect, 1) * HalfHeightAt(point.Z);
        return Node.Position + Node.DirectionToWorld(new Vector3(across, point.Z));
    }

    /// <summary>x and y in pixels from the screen's lower left; z is metres ahead.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        Vector3 share = WorldToViewport(point);
        Vector2 pixel = PixelRect.PointAt(share.XY);
        return new Vector3(Target.IsAlive() ? pixel : CurvedGlass.InFront(pixel), share.Z);
    }

    /// <summary>The place in the view that a pixel shows.</summary>
    public Vector2 ScreenToViewport(Vector2 pixel) =>
        ((Target.IsAlive() ? pixel : CurvedGlass.Behind(pixel)) - PixelRect.Min) / PixelRect.Size;

    /// <summary>From the near plane through a pixel.</summary>
    public Ray ScreenToRay(Vector2 pixel)
    {
        Vector2 share = ScreenToViewport(pixel);
        Vector3 start = ViewportToWorld(new Vector3(share, near));
        return new Ray(start, ViewportToWorld(new Vector3(share, near + 100f)) - start);
    }

    protected override void OnEnable() => running.Add(this);

    protected override void OnDisable() => running.Remove(this);

    float HalfHeightAt(float distance) => orthographic ? orthographicSize : distance * MathF.Tan(fieldOfView * 0.5f * Maths.Deg2Rad);
}

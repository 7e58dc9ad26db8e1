namespace Vantor.Engine;

/// <summary>Publishes the uniforms that tell every shader who looks, from where and when.</summary>
internal static class ViewGlobals
{
    // Flat drawing may turn things out of the plane; they must not be cut off for it.
    const float FlatDepth = 100_000f;

    static readonly ShaderId worldToView = "uWorldToView", viewToClip = "uViewToClip", worldToClip = "uWorldToClip";
    static readonly ShaderId clipToWorld = "uClipToWorld", position = "uCameraPosition", range = "uCameraRange";
    static readonly ShaderId right = "uCameraRight", up = "uCameraUp", forward = "uCameraForward", screen = "uScreen", time = "uTime";

    /// <param name="offset">How many pixels further right and up everything lies.</param>
    public static void Publish(Camera camera, Vector2 pixels, Vector2 offset)
    {
        Matrix4x4 shift = Matrix4x4.CreateTranslation(new Vector3(2f * offset / pixels, 0f));
        Publish(camera.WorldToView, camera.ViewToClip * shift, camera.Node.Position, pixels);
        Shader.Globals.Set(range, new Vector2(camera.near, camera.far));
    }

    public static void PublishFlat(Vector2 pixels)
    {
        Matrix4x4 projection = Matrix4x4.CreateScale(2 / pixels.X, 2 / pixels.Y, 1 / FlatDepth) * Matrix4x4.CreateTranslation(-1, -1, 0);
        Publish(Matrix4x4.Identity, projection, Vector3.Zero, pixels);
    }

    static void Publish(in Matrix4x4 view, in Matrix4x4 projection, Vector3 eye, Vector2 pixels)
    {
        PropertyBlock globals = Shader.Globals;
        Matrix4x4.Invert(view, out Matrix4x4 viewToWorld);
        Matrix4x4.Invert(projection, out Matrix4x4 clipToView);
        globals.Set(worldToView, view);
        globals.Set(viewToClip, projection);
        globals.Set(worldToClip, view * projection);
        globals.Set(clipToWorld, clipToView * viewToWorld);
        globals.Set(position, eye);
        globals.Set(right, viewToWorld.X);
        globals.Set(up, viewToWorld.Y);
        globals.Set(forward, viewToWorld.Z);
        globals.Set(screen, new Vector4(pixels, 1 / pixels.X, 1 / pixels.Y));
        globals.Set(time, new Vector2(Time.Now, Time.UnscaledNow));
    }
}

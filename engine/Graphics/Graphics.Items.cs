/*
 * Draws a camera's gathered items into a target, whole or in parts that end at a given moment.
 * DrawCamera gathers and draws in one call, while Exposure gathers once and calls DrawOn again
 * with the index it got back. DrawOn sets up target, viewport and globals anew each time, then
 * hands the items in order to Execute, which warming, rehearsal and flat drawing use too. Without
 * a graphics card, DrawOn leaves a View in softwareView, by which Execute can narrow a mesh to the
 * triangles picked for that eye.
 */
namespace Vantor.Engine;

// What one camera sees, drawn item by item.
public static partial class Graphics
{
    static readonly ShaderId depthTexture = "uDepthTexture", lightLayers = "uLightLayers";
    static readonly DrawList drawList = new();
    static RenderTexture? opaqueDepth;

    // From where in its pixels a picture looks that may be shown as one with those before it.
    static Vector2 lookingFrom;

    // While a camera draws without a graphics card.
    static View? softwareView;

    readonly struct View(Camera camera)
    {
        readonly Vector3 eye = camera.Node.Position;
        readonly Matrix4x4 worldToClip = camera.WorldToClip;
        readonly Frustum roundEye = camera.FrustumRoundEye;

        public bool Pick(SeenTriangles triangles, in DrawItem item, bool isRoundEye, bool oneSided, out int indexCount)
        {
            if (isRoundEye)
            {
                // The object's matrix plays no part here: the triangles are tested as they stand,
                // around an eye at zero.
                indexCount = triangles.Pick(Vector3.Zero, roundEye, oneSided);
                return true;
            }
            indexCount = 0;
            // A matrix that flattens, such as a scale of (1, 0, 1), has no inverse. False then
            // makes Execute draw the mesh whole, not skip it.
            if (!Matrix4x4.Invert(item.ToWorld, out Matrix4x4 toObject)) return false;
            indexCount = triangles.Pick(Vector3.Transform(eye, toObject), new Frustum(item.ToWorld * worldToClip), oneSided);
            return true;
        }
    }

    /// <summary>False if it came to the end of its time before all was drawn.</summary>
    static bool DrawCamera(Camera camera, RenderTexture target, double end = double.PositiveInfinity)
    {
        BeforeCamera.Raise(camera);
        Gather(camera, drawList);
        lookingFrom = canStand && camera.Target == null ? StillView.Look(drawList, target.SizeOf(0)) : default;
        bool isWhole = DrawOn(drawList, target, 0, end) == drawList.Count;
        // Exposure calls DrawOn without passing here, so the offset must not outlast this picture.
        lookingFrom = default;
        return isWhole;
    }

    /// <summary>Draws what a camera gathered, from one item on, until so late in real time. Answers the item to go on with.</summary>
    static int DrawOn(DrawList list, RenderTexture target, int next, double end)
    {
        Camera camera = list.Camera;
        var size = new Int2(target.Width, target.Height);
        var pixels = new Rect(camera.viewport.Min * size, camera.viewport.Size * size);
        RenderTexture? depth = camera.keepsDepth ? Fit(ref opaqueDepth, size, holdsDepth: true) : null;
        GpuTexture.DrawInto(target);
        Gpu.SetViewport(pixels);
        if (next == 0) Gpu.Clear(camera.clear == CameraClear.Color ? camera.background : null);
        if (next == 0 && camera.HiddenPart is { } hidden)
        {
            Gpu.SetScissor(new Rect(pixels.PointAt(hidden.Min), pixels.Size * hidden.Size));
            Gpu.Clear(camera.background, depth: 0f);
            Gpu.SetScissor(pixels);
        }
        if (camera.SeenPart is { } seen) Gpu.SetScissor(new Rect(pixels.PointAt(seen.Min), pixels.Size * seen.Size));
        ViewGlobals.Publish(camera, pixels.Size, lookingFrom);
        Shader.SetGlobalKeyword(multisampled, target.Samples > 1);
        Shader.Globals.Set(depthTexture, Texture.White);
        PrepareFrom(list, next);
        softwareView = IsSoftware && !camera.orthographic ? new View(camera) : null;
        while (next < list.Count)
        {
            ref readonly DrawItem item = ref list.InOrder(next++);
            // Copied once in a call, before the first item past the opaque queue; items before it
            // see white. A call that resumes among later items copies again, since depth is fitted
            // anew above.
            if (depth != null && item.Material.Queue > RenderQueue.LastOpaque)
            {
                GpuTexture.Copy(target, depth);
                Shader.Globals.Set(depthTexture, depth);
                depth = null;
            }
            if (!Execute(item, item.Material.State, end))
            {
                // The item was counted before it was drawn, so the next call must begin with it
                // again.
                next--;
                break;
            }
            // When late, an Exposure's own list stops here, but drawList goes on unless the count
            // of fetches has changed since DrawCameras noted it.
            if (Time.Real > end && (list != drawList || HasFetched)) break;
        }
        softwareView = null;
        return next;
    }

    // Asked for together, several are compiled at once. Each draw would only ask for its own, and wait.
    static void PrepareFrom(DrawList list, int next)
    {
        if (IsSoftware) return;
        for (int i = next; i < list.Count; i++)
        {
            Material material = list.InOrder(i).Material;
            GpuProgram.Prepare(material.Shader, material.Variant(), isNext: true);
        }
    }

    /// <summary>False if it is not drawn, since handing over its textures took until so late in real time, and there are more.</summary>
    static bool Execute(in DrawItem item, RenderState state, double end = double.PositiveInfinity)
    {
        uint variant = item.Material.Variant();
        GpuMesh mesh = GpuMesh.Bind(item.Mesh);
        int picked = 0;
        bool inPart = false;
        // The var patterns always match and only name values for the tests after them. Picking
        // needs a round eye, a variant that keeps the shape, or a Pull with a shader whose variant
        // 0 keeps it.
        if (softwareView is { } view && item.Material.Shader is var shader && shader.IsRoundEye(variant) is var isRoundEye
            && shader.KeepsShape(variant) is var keepsShape && (isRoundEye || keepsShape || (item.Material.Pull != null && shader.KeepsShape(0)))
            && mesh.SidesOf(item.Mesh, item.SubMesh, keepsShape ? null : item.Material.Pull) is { } sides)
        {
            inPart = view.Pick(sides, item, isRoundEye, state.Cull == CullMode.Back, out picked);
            // With nothing in sight the item counts as done; false would make DrawOn stop and come
            // back to it.
            if (inPart && picked == 0) return true;
            inPart &= sides.IsWorthParting;
        }

        GpuProgram program = GpuProgram.Of(item.Material.Shader, variant) ?? GpuProgram.Of(StandIn.Shader, 0)!;
        // Without an end nothing is put off, so callers that ignore the answer still get their
        // draw.
        if (end < double.PositiveInfinity && !program.HandOverTextures(item, end)) return false;
        double started = GpuProgram.BeginDraw();
        if (Shader.Globals.GetFloat(lightLayers) != item.LightLayers) Shader.Globals.Set(lightLayers, item.LightLayers);
        program.Use(item);
        Gpu.Apply(state);
        // A scale of (-1, 1, 1) has determinant -1 and reverses the winding of the triangles.
        Gpu.SetMirrored(item.ToWorld.GetDeterminant() < 0);
        if (StatesDrawn != null) Note(item, variant, state, program);
        if (Drawn != null) drawnState = state;
        double drawnFrom = isRehearsing ? Time.Worked : 0;
        // Runs down to zero inclusive, so 0 draws once and 3 would draw four times.
        for (int i = item.Material.Shader == DrawnAgain ? TimesDrawnAgain : 0; i >= 0; i--)
        {
            int triangles = inPart ? mesh.DrawPicked(item.Mesh, item.SubMesh, picked) : mesh.Draw(item.Mesh, item.SubMesh);
            Gpu.NoteDrawn(triangles);
            Triangles += triangles;
            DrawCalls++;
            Drawn?.Invoke(item, triangles);
        }
        NoteRehearsed(drawnFrom);
        program.NoteDrawn(started, isRehearsing);
        return true;
    }
}

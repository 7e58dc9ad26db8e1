/*
 * Rebuilds the list of items of each canvas by walking the node trees from the root canvases down.
 * Visit reads the components of a node, narrows the State for its subtree and recurses, while Show
 * and VisitClipped add items to the list of the current canvas. The order of adding is the order
 * of drawing, so a node comes before its children. CanvasContent compares each item with the one
 * at the same place in the last walk, which is how a change is noticed.
 */
namespace Vantor.Engine.UI;

/// <summary>
/// Goes through the trees of all canvases and notes for each what it shows. Walking is cheaper than keeping track of every
/// way in which a screen can change, and it cannot miss one.
/// </summary>
sealed class CanvasWalk
{
    const int StencilBits = 8;

    /// <summary>The canvases that draw, in the order of drawing.</summary>
    public List<Canvas> Shown { get; } = [];

    /// <summary>Also builds the meshes of what is transparent for now.</summary>
    public bool BuildsHidden { get; set; }

    public void Run(List<Canvas> canvases)
    {
        Shown.Clear();
        for (int i = 0; i < canvases.Count; i++)
        {
            var canvas = canvases[i];
            // Nested canvases are reached from their parents. PixelSize is the size of a screen
            // pixel in canvas units: a scale of 4 gives 0.25.
            if (canvas.Parent == null) VisitCanvas(canvas, new State { Alpha = 1f, Blocks = true, PixelSize = 1f / canvas.Scale });
        }
    }

    void VisitCanvas(Canvas canvas, State state)
    {
        int place = Shown.Count;
        // Searching from the end keeps canvases of equal order as they were visited, so a nested
        // one draws after its parent.
        while (place > 0 && Shown[place - 1].SortingOrder > canvas.SortingOrder)
            place--;
        Shown.Insert(place, canvas);

        canvas.Content.Begin();
        // A canvas with its own sorting leaves the clips of its parents behind but keeps their
        // opacity and touch blocking.
        Visit(canvas.Node, state with { List = canvas.Content, Clip = new Rect(Vector2.Zero, Screen.Size), Stencil = default });
        canvas.Content.End();
    }

    void Visit(Node node, State state)
    {
        Graphic? graphic = null;
        Glow? glow = null;
        RectClip? rectClip = null;
        ShapeClip? shapeClip = null;
        foreach (var component in node.Components)
        {
            switch (component)
            {
                case UiRect:
                    break;
                // The order of the cases matters. A disabled canvas hides the whole subtree,
                // whereas other disabled components are merely passed over.
                case Canvas { IsRunning: false }:
                    return;
                case { IsRunning: false }:
                    break;
                // VisitCanvas comes back to this same node; the comparison with the current list
                // stops it from recursing for ever.
                case Canvas { OwnSorting: true } canvas when canvas.Content != state.List:
                    VisitCanvas(canvas, state);
                    return;
                case Graphic found:
                    graphic ??= found;
                    break;
                case Glow found:
                    glow = found;
                    break;
                case RectClip found:
                    rectClip = found;
                    break;
                case ShapeClip found:
                    shapeClip = found;
                    break;
            }
        }

        if (node.Get<OpacityGroup>() is { IsRunning: true } group)
        {
            // Opacities multiply: 0.5 inside 0.5 gives 0.25, or 0.5 if the group ignores its
            // parents. State is a copy, so siblings are not affected.
            state.Alpha = group.Alpha * (group.IgnoreParents ? 1f : state.Alpha);
            state.Blocks = group.BlocksRaycasts && (group.IgnoreParents || state.Blocks);
        }

        if (shapeClip?.Shape is { Node.IsActiveInTree: true } shape) VisitClipped(node, graphic, glow, rectClip, shapeClip, shape, state);
        else
        {
            if (graphic != null) Show(graphic, glow, state);
            VisitChildren(node, rectClip, state);
        }
    }

    void VisitChildren(Node node, RectClip? clip, State state)
    {
        // Cuts the children only; the node's own graphic was shown with the wider clip.
        if (clip != null) state.Clip = state.Clip.Intersection(clip.ScreenRect);
        for (int i = 0; i < node.ChildCount; i++)
        {
            if (node.Child(i) is { IsActiveInTree: true } child) Visit(child, state);
        }
    }

    // Each level of shape clips owns one stencil bit: set under the shape before its content, cleared again after it.
    void VisitClipped(Node node, Graphic? graphic, Glow? glow, RectClip? rectClip, ShapeClip clip, Graphic shape, State state)
    {
        // Shown before the stamp and with the outer state, so the shape is not tested against its
        // own bit.
        if (graphic == shape && clip.ShowShape) Show(graphic, glow, state);

        // The number of bits already tested is the depth: a mask of 0 gives bit 1, a mask of 3
        // gives bit 4.
        int bit = 1 << Math.Min(BitOperations.PopCount(state.Stencil.Mask), StencilBits - 1);
        var mesh = shape.RefreshMesh(state.PixelSize);
        var stamp = new CanvasItem(shape, mesh, mesh.Version, shape.Node.PoseVersion, Color.White, state.Clip, default, false);
        bool visible = state.Alpha > 0f;
        if (visible) state.List.Add(stamp with { Stencil = new StencilUse((byte)bit, (byte)bit, Writes: true) });

        var inside = state;
        // The stamp ignores the outer bits, so the content must test them together with its own.
        // Under an outer bit 1, the new bit 2 gives Mask 3 and Value 3, or Value 1 if inverted,
        // which draws only outside the shape.
        inside.Stencil = new StencilUse((byte)(state.Stencil.Mask | bit), (byte)(state.Stencil.Value | (clip.Inverted ? 0 : bit)), false);
        // The bounds of the shape also limit touches, which do not look at the stencil. Inverted
        // content lies outside the shape and keeps the outer clip.
        if (!clip.Inverted) inside.Clip = state.Clip.Intersection(mesh.Bounds.Transformed(shape.Node.LocalToWorld.Flattened()));
        if (graphic != null && graphic != shape) Show(graphic, glow, inside);
        VisitChildren(node, rectClip, inside);

        // Uses the same mesh and clip as the first stamp, so it clears the same pixels and the
        // next clip at this depth can reuse the bit.
        if (visible) state.List.Add(stamp with { Stencil = new StencilUse((byte)bit, 0, Writes: true) });
    }

    void Show(Graphic graphic, Glow? glow, in State state)
    {
        var tint = graphic.Tint.Faded(state.Alpha);
        bool touchable = state.Blocks && graphic.Touchable;
        if (tint.A <= 0f)
        {
            if (BuildsHidden) BuildUnseen(graphic, glow, state.PixelSize);
            // A transparent graphic can still be touched, so it stays in the list without a mesh.
            if (touchable) state.List.Add(new CanvasItem(graphic, null, 0, 0, default, state.Clip, default, true));
            return;
        }

        var mesh = graphic.RefreshMesh(state.PixelSize);
        var item = new CanvasItem(graphic, mesh, mesh.Version, graphic.Node.PoseVersion, tint, state.Clip, state.Stencil, touchable);
        if (glow is { Inset: false }) ShowGlow(glow, item, state.List);
        // A culled graphic loses its mesh only in the list: it still takes touches, and its glow
        // is still drawn from the mesh.
        state.List.Add(graphic.Culled ? item with { Mesh = null } : item);
        if (glow is { Inset: true }) ShowGlow(glow, item, state.List);
    }

    static void BuildUnseen(Graphic graphic, Glow? glow, float pixelSize)
    {
        UiMesh mesh = graphic.RefreshMesh(pixelSize);
        glow?.RefreshMesh(mesh);
    }

    static void ShowGlow(Glow glow, in CanvasItem caster, CanvasContent list)
    {
        var tint = glow.ColorFor(caster.Graphic).Faded(caster.Tint.A);
        if (tint.A <= 0f) return;
        var mesh = glow.RefreshMesh(caster.Mesh!);
        // Takes over clip, stencil and pose from the caster, but not its touches, or the graphic
        // would be hit twice.
        list.Add(caster with { Mesh = mesh, MeshVersion = mesh.Version, Tint = tint, Touchable = false });
    }

    struct State
    {
        public CanvasContent List;
        public float Alpha, PixelSize;
        public bool Blocks;
        public Rect Clip;
        public StencilUse Stencil;
    }
}

/*
 * Reads the canvas attributes of one template element and applies them to its node. Styles are
 * merged into the element's attributes first, so that the steps after them see styled and written
 * values alike. The rect is then set at once, while click wiring and the touchable default are
 * handed to Later. Bad values are reported through Fault and skipped.
 */
namespace Vantor.Engine.UI;

/// <summary>The attributes that a canvas adds to templates: anchor, pivot, at, size, fill, scale, turn, style and onClick.</summary>
sealed class CanvasTemplateExtension : ITemplateExtension
{
    static readonly string[] RectAttributes = ["anchor", "pivot", "size", "fill"];

    public void Read(TemplateElement element)
    {
        // A component with a style field of its own keeps the attribute for itself.
        if (element.Component != null && !IsFieldOf(element.Component, "style") && element.Take("style") is { } styles)
            ApplyStyles(element, styles);
        if (!element.IsWith && IsOnCanvas(element)) ReadRect(element, element.Node.Rect());
        if (element.Take("onClick") is { } call) element.Later(() => WireClick(element, call));
        // A graphic becomes touchable if its node has a pointer handler, unless the template or a
        // style has spoken; the |= never switches it off.
        if (element.Component is Graphic graphic && !element.IsOverride && !element.Has("touchable"))
            element.Later(() => graphic.Touchable |= graphic.Node.Get<IPointerHandler>() != null);
    }

    // Solids in a 3D template have a size too; they stand below no rect and say nothing of anchors.
    static bool IsOnCanvas(TemplateElement element) =>
        element.Component is Graphic or Canvas or Control or LayoutRule or ScrollView
        || element.Node.FindInParents<UiRect>() != null
        || RectAttributes.Any(name => element.Has(name) && !IsFieldOf(element.Component, name));

    static bool IsFieldOf(Component? component, string name) => component != null && Authoring.FieldOf(component.GetType(), name) != null;

    // Styles named later win over earlier ones, and the element's own attributes over all.
    static void ApplyStyles(TemplateElement element, string names)
    {
        // Going backwards and adding only what is missing gives that order: with "a b", b is added
        // first and a fills the gaps.
        foreach (string name in Enumerable.Reverse(ValueText.Words(names)))
        {
            if (Styles.Find(element.Component!.GetType(), name) is not { } style)
            {
                element.Fault($"style: {Styles.File} has no \"{name}\" for a {element.Component.GetType().Name}");
                continue;
            }
            // The spread finishes the Has checks before the list they concern grows.
            element.Attributes.AddRange([.. style.Where(attribute => !element.Has(attribute.Name.LocalName))]);
        }
    }

    /// <summary>
    /// The order matters: fill stretches the anchors before anchor may narrow them, and its insets
    /// come before at and size, which have the last word.
    /// </summary>
    static void ReadRect(TemplateElement element, UiRect rect)
    {
        if (element.Has("fill")) rect.SetAnchors(Vector2.Zero, Vector2.One);
        switch (Numbers(element, "anchor", "one point or two", 2, 4))
        {
            case [var x, var y]:
                rect.SetAnchors(new Vector2(x, y));
                break;
            case [var left, var bottom, var right, var top]:
                rect.SetAnchors(new Vector2(left, bottom), new Vector2(right, top));
                // An override that gives only anchors keeps the size offset the rect already has.
                if (!element.IsOverride || element.Has("fill")) rect.SizeOffset = Vector2.Zero;
                break;
        }
        rect.Pivot = element.Take<Vector2>("pivot") ?? rect.Pivot;
        if (Numbers(element, "fill", "one inset or four", 1, 4) is { } insets)
        {
            var all = insets.Length == 1 ? new Vector4(insets[0]) : new Vector4(insets);
            // The insets are left, bottom, right, top, and the last two point inwards: "1 2 3 4"
            // gives the offsets (1, 2) and (-3, -4).
            rect.SetOffsets(new Vector2(all.X, all.Y), -new Vector2(all.Z, all.W));
        }
        rect.Position = element.Take<Vector2>("at") ?? rect.Position;
        rect.SizeOffset = element.Take<Vector2>("size") ?? rect.SizeOffset;

        // With one number, the first and the last are the same, so "2" scales both x and y.
        if (Numbers(element, "scale", "one number or two", 1, 2) is { } scale) rect.Node.LocalScale = new Vector3(scale[0], scale[^1], 1f);
        if (element.Take<float>("turn") is { } degrees) rect.Node.LocalRotation = Turn.AboutForward(degrees);
    }

    /// <summary>
    /// Gives null for a missing attribute and for a malformed one, but only the latter is a fault.
    /// Just the two lengths count: an anchor of three numbers is refused.
    /// </summary>
    static float[]? Numbers(TemplateElement element, string attribute, string expected, int fewer, int more)
    {
        if (element.Take(attribute) is not { } text) return null;
        if (ValueText.Numbers(text) is { } numbers && (numbers.Length == fewer || numbers.Length == more)) return numbers;
        element.Fault($"{attribute}: expected {expected}, not \"{text}\"");
        return null;
    }

    static void WireClick(TemplateElement element, string call)
    {
        // "#shop.Open" splits into "#shop" and "Open"; a second dot makes three parts and fails.
        // The tests run in order, so TryWire is reached only with a node that was found.
        if (element.Node.Get<Button>() is not { } button) element.Fault("onClick: this node has no Button");
        else if (call.Split('.') is not [var id, var method] || element.Find(id, typeof(Node)) is not Node node
            || !button.TryWire(node, method))
            element.Fault($"onClick: expected \"#id.Method\" to name a public method without parameters, not \"{call}\"");
    }
}
